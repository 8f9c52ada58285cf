// build-levels SOURCES OUTPUT: turns the built-in levels from their texts into what the game loads, records
// the replays of their authors from the runs beside them, and writes the index by which all that is found.
// SOURCES/levels.json lists them with their names, SOURCES/ranked.json those that only the servers give out;
// what a level and its run tell of themselves is added here. A ranked level whose text has changed takes the
// next "version" there: servers keep to the text of a version that they have.
//
// build-levels --play SOURCE [SECONDS [KEPT]]: looks for a run that finishes the level, and keeps it beside
// the source; the nearest one if there is none. Its first KEPT seconds stay as they were: levels are made bit
// by bit. Tests play these runs, and the times of the medals come from them.
//
// build-levels --draw SOURCE PICTURE [SECOND] [X Y HALF_HEIGHT] [WIDTH HEIGHT]: what is seen at a second of
// that run, or the part of the level around a place.
//
// build-levels --trace SOURCE: where the run leads, in numbers.
//
// build-levels --try SOURCE [COUNT]: how people who have never played fare in it: how many finish, how
// fast, where they die, and whether there is a trap, which is an error.
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <map>
#include <pugixml.hpp>
#include <sstream>

#include "engine/data/JsonBinding.h"
#include "engine/files/Files.h"
#include "engine/files/Gzip.h"
#include "engine/object/Runtime.h"
#include "src/shared/level/LocalLevel.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/level/files/StockFolder.h"
#include "src/shared/records/levels/Ranked.h"
#include "src/shared/records/levels/StockLevels.h"
#include "src/shared/replay/ReplayFolders.h"
#include "src/shared/texts/ValueText.h"
#include "tools/levels/AuthorReplay.h"
#include "tools/levels/Beginners.h"
#include "tools/levels/Fingerprint.h"
#include "tools/levels/LevelPicture.h"
#include "tools/levels/LevelPlayer.h"
#include "tools/levels/LevelSource.h"
#include "tools/levels/Thumbnails.h"

