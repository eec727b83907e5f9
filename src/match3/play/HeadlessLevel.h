// Plays levels without showing them, by the same driver as the game: to try levels out, to balance them and to repeat records.
#pragma once
#include "match3/levels/BoardGenerator.h"
#include "match3/play/BoardManager.h"
#include "match3/play/LevelOffers.h"
#include "match3/play/Match3MovesCounter.h"
#include "match3/play/Match3ObjectiveSet.h"

#include <memory>

namespace game {

class RecipePool;

// Turns every offer down: a level ends when its moves do, and nobody leaves it.
class ResignedPlayer final : public LevelOffers {
public:
    static void Describe(engine::Describer<ResignedPlayer>& type);

    void ResetPricing() override {}
    bool OfferMoves(const IExtraMovesInfo&, const Match3Objective*, PurchaseCallback, engine::Delegate<>) override {
        return true;
    }
    void OfferMovesForStars(const IExtraMovesInfo&, PurchaseCallback, engine::Delegate<>) override {}
    void OfferRetry(engine::Delegate<>, engine::Delegate<>) override {}
};

class HeadlessLevel {
public:
    HeadlessLevel(std::shared_ptr<const RecipePool> pool, int recipe);
    ~HeadlessLevel();
    HeadlessLevel(const HeadlessLevel&) = delete;
    HeadlessLevel& operator=(const HeadlessLevel&) = delete;

    // Makes the level. What an outfit brings besides moves is set after this. False when there is no such level.
    bool Prepare(const Match3Bonus& bonus = {});
    // Begins an attempt; the same seed and handicap give the same one. False when the level can't be played.
    bool Begin(int boardSeed, float handicap = 0);
    // Does what the player would and plays it to its end. False when the rules refuse it.
    bool Play(const LevelRecord::Action& action);

    bool IsOver() const { return m_driver->GetBoardState() == BoardManager::BoardStateType::Disabled; }
    bool IsWon() const;
    // After a win: plays the bonus phase to its end.
    void PlayBonus();

    BoardManager& GetDriver() const { return *m_driver; }
    Match3MovesCounter& GetMoves() const { return *m_driver->GetMovesCounter(); }
    Match3ObjectiveSet& GetObjectives() const { return *m_objectives; }

private:
    std::shared_ptr<BoardGenerator> m_generator;
    engine::Ref<BoardManager> m_driver;
    engine::Ref<Match3ObjectiveSet> m_objectives;
};

// Tells boards apart: the pieces of all layers with their colours, health and values.
uint64_t HashBoard(const Board& board);
// For people: a cell is its colour, with the first letters of what it is unless it is a plain tile.
std::string WriteBoard(const Board& board);

} // namespace game
