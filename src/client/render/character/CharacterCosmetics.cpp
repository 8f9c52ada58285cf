// What a character wears: loading it, putting it on, and taking it off again.
#include "src/client/render/character/CharacterEntityView.h"

namespace Brastel {

namespace {

constexpr std::string_view SKINS = "prefabs/skins/", TRAILS = "prefabs/trails/",
                           GLIDERS = "prefabs/gliderSkins/", HOOKS = "prefabs/hookSkins/";
const std::string DEFAULT = "default";

void CollectBody(Object& part, std::vector<Ref<SpriteRenderer>>& found) {
    // The names must match exactly. A part without a sprite is passed over, but its children are
    // still searched.
    auto* sprite = part.name == "body" || part.name == "eyes" ? part.Get<SpriteRenderer>() : nullptr;
    if (sprite) found.emplace_back(sprite);
    for (Object* child : part.Children()) CollectBody(*child, found);
}

template <class T>
void TakeOff(Ref<T>& worn) {
    if (worn) worn->object->Destroy();
    worn = nullptr;
}

}

// Null when the content has something else there, as ids come from other players too.
template <class T>
T* CharacterEntityView::Attach(const std::shared_ptr<Template>& cosmetic, const Ref<Object>& place) {
    // The type is checked on the template, before anything is made, so a refused cosmetic leaves
    // no object behind.
    if (!cosmetic || !place || !cosmetic->Source().Get<T>()) return nullptr;
    Object* worn = cosmetic->Instantiate(*place);
    // The new renderers know nothing of the layer or the ghost look that the character got
    // earlier, so both are applied here.
    worn->SetRenderLayerInTree(layer);
    UpdateSpriteRenderers(*worn);
    return worn->Get<T>();
}

template <class T>
void CharacterEntityView::Wear(
    AssetHandle<Template>& slot, std::string_view kind, const std::string& id, Ref<Object> place,
    std::function<void(T&, const std::string&)> use) {
    // The callback may run after Wear has returned, so it holds copies of its arguments. The slot
    // is captured by reference and must be a member of this view, not a local.
    slot.Load(std::string(kind) + id, [=, this, &slot](std::shared_ptr<Template> cosmetic) {
        if (T* worn = Attach<T>(cosmetic, place)) return use(*worn, id);
        // An unusable cosmetic is replaced by the default one. If that fails too, nothing is worn,
        // and the check keeps it from being asked for without end.
        if (id != DEFAULT) Wear<T>(slot, kind, DEFAULT, place, use);
    });
}

void CharacterEntityView::SetSkin(const std::string& id) {
    // The old skin goes before the new one is there. Until then character is null, which is why
    // the rest of the view tests it.
    TakeOff(character);
    Wear<Character>(
        skinHandle, SKINS, id, characterTransform, [this](Character& worn, const std::string& loaded) {
            character = &worn;
            // Gives the skin its view first, since that decides about ghost and sound.
            worn.Initialize(*this);
            worn.ResetState();
            // The id that was really loaded: after a fallback it is the default one, so the skin
            // gets no medal effect meant for the one asked for.
            skin = loaded;
            // The old entries belong to the skin that was taken off; Fade should reach the new
            // one.
            bodyParts.clear();
            CollectBody(*worn.object, bodyParts);
            UpdateSkinEffects();
        });
}

void CharacterEntityView::SetTrail(const std::string& trailId, const std::string& secondaryTrailId) {
    secondaryTrailHandle.Unload();  // one that is still on its way belongs to the trail that goes
    TakeOff(trail);
    // It hangs on the first trail's object and goes with it, so forgetting it is enough.
    secondaryTrail = nullptr;
    auto use = [=, this](Trail& worn, const std::string& loaded) {
        trail = &worn;
        ClearTrail();
        // When the first trail fell back to the default, the ids differ and the second is left
        // out: the two belong together.
        if (!secondaryTrailId.empty() && loaded == trailId) AddSecondaryTrail(secondaryTrailId);
    };
    Wear<Trail>(trailHandle, TRAILS, trailId, trailTransform, use);
}

void CharacterEntityView::AddSecondaryTrail(const std::string& id) {
    secondaryTrailHandle.Load(std::string(TRAILS) + id, [this](std::shared_ptr<Template> cosmetic) {
        // The first trail is there: this load starts once it is worn, and SetTrail unloads this
        // slot before taking it off.
        Trail* added = Attach<Trail>(cosmetic, trail->object);
        if (!added) return;
        secondaryTrail = added;
        std::vector<Renderer*> renderers;
        added->object->CollectInTree(renderers, true);
        for (Renderer* renderer : renderers) renderer->SetOrder(renderer->Order() - 1);  // behind the first
        trail->TakeParts();
        ClearTrail();
    });
}

void CharacterEntityView::SetGliderSkin(const std::string& id) {
    TakeOff(glider);
    Wear<Glider>(gliderHandle, GLIDERS, id, gliderTransform, [this](Glider& worn, const std::string&) {
        glider = &worn;
        worn.ResetState();
    });
}

void CharacterEntityView::SetHookSkin(const std::string& id) {
    TakeOff(hook);
    Wear<Hook>(hookHandle, HOOKS, id, hookTransform, [this](Hook& worn, const std::string&) {
        hook = &worn;
        worn.ResetState();
    });
}

void CharacterEntityView::OnDestroy() {
    // A load that finished later would call back into a view that is gone.
    for (AssetHandle<Template>* slot :
         {&skinHandle, &trailHandle, &secondaryTrailHandle, &hookHandle, &gliderHandle}) {
        slot->Unload();
    }
}

}
