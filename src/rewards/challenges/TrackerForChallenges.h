// Counts for the player's profile what challenges may ask for, in levels, tournaments and at the prize wheel.
#pragma once
#include "framework/InstantMessageSystem.h"
#include "match3/rules/ComboOutcome.h"
#include "rewards/challenges/OwnedItems.h"

#include <optional>
#include <string>

namespace game {

class Tile;
struct TileSpawningInfo;

class TrackerForChallenges final : public engine::Object {
public:
    TrackerForChallenges();
    ~TrackerForChallenges() override;

    const OwnedItems& GetOwnedItems();
    // Another profile has taken the place of the one before.
    void ForgetOwnedItems() { m_ownedItems.reset(); }

private:
    void TileRemoved(Tile& tile, bool scoring);
    void TileSpawned(Tile& tile, const TileSpawningInfo& info);
    void BombsCombined(ComboOutcome outcome, Tile& first, Tile& second);
    void BoardBecameStable(bool stable);
    bool BucketUsed(const InstantMessageSystem::Parameters* parameters);
    void ScoreSubmitted(int64_t score);
    void TournamentEntered();
    void TournamentLeft(int position);
    void LevelWon(const std::string& level, int64_t score);
    bool WheelSpun();
    bool InventoryChanged();

    template <class Call>
    void EachSource(Call&& call);

    bool m_dataWasModified = false;         // by a tile, since the last save
    std::optional<OwnedItems> m_ownedItems; // none until somebody asks: before, the catalogue may still be updated
};

} // namespace game
