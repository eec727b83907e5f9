// Counts the machine instructions of a random move, cascades and refused swaps included: on a plain 8x8 board with 5 colours,
// then on 9x9 with 6. Two numbers, a line each, and on a third line how many tiles a move clears on each board. The last line has
// the same with everything that matches can make. Needs valgrind.
#include "engine/display/Sprite.h"
#include "match3/levels/LevelTypes.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/BoardSimulator.h"
#include "match3/rules/Match3Settings.h"
#include "match3/rules/MatchCascade.h"

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <string>

using game::BoardProperties;

namespace {

constexpr int kMoves = 3000;

struct PlainBoard {
    int size;
    int colours;
    const char* shapes; // that matches may have; H3 makes no bombs
};
constexpr PlainBoard kBoards[] = {{8, 5, "H3"}, {9, 6, "H3"}, {8, 5, ""}, {9, 6, ""}};

int g_cleared = 0;
void CountCleared(game::Tile&, bool) {
    ++g_cleared;
}

// Spawners at the top, exits at the bottom, and nothing but tiles between.
void SetUp(const PlainBoard& plain, game::Board& board) {
    engine::SetAssetLoader<engine::Sprite>(
        [](std::string_view) -> std::shared_ptr<void> { return std::make_shared<engine::Sprite>(); });
    game::RegisterLevelTypes();
    BoardProperties::ReferenceTiles = engine::Asset<game::ReferenceTiles>("ReferenceTiles");
    BoardProperties::MergeResults = *engine::Asset<game::MergeResults>("MergeResults");
    BoardProperties::MergeResults.Setup(plain.shapes);
    BoardProperties::BoardWidth = BoardProperties::BoardHeight = plain.size;
    const int indices[] = {1, 2, 3, 4, 7, 5};
    BoardProperties::ColourDistribution.ChooseColours(BoardProperties::Randomiser, plain.colours, indices, {}, {});
    board.Resize();
    for (int x = 0; x < plain.size; ++x) {
        board.Spawners().push_back({x, 0});
        board.Portals().push_back({'X', x, plain.size - 1});
    }
    game::MatchCascade::ProcessFalls(board, 0, true);
    game::Match3Settings::Instance(); // are read once, not by a move
}

int Play(const PlainBoard& plain) {
    game::Board board;
    SetUp(plain, board);
    game::BoardSimulator simulator(board);
    game::Tile::TileRemoved.Add(engine::Bind<&CountCleared>());
    for (int i = 0; i < kMoves; ++i)
        if (!simulator.PlayRandomMove())
            return 1;
    std::printf("%d\n", g_cleared);
    return 0;
}

// Runs this program once more and counts what its moves take. The numbers are instructions and cleared tiles.
bool Measure(const char* program, int board, double& instructions, double& cleared) {
    const std::string command = "valgrind --tool=callgrind --callgrind-out-file=/dev/null --collect-atstart=no "
                                "--toggle-collect='*BoardSimulator::PlayRandomMove*' '" +
                                std::string(program) + "' --play " + std::to_string(board) + " 2>&1";
    FILE* const output = popen(command.c_str(), "r");
    if (!output)
        return false;
    instructions = cleared = 0;
    for (char line[512]; std::fgets(line, sizeof line, output);) {
        if (const char* const collected = std::strstr(line, "Collected : "))
            instructions = std::atof(collected + 12) / kMoves;
        else if (line[0] != '=')
            cleared = std::atof(line) / kMoves;
    }
    return pclose(output) == 0 && instructions > 0;
}

} // namespace

int main(int count, char** arguments) {
    if (count == 3 && std::strcmp(arguments[1], "--play") == 0)
        return Play(kBoards[size_t(std::atoi(arguments[2])) % std::size(kBoards)]);
    double instructions[4], cleared[4];
    for (int board = 0; board < 4; ++board)
        if (!Measure(arguments[0], board, instructions[board], cleared[board])) {
            std::fprintf(stderr, "Could not measure: is valgrind installed?\n");
            return 1;
        }
    std::printf("%.0f\n%.0f\ntiles cleared a move: %.2f and %.2f\n", instructions[0], instructions[1], cleared[0], cleared[1]);
    std::printf("with bombs: %.0f and %.0f, %.2f and %.2f tiles\n", instructions[2], instructions[3], cleared[2], cleared[3]);
}
