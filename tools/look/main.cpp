// brastel-look VIEW PICTURE.png [--language de] [--size 1280x720] [--rich yes|people|moderator|admin]
//              [--server ADDRESS] [--device FOLDER]
//              [--tap ELEMENT | --hold-on ELEMENT | --type TEXT | --wait SECONDS | --hold SECONDS |
//               --run FILE | --picture FILE.png | --film NAME | --cut PLAYER]...
//
// Draws a view off screen. VIEW is an address of the content, "views/generic_picker" or "rows/friend", or an
// XML file anywhere, which may use a view and fill it:
//
//     <Object template="rows/friend" nameLabel.shown="Mira"/>
//
// What code would fill gets samples: texts, pictures of players, more rows in lists. "main" is the program as
// it starts, "object_editor" and "tile_editor" are its editors with a new level. Each --tap taps what has
// that id or says that text, as a player does, and waits for a second: so any screen can be reached; "--tap
// back" presses the key, "--tap views/pass" opens that dialog, "--tap '300,200 500,200'" draws with the
// finger from place to place, and "--tap '>trophies 300'" runs a command of the developers' console, which
// "--tap '>'" opens; most of them want --rich admin. Between taps, --picture keeps what is seen, and from
// --film on every frame is: NAME-001.png and so on, twenty for a second, or for "NAME.png" all the runner
// does in one picture ("--film off" ends that). In a race, --hold presses the button for so long and --wait
// leaves it alone; --run lets a kept run do both from the next start on, such as
// content/levels/easy/night_walk.run.txt, while later steps wait and look. With --rich yes the player is
// signed in to a server of their own, has something of everything, and isn't alone there; with --rich people
// they also have friends, a group, a lobby and a club, and with --rich moderator they deal with reports and
// with levels to judge. Those friends really race: whatever match the player gets into, from a lobby, a queue
// or a cup. --cut Nia ends her connection to it, --cut me the player's own, which comes back. With --server
// several of these play together on one that runs already, such as http://127.0.0.1:9001. With --device the
// program starts as on a new phone, with the terms and the lessons, and its files stay in that folder: the
// next call goes on where this one ended. "trials/tooltip" is a scene of its own, which `brastel -trial
// tooltip` runs.
//
// --hold-on is a --tap whose finger stays for a second: for what a long press opens.
// --type writes into the field that was tapped, and ends it with Return.
#include <epoxy/gl.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <thread>

#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "engine/content/ContentCheck.h"
#include "engine/content/Template.h"
#include "engine/controls/Dropdown.h"
#include "engine/controls/Pointers.h"
#include "engine/controls/ScrollView.h"
#include "engine/controls/TextField.h"
#include "engine/debug/LogConsole.h"
#include "engine/draw/Display.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/files/Picture.h"
#include "engine/input/Input.h"
#include "engine/opengl/Painter.h"
#include "engine/opengl/Window.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Interface.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/StyledBox.h"
#include "src/App.h"
#include "src/OwnServer.h"
#include "src/TrialScene.h"
#include "src/client/animation/AnimController.h"
#include "src/client/backend/ServerAddress.h"
#include "src/client/local/LocalData.h"
#include "src/client/session/Context.h"
#include "src/client/session/DataController.h"
#include "src/client/session/MenuTabs.h"
#include "src/client/session/Screens.h"
#include "src/client/session/start/TermsUI.h"
#include "src/client/ui/dialogs/BaseUI.h"
#include "src/client/ui/images/CosmeticViews.h"
#include "src/client/ui/images/MedalIcon.h"
#include "src/client/ui/images/PlaceTile.h"
#include "src/client/ui/lists/RowWindow.h"
#include "src/client/ui/lists/ScrollViewExtensions.h"
#include "src/client/ui/rewards/LevelBar.h"
#include "src/features/debug/LogConsoleUI.h"
#include "src/features/match/GameScreen.h"
#include "src/features/match/online/MatchDialogs.h"
#include "src/server/players/StartData.h"
#include "src/shared/core/VersionUtils.h"
#include "src/shared/records/Catalogues.h"
#include "src/shared/records/Constants.h"
#include "src/shared/records/InitialData.h"
#include "src/shared/records/players/User.h"
#include "src/shared/records/players/UserInventory.h"
#include "tools/levels/LevelPlayer.h"
#include "tools/look/OtherPlayers.h"
#include "tools/look/People.h"
#include "tools/look/Rivals.h"
#include "tools/look/Strip.h"

