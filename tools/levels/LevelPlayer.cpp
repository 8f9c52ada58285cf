/*
 * Plays a level from given inputs and searches for inputs that finish it. The constructor loads
 * the game once and measures the distances to its goals; Play then resets that same game for each
 * run. FindRun adds random presses to known inputs, replays the whole and ranks the places where
 * the character lived on. A run that finishes goes through Shorten, which replays it with small
 * changes and keeps those that do no harm. All of this needs exact replays, so Play fixes the seed
 * and the order of its resets.
 */
#include "tools/levels/LevelPlayer.h"

#include <algorithm>
#include <array>
#include <deque>
#include <map>
#include <random>
#include <set>

#include "src/shared/game/LoadGame.h"
#include "src/shared/game/entities/CharacterEntity.h"
#include "src/shared/game/entities/CourseMarkers.h"
#include "src/shared/texts/ValueText.h"

namespace Brastel {

namespace {

constexpr int ATTEMPT = 120;  // steps that are tried out from a place
constexpr size_t SAFE_ON_GROUND = 4,
                 SAFE = 45;  // steps that a run must live on for a place to count as reached
constexpr size_t LONGEST_RUN = 60 * 180;
constexpr int STEPS_OF_WAITING = 30;     // after which a place counts as another one
constexpr float FALLING_FOR_GOOD = -55;  // nothing below has stopped it
constexpr float NEAR = 1.3f;             // to a point of the way
constexpr float PASSING = 5;             // as near, a point counts for who has come further than it
constexpr int UNREACHABLE = 1000000;
constexpr float HASTE = 0.05f;  // cells by which a place falls back for each step on the way to it
constexpr float PATIENCE = 2;   // cells by which a place falls back after each attempt from it

// A place of the level and how the character moves there; and when, where scripts move the ground.
using Place = std::array<int, 7>;

// The quickest known way to a place.
struct Arrival {
    Inputs inputs;
    float left = 0;
    int attempts = 0;
    // The lowest rank is tried first. With 10 cells left, 3 attempts and 200 inputs it is 10 + 6 +
    // 10 = 26.
    float Rank() const { return left + PATIENCE * float(attempts) + HASTE * float(inputs.size()); }
};

}

// The first number always counts released steps, so two held steps and a released one give "0 2
// 1", and no inputs at all give "0".
std::string ToText(const Inputs& inputs) {
    std::string text;
    bool held = false;
    size_t length = 0;
    // Going one past the end writes the last stretch, which no change of input would end.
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
        // A 0 adds no steps but still turns the state over, which is how a run begins with the
        // button held.
        inputs.insert(inputs.end(), size_t(Parse<int32_t>(part)), held);
        held = !held;
    }
    return inputs;
}

float PlayStep(Game& game, bool held) {
    // The scale comes before fixedDeltaTime is read, as scripts may have changed it since the last
    // step.
    GetClock().SetTimeScale(game.timeScale);
    const float dt = GetClock().fixedDeltaTime;
    game.inputState.jump = held && game.inputEnabled;
    game.Step(dt, false);
    return dt;
}

LevelPlayer::LevelPlayer(std::shared_ptr<LevelData> played, const std::vector<Vector2>& way)
    : level(std::move(played)) {
    game = &LoadGame(runtime, level);
    game->ResetState(true);
    auto* finish = game->GetEntityWithType<EndFlagEntity>();
    if (!finish) throw InvalidDataError("the level has no finish");
    for (Vector2 point : way) goals.push_back({point});
    goals.push_back({finish->object->Position().XY()});

    Vector2 min = game->cameraBounds.min.XY(), max = game->cameraBounds.max.XY();
    corner = {int32_t(min.x), int32_t(min.y)};
    size = {int32_t(max.x - min.x) + 1, int32_t(max.y - min.y) + 1};
    // From the finish backwards: DistanceLeft for goal n + 1 needs the cells and the beyond of
    // that goal, which are complete only then. The finish keeps a beyond of 0.
    for (size_t n = goals.size(); n-- > 0;) {
        if (!level->ravuLevel) MeasureCells(goals[n]);
        if (n + 1 == goals.size()) continue;
        goals[n].beyond = DistanceLeft(goals[n].position, n + 1);
    }
}

