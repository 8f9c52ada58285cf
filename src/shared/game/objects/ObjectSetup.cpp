// How an object of an object level becomes what its properties say.
#include <algorithm>
#include <cmath>

#include "engine/content/Content.h"
#include "engine/physics/Body.h"
#include "engine/physics/CircleCollider.h"
#include "engine/physics/EdgeCollider.h"
#include "engine/physics/PolygonCollider.h"
#include "engine/renderers/Renderer.h"
#include "src/shared/game/GameCollisionHandler.h"
#include "src/shared/game/PhysicsLayers.h"
#include "src/shared/game/objects/ObjectSetup.h"
#include "src/shared/graphics/GameMaterials.h"
#include "src/shared/graphics/GameTextureAnimator.h"

namespace Brastel {

using enum RavuPrefabPropertyId;

namespace {

// Farther out nothing of a level can be reached; clipping and physics have limits of their own.
constexpr float FARTHEST = 1e6f;

// Takes the reference itself, so the owner's Ref is null afterwards. The setup steps rely on that:
// a null Ref tells them to make the component anew. An empty Ref is fine.
template <class T>
void DestroyAndForget(Ref<T>& component) {
    if (component) component->Destroy();
    component = nullptr;
}

// Modes without a gradient, PATTERN among them, get the white texture and not null.
std::shared_ptr<Texture> GradientTexture(FillMode mode) {
    switch (mode) {
        case FillMode::LINEAR_GRADIENT:
            return Content::Current().Get<Texture>("gradients/linear");
        case FillMode::RADIAL_GRADIENT:
            return Content::Current().Get<Texture>("gradients/radial");
        default:
            return Texture::White();
    }
}

}

// Works from the stored data, so calling it again puts an object that has moved or been switched
// off back to its start. The depth comes from the caller, as the data has only x and y.
void Game::InitializeRavuObjectTransform(RavuObjectRef& object, float zPos) {
    if (!object.transform) return;
    const RavuObjectData& data = *object.objectData;
    object.transform->SetActive(true);
    object.transform->SetLocalPosition(Vector3(data.pos.x, data.pos.y, zPos));
    object.transform->SetLocalScale(Vector3(data.scale.x, data.scale.y, 1));
    object.transform->SetLocalEuler({0, 0, data.rotation});
}

Paths ObjectSetup::Outlines() const {
    Paths paths;
    VectorListsPtr stored = object.objectData->GetVectorListsProperty(PATHS, nullptr);
    if (!stored) return paths;
    for (const Path& path : *stored) {
        Path& usable = paths.emplace_back();
        // One bad point costs only itself: of four points with one at x = 2e6, three remain and
        // the outline is kept. With two such points only two remain, and the whole outline is
        // dropped below.
        std::ranges::copy_if(path, std::back_inserter(usable), [](Vector2 point) {
            return std::abs(point.x) <= FARTHEST && std::abs(point.y) <= FARTHEST;  // false for NaN
        });
        if (usable.size() < 3) paths.pop_back();
    }
    return paths;
}

void ObjectSetup::PlaceVisual() const {
    if (root.Children().empty()) return;
    const RavuPrefab& prefab = *object.prefab;
    Object& visual = *root.Children().front();
    // The scaled offset grows with the template's scale, the plain one doesn't. With an offset of
    // 1, a scale of 2 and a scaled offset of 0.5, x is 1 + 2 * 0.5 = 2.
    visual.SetLocalPosition(Vector3(
        prefab.offset.x + prefab.scale.x * prefab.scaledOffset.x,
        prefab.offset.y + prefab.scale.y * prefab.scaledOffset.y, 0));
    visual.SetLocalScale(Vector3(prefab.scale.x, prefab.scale.y, 1));
    visual.SetLocalEuler({0, 0, prefab.rotation});
}

void ObjectSetup::SetUpFill(Renderer& renderer) const {
    renderer.SetMaterial(GetMaterial(Enum<BlendMode>(BLENDING)));
    auto fillMode = Enum<FillMode>(FILL_MODE);
    std::shared_ptr<Texture> texture = Texture::White();
    const TextureList* pictures = nullptr;
    // Stays null in all other modes, which then use white as their colour texture.
    if (fillMode == FillMode::PATTERN) pictures = &game.GetRavuPatternTextures(Int(PATTERN));
    if (pictures && pictures->size() > 1) {
        if (!object.textureAnimator) {
            object.textureAnimator = renderer.GetObject().GetOrAdd<GameTextureAnimator>();
        }
        object.textureAnimator->Initialize(&renderer, *pictures, Float(PATTERN_ANIMATION_SPEED));
        // Starts from the animator's present picture, so the texture set below agrees with it.
        texture = object.textureAnimator->CurrentTexture();
    } else {
        // The fill may have been an animated pattern before. The animator holds this renderer and
        // has to go once there is nothing to animate. An empty list of pictures leaves the texture
        // white.
        DestroyAndForget(object.textureAnimator);
        if (pictures && !pictures->empty()) texture = pictures->front();
    }
    renderer.SetColorTexture(std::move(texture));
    renderer.SetGradientTexture(GradientTexture(fillMode));
    renderer.SetGradientColor(Color(SECONDARY_COLOR));
}

// Shares the blending of the fill but neither its pattern nor its gradient: white textures and a
// clear gradient colour take their place.
void ObjectSetup::SetUpBorder(Renderer& renderer) const {
    renderer.SetMaterial(GetMaterial(Enum<BlendMode>(BLENDING)));
    renderer.SetColorTexture(Texture::White());
    renderer.SetGradientTexture(Texture::White());
    renderer.SetGradientColor(Color::Clear());
}

// --- Physics ----------------------------------------------------------------------------------------------

void ObjectSetup::SetUpBody() const {
    PhysicsType type = GetPhysicsType();
    // STATIC and NONE do without a body.
    bool hasBody =
        type == PhysicsType::KINEMATIC || type == PhysicsType::DYNAMIC || type == PhysicsType::TRIGGER;
    bool isDynamic = type == PhysicsType::DYNAMIC;
    // Without a body there is no collision handler either, even where COLLISION_DETECTOR is set.
    bool reports = hasBody && Bool(COLLISION_DETECTOR);
    if (hasBody) {
        if (!object.body) object.body = root.GetOrAdd<Body>();
        object.body->SetDynamic(isDynamic);
        object.body->SetFullKinematicContacts(!isDynamic && reports);
    } else {
        DestroyAndForget(object.body);
    }
    SetUpCollisionHandler(reports);

    // Parts read this layer of their parent in IsOpen, so a group has to be set up before its
    // parts.
    root.SetPhysicsLayer(IsOpen() ? IGNORE_CHARACTER_LAYER : DEFAULT_LAYER);
    if (type == PhysicsType::NONE) {
        root.tag = "Untagged";
    } else if (object.prefab->info->type == RavuPrefabType::FLOATING_ZONE) {
        root.tag = "FloatingZone";
    } else {
        // The tag selects the reactions in ObjectKinds::Touches, so KILLER makes any kind deadly
        // that gets this far. A floating zone keeps its own tag even with KILLER set. No reaction
        // there has the tag "Untagged".
        root.tag = Bool(KILLER) ? "Killer" : "Untagged";
    }

    // The list holds each dynamic object once, however often this runs. It stores addresses, so an
    // object must not move in memory while it is listed.
    auto found = std::ranges::find(game.dynamicObjects, &object);
    if (isDynamic && found == game.dynamicObjects.end()) game.dynamicObjects.push_back(&object);
    if (!isDynamic && found != game.dynamicObjects.end()) game.dynamicObjects.erase(found);
}

// By itself, or as a part of a group through which the character passes. Areas in it still notice them.
bool ObjectSetup::IsOpen() const {
    const PhysicsType type = GetPhysicsType();
    const bool isArea = type == PhysicsType::TRIGGER && object.prefab->info->type != RavuPrefabType::GROUP;
    // The root needs a parent here. An area skips this line and goes by its own
    // COLLIDE_WITH_PLAYER alone.
    if (!isArea && root.Parent()->PhysicsLayer() == IGNORE_CHARACTER_LAYER) return true;
    return type != PhysicsType::NONE && !Bool(COLLIDE_WITH_PLAYER);
}

void ObjectSetup::SetUpCollisionHandler(bool reports) const {
    if (!reports) {
        DestroyAndForget(object.collisionHandler);
    } else if (!object.collisionHandler) {
        object.collisionHandler = root.Add<GameCollisionHandler>();
        object.collisionHandler->Initialize(game, object);
    }
}

// Keeps the colliders when they are of that kind and number, else makes new ones.
template <class T>
void ObjectSetup::FitColliders(size_t count) const {
    std::vector<Ref<Collider>>& colliders = object.colliders;
    // For a count of 0 an empty list fits, as all_of is true for no elements. Any colliders left
    // over don't fit and are destroyed, which is how FitColliders<Collider>(0) removes them.
    bool fit = colliders.size() == count && std::ranges::all_of(colliders, [](const Ref<Collider>& collider) {
                   return dynamic_cast<T*>(collider.Get()) != nullptr;
               });
    if (fit) return;
    for (Ref<Collider>& collider : colliders) DestroyAndForget(collider);
    colliders.clear();
    for (size_t n = 0; n < count; ++n) colliders.push_back(root.Add<T>());
}

// By itself, or with the group that it is a part of.
bool ObjectSetup::Falls() const {
    // A body of its own comes first: a kinematic part of a dynamic group doesn't fall.
    const Body* body = object.body ? object.body.Get() : root.Parent()->GetInParents<Body>();
    return body && body->IsDynamic();
}

void ObjectSetup::SetUpColliders(ColliderType type, float radius, const Paths& paths, float unseen) const {
    PhysicsType physicsType = GetPhysicsType();
    // Circles need no outline, the other shapes do.
    if (physicsType == PhysicsType::NONE || (type != ColliderType::CIRCLE && paths.empty())) {
        type = ColliderType::NONE;
    }
    // Edges have no mass, and pass through each other.
    if (type == ColliderType::EDGE && Falls()) type = ColliderType::POLYGON;
    switch (type) {
        case ColliderType::NONE:
            FitColliders<Collider>(0);
            return;
        case ColliderType::CIRCLE:
            FitColliders<CircleCollider>(1);
            // The cast holds because FitColliders has just ensured one collider of this type.
            static_cast<CircleCollider&>(*object.colliders[0]).SetRadius(radius);
            break;
        case ColliderType::POLYGON:
            FitColliders<PolygonCollider>(1);
            static_cast<PolygonCollider&>(*object.colliders[0]).SetPaths(paths, Falls() ? unseen : 0);
            break;
        case ColliderType::EDGE:
            // Each outline gets an edge collider of its own, while a single polygon collider takes
            // all of them together.
            FitColliders<EdgeCollider>(paths.size());
            for (size_t n = 0; n < paths.size(); ++n) {
                static_cast<EdgeCollider&>(*object.colliders[n]).SetPoints(paths[n]);
            }
            break;
    }
    float friction = Float(FRICTION);
    for (const Ref<Collider>& collider : object.colliders) {
        collider->SetTrigger(physicsType == PhysicsType::TRIGGER);
        collider->SetFriction(friction);
    }
}

}
