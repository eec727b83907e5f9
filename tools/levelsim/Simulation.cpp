#include "Simulation.h"

#include "diary/StoryLevel.h"
#include "engine/core/Random.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/levels/BoardSetup.h"
#include "match3/play/BoosterChoicePopup.h"
#include "match3/play/HeadlessLevel.h"
#include "match3/play/Match3MovesCounter.h"
#include "match3/play/Match3ObjectiveSet.h"
#include "match3/play/MoveChoice.h"
#include "match3/rules/SeededRandom.h"

#include <algorithm>
#include <cstdio>
#include <new>
#include <optional>
#include <span>
#include <sys/mman.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <utility>

namespace levelsim {

using game::HeadlessLevel;
using game::InputMoveType;
using game::LevelRecord;

namespace {

// Of somebody who wins more often than not. The game helps those who don't.
constexpr float kHandicap = 1;

// A level and somebody to play it.
class Table {
public:
    Table(const std::shared_ptr<const game::RecipePool>& pool, int level, const Player& player) : m_level(pool, level) {
        const std::optional<game::StoryLevel> story = game::FindStoryLevel(pool->m_name, level);
        m_steps = story ? story->steps : game::LevelBuckets::Steps{game::DanceType::Any, 0};
        if (player.steps)
            m_steps.learnt = player.steps;
        const bool isOffered =
            pool->m_recipes[size_t(level)].m_preMatchBoosterAvailability == game::PreMatchBoosterAvailability::Available;
        for (const game::OffBoardBoosterType type : game::BoosterChoicePopup::kOffered)
            if (player.takesBoosters && isOffered && story &&
                game::OffBoardBoosterInfo::Instance().GetInfo(type)->m_unlockLevel <= story->number)
                m_boosters.push_back(type);
    }

    Game Play(int seed);

private:
    void PlaceBoosters();
    int UseBuckets();

    HeadlessLevel m_level;
    game::LevelBuckets::Steps m_steps;
    std::vector<game::OffBoardBoosterType> m_boosters;
};

void Table::PlaceBoosters() {
    game::BoardManager& driver = m_level.GetDriver();
    std::vector<game::Tile*> candidates = game::BoardSetup::SelectRandomTilesToReceiveBoosters(driver.GetBoard());
    for (const game::OffBoardBoosterType booster : m_boosters) {
        for (const game::TileType type : game::BoosterChoicePopup::GetTileTypes(booster)) {
            if (candidates.empty())
                return;
            const size_t drawn = size_t(engine::RandomRange(0, int(candidates.size())));
            const game::Tile& tile = *std::exchange(candidates[drawn], candidates.back());
            candidates.pop_back();
            driver.ConvertTileType(tile.X(), tile.Y(), type, tile.Colour());
        }
        if (booster == game::OffBoardBoosterType::DoubleUmbrella)
            driver.DoubleUmbrella();
    }
}

// People press a full bucket at once.
int Table::UseBuckets() {
    int used = 0;
    for (int i = 0; i < m_steps.learnt && !m_level.IsOver(); ++i)
        used += m_level.Play({.kind = LevelRecord::ActionKind::DressBooster, .number = i});
    return used;
}

Game Table::Play(int seed) {
    HeadlessLevel& level = m_level;
    Game game;
    game::LevelBuckets::NextSteps = m_steps;
    if (!level.Begin(seed, kHandicap))
        return game;
    PlaceBoosters();
    game::SeededRandom random(seed);
    while (!level.IsOver()) {
        game.danceBoosters += UseBuckets();
        if (level.IsOver())
            break;
        const std::optional<LevelRecord::Action> move = game::ChooseMove(level.GetDriver(), level.GetObjectives(), random);
        if (!move || !level.Play(*move))
            break;
    }
    game.isWon = level.IsWon();
    game.moves = level.GetMoves().GetMovesTaken();
    game.movesLeft = level.GetMoves().GetTotalMovesRemaining();
    if (game.isWon)
        level.PlayBonus();
    game.score = level.GetObjectives().GetTotalScore();
    game.stars = level.GetObjectives().GetFilledStars();
    return game;
}

// Memory that forked workers fill for their parent.
class SharedGames {
public:
    explicit SharedGames(size_t count) : m_bytes(count * sizeof(Game)) {
        void* const memory = mmap(nullptr, m_bytes, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
        if (memory == MAP_FAILED)
            throw std::bad_alloc();
        m_games = {static_cast<Game*>(memory), count};
    }
    ~SharedGames() { munmap(m_games.data(), m_bytes); }
    SharedGames(const SharedGames&) = delete;
    SharedGames& operator=(const SharedGames&) = delete;

    std::span<Game> Get() const { return m_games; }

private:
    size_t m_bytes;
    std::span<Game> m_games;
};

} // namespace

std::vector<std::vector<Game>> PlayPool(const std::shared_ptr<const game::RecipePool>& pool, const std::vector<int>& levels,
                                        int games, const Player& player) {
    const SharedGames shared(levels.size() * size_t(games));
    const int workers = std::max(1, int(std::thread::hardware_concurrency()));
    std::vector<pid_t> processes;
    for (int worker = 0; worker < workers; ++worker) {
        const pid_t process = fork();
        if (process != 0) {
            processes.push_back(process);
            continue;
        }
        for (size_t i = 0; i < levels.size(); ++i) {
            Table table(pool, levels[i], player);
            for (int game = worker; game < games; game += workers)
                shared.Get()[i * size_t(games) + size_t(game)] = table.Play(game);
        }
        std::fflush(stdout);
        _exit(0);
    }
    bool allEnded = true;
    for (const pid_t process : processes) {
        int status = 0;
        allEnded &= process > 0 && waitpid(process, &status, 0) == process && status == 0;
    }
    std::vector<std::vector<Game>> result;
    for (size_t i = 0; allEnded && i < levels.size(); ++i) {
        const auto each = shared.Get().subspan(i * size_t(games), size_t(games));
        result.emplace_back(each.begin(), each.end());
    }
    return result;
}

std::string RecordGame(const std::shared_ptr<const game::RecipePool>& pool, int level, int seed, const Player& player) {
    Table(pool, level, player).Play(seed);
    return game::BoardGenerator::RecordCode;
}

} // namespace levelsim
