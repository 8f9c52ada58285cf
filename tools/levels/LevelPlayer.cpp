#include "tools/levels/LevelPlayer.h"

#include <algorithm>
#include <deque>
#include <map>
#include <random>

#include "engine/content/Content.h"
#include "engine/content/Template.h"
#include "src/core/ValueText.h"
#include "src/game/entities/CharacterEntity.h"
#include "src/game/entities/CourseMarkers.h"

namespace Brastel {

namespace {

constexpr int SLICE = 24, LOOK_AHEAD = 16;        // steps by which runs grow, and that they must survive beyond
constexpr size_t KEPT = 40, TRIES_FOR_EACH = 14;  // runs in one round
constexpr int LONGEST_RUN = 60 * 180;

struct Candidate {
    Inputs inputs;
    float left = 0;
};

}

std::string ToText(const Inputs& inputs) {
    std::string text;
    bool held = false;
    size_t length = 0;
    for (size_t n = 0; n <= inputs.size(); ++n) {
        if (n < inputs.size() && inputs[n] == held) {
            ++length;
            continue;
        }
        text += (text.empty() ? "" : " ") + std::to_string(length);
        held = !held;
        length = 1;
    }
    return text;
}

Inputs InputsFromText(std::string_view text) {
    Inputs inputs;
    bool held = false;
    for (std::string_view part : Split(text, ' ')) {
        if (part.empty() || part == "\n") continue;
        while (part.ends_with('\n')) part.remove_suffix(1);
        inputs.insert(inputs.end(), size_t(Parse<int32_t>(part)), held);
        held = !held;
    }
    return inputs;
}

LevelPlayer::LevelPlayer(std::shared_ptr<LevelData> played, std::vector<Vector2> points)
    : level(std::move(played)), way(std::move(points)) {
    Object& root = runtime.AddScene("game").Root();
    game = Content::Current().Get<Template>("prefabs/game")->Instantiate(root)->Get<Game>();
    if (!game->Initialize(level)) throw InvalidDataError("the level can't be loaded whole");
    if (!level->ravuLevel) MeasureCells();
}

void LevelPlayer::MeasureCells() {
    auto* finish = game->GetEntityWithType<EndFlagEntity>();
    if (!finish) throw InvalidDataError("the level has no finish");
    Vector2 min = game->cameraBounds.min.XY(), max = game->cameraBounds.max.XY();
    corner = {int32_t(min.x), int32_t(min.y)};
    size = {int32_t(max.x - min.x) + 1, int32_t(max.y - min.y) + 1};
    steps.assign(size_t(size.x) * size_t(size.y), INT_MAX);
    auto index = [&](Vector2Int cell) { return size_t(cell.y - corner.y) * size_t(size.x) + size_t(cell.x - corner.x); };
    std::deque<Vector2Int> open;
    Vector2Int start{int32_t(std::floor(finish->pos.x)), int32_t(std::floor(finish->pos.y))};
    steps[index(start)] = 0;
    open.push_back(start);
    while (!open.empty()) {
        Vector2Int cell = open.front();
        open.pop_front();
        for (Vector2Int way : {Vector2Int(1, 0), Vector2Int(-1, 0), Vector2Int(0, 1), Vector2Int(0, -1)}) {
            Vector2Int next{cell.x + way.x, cell.y + way.y};
            if (next.x < corner.x || next.y < corner.y || next.x >= corner.x + size.x || next.y >= corner.y + size.y) continue;
            if (steps[index(next)] != INT_MAX || level->terrainTiles.Has(next)) continue;
            steps[index(next)] = steps[index(cell)] + 1;
            open.push_back(next);
        }
    }
}

float LevelPlayer::DistanceLeft(Vector2 position) const {
    if (!way.empty()) {
        float left = 0;
        Vector2 from = position;
        for (size_t n = size_t(reached); n < way.size(); ++n) {
            left += (way[n] - from).Length();
            from = way[n];
        }
        return left;
    }
    if (steps.empty()) {
        auto* finish = game->GetEntityWithType<EndFlagEntity>();
        return finish ? (finish->object->Position().XY() - position).Length() : 0;
    }
    Vector2Int cell{std::clamp(int32_t(std::floor(position.x)), corner.x, corner.x + size.x - 1),
                    std::clamp(int32_t(std::floor(position.y)), corner.y, corner.y + size.y - 1)};
    int left = steps[size_t(cell.y - corner.y) * size_t(size.x) + size_t(cell.x - corner.x)];
    return left == INT_MAX ? 1e6f : float(left);
}

LevelPlayer::Result LevelPlayer::Play(const Inputs& inputs) {
    game->ResetState(true);
    game->ShutdownPartial();
    game->ResetState(true);
    CharacterEntity* character = level->ravuLevel ? game->SpawnCharacter() : game->GetEntityWithType<CharacterEntity>();
    if (!character) throw InvalidDataError("the level has no start");
    game->SetRandomSeed(1);
    game->ProcessLevelStartScriptActivations();
    Result result;
    reached = 0;
    for (bool held : inputs) {
        game->inputState.jump = held && game->inputEnabled;
        game->Step(Game::FIXED_STEP, false);
        if (reached < int(way.size()) - 1 && (character->pos - way[size_t(reached)]).Length() < 3) ++reached;
        if (game->logicState >= GameLogicState::ENDING) {
            result.finished = true;
            result.time = game->GetTimeMillis();
            break;
        }
        if (character->logicState == CharacterLogicState::DEAD) {
            result.dead = true;
            break;
        }
    }
    result.position = character->pos;
    result.left = DistanceLeft(character->pos);
    return result;
}

std::optional<Inputs> LevelPlayer::FindRun(double seconds) {
    std::mt19937 chance(1);
    auto draw = [&](int most) { return int(chance() % uint32_t(most)); };
    auto start = std::chrono::steady_clock::now();
    std::vector<Candidate> best{{Inputs(62, false), 0}};
    float nearest = 1e9f;
    while (int(best[0].inputs.size()) < LONGEST_RUN) {
        std::map<std::tuple<int, int, bool>, Candidate> next;  // the best at each place
        for (const Candidate& candidate : best) {
            for (size_t n = 0; n < TRIES_FOR_EACH; ++n) {
                Inputs tried = candidate.inputs;
                bool wasHeld = tried.back();
                int change = n == 0 ? SLICE + 1 : draw(SLICE), back = draw(3) ? SLICE + 1 : change + 1 + draw(SLICE);
                for (int step = 0; step < SLICE; ++step) {
                    tried.push_back(step < change ? wasHeld : step < back ? !wasHeld : wasHeld);
                }
                Inputs beyond = tried;
                beyond.insert(beyond.end(), LOOK_AHEAD, tried.back());
                Result result = Play(beyond);
                if (result.finished) return beyond;
                if (result.dead) continue;
                auto place = std::tuple(int(result.position.x), int(result.position.y), bool(tried.back()));
                auto [known, isNew] = next.try_emplace(place, Candidate{tried, result.left});
                if (!isNew && result.left < known->second.left) known->second = {tried, result.left};
            }
        }
        if (next.empty()) return {};
        best.clear();
        for (auto& [place, candidate] : next) best.push_back(std::move(candidate));
        std::ranges::sort(best, {}, &Candidate::left);
        if (best.size() > KEPT) best.resize(KEPT);
        nearest = std::min(nearest, best[0].left);
        std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
        if (passed.count() > seconds) {
            Log::Info("got as near as " + std::to_string(nearest));
            return {};
        }
    }
    return {};
}

}
