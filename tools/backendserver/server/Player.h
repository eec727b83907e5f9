// What the stand-in server knows of one player.
#pragma once
#include "backend/rest/AccountModels.h"

#include <map>

namespace server {

namespace rest = game::rest;

// One device that may sign for the player.
struct Key {
    static void Describe(engine::Describer<Key>& type);

    std::string publicKey; // as requests name it
    std::string tokenHash;
};

// The player's place in a tournament.
struct TournamentState {
    static void Describe(engine::Describer<TournamentState>& type);

    std::string definition;
    int64_t begin = 0; // of the tournament, Unix seconds; 0: the player is in none
    int64_t score = 0;
    std::string metadata; // JSON text of the latest score
    int32_t levelIndex = 0;
    int64_t lastLevel = 0; // Unix seconds
    int32_t cooldownsSkipped = 0;
    bool isTutorial = false;
    bool isRewardClaimed = false;
    std::optional<rest::InventoryTransactionInput> prize; // once it is drawn
};

// The latest turn of a prize wheel. What it stopped at gets better once the game has given the prize.
struct WheelSpin {
    static void Describe(engine::Describer<WheelSpin>& type);

    std::string transaction;
    std::string wheel;
    int32_t segment = 0;
};

struct Player {
    static void Describe(engine::Describer<Player>& type);

    rest::GetInventoryOutput GetInventory(bool withScores) const;
    int32_t GetLevelStars() const;

    std::string id;
    std::vector<Key> keys;
    std::map<std::string, std::string> kv; // the profile as the game saved it
    int32_t csid = 0;                      // counts the saves
    int32_t continued = 0;                 // the save that the newest goes on from
    std::optional<std::string> news;       // the last transaction that came with the newest
    std::string lastSaver;                 // the key of the device that saved last
    int64_t lastSave = 0;                  // Unix seconds
    std::vector<rest::ExternalID> accounts;
    std::vector<rest::ExternalID> choices; // those that go on with this profile, and with no other
    std::map<std::string, rest::InventoryItem> items;
    std::map<std::string, std::string> scenery;
    std::map<std::string, rest::LevelScore> levelScores;
    std::vector<std::string> transactions; // ids: none counts twice
    int32_t iapCount = 0;
    std::map<std::string, std::vector<int64_t>> purchases; // by offer, in Unix seconds
    WheelSpin lastSpin;
    std::map<std::string, std::vector<int32_t>> wheels; // how good their segments are
    std::string diaryDay;
    TournamentState tournament;
    std::vector<std::string> scores; // of tournaments: none counts twice
};

} // namespace server