namespace Brastel {

namespace {

struct Wishes {
    std::string view, picture;
    Language language = Language::EN;
    Vector2Int size{1280, 720};
    struct Step {
        std::string_view option;
        std::string value;
    };
    std::vector<Step> steps;
    std::string rich;    // what the player has; empty: nothing yet
    std::string server;  // empty: one of their own
    std::string device;  // where the program's files stay; empty: in a folder that goes
};

bool Read(std::span<char*> arguments, Wishes& wishes) {
    std::vector<std::string> names;
    for (size_t n = 0; n < arguments.size(); ++n) {
        const std::string_view argument = arguments[n];
        if (!argument.starts_with("--")) {
            names.emplace_back(argument);
            continue;
        }
        if (n + 1 == arguments.size()) return false;
        const std::string value = arguments[++n];
        if (argument == "--language") {
            std::string name = value;
            std::ranges::transform(name, name.begin(), [](char c) { return char(std::toupper(c)); });
            if (!TryParseEnum(name, wishes.language)) return false;
        } else if (argument == "--size") {
            if (std::sscanf(value.c_str(), "%dx%d", &wishes.size.x, &wishes.size.y) != 2) return false;
        } else if (argument == "--rich") {
            wishes.rich = value;
        } else if (argument == "--server") {
            wishes.server = value;
        } else if (argument == "--device") {
            wishes.device = value;
        } else if (
            argument == "--tap" || argument == "--hold-on" || argument == "--type" || argument == "--wait" ||
            argument == "--hold" || argument == "--run" || argument == "--picture" || argument == "--film" ||
            argument == "--cut") {
            wishes.steps.push_back({argument, value});
        } else {
            return false;
        }
    }
    if (names.size() != 2) return false;
    wishes.view = names[0];
    wishes.picture = names[1];
    return true;
}

// --- Samples ----------------------------------------------------------------------------------------------

std::string SampleText(const std::string& id) {
    static constexpr std::pair<const char*, const char*> SAMPLES[] = {
        {"author", "by Lumi"},  {"club", "Night Owls"},
        {"level", "14"},        {"user", "Mira"},
        {"name", "Mira"},       {"time", "19.377"},
        {"date", "2 days ago"}, {"tag", "Admin"},
        {"detail", "Online"},   {"description", "A short text that tells what this is about."},
        {"position", "1."},     {"place", "1."},
        {"title", "Title"},     {"count", "12"},
        {"amount", "240"},      {"price", "240"},
        {"trophies", "1240"},   {"number", "12"},
    };
    std::string lower = id;
    std::ranges::transform(lower, lower.begin(), [](char c) { return char(std::tolower(c)); });
    for (auto [part, sample] : SAMPLES) {
        if (lower.find(part) != std::string::npos) return sample;
    }
    return id.ends_with("Label") ? id.substr(0, id.size() - 5) : "Text";
}

template <class T, class Call>
void ForEach(Object& root, Call&& call) {
    std::vector<T*> found;
    root.CollectInTree(found);
    for (T* one : found) call(*one);
}

void AddRows(Object& root) {
    ForEach<RowWindow>(root, [](RowWindow& rows) {
        rows.SetBind(nullptr);
        rows.SetCount(8);
        rows.LateUpdate();
    });
    ForEach<ScrollView>(root, [](ScrollView& list) {
        if (list.IsText()) return;
        Object* content = list.Content() ? list.Content()->object : nullptr;
        if (!content || content->Children().size() != 1 || !content->Get<LayoutGroup>()) return;
        Object* row = content->Children().front();
        row->SetActive(true);
        for (int n = 1; n < 8; ++n) row->Clone(*content);
    });
}

void Fill(Object& root) {
    AddRows(root);
    ForEach<Label>(root, [](Label& label) {
        if (label.Text().empty()) label.SetText(SampleText(label.object->name));
    });
    ForEach<Dropdown>(root, [](Dropdown& dropdown) {
        dropdown.SetOptions(
            {{"Spain"}, {"Sweden", Content::Current().Get<Sprite>("ui/flags[se]")}, {"Taiwan"}});
        dropdown.SetIndexWithoutNotify(1);
    });
    ForEach<SkinView>(root, [](SkinView& view) { view.Initialize("fox"); });
    ForEach<PlayerIconView>(root, [](PlayerIconView& view) { view.Initialize("star"); });
    ForEach<ClubIconView>(root, [](ClubIconView& view) { view.Initialize("moon"); });
    ForEach<MedalIcon>(root, [](MedalIcon& icon) { icon.Initialize(MedalType::GOLD); });
    ForEach<LevelBar>(root, [](LevelBar& bar) { bar.SetValue(14, 100); });
    int place = 0;
    ForEach<PlaceTile>(root, [&](PlaceTile& tile) {
        int given = 0;
        bool isGiven = std::sscanf(tile.object->name.c_str(), "place%d", &given) == 1;
        tile.Initialize(isGiven ? given - 1 : place++);
    });
}

// --- A player who has much --------------------------------------------------------------------------------

template <class Record>
std::vector<std::string> EverySecond(const std::vector<Record>& catalogue) {
    std::vector<std::string> ids;
    for (size_t n = 1; n < catalogue.size(); n += 2) ids.push_back(catalogue[n].id);
    return ids;
}

void Enrich(User& user) {
    const DateTime now = DateTime::Now();
    user.trophies = 1240;
    user.maxTrophies = 1575;
    user.league = Constants::GetLeagueFromTrophies(user.trophies);
    user.maxLeague = Constants::GetLeagueFromTrophies(user.maxTrophies);
    user.trophiesUpdateDate = user.competitive1v1Event.eloUpdateDate = now;
    user.seasons = {{1, {640, "bronze_2"}}, {2, {1575, "gold_3"}}};
    user.level = 14;
    user.scienceLevel = 6;
    user.scienceXp = 210;
    user.medals = {{3, 8, 12, 2}, {1, 4, 2, 0}, {5, 3, 1, 0}};
    user.stats = {{48, 31, 22, 10, 4}, 5, 0};
    user.competitive1v1Event.elo = user.competitive1v1Event.maxElo = 1104;
    user.competitive1v1Event.stats = {{14, 9}, 2, 0};
    UserRankedStats& ranked = user.rankedStats.emplace();
    ranked = {1824.1f, 1824.1f, 4, 3, {}};
    for (int day = 9; day >= 0; --day)
        ranked.timeline.push_back({now - TimeSpan::FromDays(day), 1824.1f - 60 * float(day), 4 + day * day});
    for (int type = 1; type < EnumCount<BadgeType>(); ++type) {
        Json data = Json::Record({{"season", 2}, {"ordinal", 12}, {"division", 0}, {"year", 2023}});
        data.Set("position", type % 5);
        user.badges.push_back(
            {"badge_" + std::to_string(type), BadgeType(type), now - TimeSpan::FromDays(20 * type), type < 4,
             type > 6, std::move(data)});
    }
}

void Enrich(UserInventory& inventory, int season) {
    const Catalogues& all = GetCatalogues();
    inventory.coins = 3580;
    inventory.diamonds = 650;
    inventory.stars = inventory.platinumTrophies = 1200;
    inventory.sciencePoints = 125;
    inventory.scraps = inventory.totalScrapCount = 120;
    inventory.scienceUpgrades = {ScienceUpgradeType::SCRAPS};
    for (auto [name, feature] : ENUM_ENTRIES<Feature>) inventory.features.push_back(feature);
    inventory.skins = EverySecond(all.skins);
    inventory.gliderSkins = EverySecond(all.gliderSkins);
    inventory.hookSkins = EverySecond(all.hookSkins);
    inventory.playerIcons = EverySecond(all.playerIcons);
    inventory.blueprints = EverySecond(all.blueprints);
    int count = 7;
    for (const std::string& trail : inventory.blueprints) inventory.trails.Set(trail, count++ % 5);
    for (const Material& material : all.materials)
        inventory.materials.Set(material.id, count = count * 7 % 229);
    for (const TrophyRoadReward& reward : all.trophyRoad.rewards) {
        if (reward.trophies <= 1240)
            inventory.trophyRoad.Set(reward.GetId(), reward.trophies < 1000 ? "CLAIMED" : "UNLOCKED");
    }
    UserPass& pass = inventory.GetUserPass(season);
    pass.step = 6;
    pass.tokens = 90;
    pass.freeStepsClaimed = pass.paidStepsClaimed = {0, 1, 2, 3};
    inventory.GetUserPass(season - 1).step = 3;
}

// --- Showing ----------------------------------------------------------------------------------------------

// Pages of a match are named after its kind.
bool LacksMatch(std::string_view view) {
    const Context& context = *Context::Instance();
    const std::pair<std::string_view, bool> matches[] = {
        {"views/practice_", bool(context.practice)},
        {"views/race_", bool(context.race)},
        {"views/team_race_", bool(context.teamRace)},
        {"views/team_survival_race_", bool(context.teamSurvivalRace)},
        {"views/rounds_race_", bool(context.roundsRace)},
        {"views/cup_", bool(context.cup)}};
    return std::ranges::any_of(
        matches, [&](const auto& match) { return !match.second && view.starts_with(match.first); });
}

constexpr std::string_view TRIALS = "trials/";
constexpr int BUTTON_FINGER = 9;  // others tap meanwhile

class Look {
public:
    Look(const Wishes& wishes, ServerThread* server) : wishes(wishes), server(server) {
        runtime.Service<Painter>();
        LocalData::Load();
        LocalData::Instance().settings.general.languageSet = true;
        LocalData::Instance().settings.general.language = wishes.language;
        // Only who has signed in can be rich.
        if (wishes.device.empty() || !wishes.rich.empty()) {
            LocalData::Instance().tutorialSkipped = true;
            LocalData::Instance().termsAccepted = true;
        }
        if (IsTrial()) {
            AddTrialScene(runtime, wishes.view.substr(TRIALS.size()));
            return;
        }
        AddMainScene(runtime);
        const auto latest = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        while (!Screens::Instance().CurrentScreen() && !Dialogs::FindOpen<TermsUI>() &&
               std::chrono::steady_clock::now() < latest) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            runtime.RunFrame(0.001);
        }
        if (server && !wishes.rich.empty()) MakeRich();
    }

