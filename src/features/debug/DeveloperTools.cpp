/*
 * Adds the tools the command line asks for and turns keys into calls that open or close them. The
 * overlay brings the DeveloperTools component into the scene, whose creation also replaces the
 * advertisement service. The same three public methods serve the keys and whatever else is bound
 * to them.
 */
#include "src/features/debug/DeveloperTools.h"

#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "engine/debug/LogConsole.h"
#include "engine/input/Input.h"
#include "engine/platform/Application.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Interface.h"
#include "src/client/ui/UIUtils.h"
#include "src/client/ui/debug/DebugInfo.h"
#include "src/client/ui/dialogs/Dialogs.h"
#include "src/features/debug/AutomatedTestController.h"
#include "src/features/debug/DebugUI.h"
#include "src/features/debug/FakeAdUI.h"
#include "src/features/debug/LogConsoleUI.h"
#include "src/features/debug/ProgramTour.h"

namespace Brastel {

REGISTER_COMPONENT(DeveloperTools)

void DeveloperTools::AddWhenAsked() {
    // Taken without a check, so the interface must have at least one canvas before this is called.
    Canvas& canvas = *Interface::Current().Canvases().front();
    if (Application::HasArgument("-developer")) {
        Content::Current()
            .Get<Template>("overlays/developer_tools")
            ->Instantiate(canvas.GetBand(Band::TOASTS));
    }
    Object& root = canvas.object->GetScene().Root();
    // Independent of the overlay: a scene or a tour can run without the developer switch, or
    // together with it.
    if (Application::HasArgument("-scenario")) Object::Make(root, "scenario")->Add<AutomatedTestController>();
    if (Application::HasArgument("-tour")) Object::Make(root, "tour")->Add<ProgramTour>();
}

void DeveloperTools::OnCreate() {
    Singleton::OnCreate();
    // From here on advertisements are made by the fake service, so players' builds started without
    // the switch keep their own.
    AdService::Set(std::make_unique<FakeAdService>());
}

void DeveloperTools::Update() {
    const Input& input = Input::Current();
    if (input.IsAltHeld()) {
        if (input.WentDown(Key::C)) ToggleConsole();
        if (input.WentDown(Key::D)) OpenDebugUI();
    } else if (input.WentDown(Key::P) && !LogConsole::Current().isShown && !UIUtils::IsInputFieldFocused()) {
        ToggleDebugInfo();
    }
}

void DeveloperTools::ToggleDebugInfo() { DebugInfo::Instance().Toggle(); }
void DeveloperTools::ToggleConsole() { LogConsoleUI::Instance().Toggle(); }
void DeveloperTools::OpenDebugUI() { Dialogs::Get<DebugUI>().Open(); }

}