// How many cells lie between each free cell and the goal.
void LevelPlayer::MeasureCells(Goal& goal) const {
    goal.steps.assign(size_t(size.x) * size_t(size.y), UNREACHABLE);
    std::deque<Vector2Int> open{CellAt(goal.position)};
    goal.steps[IndexOf(open.front())] = 0;
    // The queue hands out cells in the order of their distance, so the first number a cell gets is
    // its lowest and stays. Cells that are walled off keep UNREACHABLE.
    while (!open.empty()) {
        Vector2Int cell = open.front();
        open.pop_front();
        for (auto [x, y] : {std::pair(1, 0), std::pair(-1, 0), std::pair(0, 1), std::pair(0, -1)}) {
            Vector2Int next{cell.x + x, cell.y + y};
            if (next.x < corner.x || next.x >= corner.x + size.x) continue;
            if (next.y < corner.y || next.y >= corner.y + size.y) continue;
            if (goal.steps[IndexOf(next)] != UNREACHABLE || level->terrainTiles.Has(next)) continue;
            goal.steps[IndexOf(next)] = goal.steps[IndexOf(cell)] + 1;
            open.push_back(next);
        }
    }
}

// A position outside the bounds counts as the nearest cell at the edge, so its index is always
// within the list.
Vector2Int LevelPlayer::CellAt(Vector2 position) const {
    return {
        std::clamp(int32_t(std::floor(position.x)), corner.x, corner.x + size.x - 1),
        std::clamp(int32_t(std::floor(position.y)), corner.y, corner.y + size.y - 1)};
}

size_t LevelPlayer::IndexOf(Vector2Int cell) const {
    return size_t(cell.y - corner.y) * size_t(size.x) + size_t(cell.x - corner.x);
}

float LevelPlayer::DistanceLeft(Vector2 position, size_t next) const {
    const Goal& goal = goals[next];
    if (goal.steps.empty()) return (goal.position - position).Length() + goal.beyond;
    return float(goal.steps[IndexOf(CellAt(position))]) + goal.beyond;
}

// Some points are hard to touch: passing them will do.
bool LevelPlayer::HasReached(Vector2 position, size_t next) const {
    const Goal& goal = goals[next];
    if ((position - goal.position).Length() < NEAR) return true;
    // With 20 cells beyond the point, a character 4 cells past it has 24 < 25 left by way of the
    // point and 16 < 20 without it, which counts. This reads goals[next + 1], so next must not be
    // the finish.
    return DistanceLeft(position, next) < goal.beyond + PASSING &&
           DistanceLeft(position, next + 1) < goal.beyond;
}

// Stops early at the finish, at a death or in a fall for good. The step that ends the run so
// counts in result.steps but doesn't get into the track, which is then one shorter.
LevelPlayer::Result LevelPlayer::Play(const Inputs& inputs, std::vector<Moment>* track) {
    runtime.RunFrame(0);  // frees what the run before has left
    game->ResetState(true);
    game->ShutdownPartial();
    game->ResetState(true);
    const CharacterEntity& character = FindCharacter(*game);
    game->ResetState(true);  // puts a new character where a run begins
    // Seeded after the last reset and before the start scripts, so that random numbers repeat from
    // run to run.
    game->SetRandomSeed(1);
    game->ProcessLevelStartScriptActivations();
    Result result;
    size_t reached = 0;  // of the goals
    for (bool held : inputs) {
        ++result.steps;
        PlayStep(*game, held);
        if (reached + 1 < goals.size() && HasReached(character.pos, reached)) ++reached;
        if (game->logicState >= GameLogicState::ENDING) {
            result.finished = true;
            break;
        }
        bool isLost = level->ravuLevel && character.velocity.y < FALLING_FOR_GOOD;
        if (character.logicState == CharacterLogicState::DEAD || isLost) {
            result.dead = true;
            break;
        }
        if (track)
            track->push_back(
                {character.pos, character.velocity, DistanceLeft(character.pos, reached), int(reached),
                 character.onGround});
    }
    result.time = game->GetTimeMillis();
    result.position = character.pos;
    result.left = DistanceLeft(character.pos, reached);
    return result;
}

