// build-levels SOURCES OUTPUT: turns the built-in levels from their texts into what the game loads, records
// the replays of their authors from the runs beside them, and writes the index by which all that is found.
// SOURCES/levels.json lists them with their names; what a level and its run tell of themselves is added here.
//
// build-levels --play SOURCE [SECONDS [KEPT]]: looks for a run that finishes the level, and keeps it beside
// the source; the nearest one if there is none. Its first KEPT seconds stay as they were: levels are made bit
// by bit. Tests play these runs, and the times of the medals come from them.
//
// build-levels --draw SOURCE PICTURE [SECOND] [X Y HALF_HEIGHT] [WIDTH HEIGHT]: what is seen at a second of
// that run, or the part of the level around a place.
//
// build-levels --trace SOURCE: where the run leads, in numbers.
#include <cstdio>
#include <filesystem>
#include <map>
#include <pugixml.hpp>
#include <sstream>

#include "engine/data/JsonBinding.h"
#include "engine/files/Files.h"
#include "engine/object/Runtime.h"
#include "src/shared/level/LocalLevel.h"
#include "src/shared/level/files/LevelDataSerializer.h"
#include "src/shared/records/StockLevels.h"
#include "src/shared/replay/ReplayFolders.h"
#include "src/shared/texts/ValueText.h"
#include "tools/levels/AuthorReplay.h"
#include "tools/levels/IsNewer.h"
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

// What a run depends on: this program with the whole simulation in it, and the content that is simulated.
std::vector<fs::path> WhatSimulates(const fs::path& content) {
    std::vector<fs::path> files{fs::read_symlink("/proc/self/exe")};
    for (const char* folder : {"data", "prefabs", "art"}) {
        for (const fs::directory_entry& entry : fs::recursive_directory_iterator(content / folder)) {
            if (entry.is_regular_file()) files.push_back(entry.path());
        }
    }
    return files;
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
    const fs::path list = sources / "levels.json";
    StockLevels levels;
    FromJson(Json::Parse(Files::ReadText(list.string())), levels);
    const std::vector<fs::path> simulation = WhatSimulates(sources / "..");
    std::vector<std::function<void(Thumbnails&)>> drawings;
    auto build = [&](StockLevel& entry, const fs::path& path) {
        entry.group = path.parent_path().filename().string();
        const std::string name = entry.group + "-" + entry.id;
        const std::string file =
            add("bytes", LevelDataSerializer::GetStockFilePath(entry.id, entry.version, entry.group),
                name + ".bytes");
        const std::string replay = add(
            "bytes", ReplayFolders::GetStockFilePath(entry.id, entry.version, entry.group), name + ".replay");
        const std::string recordedRun = add(
            "bytes", ReplayFolders::GetStockRunFilePath(entry.id, entry.version, entry.group), name + ".run");
        const std::vector<fs::path> origins{path, RunOf(path)};
        const Inputs run = InputsFromText(Files::ReadText(RunOf(path)));

        std::shared_ptr<LevelData> level;
        if (IsNewer(file, origins) && IsNewer(file, {list}) && IsNewer(file, simulation)) {
            std::exception_ptr error;
            level = LevelDataSerializer::LoadStockLevelData(Files::Read(file), error);
        }
        if (!level) {
            {
                Runtime runtime;
                level = ReadLevel(path);
            }
            level->version = entry.version;
            const AuthorRun author = RecordAuthorRun(level, run);
            level->authorTime = author.time;
            *level->authorLapTimes = author.lapTimes;
            level->goldMedalTime = MedalTime(author.time, 130);
            level->silverMedalTime = MedalTime(author.time, 180);
            Files::Write(replay, author.replay);
            Files::Write(recordedRun, author.recordedRun);
            Files::Write(file, LevelDataSerializer::ToBytes(*level));  // last: it says that all is there
        }
        entry.ravuLevel = level->ravuLevel;
        entry.laps = level->laps;
        static_cast<LevelTimes&>(entry) = *level;
        drawings.push_back(
            [=, group = entry.group](Thumbnails& thumbnails) { thumbnails.Add(group, level, run, origins); });
    };

    std::map<std::string, fs::path> paths;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(sources)) {
        const std::string name = entry.path().filename().string();
        if (name.ends_with(SOURCE_ENDING))
            paths[name.substr(0, name.size() - SOURCE_ENDING.size())] = entry.path();
    }
    for (const StockLevel* entry : levels.GetAll()) {
        if (!paths.contains(entry->id)) throw InvalidDataError("there is no level " + entry->id);
        build(const_cast<StockLevel&>(*entry), paths[entry->id]);  // of our own list
    }
    Files::Write(add("text", "data/levels", "levels.json"), ToJson(levels).ToString());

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
        std::printf("%.1f s at %.1f, %.1f%s\n", float(n) * Game::FIXED_STEP, track[n].position.x,
                    track[n].position.y, track[n].onGround ? " on the ground" : "");
    }
    const char* end = result.finished ? "finished" : result.dead ? "dead" : "ended";
    std::printf("%s after %lld ms at %.1f, %.1f\n", end, static_cast<long long>(result.time),
                result.position.x, result.position.y);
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
        std::printf("%s: no way found beyond %.1f, %.1f after %.1f s\n", level->id.c_str(), result.position.x,
                    result.position.y, float(run.size()) * Game::FIXED_STEP);
        return 1;
    }
    std::printf("%s: %lld ms\n", level->id.c_str(), static_cast<long long>(result.time));
    return 0;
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
        if (argc > 3 && std::string_view(argv[1]) == "--draw") return Draw({argv + 2, argv + argc});
        if (argc != 3) throw ArgumentError("build-levels SOURCES OUTPUT");
        Build(argv[1], argv[2]);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
