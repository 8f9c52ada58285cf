// How the runners of a replay look, for pictures and trials. Nothing of it is kept.
#include <algorithm>

#include "engine/base/Random.h"
#include "src/client/session/Screens.h"
#include "src/features/debug/commands/Cosmetics.h"
#include "src/features/debug/commands/DebugCommands.h"
#include "src/features/match/GameScreen.h"
#include "src/features/replays/ReplayScreen.h"

namespace Brastel {

namespace {

// A skin and the trail that goes with it; DressAtRandom picks glider and hook skins apart from
// these.
struct Looks {
    const char* skin;
    const char* trail;
};

// What goes well together.
constexpr Looks LOOKS[] = {{"og_yellow", "fire"},  {"security_bot", "propulsion"},  {"parrot", "feathers"},
                           {"siren", "siren"},     {"green_spikes", "shadow_dust"}, {"monk", "fire_tail"},
                           {"red", "yellow_dots"}, {"og_white", "blue_neon"},       {"wizard", "twinkles"}};
// These hide too much of the character.
constexpr std::string_view UNWANTED_GLIDERS[] = {"umbrella", "jetpack"};

// Null while another screen is open, which is how the commands notice that there is no replay.
ReplayScreen* FindReplayScreen() { return dynamic_cast<ReplayScreen*>(Screens::Instance().CurrentScreen()); }

// With three ghosts the indices 0 to 2 are good. Without a replay the count is 0, so each index is
// refused. The ghost stays with the screen, so the pointer is for use at once.
ReplayGhost* FindGhost(int32_t index) {
    ReplayScreen* screen = FindReplayScreen();
    const int32_t count = screen ? int32_t(screen->Ghosts.size()) : 0;
    if (index >= 0 && index < count) return screen->Ghosts[size_t(index)].get();
    Log::Error("index should be between 0 and " + std::to_string(count - 1));
    return nullptr;
}

using IsKnownId = bool (*)(const std::string&);

// The id is checked before the ghost, and nothing is worn unless both are found. isKnown and wear
// are plain function pointers, so only lambdas without captures fit.
void AddDressing(
    LogConsole& console, const char* command, const char* description, const char* parameter,
    IsKnownId isKnown, void (*wear)(CharacterEntityView&, const std::string&)) {
    console.Add(
        command, description, {"ghostIndex", parameter}, [=](int32_t ghostIndex, const std::string& id) {
            if (!isKnown(id)) return;
            if (ReplayGhost* ghost = FindGhost(ghostIndex)) wear(*ghost->characterView, id);
        });
}

void SetGhostOffset(int32_t ghostIndex, float offset) {
    ReplayGhost* ghost = FindGhost(ghostIndex);
    if (!ghost) return;
    ghost->offset = offset;
    // FindGhost succeeded, so there is a replay screen. Seeking to the time it already shows
    // applies the new offset at once.
    ReplayScreen& screen = *FindReplayScreen();
    screen.Seek(screen.InterpolationTime);
}

// choices must not be empty, and must outlive the returned reference, which points into it.
template <class Record>
const std::string& AnyOf(const std::vector<Record>& choices) {
    return choices[size_t(Random::Int(0, int32_t(choices.size())))].id;
}

void DressAtRandom() {
    std::vector<CharacterEntityView*> characters;
    if (auto* own = GameScreen::Instance().game->object->GetInTree<CharacterEntityView>(true))
        characters.push_back(own);
    if (ReplayScreen* screen = FindReplayScreen()) {
        for (const auto& ghost : screen->Ghosts) characters.push_back(ghost->characterView.Get());
    }
    // A copy, so that the catalogue keeps the unwanted gliders.
    auto gliderSkins = GetCatalogues().gliderSkins;
    std::erase_if(gliderSkins, [](const auto& skin) {
        return std::ranges::find(UNWANTED_GLIDERS, skin.id) != std::end(UNWANTED_GLIDERS);
    });
    // Each look is taken from the end and removed, so no two characters share one. There are nine:
    // with ten characters the first nine are dressed and the tenth ends the command with an error.
    std::vector looks = Random::Shuffled(std::vector(std::begin(LOOKS), std::end(LOOKS)));
    for (CharacterEntityView* character : characters) {
        if (looks.empty())
            return Log::Error("there are no more looks than " + std::to_string(std::size(LOOKS)));
        character->SetSkin(looks.back().skin);
        character->SetGliderSkin(AnyOf(gliderSkins));
        character->SetHookSkin(AnyOf(GetCatalogues().hookSkins));
        character->SetTrail(looks.back().trail, "");
        looks.pop_back();
    }
}

}

void AddGhostCommands(LogConsole& console) {
    using View = CharacterEntityView;
    AddDressing(
        console, "ghostSkin", "Set the ghost skin", "skin", IsSkin,
        [](View& view, const std::string& id) { view.SetSkin(id); });
    AddDressing(
        console, "ghostGliderSkin", "Set the ghost glider skin", "gliderSkin", IsGliderSkin,
        [](View& view, const std::string& id) { view.SetGliderSkin(id); });
    AddDressing(
        console, "ghostHookSkin", "Set the ghost hook skin", "hookSkin", IsHookSkin,
        [](View& view, const std::string& id) { view.SetHookSkin(id); });
    // IsTrail has a second parameter, and its default doesn't make the function fit IsKnownId,
    // hence the lambda.
    AddDressing(
        console, "ghostTrail", "Set the ghost trail", "trail",
        [](const std::string& id) { return IsTrail(id); },
        [](View& view, const std::string& id) { view.SetTrail(id, ""); });
    console.Add("ghostOffset", "Set the ghost offset", {"ghostIndex", "offset"}, SetGhostOffset);
    console.Add("randomSkins", "Set random skins for player and ghosts", {}, DressAtRandom);
}

}