Inputs LevelPlayer::FindRun(double seconds, Inputs beginning) {
    std::mt19937 chance(1);
    auto draw = [&](int least, int most) { return least + int(chance() % uint32_t(most - least + 1)); };
    auto start = std::chrono::steady_clock::now();

    std::map<Place, Arrival> arrivals;
    std::set<std::pair<float, Place>> ranking;  // the most promising ones first
    arrivals[{}] = {std::move(beginning), 1e6f};
    // Rank 0 brings the beginning up first. After that its 1e6 cells put it behind places from
    // which a way to the finish is known.
    ranking.emplace(0.0f, Place{});
    Inputs nearest = arrivals[{}].inputs, finished;
    float nearestLeft = 1e9f;
    std::vector<Moment> track;
    while (!ranking.empty()) {
        std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
        if (passed.count() > seconds) break;

        auto first = ranking.begin();
        Place place = first->second;
        // A place must stand in the ranking under its present Rank(), because a later erase looks
        // it up by that value. So it is taken out before its attempts change and put back after.
        ranking.erase(first);
        Arrival& from = arrivals[place];
        ++from.attempts;
        ranking.emplace(from.Rank(), place);

        Inputs tried = from.inputs;
        size_t known = tried.size();
        for (bool held = draw(0, 1); tried.size() < known + ATTEMPT; held = !held) {
            // A third of the stretches last 1 to 6 steps, four ninths 6 to 36 and two ninths 30 to
            // 80. Half of the released ones then become 1 to 4 steps, which gives presses in quick
            // succession.
            int length = draw(0, 2) == 0 ? draw(1, 6) : draw(0, 2) ? draw(6, 36) : draw(30, 80);
            if (!held && draw(0, 1)) length = draw(1, 4);
            tried.insert(tried.end(), size_t(length), held);
        }
        tried.resize(known + ATTEMPT);
        // A run that is longer than the best finish can't replace it, so it isn't played further.
        if (!finished.empty() && tried.size() > finished.size()) tried.resize(finished.size());
        if (tried.size() > LONGEST_RUN) continue;

        track.clear();
        Result result = Play(tried, &track);
        if (result.finished) {
            tried.resize(track.size() + 1);
            if (finished.empty() || tried.size() < finished.size()) finished = tried;
        }
        // Looks at every fourth new step. When nothing was known before and all 120 steps are
        // lived through, the last place kept in the air is step 71, as 71 + 45 < 120, and on the
        // ground step 115.
        for (size_t n = known + 3; n < track.size(); n += 4) {
            const Moment& moment = track[n];
            if (n + (moment.onGround ? SAFE_ON_GROUND : SAFE) >= track.size()) continue;
            Place reachedPlace{
                int(std::floor(moment.position.x)),
                int(std::floor(moment.position.y)),
                int(std::round(moment.velocity.x / 8)),
                int(std::round(moment.velocity.y / 10)),
                int(tried[n]),
                moment.reached,
                level->ravuLevel && moment.onGround ? int(n) / STEPS_OF_WAITING : 0};
            auto [arrival, isNew] = arrivals.try_emplace(reachedPlace);
            if (!isNew && arrival->second.inputs.size() <= n + 1) continue;
            // The old entry has to go while Rank() still gives its key. The shorter way then
            // starts with 0 attempts.
            if (!isNew) ranking.erase({arrival->second.Rank(), reachedPlace});
            arrival->second = {Inputs(tried.begin(), tried.begin() + int64_t(n) + 1), moment.left};
            ranking.emplace(arrival->second.Rank(), reachedPlace);
            if (moment.left >= nearestLeft) continue;
            nearestLeft = moment.left;
            nearest = arrival->second.inputs;
        }
    }
    return finished.empty() ? nearest : Shorten(finished);
}

// Leaves out what changes nothing, then lets presses and releases come earlier as long as that makes it
// quicker.
Inputs LevelPlayer::Shorten(Inputs run) {
    Result best = Play(run);
    auto improve = [&](Inputs tried, bool asQuick) {
        Result result = Play(tried);
        if (!result.finished || (asQuick ? result.time > best.time : result.time >= best.time)) return false;
        best = result;
        run = std::move(tried);
        run.resize(size_t(result.steps));
        return true;
    };
    improve(run, true);
    // Only a strictly lower time asks for another round, so this ends.
    for (bool better = true; better;) {
        better = false;
        for (size_t n = STEPS_BEFORE_START; n < run.size(); ++n) {
            if (run[n] == run[n - 1]) continue;
            size_t end = n;
            while (end < run.size() && run[end] == run[n]) ++end;
            // Turning a stretch over joins it with its neighbours: released 10, held 4, released
            // 10 becomes released 24. That stays if the run is no slower.
            Inputs tried = run;
            std::fill(tried.begin() + int64_t(n), tried.begin() + int64_t(end), !run[n]);
            if (improve(tried, true)) continue;
            for (size_t cut : {16, 8, 4, 2, 1}) {
                // Keeps the cut out of the steps before the start: at n = 70 a cut of 8 removes
                // steps 62 to 69, and one of 16 is passed over.
                if (n < STEPS_BEFORE_START + cut) continue;
                tried = run;
                tried.erase(tried.begin() + int64_t(n - cut), tried.begin() + int64_t(n));
                tried.resize(run.size(), run.back());
                if (!improve(tried, false)) continue;
                better = true;
                break;
            }
        }
    }
    return run;
}

}
