// Time that passes while one looks at it: how long it is until a date of the servers.
//
//     Countdown::Show(*endsInLabel, season.endDate, "ends_in_x");
//     Countdown::Show(*refreshLabel, inventory.nextRefreshDate, "refreshes_in_x", [this] { UpdateUI(); });
//
// It goes on until the label is given another text.
#pragma once

#include <functional>
#include <string>

#include "engine/data/DateTime.h"
#include "engine/widgets/Label.h"

namespace Brastel {

class Countdown final : public Component {
public:
    // Without a key the label shows the time alone. `whenOver` shows what has become of it, and is called
    // again after a while if that was still the same.
    static void Show(
        Label& label, DateTime end, const std::string& key = "", std::function<void()> whenOver = nullptr);

    void Update() override;

private:
    void ShowTime();

    Ref<Label> label;
    DateTime end, dueDate;  // the latter of `whenOver`
    std::string key, shown;
    std::function<void()> whenOver;
    double nextUpdate = 0;  // in real time
};

}
