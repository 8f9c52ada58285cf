#include "src/client/ui/dialogs/Dialogs.h"

#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Interface.h"

namespace Brastel::Dialogs {

namespace {

struct Made {
    std::vector<Ref<BaseUI>> dialogs;
};

}

BaseUI& Find(const std::type_info& type, std::string_view view) {
    std::vector<Ref<BaseUI>>& made = Runtime::Current().Service<Made>().dialogs;
    for (const Ref<BaseUI>& dialog : made) {
        if (dialog && typeid(*dialog) == type) return *dialog;
    }
    std::erase_if(made, [](const Ref<BaseUI>& dialog) { return !dialog; });

    const std::vector<Ref<Canvas>>& canvases = Interface::Current().Canvases();
    if (canvases.empty()) throw MissingValueError("there is no canvas for " + std::string(view));
    Object* root =
        Content::Current().Get<Template>(view)->InstantiateInactive(canvases.front()->GetBand(Band::DIALOGS));
    auto* dialog = root->Get<BaseUI>();
    if (!dialog || typeid(*dialog) != type) {
        root->Destroy();
        throw MissingValueError(std::string(view) + " has no " + TypeName(type));
    }
    root->name = TypeName(type);
    made.push_back(dialog);
    root->RunCreationHooks();
    return *dialog;
}

}