    bool Run() {
        if (wishes.view == "object_editor") {
            Screens::Instance().OpenRavuEditor();
        } else if (wishes.view == "tile_editor") {
            Screens::Instance().OpenEditor();
        } else if (wishes.view != "main" && !IsTrial() && !Open()) {
            return false;
        }
        Play(1.5);
        for (const auto& [option, value] : wishes.steps) {
            if (option == "--picture") Keep(value);
            if (option == "--film") Film(value == "off" ? "" : value);
            if (option == "--wait") Play(std::stod(value));
            if (option == "--hold") Hold(std::stod(value));
            if (option == "--run") run = InputsFromText(Files::ReadText(value));
            if (option == "--type") Type(value);
            if (option == "--tap" && !Tap(value)) return false;
            if (option == "--hold-on" && !HoldOn(value)) return false;
            if (option == "--cut" && !(rivals && rivals->Cut(value))) {
                std::fprintf(stderr, "no \"%s\" is in a match\n", value.c_str());
                return false;
            }
        }
        Film("");
        Keep(wishes.picture);
        return true;
    }

private:
    bool IsTrial() const { return wishes.view.starts_with(TRIALS); }

    void MakeRich() {
        DataController& data = Session();
        if (!data.User) throw MissingValueError("nobody has signed in who could be rich");
        const std::string userId = data.User->id;
        Json known;
        server->Run([&](Server& own) {
            own.store.Commit([&] {
                Enrich(own.store.Edit<User>(userId));
                Enrich(own.store.Edit<UserInventory>(userId), own.SeasonNumber());
                AddOtherPlayers(own, own.store.Get<User>(userId));
            });
            if (wishes.rich != "yes") AddPeople(own, userId);
            own.store.Commit([&] { known = MakeInitialData(own, userId, std::string(APP_VERSION)); });
        });
        data.Apply(FromJson<InitialData>(known));
        if (!data.User->club.clubId.empty()) data.ListenOnClubChannel();
        Dialogs::Get<MenuUIBase>().UpdateTopBar();
        if (auto* home = MenuTabs::FindOpen<HomePanelBase>()) home->UpdateUI(false);
    }

