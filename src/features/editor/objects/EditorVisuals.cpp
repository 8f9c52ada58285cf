/*
 * Gives objects the look they have only while they are edited, and takes it away again.
 * ShowEditorInfo and HideEditorInfo choose by prefab type: some objects have renderers switched
 * on, some stop spinning, and texts, areas and particle systems get a mark, a child object that
 * FindMark makes when needed and RemoveMark destroys. The versions that take a record look up its
 * running object in the tree first. Objects with an entity also pass the call on to their view.
 */
#include "src/features/editor/objects/EditorVisuals.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "engine/renderers/MeshRenderer.h"
#include "engine/renderers/ParticleSystem.h"
#include "engine/renderers/SpriteRenderer.h"
#include "src/client/animation/FreeMotions.h"
#include "src/features/editor/objects/ObjectSelection.h"
#include "src/features/editor/objects/ObjectTree.h"
#include "src/features/editor/objects/RavuEditorScreen.h"
#include "src/shared/game/IEntityView.h"
#include "src/shared/game/entities/Switches.h"
#include "src/shared/game/objects/RavuObjectRef.h"
#include "src/shared/graphics/GameMeshCreator.h"
#include "src/shared/graphics/LayerNames.h"

namespace Brastel {

using enum RavuPrefabPropertyId;

namespace {

// The object that holds a mark.
constexpr std::string_view MARK = "EditorMark";

// Switches the object that holds each renderer, not the renderer itself. Empty references are
// skipped.
void ShowRenderers(const RavuObjectRef& object, bool value) {
    for (const Ref<Renderer>& renderer : object.renderers) {
        if (renderer) renderer->object->SetActive(value);
    }
}

void ColorSprites(const RavuObjectRef& object, Color color) {
    for (const Ref<Renderer>& renderer : object.renderers) {
        if (auto* sprite = dynamic_cast<SpriteRenderer*>(renderer.Get())) sprite->SetColor(color);
    }
}

void Spin(const RavuObjectRef& object, bool value) {
    std::vector<AnimateRotation*> motions;
    object.transform->CollectInTree(motions, true);
    for (AnimateRotation* motion : motions) motion->SetEnabled(value);
}

// Texts have their box around their letters; the other marks lie on the object itself.
Object& MarkParentOf(const RavuObjectRef& object) {
    // A text must have its first child by now, as front() has no answer for an empty list.
    const bool isText = object.prefab->info->type == RavuPrefabType::TEXT;
    return isText ? *object.transform->Children().front() : *object.transform;
}

ParticleSystem* ParticlesOf(const RavuObjectRef& object) {
    return object.transform->GetInTree<ParticleSystem>(true);
}

}

// Marks exist only while they are seen: a level that is played has none, and its bounds don't count them.
template <class T>
T& EditorVisuals::FindMark(RavuObjectRef& object, std::string_view address) {
    Object& parent = MarkParentOf(object);
    if (Object* known = parent.FindChild(MARK)) {
        // Whoever sets an object up takes its first child for what the template has drawn.
        known->SetLocalPosition(Vector3{});
        known->SetLocalScale(Vector3{1, 1, 1});
        known->SetLocalEuler({});
        return *known->Get<T>();
    }
    Object* mark = Content::Current().Get<Template>(address)->Instantiate(parent);
    // FindChild goes by this name, here and in RemoveMark, so it keeps an object from getting a
    // second mark.
    mark->name = MARK;
    T& renderer = *mark->Get<T>();
    // Without a layer the mark keeps the sorting layer of its template.
    if (const auto layer = editor.LevelData->GetRavuLayer(object.objectData->layerId)) {
        renderer.SetSortingLayer(SortingLayer::Named(GetLayerName(layer->sortingLayer)));
    }
    editor.tree->AddRendererReferences(object, {Ref<Renderer>(&renderer)});
    // The object may have been selected before its mark was made, and the new renderer would then
    // lack the tint.
    if (editor.selection->Selection.Has(object.id)) SetTint(&object, true);
    return renderer;
}

void EditorVisuals::RemoveMark(RavuObjectRef& object) {
    Object* mark = MarkParentOf(object).FindChild(MARK);
    if (!mark) return;
    mark->Destroy();
    // FindMark added the mark's renderer to the references of the object, so they have to be
    // dropped along with it.
    editor.tree->ForgetRenderers(object.id);
}

// --- One object -------------------------------------------------------------------------------------------

void EditorVisuals::ShowEditorInfo(RavuObjectRef& object, bool create) {
    if (!object.transform) return;
    const LevelData& level = *editor.LevelData;
    switch (object.prefab->info->type) {
        using enum RavuPrefabType;
        case SPAWN:
            ShowRenderers(object, true);
            break;
        case POINT:
            ShowRenderers(object, true);
            // The colour is read again on each call, so calling this after an edit also refreshes
            // a mark that is already shown.
            ColorSprites(object, object.GetColorProperty(EDITOR_COLOR, level));
            break;
        case KILLER:
            Spin(object, false);
            break;
        case DOOR:
            // The door has no mark of its own. The buttons that are linked to it are shown anew,
            // as their links depend on it.
            ShowLinksTo(object.id);
            break;
        case TEXT:
            FindMark<SpriteRenderer>(object, "prefabs/editor/text_frame")
                .SetSize({object.GetFloatProperty(WIDTH, level), object.GetFloatProperty(HEIGHT, level)});
            break;
        case AREA:
            ShowArea(object);
            break;
        case PARTICLE_SYSTEM: {
            FindMark<SpriteRenderer>(object, "prefabs/editor/particles_mark");
            ParticleSystem* particles = ParticlesOf(object);
            // Only for a new object: a refresh after an edit must not start the effect again.
            if (create && particles && object.GetBoolProperty(AUTOPLAY, level)) particles->Play();
            break;
        }
        default:
            break;
    }
    if (!object.entity) return;
    // Comes before the next line, so that a view made here can show its editor info at once.
    if (create) editor.gameRenderer->AddEntityView(*object.entity);
    if (object.entityView) object.entityView->ShowEditorInfo();
}

// Undoes what ShowEditorInfo did, type by type. A type that gets a mark or a switch there needs
// its counterpart here, or the editor's look stays on in play.
void EditorVisuals::HideEditorInfo(RavuObjectRef& object) {
    if (!object.transform) return;
    switch (object.prefab->info->type) {
        using enum RavuPrefabType;
        case SPAWN:
        case POINT:
            ShowRenderers(object, false);
            break;
        case KILLER:
            Spin(object, true);
            break;
        case TEXT:
        case AREA:
        case PARTICLE_SYSTEM:
            RemoveMark(object);
            break;
        default:
            break;
    }
    if (object.entityView) object.entityView->HideEditorInfo();
}

void EditorVisuals::ShowArea(RavuObjectRef& object) {
    const VectorListsPtr paths = object.objectData->GetVectorListsProperty(PATHS, nullptr);
    // Tested before FindMark, so an area without paths gets no mark.
    if (!paths) return;
    auto& area = FindMark<MeshRenderer>(object, "prefabs/editor/area");
    // A new mesh is built on each call. The creator fills a border too, but only the area itself
    // is handed to the mark.
    auto mesh = std::make_shared<Mesh>();
    Mesh border;
    GameMeshCreator::CreateMeshesFromPaths(
        *paths, object.GetColorProperty(EDITOR_COLOR, *editor.LevelData), Color::Clear(), {}, 0, {}, *mesh,
        border);
    area.SetMesh(mesh);
}

void EditorVisuals::ShowLinksTo(int32_t doorId) {
    for (RavuObjectRef* button : editor.game->GetRavuObjectsWithPrefabType(RavuPrefabType::BUTTON)) {
        const auto* entity = dynamic_cast<const ButtonEntity*>(button->entity.Get());
        // This can't run in circles, since only buttons are passed on and their case doesn't lead
        // back here. With create false, no second view is added for them.
        if (entity && std::ranges::count(*entity->linkedObjectIds, doorId)) ShowEditorInfo(*button, false);
    }
}

RavuObjectRef* EditorVisuals::FindOrTell(const RavuObjectData& objectData) const {
    // An object in the level is expected to be running. If it isn't, this is logged and the
    // callers do nothing.
    if (RavuObjectRef* found = editor.tree->FindRunning(objectData.id)) return found;
    Log::Error(
        "object without object ref id=" + std::to_string(objectData.id) +
        " prefab=" + std::to_string(objectData.prefabId));
    return nullptr;
}

void EditorVisuals::ShowEditorInfo(const RavuObjectData& objectData, bool create) {
    if (RavuObjectRef* found = FindOrTell(objectData)) ShowEditorInfo(*found, create);
}

void EditorVisuals::HideEditorInfo(const RavuObjectData& objectData) {
    if (RavuObjectRef* found = FindOrTell(objectData)) HideEditorInfo(*found);
}

// --- Several ----------------------------------------------------------------------------------------------

void EditorVisuals::ShowEditorInfo() {
    // These objects were there before, so create is false: no views are added and no particles
    // start.
    for (const auto& [id, object] : editor.LevelData->objects) ShowEditorInfo(*object, false);
}

void EditorVisuals::HideEditorInfo() {
    for (const auto& [id, object] : editor.LevelData->objects) HideEditorInfo(*object);
}

void EditorVisuals::ShowEditorInfoRecursive(int32_t objectId, bool create) {
    RavuObjectRef* running = editor.tree->FindRunning(objectId);
    // Ends this branch without a log entry, unlike the versions that go through FindOrTell.
    if (!running) return;
    ShowEditorInfo(*running, create);
    for (int32_t childId : running->objectData->childrenIds) ShowEditorInfoRecursive(childId, create);
}

template <class Call>
void EditorVisuals::ForSelectedParticles(Call&& call) {
    const OrderedSet<int32_t>& selection = editor.selection->Selection;
    for (const auto& object : editor.tree->Collect(std::vector(selection.begin(), selection.end()))) {
        RavuObjectRef* running = editor.tree->FindRunning(object->id);
        // The selection can hold objects of other types, and objects that aren't running. Both are
        // passed over.
        if (!running || running->prefab->info->type != RavuPrefabType::PARTICLE_SYSTEM) continue;
        if (ParticleSystem* particles = ParticlesOf(*running)) call(*particles);
    }
}

void EditorVisuals::PlayParticleSystem() {
    ForSelectedParticles([](ParticleSystem& particles) { particles.Play(); });
}

void EditorVisuals::StopParticleSystem() {
    ForSelectedParticles([](ParticleSystem& particles) { particles.StopAndClear(); });
}

}
