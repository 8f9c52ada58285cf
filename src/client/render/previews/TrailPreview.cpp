/*
 * Flies up to four characters side by side to show their trails, each on a sine wave of its own.
 * Initialize makes the stage and the characters; Update then moves them, turns them along their
 * way, renders them and starts their trails. Last, it places the camera, and the hanging widget if
 * there is one, by the numbers of the first and the last flight.
 */
#include "src/client/render/previews/TrailPreview.h"

#include <algorithm>
#include <cmath>

#include "engine/widgets/Rectangle.h"
#include "src/shared/core/VectorExtensions.h"
#include "src/shared/game/entities/CharacterEntity.h"

namespace Brastel {

REGISTER_COMPONENT(TrailPreview)

namespace {

constexpr float SPEED = 15;     // units a second
constexpr float MARGIN = 1.2f;  // from the middle of a character to the edge of the picture

// The way of one character: behind the first, above the middle, and its wave.
struct Flight {
    float offsetX, offsetY, period, amplitude;
};
// The entry for n characters stands at index n - 1 and needs at least n flights. The camera's
// offset counts from the first character.
struct TrailPreviewSettings {
    std::vector<Flight> flights;
    float cameraOffset;
};

// By the number of characters.
const TrailPreviewSettings SETTINGS[] = {
    {{{0, 0, 4, 0.5f}}, -2},
    {{{0, 0.1f, 3.8f, 0.6f}, {-3, -0.4f, 4.4f, 0.5f}}, -3},
    {{{0, 0.1f, 5.5f, 0.7f}, {-3.5f, -0.4f, 3.8f, 0.6f}, {-6.5f, 0.7f, 4.4f, 0.5f}}, -4},
    {{{0, 1.2f, 5.5f, 0.4f}, {-2.3f, -1, 3.8f, 0.4f}, {-4.2f, 1.2f, 4.4f, 0.4f}, {-6.5f, -1, 5, 0.4f}}, -4}};

}

void TrailPreview::Initialize(
    const std::string& skin, const std::string& trail, const std::string& secondaryTrail) {
    // The first argument is spelled out as a vector so that the call goes to the other overload.
    Initialize(std::vector{skin}, {trail}, {secondaryTrail});
}

void TrailPreview::Initialize(
    const std::vector<std::string>& skins, const std::vector<std::string>& trails,
    const std::vector<std::string>& secondaryTrails) {
    ResetState();
    stage = &PreviewStage::Make(*stageTemplate, *cameraView);
    // Skins beyond the four settings are dropped. There must be a trail for each skin that is
    // shown; the secondary trails may be empty, but otherwise need as many.
    for (size_t n = 0; n < std::min(skins.size(), std::size(SETTINGS)); ++n) {
        characters.push_back(&stage->Add(skins[n]));
        characters.back()->SetTrail(trails[n], secondaryTrails.empty() ? "" : secondaryTrails[n]);
    }
}

void TrailPreview::SetGliderSkin(const std::string& gliderSkin) {
    // Needs a character, so Initialize has to come first with at least one skin.
    characters.front()->SetGliderSkin(gliderSkin);
}

void TrailPreview::ResetState() {
    if (stage) stage->object->Destroy();
    stage = nullptr;
    characters.clear();
    posX = 0;
    startTime = GetClock().time;
}

void TrailPreview::Update() {
    // Also keeps the index below from going under 0.
    if (characters.empty()) return;
    const TrailPreviewSettings& settings = SETTINGS[characters.size() - 1];
    posX += GetClock().deltaTime * SPEED;
    const float time = float(GetClock().time - startTime);
    for (size_t n = 0; n < characters.size(); ++n) {
        const Flight& flight = settings.flights[n];
        CharacterEntityView& view = *characters[n];
        auto& character = *view.Get<CharacterEntity>();
        const Vector2 before = character.pos;
        character.velocity = {SPEED, 0};
        stage->MoveTo(
            character,
            {flight.offsetX + posX, flight.offsetY + flight.amplitude * std::sin(flight.period * time)});
        // Turned along the way it really went in this frame, so the old place has to be read
        // before MoveTo.
        character.spriteRotation = SignedAngle({1, 0}, character.pos - before);
        view.Render();
        if (view.glider && view.glider->State() == GliderState::CLOSED) view.glider->OpenImmediate();
        // A trail is started once; while it emits, it is left alone.
        if (!view.trail || view.trail->Emitting()) continue;
        view.trail->SetBurstPreview(true);
        view.trail->StartTrail();
    }
    const Flight &first = settings.flights[0], &last = settings.flights[characters.size() - 1];
    float cameraOffset = first.offsetX + settings.cameraOffset + shift;
    float halfHeight = orthographicSize;
    // Where they don't fit side by side, the camera goes back and looks at the middle of the row.
    const Vector2 area = Rectangle::Of(*object)->Size();
    // Half the length of the row and a margin. Two characters, at 0 and -3, need 1.5 + 1.2 = 2.7.
    // In a square area with a half height of 2 they don't fit, so it becomes 2.7 and the camera
    // looks at -1.5.
    const float needed = (first.offsetX - last.offsetX) / 2 + MARGIN;
    if (characters.size() > 1 && area.x > 0 && needed > halfHeight * area.x / area.y) {
        cameraOffset = (first.offsetX + last.offsetX) / 2;
        halfHeight = needed * area.y / area.x;
    }
    stage->LookAt(posX + cameraOffset, halfHeight);
    if (!hanging) return;
    // Size of one world unit in the area: a height of 200 and a half height of 2 give 50.
    const float unit = area.y / (2 * halfHeight);
    const float height = first.offsetY + first.amplitude * std::sin(first.period * time);
    // Measured from the middle of the picture: with the first character at 0 and the camera at -2,
    // it hangs 2 units to the right, which is 100 at 50 a unit. posX cancels out, as both move
    // with it.
    hanging->SetPosition(Vector2(first.offsetX - cameraOffset, height) * unit);
    // The widget has its natural size where a world unit takes 100; at 50 it is half as large.
    hanging->object->SetLocalScale(Vector3(unit / 100, unit / 100, 1));
}

}
