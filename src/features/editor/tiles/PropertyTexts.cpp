/*
 * Turns property names and values into rich text, and fills labels and images with them. Objects
 * and scripts are looked up by id in the current editor screen on each call, so a deleted one
 * shows up as missing the next time it is drawn. The functions that fill a label set its colour on
 * every path, because the label may still have the colour of an earlier value.
 */
#include "src/features/editor/tiles/PropertyTexts.h"

#include "engine/content/Content.h"
#include "engine/data/NumberText.h"
#include "src/features/editor/StoredNames.h"
#include "src/features/editor/tiles/EditorScreen.h"
#include "src/shared/core/Colors.h"
#include "src/shared/graphics/GameSprite.h"
#include "src/shared/texts/ValueText.h"

namespace Brastel::PropertyTexts {

namespace {

// For an empty value, unlike MIXED, which is for values that differ.
constexpr std::string_view NOTHING = "--";

std::string Colored(std::string_view text, std::string_view color) {
    return "<color=" + std::string(color) + ">" + std::string(text) + "</color>";
}
// Something that the level doesn't have any more.
std::string Missing(std::string_view text) { return Colored(text, ToText(GetColors().inputErrorColor)); }

void ShowQuiet(Label& label, std::string_view text) {
    label.SetText(text);
    label.SetColor(GetColors().secondaryTextColor);
}

}

std::string Title(std::string_view name, bool optional) {
    std::string title = StoredNames::Property(name);
    if (optional) {
        title += "<br><size=75%><color=#B194FF>" + Localization::Get("optional") + "</color></size>";
    }
    return title;
}

std::string Number(float value) { return FormatNumber(value, "0.###"); }

std::string Links(const std::vector<int32_t>& entityIds) {
    const std::string quiet = ToText(GetColors().secondaryTextColor);
    std::string text;
    for (int32_t id : entityIds) {
        // Goes before each line but the first, so the text has no trailing line break.
        if (!text.empty()) text += "\n";
        const Entity* entity = EditorScreen::Current().game->GetEntityWithId(id);
        // The two reserved ids are tested before the result of the lookup counts, so they aren't
        // reported as missing.
        if (id == GameScriptAction::LINK_ENTERING_ENTITY) {
            text += Colored(Localization::Get("entering_object"), quiet);
        } else if (id == GameScriptAction::LINK_SCRIPTED_ENTITY) {
            text += Colored(Localization::Get("scripted_object"), quiet);
        } else {
            text += entity ? entity->GetName() : Missing(Localization::Get("missing_object", id));
        }
    }
    return text;
}

void ShowLinks(Label& label, const std::vector<int32_t>& entityIds) {
    if (entityIds.empty()) return ShowQuiet(label, NOTHING);
    label.SetText(Links(entityIds));
    // The colour for plain names; lines that Links wrapped in colour tags keep their own.
    label.SetColor(GetColors().entityLinkColor);
}

void ShowScript(Label& label, const std::string& scriptId) {
    if (scriptId.empty()) return ShowQuiet(label, NOTHING);
    const auto* script = EditorScreen::Current().LevelData->scripts.Find(scriptId);
    // Escaping keeps tags typed into a script's name from acting as markup. The missing note
    // brings its own colour tag and must not be escaped.
    label.SetText(script ? EscapeTags((*script)->name) : Missing(Localization::Get("missing_script")));
    label.SetColor(Color::White());
}

void ShowSprite(Image& image, std::string_view sprite) {
    const auto [atlas, name] = GameSprite::Split(sprite);
    const std::string address = GameSprite::GetAddress(atlas, name);
    image.SetSprite(address.empty() ? Sprite::Missing() : Content::Current().Get<Sprite>(address));
}

}
