// build-levels SOURCES OUTPUT: turns the built-in levels from their texts into what the game loads, records
// the replays of their authors from the runs beside them, and writes the index by which all that is found.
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
    fs::path catalogue = path.parent_path() / "../../data/levels.json";
    if (!fs::exists(catalogue)) return level;  // of a level that is only being tried out
    StockLevels levels;
    FromJson(Json::Parse(Files::ReadText(catalogue.string())), levels);
    if (const StockLevel* entry = levels.Find(level->id)) {
        level->version = entry->version;
        level->UpdateLevelProperties(entry->ToLocalLevel());  // the times of the medals
    }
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

void Build(const fs::path& sources, const fs::path& output) {
    fs::create_directories(output);
    pugi::xml_document index;
    pugi::xml_node root = index.append_child("Content");
    std::vector<fs::path> paths;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(sources)) {
        if (entry.path().string().ends_with(SOURCE_ENDING)) paths.push_back(entry.path());
    }
    std::ranges::sort(paths);
    auto add = [&](const std::string& address, const std::string& file) {
        pugi::xml_node node = root.append_child("File");
        node.append_attribute("kind") = "bytes";
        node.append_attribute("address") = address.c_str();
        node.append_attribute("file") = file.c_str();
        return (output / file).string();
    };
    std::vector<std::function<void(Thumbnails&)>> drawings;
    for (const fs::path& path : paths) {
        std::shared_ptr<LevelData> level;
        Bytes bytes;
        {
            Runtime runtime;
            level = ReadLevel(path);
            bytes = LevelDataSerializer::ToBytes(*level);
        }
        std::string group = path.parent_path().filename().string(), name = group + "-" + level->id;
        std::string target =
            add(LevelDataSerializer::GetStockFilePath(level->id, level->version, group), name + ".bytes");
        if (!Files::Exists(target) || Files::Read(target) != bytes) Files::Write(target, bytes);

        const std::string replay =
            add(ReplayFolders::GetStockFilePath(level->id, level->version, group), name + ".replay");
        const std::string recordedRun =
            add(ReplayFolders::GetStockRunFilePath(level->id, level->version, group), name + ".run");
        const std::vector<fs::path> origins{path, RunOf(path)};
        const Inputs run = InputsFromText(Files::ReadText(RunOf(path)));
        if (!IsNewer(replay, origins) || !IsNewer(recordedRun, origins)) {
            const AuthorRun recorded = RecordAuthorRun(level, run);
            Files::Write(replay, recorded.replay);
            Files::Write(recordedRun, recorded.recordedRun);
        }
        drawings.push_back([=](Thumbnails& thumbnails) { thumbnails.Add(group, level, run, origins); });
    }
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
