/*
 * Lets two characters talk when their skins match a catalogue entry and they stand face to face.
 * CheckAll looks for such pairs once a second of real time and starts an Interact routine for a
 * match, which shows the texts in turn. Both share charactersInteracting: CheckInteraction enters
 * a pair there, which keeps it from being matched again, and Leave takes it out when the routine
 * ends.
 */
#include "src/client/render/character/SkinInteractionController.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "src/shared/records/Catalogues.h"

namespace Brastel {

REGISTER_COMPONENT(SkinInteractionController)

namespace {

std::string SkinOf(const InteractingCharacter& character) {
    // The view may be gone by the time Leave logs the end.
    return character.view ? character.view->Skin() : "?";
}

void Tell(const char* what, const InteractingCharacter& first, const InteractingCharacter& second) {
    Log::Info(std::string(what) + " interaction skinA=" + SkinOf(first) + " skinB=" + SkinOf(second));
}

}

void SkinInteractionController::Initialize() { Run(CheckAll()); }

void SkinInteractionController::ResetState() {
    // A stopped Interact doesn't reach its Leave, so the list has to be emptied here, or its
    // characters would stay barred from talking.
    StopRoutines();
    charactersInteracting.clear();
}

Routine SkinInteractionController::CheckAll() {
    while (true) {
        std::vector<InteractingCharacter> found = findCharacters();
        for (const InteractingCharacter& a : found) {
            // Each pair comes up in both orders; once the first has matched, the second is turned
            // away as already interacting.
            for (const InteractingCharacter& b : found) CheckInteraction(a, b);
        }
        co_await RealSeconds(1);
    }
}

void SkinInteractionController::CheckInteraction(
    const InteractingCharacter& a, const InteractingCharacter& b) {
    if (!a || !b || a.entity == b.entity || IsInteracting(a) || IsInteracting(b)) return;
    if (!AreInPosition(*a.entity, *b.entity)) return;
    const std::string &skinA = a.view->Skin(), &skinB = b.view->Skin();
    for (const SkinInteraction& interaction : GetCatalogues().skinInteractions) {
        bool fits = skinA == interaction.skinA && skinB == interaction.skinB;
        bool fitsReversed = skinB == interaction.skinA && skinA == interaction.skinB;
        if (!fits && !fitsReversed) continue;
        // Entered before the routine starts, so that later pairs of the same round can't claim
        // either character.
        charactersInteracting.push_back(a.entity);
        charactersInteracting.push_back(b.entity);
        // Whoever wears skinA goes first, since Interact gives the texts marked "A" to its first
        // character.
        Run(fits ? Interact(a, b, interaction) : Interact(b, a, interaction));
    }
}

bool SkinInteractionController::AreInPosition(const CharacterEntity& a, const CharacterEntity& b) {
    // With a at x = 2 and b at x = 5 this is 1, so a must have direction 1 and b -1.
    int32_t towards = a.pos.x < b.pos.x ? 1 : -1;
    if (a.direction != towards || b.direction != -towards) return false;
    float distance = std::abs(a.pos.x - b.pos.x);
    return distance >= MIN_X_DISTANCE && distance <= MAX_X_DISTANCE &&
           std::abs(a.pos.y - b.pos.y) <= MAX_Y_DISTANCE;
}

// Either of them may be gone after each wait.
Routine SkinInteractionController::Interact(
    InteractingCharacter first, InteractingCharacter second, SkinInteraction interaction) {
    // The routine holds its characters and the interaction by value, as the list they were found
    // in is replaced while it waits.
    auto areInPosition = [&] { return first && second && AreInPosition(*first.entity, *second.entity); };
    Tell("start", first, second);
    co_await RealSeconds(START_DELAY);
    if (!areInPosition()) co_return Leave(first, second, "cancelling");

    for (const SkinInteractionText& text : interaction.texts) {
        // Only their presence counts here: a talk that has begun goes on even if they turn or walk
        // apart.
        if (!first || !second) break;
        (text.skin == "A" ? first : second).view->ShowDialog(text.text, text.duration);
        co_await RealSeconds(text.duration + text.pause);
    }
    while (areInPosition()) co_await RealSeconds(1);
    Leave(first, second, "end");
}

bool SkinInteractionController::IsInteracting(const InteractingCharacter& character) const {
    return std::ranges::find(charactersInteracting, character.entity) != charactersInteracting.end();
}

void SkinInteractionController::Leave(
    const InteractingCharacter& first, const InteractingCharacter& second, const char* how) {
    for (const auto& entity : {first.entity, second.entity}) {
        auto found = std::ranges::find(charactersInteracting, entity);
        if (found != charactersInteracting.end()) charactersInteracting.erase(found);
    }
    Tell(how, first, second);
}

}
