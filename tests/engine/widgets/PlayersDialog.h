// A dialog as the game's screens are made: views in tests/fixtures/views, and a small class for each.
#pragma once

#include <filesystem>
#include <fstream>
#include <optional>

#include "engine/base/Random.h"
#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "engine/controls/Dropdown.h"
#include "engine/controls/ScrollView.h"
#include "engine/controls/TextField.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/widgets/Label.h"
#include "src/client/ui/lists/ItemPool.h"
#include "tests/SourceFolder.h"

namespace Brastel {

struct ListedPlayer {
    std::string name, info;
};

// One line of the player list. It keeps a copy of its data and counts the clicks on it, so that a
// test can tell which row was hit.
class PlayerRow : public Component, public IPoolItem<ListedPlayer> {
public:
    // Replaces the player and both texts but leaves races alone, so a row that is given another
    // player keeps its count.
    void Initialize(const ListedPlayer& data) override {
        player = data;
        nameLabel->SetText(data.name);
        infoLabel->SetText(data.info);
    }
    void OnClickRace() { ++races; }

    ListedPlayer player;
    int races = 0;
    Ref<Label> nameLabel, infoLabel;
};
// The labels and the handler are described, while player and races are for C++ code only.
DESCRIBE(PlayerRow, nameLabel, infoLabel, OnClickRace)

class PlayersDialog : public Component {
public:
    // The pool needs the object that holds the rows, which is known only once playerList is set.
    // Hence rows is optional and filled here, and Show must not be called earlier.
    void OnCreate() override {
        rows.emplace(*playerList->Content()->object);
        modeDropdown->SetOptions({{"Any mode"}, {"Ranked"}, {"Season"}});
        modeDropdown->SetIndexWithoutNotify(0);
    }
    // Goes through the filter with the text already in the field, so a new list respects what was
    // typed before.
    void Show(std::vector<ListedPlayer> players) {
        all = std::move(players);
        OnChangeName(nameField->Text());
    }
    // Keeps the names that contain the text, with case respected: "an" finds "Dana" but not
    // "Anna". An empty text is found in every name and so shows everybody.
    void OnChangeName(const std::string& wanted) {
        std::vector<ListedPlayer> found;
        for (const ListedPlayer& player : all) {
            if (player.name.find(wanted) != std::string::npos) found.push_back(player);
        }
        rows->Set(found);
        nobodyLabel->SetActive(found.empty());
    }
    void OnChangeMode(int mode) { calls += "mode " + std::to_string(mode) + ", "; }
    void OnChangeFriends(bool on) { calls += on ? "friends, " : "everybody, "; }
    void OnClickInvite() { calls += "invite, "; }
    // Only hides the dialog. Its players, rows and diary of calls stay.
    void Back() { object->SetActive(false); }

    // The handlers append to this in the order of their calls, for example "mode 1, invite, ".
    std::string calls;
    std::optional<ItemPool<PlayerRow, ListedPlayer>> rows;
    Ref<TextField> nameField;
    Ref<Dropdown> modeDropdown;
    Ref<ScrollView> playerList;
    Ref<Object> nobodyLabel;

private:
    // The unfiltered list, from which each change of the name filters anew.
    std::vector<ListedPlayer> all;
};
DESCRIBE(
    PlayersDialog, nameField, modeDropdown, playerList, nobodyLabel, OnChangeName, OnChangeMode,
    OnChangeFriends, OnClickInvite, Back)

// The built content, and the views of the fixtures beside it.
class ContentWithFixtures {
public:
    // Links the entries of the built content into a temporary folder and writes the fixtures into
    // a real folder beside them, so the built content itself isn't changed. It must have no entry
    // called "fixtures", as the link would then collide with that folder.
    ContentWithFixtures() {
        namespace fs = std::filesystem;
        fs::create_directories(folder + "/fixtures");
        for (const auto& entry : fs::directory_iterator(built)) {
            fs::create_directory_symlink(entry.path(), folder + "/" + entry.path().filename().string());
        }
        std::string index;
        std::string source = SourceFolder() + "/tests/fixtures/views";
        for (const std::string& name : Files::List(source)) {
            // The address drops the extension: "players.xml" becomes "views/players", while the
            // file attribute keeps the full name.
            std::string address = "views/" + name.substr(0, name.rfind('.'));
            index += "<File kind=\"template\" address=\"" + address + "\" file=\"" + name + "\"/>\n";
            Files::Copy(source + "/" + name, folder + "/fixtures/" + name);
        }
        Files::Write(folder + "/fixtures/index.xml", "<Content>" + index + "</Content>");
        // Comes last, when the index and its files are complete.
        Folders::SetContent(folder);
    }
    ~ContentWithFixtures() {
        // Switched back before the deletion, so that the content folder never points to something
        // deleted.
        Folders::SetContent(built);
        Files::DeleteFolder(folder);
    }
    ContentWithFixtures(const ContentWithFixtures&) = delete;

private:
    // Read before the body of the constructor changes the setting, so this is the folder to return
    // to.
    const std::string built = Folders::Content();
    const std::string folder = std::filesystem::temp_directory_path().string() + "/" + Random::Guid();
};

}
