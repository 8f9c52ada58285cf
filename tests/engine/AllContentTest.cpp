// Loads everything that comes with the program.
#include <gmock/gmock.h>

#include "engine/content/Content.h"
#include "engine/content/ContentCheck.h"
#include "engine/content/SpriteAtlas.h"
#include "engine/content/Template.h"
#include "engine/controls/Button.h"
#include "engine/object/Runtime.h"
#include "engine/widgets/FadeGroup.h"
#include "engine/widgets/Theme.h"

namespace Brastel {

TEST(AllContent, TemplatesHaveNoMistakes) {
    Runtime runtime;
    // The theme comes first because the check below asks Theme for its boxes and spacings.
    Theme::Load(*Content::Current().Get<std::string>("theme"));
    auto check = [](const ComponentType& type, std::string_view field, std::string_view text) -> std::string {
        // The same field name "style" means two things: for the two text components it names a
        // text style, for other types a box.
        const bool isText = type.name == "Label" || type.name == "TextRenderer";
        // Empty gaps pass, but an empty style is looked up like any other. Fields other than
        // "style" and "gaps" are accepted unseen.
        const bool isKnown = field == "style"  ? (isText ? HasTextStyle(text) : Theme::HasBox(text))
                             : field == "gaps" ? text.empty() || Theme::HasSpacing(text)
                                               : true;
        // An empty answer means there is nothing to complain about.
        return isKnown ? "" : "the theme has no style \"" + std::string(text) + "\"";
    };
    EXPECT_THAT(CheckContent(Content::Current(), check), testing::IsEmpty());
}

TEST(AllContent, ButtonsLieInNothingThatLetsTouchesThrough) {
    Runtime runtime;
    Theme::Load(*Content::Current().Get<std::string>("theme"));
    for (const std::string& address : Content::Current().Addresses<Template>()) {
        if (!address.starts_with("views/")) continue;
        std::vector<Button*> buttons;
        Content::Current().Get<Template>(address)->Source().CollectInTree(buttons, true);
        for (const Button* button : buttons) {
            // The walk begins at the button's own object, so a FadeGroup beside the button counts
            // as well as one further up. It ends above the root, where Parent() gives null.
            for (const Object* around = button->object; around; around = around->Parent()) {
                const auto* group = around->Get<FadeGroup>();
                EXPECT_TRUE(!group || group->blocksTouches)
                    << address << ": nobody can touch " << button->object->name;
            }
        }
    }
}

TEST(AllContent, SpritesLieInsideTheirPictures) {
    Runtime runtime;
    std::vector<std::string> atlases = Content::Current().Addresses<SpriteAtlas>();
    // Without this, an empty list would pass, as the loop would check nothing.
    EXPECT_FALSE(atlases.empty());
    for (const std::string& address : atlases) {
        for (const Sprite& sprite : Content::Current().Get<SpriteAtlas>(address)->Sprites()) {
            Vector2Int size = sprite.texture->Size();
            // The area is in pixels of the texture. It may touch the edges, as a maximum equal to
            // the size passes, but it must not be empty.
            EXPECT_TRUE(
                sprite.area.x >= 0 && sprite.area.y >= 0 && sprite.area.Max().x <= float(size.x) &&
                sprite.area.Max().y <= float(size.y) && sprite.area.width > 0 && sprite.area.height > 0)
                << address << " " << sprite.name;
        }
    }
}

}
