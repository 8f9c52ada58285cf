/*
 * Looks dialogs up by view, and makes each from its template the first time it is asked for. They
 * are kept in a map that belongs to the current runtime. Find asks FindMade first, so creation is
 * skipped for as long as the kept reference holds.
 */
#include "src/client/ui/dialogs/Dialogs.h"

#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Interface.h"

namespace Brastel::Dialogs {

namespace {

struct Made {
    OrderedMap<std::string, Ref<BaseUI>> dialogs;  // by view
};

}

bool Exists(std::string_view view) { return Content::Current().Has<Template>(view); }

BaseUI* FindMade(std::string_view view) {
    const Ref<BaseUI>* dialog = Runtime::Current().Service<Made>().dialogs.Find(view);
    return dialog ? dialog->Get() : nullptr;
}

BaseUI& Find(std::string_view view) {
    if (BaseUI* made = FindMade(view)) return *made;
    const std::vector<Ref<Canvas>>& canvases = Interface::Current().Canvases();
    if (canvases.empty()) throw MissingValueError("there is no canvas for " + std::string(view));
    if (!Exists(view)) throw MissingValueError("there is no " + std::string(view));
    // Made inactive, so that it can be checked, named and stored before its creation hooks run.
    Object* root =
        Content::Current().Get<Template>(view)->InstantiateInactive(canvases.front()->GetBand(Band::DIALOGS));
    auto* dialog = root->Get<BaseUI>();
    if (!dialog) {
        // Without this the rejected object would stay behind in the canvas.
        root->Destroy();
        throw MissingValueError(std::string(view) + " has no dialog at its root");
    }
    root->name = TypeName(typeid(*dialog));
    // Stored before the hooks run: one that asks for the same view gets this dialog instead of
    // making a second.
    Runtime::Current().Service<Made>().dialogs.Set(view, dialog);
    root->RunCreationHooks();
    return *dialog;
}

void ReportWrongType(std::string_view view, const std::type_info& type) {
    throw MissingValueError(std::string(view) + " has no " + TypeName(type));
}

}
