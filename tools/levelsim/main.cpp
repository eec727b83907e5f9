// Plays levels by itself, for those who balance them, and repeats what players did.
#include "Simulation.h"
#include "boot/GameTypes.h"
#include "diary/LevelReplay.h"
#include "engine/core/Clock.h"
#include "engine/core/Frame.h"
#include "framework/NumberText.h"
#include "match3/play/HeadlessLevel.h"

#include <algorithm>
#include <fmt/format.h>
#include <numeric>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace {

using levelsim::Game;

constexpr const char* kUsage = R"(levelsim POOL LEVEL [--games N]   plays a level (from 1) N times, 200 if not said
levelsim POOL --all [--games N]   plays every level of a pool: a row a level
levelsim POOL LEVEL --seed N      plays one of these games and prints its record
    --steps N                     somebody who has learnt N steps of the dance; otherwise what the story has taught by then
    --boosters                    who takes one of each booster along that the level offers
levelsim --record CODE            repeats a recorded level: the board after each rest, with its hash
)";

struct Options {
    std::string pool;
    int level = 0; // 0: all
    int games = 200;
    std::optional<int> seed;
    std::string record;
    levelsim::Player player;

    bool Read(const std::vector<std::string_view>& arguments) {
        for (size_t i = 0; i < arguments.size(); ++i) {
            const std::string_view argument = arguments[i], next = i + 1 < arguments.size() ? arguments[i + 1] : "";
            if (argument == "--games" || argument == "--seed" || argument == "--record" || argument == "--steps")
                ++i;
            if (argument == "--games")
                games = game::ParseInt(next).value_or(0);
            else if (argument == "--seed")
                seed = game::ParseInt(next);
            else if (argument == "--steps")
                player.steps = game::ParseInt(next);
            else if (argument == "--boosters")
                player.takesBoosters = true;
            else if (argument == "--record")
                record = next;
            else if (argument == "--all")
                level = 0;
            else if (pool.empty())
                pool = argument;
            else if (!(level = game::ParseInt(argument).value_or(0)))
                return false;
        }
        return games > 0 && pool.empty() != record.empty() && (!seed || level > 0);
    }
};

// Scores for the three stars so that of the wins all have one, four of five two, and half three.
std::string SuggestStars(const std::vector<Game>& gamesByScore) {
    constexpr int kStep = 500;
    std::vector<int> scores;
    for (const Game& game : gamesByScore)
        if (game.isWon)
            scores.push_back(game.score);
    if (scores.empty())
        return {};
    const int first = std::max(scores.front() / kStep, 1);
    const int second = std::max(scores[scores.size() * 18 / 100] / kStep, first + 1);
    const int third = std::max(scores[scores.size() * 52 / 100] / kStep, second + 1);
    return fmt::format("{},{},{}", first * kStep, second * kStep, third * kStep);
}

void PrintRow(const game::RecipePool::Recipe& recipe, int level, std::vector<Game> games) {
    const auto share = [&](auto&& matches) {
        return 100.0 * double(std::ranges::count_if(games, matches)) / double(games.size());
    };
    const auto isWon = [](const Game& each) { return each.isWon; };
    const int wins = int(std::ranges::count_if(games, isWon));
    const int movesLeft = std::accumulate(games.begin(), games.end(), 0,
                                          [](int sum, const Game& each) { return sum + (each.isWon ? each.movesLeft : 0); });
    const int boosters =
        std::accumulate(games.begin(), games.end(), 0, [](int sum, const Game& each) { return sum + each.danceBoosters; });
    std::ranges::sort(games, {}, &Game::score);
    const auto quartile = [&](size_t quarter) { return games[(games.size() - 1) * quarter / 4].score; };
    const auto stars = [&](int count) { return share([&](const Game& each) { return each.isWon && each.stars == count; }); };
    fmt::print("{:3}  {:16} {:5.1f} {:6.1f}     {:5.1f}   {:3.0f} {:3.0f} {:3.0f} {:3.0f}   {:7} {:7} {:7}   {}\n", level,
               recipe.m_layoutName, share(isWon), wins ? double(movesLeft) / wins : 0, double(boosters) / double(games.size()),
               stars(0), stars(1), stars(2), stars(3), quartile(1), quartile(2), quartile(3), SuggestStars(games));
}

bool PlayLevels(const Options& options) {
    const auto pool = game::RecipePoolCache::LoadFromPoolName(options.pool);
    if (!pool || options.level > int(pool->m_recipes.size())) {
        fmt::print(stderr, "There is no such level\n");
        return false;
    }
    if (options.seed) {
        fmt::print("{}\n", levelsim::RecordGame(pool, options.level - 1, *options.seed, options.player));
        return true;
    }
    std::vector<int> levels(options.level ? 1 : pool->m_recipes.size());
    std::iota(levels.begin(), levels.end(), options.level ? options.level - 1 : 0);
    const auto start = engine::GetTimeSource().GetMonotonic();
    const auto games = levelsim::PlayPool(pool, levels, options.games, options.player);
    const double seconds = std::chrono::duration<double>(engine::GetTimeSource().GetMonotonic() - start).count();
    if (games.empty()) {
        fmt::print(stderr, "A worker has failed\n");
        return false;
    }
    fmt::print(
        "level  layout          win % moves left  dance   % with 0 1 2 3 stars   score quartiles           fitting stars\n");
    int64_t moves = 0;
    for (size_t i = 0; i < levels.size(); ++i) {
        PrintRow(pool->m_recipes[size_t(levels[i])], levels[i] + 1, games[i]);
        for (const Game& game : games[i])
            moves += game.moves;
    }
    fmt::print("{} moves in {:.2f} s: {:.0f} a second\n", moves, seconds, double(moves) / seconds);
    return true;
}

bool RepeatRecord(const std::string& code) {
    game::LevelReplay replay;
    game::LevelRecord::Error error;
    if (!replay.Read(code, error)) {
        fmt::print(stderr, "{}\n{:>{}} {}\n", code, '^', error.position + 1, error.what);
        return false;
    }
    for (bool goesOn = replay.Begin(); goesOn; goesOn = replay.Next()) {
        const game::Board& board = replay.GetLevel().GetDriver().GetBoard();
        fmt::print("{}{:016x}\n\n", game::WriteBoard(board), game::HashBoard(board));
    }
    if (!replay.IsComplete())
        fmt::print(stderr, "The rules refuse what comes next\n");
    return replay.IsComplete();
}

} // namespace

int main(int argc, char** argv) {
    Options options;
    if (argc == 2 && std::string_view(argv[1]) == "--help") {
        fmt::print("{}", kUsage);
        return 0;
    }
    if (!options.Read({argv + 1, argv + argc})) {
        fmt::print(stderr, "{}", kUsage);
        return 2;
    }
    game::RegisterGameTypes();
    const bool good = options.record.empty() ? PlayLevels(options) : RepeatRecord(options.record);
    engine::DestroyEverything();
    return good ? 0 : 1;
}