namespace Brastel {

namespace {

namespace fs = std::filesystem;

constexpr std::string_view SOURCE_ENDING = ".level.txt", RUN_ENDING = ".run.txt";

std::shared_ptr<LevelData> ReadLevel(const fs::path& path) {
    std::string name = path.filename().string();
    std::shared_ptr<LevelData> level = ReadLevelSource(Files::ReadText(path.string()), name);
    level->id = name.substr(0, name.size() - SOURCE_ENDING.size());
    return level;
}

std::vector<Vector2> ReadWay(const std::string& source) {
    std::vector<Vector2> way;
    size_t at = source.find("\n# way ");
    if (at == std::string::npos) return way;
    std::string_view line = std::string_view(source).substr(at + 7, source.find('\n', at + 1) - at - 7);
    for (std::string_view point : Split(line, ',')) {
        while (point.starts_with(' ')) point.remove_prefix(1);
        size_t blank = point.find(' ');
        way.push_back({Parse<float>(point.substr(0, blank)), Parse<float>(point.substr(blank + 1))});
    }
    return way;
}

std::string RunOf(const fs::path& source) {
    std::string path = source.string();
    return path.substr(0, path.size() - SOURCE_ENDING.size()) + std::string(RUN_ENDING);
}

// What a run depends on: the simulation with its libraries, and the content that is simulated.
Fingerprint WhatSimulates(const fs::path& checkout) {
    Fingerprint all;
    for (const char* folder :
         {"engine/base", "engine/data", "engine/geometry", "engine/object", "engine/physics",
          "src/shared/core", "src/shared/game", "src/shared/level", "src/shared/graphics",
          "src/shared/replay", "tools/content", "tools/levels", "content/data", "content/prefabs",
          "content/art"}) {
        all.AddFolder(checkout / folder);
    }
    all.AddFile(checkout / "tools/get-libraries");
    return all;
}

// Races are chosen from all but these.
void RequireItemSpawn(const LevelData& level, const std::string& group) {
    if (group == "tutorial" || group == "ranked") return;
    const bool hasIt = std::ranges::any_of(level.objectTiles, [](const auto& entry) {
        return entry.value->properties.GetOr("tag", "") == "itemSpawn";
    });
    if (!hasIt) throw InvalidDataError(level.id + " has no itemSpawn: events can hide nothing there");
}

// Medals are won in multiples of the author's time, rounded up to tenths of a second.
int64_t MedalTime(int64_t authorTime, int64_t percent) { return (authorTime * percent + 9999) / 10000 * 100; }

void Build(const fs::path& sources, const fs::path& output) {
    fs::create_directories(output);
    pugi::xml_document index;
    pugi::xml_node root = index.append_child("Content");
    auto add = [&](std::string_view kind, const std::string& address, const std::string& file) {
        pugi::xml_node node = root.append_child("File");
        node.append_attribute("kind") = std::string(kind).c_str();
        node.append_attribute("address") = address.c_str();
        node.append_attribute("file") = file.c_str();
        return (output / file).string();
    };
    const fs::path list = sources / "levels.json", rankedList = sources / "ranked.json";
    auto levels = FromJson<StockLevels>(Json::Parse(Files::ReadText(list.string())));
    auto ranked = FromJson<RankedLevels>(Json::Parse(Files::ReadText(rankedList.string())));
    const Fingerprint simulation = WhatSimulates(sources / "../..");
    std::vector<std::function<void(Thumbnails&)>> drawings;
    std::map<std::string, fs::path> paths;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(sources)) {
        const std::string name = entry.path().filename().string();
        if (name.ends_with(SOURCE_ENDING))
            paths[name.substr(0, name.size() - SOURCE_ENDING.size())] = entry.path();
    }
    auto build = [&](StockLevel& entry) {  // false when all was there
        if (!paths.contains(entry.id)) throw InvalidDataError("there is no level " + entry.id);
        const fs::path& path = paths[entry.id];
        entry.group = path.parent_path().filename().string();
        const std::string name = entry.group + "-" + entry.id;
        const std::string file =
            add("bytes", LevelDataSerializer::GetStockFilePath(entry.id, entry.version, entry.group),
                name + ".bytes");
        const std::string replay = add(
            "bytes", ReplayFolders::GetStockFilePath(entry.id, entry.version, entry.group), name + ".replay");
        const std::string recordedRun = add(
            "bytes", ReplayFolders::GetStockRunFilePath(entry.id, entry.version, entry.group), name + ".run");
        Fingerprint origins = simulation;
        origins.AddFile(path);
        origins.AddFile(RunOf(path));
        origins.Add(AsBytes(ToJson(entry).ToString()));
        const std::string stamp = (output / (name + ".made")).string();
        const bool isMade = Files::Exists(stamp) && Files::ReadText(stamp) == origins.Text();
        const Inputs run = InputsFromText(Files::ReadText(RunOf(path)));

        std::shared_ptr<LevelData> level;
        if (isMade) {
            std::exception_ptr error;
            level = LevelDataSerializer::LoadStockLevelData(Files::Read(file), error);
        }
        if (!level) {
            {
                Runtime runtime;
                level = ReadLevel(path);
            }
            level->version = entry.version;
            RequireItemSpawn(*level, entry.group);
            const AuthorRun author = RecordAuthorRun(level, run);
            level->authorTime = author.time;
            *level->authorLapTimes = author.lapTimes;
            level->goldMedalTime = MedalTime(author.time, 130);
            level->silverMedalTime = MedalTime(author.time, 180);
            Files::Write(replay, author.replay);
            Files::Write(recordedRun, author.recordedRun);
            Files::Write(file, LevelDataSerializer::ToBytes(*level));
        }
        entry.ravuLevel = level->ravuLevel;
        entry.laps = level->laps;
        static_cast<LevelTimes&>(entry) = *level;
        drawings.push_back([=, group = entry.group](Thumbnails& thumbnails) {
            thumbnails.Add(group, level, run, isMade);
            if (!isMade) Files::Write(stamp, origins.Text());  // last: it says that all is there
        });
        return !isMade;
    };

    for (const StockLevel* entry : levels.GetAll())
        build(const_cast<StockLevel&>(*entry));  // of our own list
    Files::Write(add("text", "data/levels", "levels.json"), ToJson(levels).ToString());
    for (RankedLevelPack& pack : ranked.packs) {
        for (RankedLevel& level : pack.levels) {
            StockLevel entry;
            entry.id = level.id;
            entry.version = std::max(level.version, 1);
            entry.name = level.name;
            entry.authorDisplayName = level.authorDisplayName;
            const bool isNew = build(entry);
            level = RankedLevel(entry.ToLocalLevel());
            level.creationDateStr = level.updateDateStr = "";  // the server's own
            const std::string name = entry.group + "-" + entry.id;
            add("bytes", GetStockFolder(entry.group, "Thumbnails") + entry.id + ".png", name + ".png");
            // As the servers keep and send it.
            const std::string replay = ReplayFolders::GetStockFilePath(entry.id, entry.version, entry.group);
            const std::string packed = add("bytes", replay + ".gz", name + ".replay.gz");
            if (isNew)
                Files::Write(packed, Gzip::Compress(Files::Read((output / (name + ".replay")).string())));
        }
    }
    Files::Write(add("text", "data/rankedLevels", "ranked.json"), ToJson(ranked).ToString());