    Object& Ui() { return *Interface::Current().Canvases().front()->object; }

    bool Open() {
        Content& content = Content::Current();
        std::shared_ptr<Template> view;
        if (wishes.view.ends_with(".xml")) {
            view = BuildTemplate(content, wishes.view, Files::ReadText(wishes.view));
        } else if (content.Has<Template>(wishes.view)) {
            view = content.Get<Template>(wishes.view);
        } else {
            std::fprintf(stderr, "there is no view \"%s\"\n", wishes.view.c_str());
            return false;
        }
        Canvas& canvas = *Ui().Get<Canvas>();
        // Dialogs lie over the menu; what stands alone has a plain ground.
        if (!view->Source().Get<BaseUI>()) {
            for (Band band : {Band::PAGES, Band::DIALOGS}) {
                for (Object* child : canvas.GetBand(band).Children()) child->SetActive(false);
            }
        }
        Object& ground = *Object::Make(canvas.GetBand(Band::PAGES), "ground");
        ground.Add<Rectangle>()->SetInsets({});
        auto* box = ground.Add<StyledBox>();
        box->SetStyle("plain");
        Color night;
        if (FindNamedColor("night", night)) box->SetColor(night);

        Object& root = *view->Instantiate(canvas.GetBand(Band::DIALOGS));
        root.SetActive(true);
        Fill(root);
        if (auto* animations = root.Get<AnimController>();
            animations && animations->Animations().Has("Open")) {
            animations->PlayAnimation("Open");
        }
        Play(0.5);
        int finger = 10;
        ForEach<Selectable>(root, [&](Selectable& control) {
            const std::string& name = control.object->name;
            if (name == "pressed") Pointers::Current().Press(finger++, control.Area().OnScreen().Center());
        });
        ForEach<TextField>(root, [](TextField& field) {
            if (field.object->name == "selected") field.StartEditing();
        });
        ForEach<Dropdown>(root, [](Dropdown& dropdown) {
            if (dropdown.object->name == "opened") dropdown.Open();
        });
        return true;
    }

