#include "engine/content/SpriteAtlas.h"

#include <gmock/gmock.h>

#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "engine/object/Runtime.h"
#include "engine/renderers/SpriteRenderer.h"
#include "tests/engine/TemporaryContent.h"

namespace Brastel {

// The box is 2 by 2 pixels at 2 pixels per unit, so it measures 1 by 1, and the pivot in the
// middle of its lower edge puts its left side at -0.5. A comma separates outlines.
constexpr const char* ATLAS = R"xml(<Content>
    <Atlas address="things" sprites="pictures/">
        <Page file="page.png" width="4" height="2"/>
        <Sprite name="box" area="2 0 2 2" pivot="0.5 0" pixelsPerUnit="2" border="1 0 1 0"
            outlines="0 0 1 0 1 1, -1 -1 0 -1 0 0.5"/>
        <Sprite name="axe" area="0 0 2 2"/>
    </Atlas>
</Content>)xml";

class SpriteAtlasTest : public testing::Test {
protected:
    SpriteAtlasTest() {
        // 4 by 2 pixels of 4 bytes each make 32 bytes.
        Picture page{4, 2, Bytes(32, 255)};
        page.pixels[8] = page.pixels[24] = 100;  // the left column of the box
        Files::Write(content.folder + "/art/index.xml", ATLAS);
        Files::Write(content.folder + "/art/page.png", EncodePng(page));
    }

    // Declared before runtime and so destroyed after it: the folder goes when the runtime is gone.
    TemporaryContent content;
    Runtime runtime;
};

TEST_F(SpriteAtlasTest, ASpriteIsWholeAtOnceAndKeepsItsAtlas) {
    auto box = Content::Current().Get<const Sprite>("pictures/box");
    EXPECT_EQ(box, Content::Current().Get<const Sprite>("things[box]"));
    EXPECT_EQ(box->LocalRect(), Rect(-0.5f, 0, 1, 1));
    EXPECT_EQ(box->border.left, 1);
    ASSERT_EQ(box->outlines.size(), 2u);
    EXPECT_THAT(box->outlines[1], testing::ElementsAre(Vector2(-1, -1), Vector2(0, -1), Vector2(0, 0.5f)));

    // The test holds the box but not the atlas, so the sprite alone must keep the atlas from being
    // released.
    Content::Current().ReleaseUnused();
    auto atlas = Content::Current().Get<SpriteAtlas>("things");
    EXPECT_EQ(atlas->GetSprite("box"), box) << "the atlas was loaded a second time";
    EXPECT_EQ(atlas->GetSprite("sword"), nullptr);
    // The index lists the box first, so Sprites() doesn't keep the order of the file.
    EXPECT_EQ(atlas->Sprites().front().name, "axe");
    EXPECT_EQ(box->texture->Read().pixels[8], 100);
}

TEST_F(SpriteAtlasTest, WhatIsMissingCanBeSeen) {
    EXPECT_EQ(Content::Current().Get<const Sprite>("pictures/sword"), Sprite::Missing());
    Object* object =
        Content::Current().Get<Template>("missing")->Instantiate(runtime.AddScene("test").Root());
    EXPECT_EQ(object->Get<SpriteRenderer>()->GetSprite(), Sprite::Missing());

    // The index still names the page, so the sprite is found, but its texture can't be decoded and
    // reads as magenta.
    Files::Write(content.folder + "/art/page.png", "no picture");
    Picture shown = Content::Current().Get<const Sprite>("pictures/axe")->texture->Read();
    EXPECT_EQ(Color::FromBytes(shown.pixels[0], shown.pixels[1], shown.pixels[2]), Color(1, 0, 1));
}

}
