/*
 * Drives the running program by feeding it touches and text as if a player gave them. Go waits for
 * the first screen, then opens the stops one after another and hands each to Look, which presses
 * controls until the stop's time is over. Look gets the control with the fewest presses so far
 * from FindNext, and Tap plays the finger. The counts in presses last for the whole tour, so a
 * control that shows up at several stops isn't favoured anew at each.
 */
#include "src/features/debug/ProgramTour.h"

#include "engine/base/Log.h"
#include "engine/controls/TextField.h"
#include "engine/draw/Display.h"
#include "engine/input/Input.h"
#include "engine/platform/Application.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Interface.h"
#include "engine/widgets/Rectangle.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/FeatureDialogs.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/Screens.h"
#include "src/features/match/GameScreen.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/match/QueueType.h"

namespace Brastel {

REGISTER_COMPONENT(ProgramTour)

namespace {

constexpr double PAUSE = 0.15, LONGEST_TAP = 0.4, START_TIMEOUT = 60;
constexpr int TAPS_BETWEEN_CONTROLS = 3;  // in a game, for which the whole screen is one button

template <MenuPanel PANEL>
void OpenTab(SeededRandom&) {
    Screens::Instance().OpenMenu([] { Dialogs::Get<MenuUIBase>().Open(PANEL); });
}

void Play(const std::vector<StockLevel>& levels, SeededRandom& random) {
    GameScreen::Play(levels[size_t(random.NextInt(int32_t(levels.size())))], ContextOrigin::PRACTICE);
}

struct Stop {
    const char* name;
    void (*open)(SeededRandom& random);
};
// Visited in this order. Go divides the time by the number of entries, so a new one shortens the
// share of the others.
const Stop STOPS[] = {
    {"home", OpenTab<MenuPanel::PLAY>},
    {"shop", OpenTab<MenuPanel::SHOP>},
    {"collection", OpenTab<MenuPanel::COLLECTION>},
    {"club", OpenTab<MenuPanel::CLUB>},
    {"events", OpenTab<MenuPanel::EVENTS>},
    {"first lessons", [](SeededRandom& random) { Play(GetCatalogues().levels.tutorialLevels, random); }},
    {"level",
     [](SeededRandom& random) { Play(GetCatalogues().levels.officialLevels.At(1).easyLevels, random); }},
    {"tile editor", [](SeededRandom&) { Screens::Instance().OpenEditor(); }},
    {"object editor", [](SeededRandom&) { Screens::Instance().OpenRavuEditor(); }},
    {"race", [](SeededRandom& random) {
         OpenTab<MenuPanel::PLAY>(random);
         Dialogs::Get<MenuUIBase>().JoinQueue(QueueType::MAIN, false);
     }}};

// A path such as "Menu.Shop.Buy", from below the nearest canvas down to the object; nameless
// parents are left out. Controls with the same path share one count in presses.
std::string NameOf(const Object& object) {
    std::string name = object.name;
    for (const Object* parent = object.Parent(); parent && !parent->Get<Canvas>();
         parent = parent->Parent()) {
        if (!parent->name.empty()) name = parent->name + "." + name;
    }
    return name;
}

}

void ProgramTour::OnStart() {
    // atof gives 0 for text that isn't a number, so such text, like a negative time, means 60
    // seconds.
    const double seconds = std::atof(Application::ArgumentAfter("-tour").c_str());
    random = SeededRandom(std::atoi(Application::ArgumentAfter("-seed").c_str()));
    Run(Go(seconds > 0 ? seconds : 60));
}

Routine ProgramTour::Go(double seconds) {
    // One share more than there are stops, for the way to the first screen: 60 seconds and 10
    // stops make 60 / 11, about 5.5 seconds each.
    const double start = GetClock().realTime, share = seconds / double(std::size(STOPS) + 1);
    // The way to the first screen, with terms and questions.
    while (!Screens::Instance().CurrentScreen() && GetClock().realTime < start + START_TIMEOUT) {
        Routine look = Look(GetClock().realTime + PAUSE);
        co_await std::move(look);
    }
    // If the start took 70 of 60 seconds, one share is still left for the tour.
    const double end = std::max(start + seconds, GetClock().realTime + share);
    for (const Stop& stop : STOPS) {
        Log::Info("tour: " + std::string(stop.name));
        try {
            stop.open(random);
        } catch (...) {  // the others are still worth a visit
            Log::Error("unhandled exception on the way there: " + Log::CurrentException());
        }
        Routine look = Look(std::min(end, GetClock().realTime + share));
        co_await std::move(look);
    }
    Log::Info(
        "tour: ended after " + std::to_string(pressCount) + " presses on " + std::to_string(presses.size()) +
        " controls");
    Application::Current().Quit();
}

Routine ProgramTour::Look(double end) {
    for (int turn = 0; GetClock().realTime < end; ++turn) {
        // While a game runs, turn 0 of each four presses a control and the other three tap the
        // screen for a random time.
        const bool isGame = Context::Instance()->gameParams && turn % (TAPS_BETWEEN_CONTROLS + 1) != 0;
        Selectable* next = isGame ? nullptr : FindNext();
        Vector2 place(float(Display::Size().x) * 0.5f, float(Display::Size().y) * 0.3f);
        if (next) {
            CanBeTouched(*next, place);
            const std::string name = NameOf(*next->object);
            ++presses[name];
            ++pressCount;
            Log::Info("tour: " + name);
        }
        // Found out before the tap, which may close the page and destroy the control; next isn't
        // used after it.
        const bool isText = dynamic_cast<TextField*>(next);
        Routine tap = Tap(place, isGame ? random.NextFloat() * LONGEST_TAP : 0);
        co_await std::move(tap);
        if (isText) Input::Current().FeedText("Mira 12");
        co_await RealSeconds(PAUSE);
    }
}

Routine ProgramTour::Tap(Vector2 position, double seconds) {
    Input::Current().FeedTouch(0, TouchPhase::BEGAN, position);
    co_await RealSeconds(seconds);
    Input::Current().FeedTouch(0, TouchPhase::ENDED, position);
    co_await NextFrame();
}

// The touchable control with the fewest presses, or null if there is none.
Selectable* ProgramTour::FindNext() {
    std::vector<Selectable*> controls;
    for (const Ref<Canvas>& canvas : Interface::Current().Canvases()) canvas->object->CollectInTree(controls);
    Selectable* next = nullptr;
    int fewest = INT_MAX;
    // Begins anywhere, so that among equals it isn't always the first one.
    const size_t first = size_t(random.NextInt(int32_t(std::max<size_t>(controls.size(), 1))));
    // With three controls and first = 2 the order is 2, 0, 1. A tie keeps the one met first.
    for (size_t n = 0; n < controls.size(); ++n) {
        Selectable* control = controls[(first + n) % controls.size()];
        Vector2 place;
        if (!control->IsInteractable() || !CanBeTouched(*control, place)) continue;
        const auto found = presses.find(NameOf(*control->object));
        const int count = found == presses.end() ? 0 : found->second;
        if (count >= fewest) continue;
        next = control;
        fewest = count;
    }
    return next;
}

// What is hit at the centre may be a part of the control, such as its label, so being inside it is
// enough. place is set in either case.
bool ProgramTour::CanBeTouched(const Selectable& control, Vector2& place) {
    place = control.Area().OnScreen().Center();
    const Object* hit = Interface::Current().ElementAt(place);
    return hit && hit->IsInside(*control.object);
}

}
