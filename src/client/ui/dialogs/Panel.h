// A part of a page that is shown and hidden in place: a tab of the menu, a tool of an editor. The back key
// doesn't know it.
#pragma once

#include "src/client/animation/AnimController.h"
#include "src/shared/core/Singleton.h"

namespace Brastel {

class Panel : public DeferredCalls {
public:
    bool IsOpen() const { return isOpen; }
    virtual void Open();
    // The callback runs once it is hidden; at once when it wasn't open.
    virtual void Close(std::function<void()> callback = nullptr);

protected:
    DESCRIBED_PRIVATELY(Panel)

    Ref<AnimController> animController;

private:
    bool isOpen = false;
};
DESCRIBE(Panel, animController)

// Shows at most one of its panels at a time.
class PanelGroup final : public Component {
public:
    // Once the one that is open has closed.
    void OpenPanel(int index);
    void CloseAll();

private:
    DESCRIBED_PRIVATELY(PanelGroup)

    std::vector<Ref<Panel>> panels;
    Ref<Panel> wanted;  // what the last call asked for
};
DESCRIBE(PanelGroup, panels, OpenPanel, CloseAll)

}
