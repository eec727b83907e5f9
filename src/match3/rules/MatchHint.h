// Looks for the best move while the board waits for one, and shows it to a player who hesitates.
#pragma once
#include "match3/rules/MatchRules.h"

#include <vector>

namespace engine {
template <class T>
class Describer;
}

namespace game {

class MatchHint {
public:
    static void Describe(engine::Describer<MatchHint>& type);

    // What a move does. Tutorials name these by their numbers.
    enum class HintType {
        None,
        MatchThree,
        CreateLineBomb,
        CreateSquareBomb,
        CreatePartyPopper,
        CreateColourBomb,
        TriggerLineBomb,
        TriggerSquareBomb,
        TriggerPartyPopper,
        TriggerColour,
        TriggerFish,
        TriggerLineLineCombo,
        TriggerLineSquareCombo,
        TriggerLineColourCombo,
        TriggerSquareSquareCombo,
        TriggerSquareColourCombo,
        TriggerColourColourCombo,
        TriggerPopperLineCombo,
        TriggerPopperSquareCombo,
        TriggerPopperColourCombo,
        TriggerPopperPopperCombo,
        TriggerFishLineCombo,
        TriggerFishSquareCombo,
        TriggerFishColourCombo,
        TriggerFishPopperCombo,
        TriggerFishFishCombo,
        Unknown,
    };
    struct HintScore {
        TileCoord m_tile; // where the move begins
        InputMoveType m_move = InputMoveType::Tap;
        int m_score = 0; // 0: there is no move
        std::vector<HintType> m_hintTypes;
    };

    // A search has ended: what the best move does.
    static inline engine::Event<const std::vector<HintType>&> OnHintFound;
    // The hint is a tap on this tile, which a finger may show until it is hidden.
    static inline engine::Event<Tile&> OnTapHintShown;
    static inline engine::Event<> OnTapHintHidden;

    // The board has come to rest, or the player may move again: searches and waits anew.
    void Begin();
    // Nothing is to be shown until then.
    void Idle();
    // Each frame while the board waits for a move: looks at one more cell. True when a hint was sent to the tiles' views.
    bool HintCycle(Board& board);
    void EnableHints(bool enable) { m_hintsEnabled = enable; }
    // The best move that was found so far.
    const HintScore& GetCurrentHint() const { return m_bestScore; }

private:
    enum class State { Idle, Searching, Waiting };
    struct HintScoreResult {
        int m_score = 0;
        std::vector<HintType> m_hintTypes; // what it makes comes first
        void Add(const HintScoreResult& other);
    };
    struct Bomb;
    struct Combo;
    static const Bomb kBombs[];
    static const Combo kCombos[];

    bool SearchForHint(Board& board);
    void Consider(TileCoord tile, InputMoveType move, HintScoreResult result);
    HintScoreResult CalculateSwapScore(Board& board, TileCoord from, TileCoord to) const;
    HintScoreResult CalculateComboScore(const Tile& tile1, const Tile& tile2) const;
    HintScoreResult CalculateMatchScore(const Board& board, const Tile& tile) const;
    HintScoreResult CalculateLineScore(const Board& board, const Tile& tile, InputMoveType direction) const;
    HintScoreResult GetTapScore(const Tile& tile) const;
    static const Bomb* FindBomb(TileType type); // none for other pieces
    void AddTriggeredBomb(const Tile& tile, HintScoreResult& result) const;
    int GetColourBonus(const Tile& tile) const;
    void ShowHint(Board& board);

    bool m_hintsEnabled = true;
    float m_showHintDelay = 5; // seconds
    float m_sameHintInterval = 3;

    // What a move is worth.
    int m_match3 = 3;
    int m_createLine = 15;
    int m_createSquare = 15;
    int m_createPartyPopper = 15;
    int m_createColour = 20;
    int m_carpet = 5; // for each cell that a line takes carpet to
    int m_lineBomb = 6;
    int m_squareBomb = 6;
    int m_triggerPartyPopper = 10;
    int m_triggerColour = 10;
    int m_triggerFish = 10;
    int m_lineLine = 25;
    int m_lineSquare = 25;
    int m_squareSquare = 25;
    int m_popperLine = 25;
    int m_popperSquare = 25;
    int m_popperPopper = 25;
    int m_popperColour = 30;
    int m_lineColour = 30;
    int m_squareColour = 30;
    int m_colourColour = 50;
    int m_fishLine = 25;
    int m_fishSquare = 25;
    int m_fishPopper = 25;
    int m_fishColour = 30;
    int m_fishFish = 25;
    int m_tapPenalty = 1000;
    TileColour m_tileColourNeeded = TileColourNone; // moving it is worth more
    int m_tileColourBonusScore = 0;

    State m_state = State::Idle;
    float m_time = 0; // until the hint is shown
    int m_nextCell = 0;
    HintScore m_bestScore;
    bool m_showingFinger = false;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::MatchHint::HintType> {
    static constexpr EnumerationValue values[] = {
        {"None", 0},
        {"MatchThree", 1},
        {"CreateLineBomb", 2},
        {"CreateSquareBomb", 3},
        {"CreatePartyPopper", 4},
        {"CreateColourBomb", 5},
        {"TriggerLineBomb", 6},
        {"TriggerSquareBomb", 7},
        {"TriggerPartyPopper", 8},
        {"TriggerColour", 9},
        {"TriggerFish", 10},
        {"TriggerLineLineCombo", 11},
        {"TriggerLineSquareCombo", 12},
        {"TriggerLineColourCombo", 13},
        {"TriggerSquareSquareCombo", 14},
        {"TriggerSquareColourCombo", 15},
        {"TriggerColourColourCombo", 16},
        {"TriggerPopperLineCombo", 17},
        {"TriggerPopperSquareCombo", 18},
        {"TriggerPopperColourCombo", 19},
        {"TriggerPopperPopperCombo", 20},
        {"TriggerFishLineCombo", 21},
        {"TriggerFishSquareCombo", 22},
        {"TriggerFishColourCombo", 23},
        {"TriggerFishPopperCombo", 24},
        {"TriggerFishFishCombo", 25},
        {"Unknown", 26},
    };
};