    // Only now: as soon as there is something to draw on, every frame of a recording would be drawn as well.
    Thumbnails thumbnails(output);
    for (const auto& draw : drawings) draw(thumbnails);
    thumbnails.WriteIndex(root);
    std::ostringstream text;
    index.save(text, "  ");
    Files::Write((output / "index.xml").string(), text.str());
}

// Where the kept run leads, every tenth of a second.
int Trace(const fs::path& source) {
    std::shared_ptr<LevelData> level;
    {
        Runtime runtime;
        level = ReadLevel(source);
    }
    std::vector<LevelPlayer::Moment> track;
    LevelPlayer player(level, {});
    LevelPlayer::Result result = player.Play(InputsFromText(Files::ReadText(RunOf(source))), &track);
    for (size_t n = 0; n < track.size(); n += 6) {
        std::printf(
            "%.1f s at %.1f, %.1f%s\n", float(n) * Game::FIXED_STEP, track[n].position.x, track[n].position.y,
            track[n].onGround ? " on the ground" : "");
    }
    const char* end = result.finished ? "finished" : result.dead ? "dead" : "ended";
    std::printf(
        "%s after %lld ms at %.1f, %.1f\n", end, static_cast<long long>(result.time), result.position.x,
        result.position.y);
    return 0;
}

int Play(const fs::path& source, double seconds, float kept) {
    std::shared_ptr<LevelData> level;
    {
        Runtime runtime;
        level = ReadLevel(source);
    }
    LevelPlayer player(level, ReadWay(Files::ReadText(source.string())));
    Inputs beginning(STEPS_BEFORE_START, false);
    if (kept > 0) {
        beginning = InputsFromText(Files::ReadText(RunOf(source)));
        beginning.resize(std::min(beginning.size(), size_t(kept / Game::FIXED_STEP)));
    }
    Inputs run = player.FindRun(seconds, std::move(beginning));
    LevelPlayer::Result result = player.Play(run);
    Files::Write(RunOf(source), ToText(run) + "\n");
    if (!result.finished) {
        std::printf(
            "%s: no way found beyond %.1f, %.1f after %.1f s\n", level->id.c_str(), result.position.x,
            result.position.y, float(run.size()) * Game::FIXED_STEP);
        return 1;
    }
    std::printf("%s: %lld ms\n", level->id.c_str(), static_cast<long long>(result.time));
    return 0;
}

int Try(const fs::path& source, int beginners) {
    std::shared_ptr<LevelData> level;
    {
        Runtime runtime;
        level = ReadLevel(source);
    }
    const Inputs run =
        Files::Exists(RunOf(source)) ? InputsFromText(Files::ReadText(RunOf(source))) : Inputs();
    const BeginnersTrial trial = TryWithBeginners(level, run, beginners);
    std::printf("%s: %d of %d finish", level->id.c_str(), trial.finished, beginners);
    if (trial.finished > 0) std::printf(", half of them within %.0f s", trial.medianTime);
    std::puts("");
    const auto print = [](const char* what, const BeginnersTrial::Place& place) {
        std::printf("    %d %s at %.0f, %.0f\n", place.count, what, place.position.x, place.position.y);
    };
    for (size_t n = 0; n < std::min<size_t>(trial.deaths.size(), 3); ++n) print("die", trial.deaths[n]);
    for (size_t n = 0; n < std::min<size_t>(trial.ends.size(), 3); ++n)
        print("get no further", trial.ends[n]);
    for (const BeginnersTrial::Place& trap : trial.traps) print("are trapped", trap);
    return trial.traps.empty() ? 0 : 1;
}

int Draw(const std::vector<std::string>& options) {
    const std::string& source = options[0];
    std::shared_ptr<LevelData> level;
    {
        Runtime runtime;
        level = ReadLevel(source);
    }
    auto number = [&](size_t index) { return Parse<float>(options[index]); };
    Inputs inputs;
    if (Files::Exists(RunOf(source))) inputs = InputsFromText(Files::ReadText(RunOf(source)));
    inputs.resize(options.size() > 2 ? size_t(number(2) / Game::FIXED_STEP) : 1);
    PictureView view;
    if (options.size() > 5) {
        view.center = Vector2(number(3), number(4));
        view.halfHeight = number(5);
    }
    if (options.size() > 7) view.size = {int32_t(number(6)), int32_t(number(7))};
    Files::Write(options[1], EncodePng(DrawLevel(level, inputs, view)));
    return 0;
}

}

}

int main(int argc, char** argv) {
    using namespace Brastel;
    try {
        if (argc >= 3 && std::string_view(argv[1]) == "--play") {
            return Play(argv[2], argc > 3 ? std::stod(argv[3]) : 60, argc > 4 ? std::stof(argv[4]) : 0);
        }
        if (argc == 3 && std::string_view(argv[1]) == "--trace") return Trace(argv[2]);
        if (argc >= 3 && std::string_view(argv[1]) == "--try")
            return Try(argv[2], argc > 3 ? std::stoi(argv[3]) : 100);
        if (argc > 3 && std::string_view(argv[1]) == "--draw") return Draw({argv + 2, argv + argc});
        if (argc != 3) throw ArgumentError("build-levels SOURCES OUTPUT");
        Build(argv[1], argv[2]);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
