// People whom nobody plays: competitors in tournaments, and friends of the accounts that the game's stand-in network knows. All
// about them follows from their ids.
#include "ServerCalls.h"

#include <array>
#include <fmt/format.h>

namespace server {

using engine::Json;

namespace {

constexpr std::string_view kFriendAccount = "desk-friend-";
constexpr std::string_view kFriend = "friend-";
constexpr std::string_view kCompetitor = "guest-";
constexpr int kChapters = 4;
constexpr int kMostLevels = 60; // in a chapter
constexpr std::array kDances{"Waltz", "Jive", "Salsa", "Quickstep", "Tango"};
// None that a bot has.
constexpr std::array kNames{"Amélie", "Anton",  "Bianca", "Carlos", "Chiara", "Dimitra", "Elena", "Emil",    "Fatima", "Felix",
                            "Greta",  "Giulia", "Hugo",   "Irene",  "Ioanna", "Jonas",   "Jun",   "Katya",   "Lars",   "Leila",
                            "Lucía",  "Marco",  "Hana",   "Milan",  "Nadia",  "Nikos",   "Samir", "Olga",    "Oscar",  "Paula",
                            "Rafael", "Rosa",   "Silvia", "Stefan", "Tamar",  "Theo",    "Ulla",  "Valeria", "Wen",    "Yara"};

template <class List>
size_t ChooseIndex(const List& list, const std::string& text) {
    // A share is below 1, so the index stays within the list: of five dances, 0.5 gives 2, which
    // is Salsa. An empty list would give 0, so callers have to rule it out.
    return size_t(GetShare(text) * double(list.size()));
}

} // namespace

// Eight hex digits are 32 bits, and divided by 2^32 they make a number from 0 to just below 1:
// "80000000" is 0.5. The same text gives the same number in every run, which is why nothing about
// guests has to be stored.
double GetShare(const std::string& text) {
    return double(std::stoul(HashAsHex(text).substr(0, 8), nullptr, 16)) / 4294967296.0;
}

// Those of one tournament have different names.
std::string Server::GetCompetitorName(const std::string& id) {
    if (!id.starts_with(kCompetitor))
        return "";
    const size_t dash = id.rfind('-'); // before the number of the competitor
    const size_t number = size_t(std::abs(std::atoi(id.c_str() + dash + 1)));
    // What precedes the number picks where to start, and the number counts on from there. With a
    // start of 38, competitor 3 is at 41 % 40 = 1, Anton. Names repeat only when numbers are 40
    // apart.
    return kNames[(ChooseIndex(kNames, id.substr(0, dash)) + number) % kNames.size()];
}

// How they dance and what they wear.
Json Server::MakeGuestMetadata(const std::string& id) const {
    // Read for the first guest and kept, so later edits of the catalogue don't show in guests
    // until a restart.
    if (m_catalogue.IsNull())
        m_catalogue = ReadSettings(m_settings.economy / "Catalogue.json");
    Json costume = Json::Object();
    for (const auto& [list, slot] : {std::pair("m_outfit", "outfit"), std::pair("m_shoes", "shoes"), std::pair("m_hair", "hair"),
                                     std::pair("m_hairColour", "hairColour")}) {
        std::vector<std::string> items;
        for (const Json& item : m_catalogue[list].GetItems())
            if (item["m_femaleItem"].GetBool() && !item["m_hidden"].GetBool())
                items.push_back(item["m_itemID"].GetText());
        // The slot is part of the text, so that each piece is chosen on its own. A slot for which
        // nothing is left is omitted.
        if (!items.empty())
            costume.Append(slot, items[ChooseIndex(items, id + slot)]);
    }
    Json metadata = Json::Object();
    metadata.Append("danceType", kDances[ChooseIndex(kDances, id + "dance")]);
    metadata.Append("femaleCharacter", std::move(costume));
    return metadata;
}

// Empty for accounts that belong to nobody.
std::string Server::FindGuestFriend(const rest::ExternalID& account) {
    const std::string id = account.Id.value_or("");
    // "desk-friend-7" becomes "friend-7".
    return id.starts_with(kFriendAccount) ? std::string(kFriend) + id.substr(kFriendAccount.size()) : "";
}

std::optional<rest::LevelScore> Server::GetGuestScore(const std::string& id, const std::string& level) const {
    const size_t dash = level.rfind('-');
    const int number = dash == std::string::npos ? 0 : std::atoi(level.c_str() + dash + 1);
    // The share of guest and chapter says how far the guest has got: 0.5 gives levels 1 to 30 of
    // that chapter and none after. A name without a dash has number 0 and returns before substr is
    // reached.
    if (!id.starts_with(kFriend) || number < 1 || number > kMostLevels * GetShare(id + level.substr(0, dash)))
        return std::nullopt;
    rest::LevelScore score;
    score.Level = level;
    // From 6000 to just below 20000. Above 14000, a share of about 0.57, it is three stars,
    // otherwise two.
    score.Score = int32_t(6000 + 14000 * GetShare(id + level));
    score.Stars = *score.Score > 14000 ? 3 : 2;
    return score;
}

rest::FriendNewState Server::MakeGuestState(const std::string& id) const {
    rest::FriendNewState state;
    state.Ostrelid = id;
    state.Token = "1";
    // The middle value is from 1 to 5.
    state.Diary = {"1", 1 + int32_t(5 * GetShare(id)), ""};
    state.LevelScores.emplace();
    // Tries all 240 levels with GetGuestScore, so this list and a question about a single level
    // always agree.
    for (int chapter = 1; chapter <= kChapters; ++chapter)
        for (int level = 1; level <= kMostLevels; ++level)
            if (const auto score = GetGuestScore(id, fmt::format("Chapter{}-{}", chapter, level)))
                state.LevelScores->push_back(*score);
    return state;
}

} // namespace server