    bool Tap(const std::string& id) {
        if (id == "back") {
            for (const bool isDown : {true, false}) Input::Current().FeedKey(Key::ESCAPE, isDown);
            Play(1);
            return true;
        }
        if (LacksMatch(id)) {
            std::fprintf(stderr, "\"%s\" shows a match that isn't being played\n", id.c_str());
            return false;
        }
        if (Dialogs::Exists(id)) {
            Dialogs::Find(id).Open();
            Play(1);
            return true;
        }
        if (id.starts_with('>')) {
            RunCommand(id.substr(1));
            return true;
        }
        if (const std::vector<Vector2> way = ReadPlaces(id); !way.empty()) {
            Draw(way);
            return true;
        }
        const std::optional<Vector2> place = Reach(id);
        if (place) Draw({*place});
        return place.has_value();
    }

    bool HoldOn(const std::string& id) {
        const std::optional<Vector2> place = Reach(id);
        if (!place) return false;
        Pointers::Current().Press(0, *place);
        Play(1);
        Pointers::Current().Release(0, *place);
        Play(1);
        return true;
    }

    // Where that element is, once its list has scrolled to it.
    std::optional<Vector2> Reach(const std::string& id) {
        Object* element = FindSeen(Ui(), id);
        if (!element) {
            std::fprintf(stderr, "nothing called \"%s\" can be seen\n", id.c_str());
            return std::nullopt;
        }
        if (auto* list = element->GetInParents<ScrollView>()) {
            ScrollViewExtensions::ScrollToTransform(*list, *element, true);
            runtime.RunFrame(0.02);
        }
        return Rectangle::Of(*element)->OnScreen().Center();
    }

