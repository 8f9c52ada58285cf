/*
 * Loads pictures into views, both from the game's own images and over HTTP, and checks which
 * picture and which callbacks are left when requests overlap, the view is hidden or the source
 * fails. The fixture builds a view with a picture and a spinner as children and runs the runtime
 * until the view is no longer LOADING. Callbacks append their names to one string, so a comparison
 * covers their order as well as their number. The web test is its own server, so it has to answer
 * a fetch before it waits for the view.
 */
#include <filesystem>

#include "engine/base/Random.h"
#include "engine/files/Files.h"
#include "engine/net/HttpListener.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/images/RemoteImageLoader.h"
#include "tests/RunUntil.h"
#include "tests/engine/widgets/InterfaceFixture.h"

namespace Brastel {

namespace {

struct ImagesTest : InterfaceFixture {
    // A view whose picture and spinner are children, as views have them.
    template <class View>
    View* AddView() {
        Object* object = AddElement({0, 0, 100, 100});
        spinner = AddElement(*object, {0, 0, 50, 50});
        picture = AddElement(*object, {0, 0, 100, 100})->Add<Image>();
        View* view = object->Add<View>();
        // Finds the reference by its described name. A name that matches no field is passed over
        // in silence and leaves the view unwired.
        const auto wire = [&](std::string_view field, Object& value) {
            for (const FieldAccess& access : view->Type().fields) {
                if (access.name == field) access.setReference(*view, value);
            }
        };
        wire("image", *picture->object);
        wire("spinnerGo", *spinner);
        return view;
    }
    template <class View>
    void WaitFor(const View* view) {
        EXPECT_TRUE(RunUntil(runtime, [&] { return view->State() != AssetHandleState::LOADING; }));
    }
    // A call without a sprite is noted with a question mark, as in "cat? ", so it can't pass for a
    // picture that came.
    ImageCallback Note(std::string name) {
        return [this, name](const auto& sprite) { called += name + (sprite ? " " : "? "); };
    }
    std::string Shown() const { return picture->GetSprite() ? picture->GetSprite()->name : ""; }

    Image* picture;
    Object* spinner;
    std::string called;
};

}

TEST_F(ImagesTest, OnlyTheNewestPictureIsShown) {
    auto* view = AddView<SkinView>();
    view->Initialize("cat", Note("cat"));
    EXPECT_TRUE(spinner->IsActive());
    EXPECT_FALSE(picture->object->IsActive());
    // The request for "cat" is still open here, and its callback must not run any more.
    view->Initialize("frog", Note("frog"));
    WaitFor(view);
    EXPECT_EQ(called, "frog ");
    EXPECT_EQ(Shown(), "frog");
    EXPECT_FALSE(spinner->IsActive());
    EXPECT_TRUE(picture->object->IsActive());

    view->Initialize("frog", Note("again"));  // is there already
    EXPECT_EQ(called, "frog again ");
    // SkinView falls back to "default" for a name it doesn't know, and the callback still runs.
    view->Initialize("skin_of_a_newer_game", Note("default"));
    WaitFor(view);
    EXPECT_EQ(called, "frog again default ");
    EXPECT_EQ(Shown(), "default");
    // Going past SkinView to the base leaves out that fallback: the error icon appears and the
    // callback stays silent.
    view->ImageLoader::Initialize("no_such_picture", Note("missing"));
    WaitFor(view);
    EXPECT_EQ(called, "frog again default ");
    EXPECT_EQ(Shown(), LoadingErrorIcon()->name);
}

TEST_F(ImagesTest, PicturesAreHeldOnlyWhileTheyAreSeen) {
    auto* view = AddView<SkinView>();
    Object* parent = AddElement({0, 0, 100, 100});
    parent->SetActive(false);
    view->object->SetParent(*parent);
    view->Initialize("cat", Note("cat"));
    // Nothing is requested while a parent is hidden; loading begins when the parent is shown.
    EXPECT_EQ(view->State(), AssetHandleState::NOT_LOADED);

    parent->SetActive(true);
    // Hidden and shown again while it loads: two requests for the same picture.
    parent->SetActive(false);
    parent->SetActive(true);
    WaitFor(view);
    EXPECT_EQ(called, "cat ");
    EXPECT_EQ(Shown(), "cat");
    parent->SetActive(false);
    EXPECT_EQ(Shown(), "");
}

TEST_F(ImagesTest, PicturesOfTheWebAreFetchedOnce) {
    const std::string folder = std::filesystem::temp_directory_path().string() + "/" + Random::Guid();
    const std::string path = folder + "/levels/a-1.png";
    // Port 0 lets the system pick a free port, which is read back for the address.
    HttpListener server(0);
    const std::string address = "http://127.0.0.1:" + std::to_string(server.Port()) + "/a.png";
    // 3 x 2 pixels at 4 bytes each make the 24 bytes.
    const std::string file(AsText(EncodePng({3, 2, Bytes(24, 255)})));
    const auto answer = [&](int status) {
        Task<std::shared_ptr<HttpExchange>> request = server.Accept();
        RunUntil(runtime, [&] { return request.HasEnded(); });
        (*request.Result())->Answer(status, "image/png", file);
    };

    auto* view = AddView<RemoteImageLoader>();
    view->Initialize(address, path, Note("first"));
    EXPECT_TRUE(spinner->IsActive());
    answer(404);
    WaitFor(view);
    EXPECT_EQ(Shown(), LoadingErrorIcon()->name);
    // A failed answer leaves no file, so the same address is asked for again below.
    EXPECT_FALSE(Files::Exists(path));

    view->Initialize(address, path, Note("second"));
    answer(200);
    WaitFor(view);
    EXPECT_EQ(called, "second ");
    EXPECT_EQ(picture->GetSprite()->texture->Size(), Vector2Int(3, 2));

    view->object->SetActive(false);
    view->object->SetActive(true);  // from the device, where it lies as it came
    WaitFor(view);
    EXPECT_EQ(called, "second second ");
    EXPECT_EQ(Files::ReadText(path), file);

    // What lies at the path can't be decoded now, so the view has to ask the server again, which
    // answer() waits for.
    Files::Write(path, "no picture");  // it would stand there for ever
    view->object->SetActive(false);
    view->object->SetActive(true);
    answer(200);
    WaitFor(view);
    EXPECT_EQ(called, "second second second ");
    Files::DeleteFolder(folder);
}

}
