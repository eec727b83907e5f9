#include "Simulation.h"

#include "match3/levels/BoardGenerator.h"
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

namespace levelsim {

using game::HeadlessLevel;
using game::InputMoveType;
using game::LevelRecord;

namespace {

// Of somebody who wins more often than not. The game helps those who don't.
constexpr float kHandicap = 1;

Game PlayGame(HeadlessLevel& level, int seed) {
    Game game;
    if (!level.Begin(seed, kHandicap))
        return game;
    game::SeededRandom random(seed);
    while (!level.IsOver()) {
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
                                        int games) {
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
            HeadlessLevel level(pool, levels[i]);
            for (int game = worker; game < games; game += workers)
                shared.Get()[i * size_t(games) + size_t(game)] = PlayGame(level, game);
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

std::string RecordGame(const std::shared_ptr<const game::RecipePool>& pool, int level, int seed) {
    HeadlessLevel played(pool, level);
    PlayGame(played, seed);
    return game::BoardGenerator::RecordCode;
}

} // namespace levelsim