    // Into the field that was tapped.
    void Type(const std::string& text) {
        Input::Current().FeedText(text);
        for (const bool isDown : {true, false}) Input::Current().FeedKey(Key::RETURN, isDown);
        Play(1);
    }

    void RunCommand(const std::string& command) {
        if (!LogConsoleUI::HasInstance()) {
            Content::Current()
                .Get<Template>("overlays/developer_tools")
                ->Instantiate(Ui().Get<Canvas>()->GetBand(Band::TOASTS));
        }
        command.empty() ? LogConsoleUI::Instance().Open() : LogConsole::Current().Run(command);
        Play(1);
    }

    Picture Capture() { return runtime.Service<Painter>().CaptureScreen()->Read(); }
    void Keep(const std::string& file) { Files::Write(file, EncodePng(Capture())); }

    void Film(const std::string& name) {
        strip.Save(film);
        film = name;
    }
    void FilmFrame() {
        if (film.ends_with(".png")) return strip.Add(Capture());
        std::string number = std::to_string(++filmed);
        if (number.size() < 3) number.insert(0, 3 - number.size(), '0');
        Keep(film + "-" + number + ".png");
    }

    // "300,200 500,200", in pixels from the upper left.
    static std::vector<Vector2> ReadPlaces(const std::string& text) {
        std::vector<Vector2> places;
        Vector2 place;
        int length = 0;
        for (const char* rest = text.c_str(); std::sscanf(rest, "%f,%f%n", &place.x, &place.y, &length) == 2;
             rest += length) {
            places.emplace_back(place.x, float(Display::Size().y) - place.y);
        }
        return places;
    }

    void Draw(const std::vector<Vector2>& way) {
        Vector2 place = way.front();
        Pointers::Current().Press(0, place);
        runtime.RunFrame(0.02);
        for (size_t n = 1; n < way.size(); ++n) {
            for (int step = 1; step <= 10; ++step) {
                place = way[n - 1] + (way[n] - way[n - 1]) * (float(step) / 10);
                Pointers::Current().Move(0, place);
                runtime.RunFrame(0.02);
            }
        }
        Pointers::Current().Release(0, place);
        Play(1);
    }

    // The button of the game is the whole screen.
    void PressButton(bool isDown) {
        if (isDown == isPressed) return;
        isPressed = isDown;
        Input::Current().FeedTouch(
            BUTTON_FINGER, isDown ? TouchPhase::BEGAN : TouchPhase::ENDED,
            Vector2(float(Display::Size().x), float(Display::Size().y)) * 0.5f);
    }

    void Hold(double seconds) {
        PressButton(true);
        Play(seconds);
        PressButton(false);
    }

    // As the run had it in the step that comes next.
    void FollowRun() {
        const GameScreen& screen = GameScreen::Instance();
        const auto step = size_t(screen.game->frame);
        PressButton(screen.Running && step < run.size() && run[step]);
    }

