/*
 * Pictures and texts are set up from their entity once in Initialize and again whenever editor
 * info is shown, since editing may have changed them. In between, Render takes over the colour
 * alone.
 */
#include "src/client/render/entities/DisplayViews.h"

#include "src/shared/graphics/GameMaterials.h"
#include "src/shared/graphics/GameSprite.h"
#include "src/shared/graphics/LayerNames.h"

namespace Brastel {

REGISTER_COMPONENT(SpriteEntityView)
REGISTER_COMPONENT(TextEntityView)

// --- Sprite

void SpriteEntityView::Initialize() {
    // The base sets the colour through the entity's gameSprite, which therefore has to exist by
    // now.
    EntityView::Initialize();
    UpdateFlip();
    if (HasOwnLayer(*entity)) SetLayer(*entity->gameSprite->spriteRenderer, *entity);
}

void SpriteEntityView::Render() {
    // A static colour stays as Initialize or an editor set it, which saves the work in each frame.
    if (!entity->isStaticColor) UpdateColor();
}

void SpriteEntityView::ShowEditorInfo() {
    // Comes before the base, whose UpdateColor then colours the sprite that is current.
    entity->UpdateSprite();
    EntityView::ShowEditorInfo();
    UpdateFlip();
    if (!entity->ravuObject) SetLayer(*entity->gameSprite->spriteRenderer, *entity);
}

void SpriteEntityView::UpdateColor() {
    SpriteRenderer& renderer = *entity->gameSprite->spriteRenderer;
    renderer.SetColor(entity->color);
    renderer.SetMaterial(GetMaterial(entity->blendMode));
}

void SpriteEntityView::UpdateFlip() {
    flipTransform->SetLocalScale(Vector3(entity->flipX ? -1.0f : 1.0f, entity->flipY ? -1.0f : 1.0f, 1));
}

// --- Text

void TextEntityView::Initialize() {
    EntityView::Initialize();
    UpdateText();
    if (HasOwnLayer(*entity)) SetLayer(*label, *entity);
}

void TextEntityView::Render() {
    if (!entity->isStaticColor) UpdateColor();
}

void TextEntityView::ShowEditorInfo() {
    EntityView::ShowEditorInfo();
    UpdateText();
    if (!entity->ravuObject) SetLayer(*label, *entity);
    areaTransform->SetActive(true);
    // Scaled to the same width and height that UpdateText gives the label's box.
    areaTransform->SetLocalScale(Vector3(entity->width, entity->height, 1));
}

void TextEntityView::UpdateText() {
    label->SetBoxSize({entity->width, entity->height});
    label->SetText(entity->text);
    label->SetFontSize(entity->fontSize * UNITS_PER_POINT);
}

}