    // In steps of a real frame: what is loaded comes in its own time. Only what may be kept is drawn, as
    // machines without a graphics card take most of a second for a frame.
    void Play(double seconds) {
        // Also those who race alone need a server that keeps pace with the picture.
        if (server && !rivals && Session().User) rivals.emplace(*server, Session().User->id);
        for (; seconds > 0; seconds -= 0.05) {
            // A run is exact to the step.
            const int parts = !run.empty() && size_t(GameScreen::Instance().game->frame) < run.size() ? 3 : 1;
            (film.empty() && seconds > 0.1 ? glEnable : glDisable)(GL_RASTERIZER_DISCARD);
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            for (int part = 0; part < parts; ++part) {
                if (!run.empty()) FollowRun();
                if (rivals) rivals->Step(0.05 / parts);
                runtime.RunFrame(0.05 / parts);
            }
            if (!film.empty()) FilmFrame();
        }
    }

    static Object* FindSeen(Object& object, std::string_view id) {
        if (!object.IsActiveInTree()) return nullptr;
        const Rectangle* area = Rectangle::Of(object);
        const Label* label = object.Get<Label>();
        const Rect screen{0, 0, float(Display::Size().x), float(Display::Size().y)};
        const bool isMeant = object.name == id || (label && label->Text() == id);
        if (isMeant && area && screen.Contains(area->OnScreen().Center())) return &object;
        for (size_t n = object.Children().size(); n-- > 0;) {
            if (Object* found = FindSeen(*object.Children()[n], id)) return found;
        }
        return nullptr;
    }

    const Wishes& wishes;
    ServerThread* const server;  // null: one elsewhere, or none
    Runtime runtime;
    std::optional<Rivals> rivals;
    std::string film;
    int filmed = 0;
    Strip strip;
    Inputs run;
    bool isPressed = false;
};

}

}

int main(int count, char** arguments) try {
    using namespace Brastel;
    Wishes wishes;
    if (!Read({arguments + 1, size_t(count - 1)}, wishes)) {
        std::fputs(
            "brastel-look VIEW PICTURE.png [--language de] [--size 1280x720]\n"
            "             [--rich yes|people|moderator|admin] [--server ADDRESS] [--device FOLDER]\n"
            "             [--tap ELEMENT | --hold-on ELEMENT | --type TEXT | --wait SECONDS | --hold SECONDS "
            "|\n"
            "              --run FILE | --picture FILE.png | --film NAME | --cut PLAYER]...\n"
            "tools/look/main.cpp tells what they do\n",
            stderr);
        return 2;
    }
    Display::SetSize(wishes.size);
    std::unique_ptr<Window> window = Window::Open({.size = wishes.size, .offScreen = true});
    if (!window) {
        std::fputs("there are no graphics\n", stderr);
        return 1;
    }
    // The player's own files stay out of it.
    const std::string folder = wishes.device.empty() ? std::filesystem::temp_directory_path().string() +
                                                           "/brastel-look-" + Random::Guid()
                                                     : wishes.device;
    Folders::SetData(folder + "/data");
    Folders::SetCache(folder + "/cache");
    std::unique_ptr<ServerThread> server;  // the one that the program has within
    if (!wishes.server.empty()) {
        SetServer(wishes.server, true);
    } else if (wishes.view == "main") {
        ServerOptions options{.folder = Folders::Data() + "/server"};
        if (wishes.rich == "moderator")
            options.grants = {
                {"*", Right::MODERATOR}, {"*", Right::LEVEL_REVIEWER}, {"*", Right::DAILY_LEVEL_REVIEWER}};
        if (wishes.rich == "admin") options.grants = {{"*", Right::ADMIN}};
        server = StartOwnServer(options);
        if (server && !wishes.rich.empty())
            server->Run([](Server& own) { own.store.Commit([&] { StartThirdSeason(own); }); });
    }
    const bool isDone = Look(wishes, server.get()).Run();
    server = nullptr;
    if (wishes.device.empty()) Files::DeleteFolder(folder);
    return isDone ? 0 : 1;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
