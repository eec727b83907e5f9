// Stands in for the backend on a developer's machine and in tests: all its operations, with the rules that the game relies on. It
// checks signatures and refuses what the real one would.
#pragma once
#include "PlayerStore.h"
#include "backend/TournamentDefinition.h"
#include "backend/rest/ContentModels.h"
#include "backend/rest/FriendModels.h"
#include "backend/rest/ShopModels.h"
#include "backend/rest/Signing.h"
#include "backend/rest/TournamentModels.h"
#include "services/content/GameUpdaterManifest.h"

namespace server {

struct Request {
    std::string method;
    std::string path; // decoded, as the query is
    rest::Parameters query;
    std::string authorisation; // the header QVAuthorisation
    std::string body;
};

struct Reply {
    int status = 200;
    std::string body;
};

// Thrown by an operation that refuses.
struct Refusal {
    int status;
    std::string reason;
};

// The game's rules for prize boxes, which this server doesn't know.
class Boxes {
public:
    virtual ~Boxes() = default;
    // None for an unknown box.
    virtual std::optional<rest::InventoryTransactionInput> Open(const std::string& box, const Player& player) = 0;
    // What the player may hope for; for anybody without a player.
    virtual std::vector<rest::GachaSummaryItem> Describe(const std::string& box, const Player* player) = 0;
};

struct Settings {
    std::filesystem::path folder;      // of the players
    std::filesystem::path content;     // bundles, one folder each
    std::filesystem::path economy;     // the one with prices and boxes
    std::filesystem::path tournaments; // definitions
    std::string contentUrl;            // where clients fetch files of bundles
    rest::SigningInfo game;            // as it signs
    double speed = 1;                  // of the server's calendar: tournaments and daily gifts in minutes instead of days
    Boxes& boxes;
    bool isTalkative = false; // says on the terminal what it is asked
};

// One request on its way through an operation.
struct Call {
    std::vector<std::string> path; // the values in the place of {}
    rest::Parameters query;
    std::string body;
    std::string key;          // that signed
    bool isTold = false;      // what is asked, on the terminal
    Player* player = nullptr; // who asks; none for the game itself

    std::string GetQuery(std::string_view name) const;
    // The player named in the path must be the one who signed.
    Player& GetPlayer() const;
    template <class Model>
    Model Read() const; // in ServerCalls.h
};

class Server {
public:
    explicit Server(Settings settings);

    // One request after another.
    Reply Handle(const Request& request);

private:
    enum class Signer { Nobody, Game, Player };
    struct Operation {
        std::string_view method;
        std::string_view path;
        Signer signer;
        std::string (Server::*handle)(Call& call);
    };
    static std::span<const Operation> GetOperations();
    static bool Matches(std::string_view pattern, std::string_view path, std::vector<std::string>& values);
    void Authenticate(const Request& request, const Operation& operation, Call& call);

    // The server's calendar, in Unix seconds.
    int64_t GetTime() const;
    // Of the server's calendar, as long as the game has to wait.
    int64_t ToClientSeconds(int64_t seconds) const;
    std::string MakeToken(Player& player, const std::string& publicKey) const;
    engine::Json WriteProfile(const Player& player, const std::vector<std::string>* members = nullptr) const;

    // Accounts.cpp
    std::string CreateProfile(Call& call);
    std::string GetProfile(Call& call);
    std::string GetProfiles(Call& call);
    std::string UpdateProfile(Call& call);
    std::string Login(Call& call);
    std::string LoginViaExternalID(Call& call);
    std::string GetExternalIDs(Call& call);
    std::string SetExternalIDs(Call& call);
    std::string LookupExternalIDs(Call& call);
    std::string MarkActiveExternalID(Call& call);
    std::string CompareViaExternalID(Call& call);
    void StoreProfile(Player& player, const rest::UpdateProfileInput& input, const std::string& key);
    engine::Json CompareProfiles(Player& player, const rest::LoginV1Input& input);

    // Possessions.cpp
    std::string GetInventory(Call& call);
    std::string SetInventory(Call& call);
    std::string GetFriends(Call& call);
    std::string GetFriendLevelScore(Call& call);
    std::string DiaryFinishDay(Call& call);
    std::string DiaryGetHistory(Call& call);
    std::string DiaryRefreshDay(Call& call);
    void UseTransactions(Player& player, const rest::SetInventoryInput& input);

    // Offers.cpp
    int64_t GetStartOfDay(const std::optional<int32_t>& timezoneOffset) const;
    rest::ShopOfferInstanceV2 MakeOffer(const engine::Json& offer, const engine::Json& instance, const Player& player,
                                        int64_t startOfDay) const;
    rest::InventoryTransactionInput GrantBox(const std::string& box, const Player& player) const;
    void CheckOffer(const Call& call, const rest::OpenGachaBody& input) const;
    std::string Grant(const Call& call, const rest::OpenGachaBody& input, rest::InventoryTransactionInput transaction,
                      std::string type) const;
    std::string GetShopOffers(Call& call);
    std::string OpenGacha(Call& call);
    std::string SpinGacha(Call& call);

    // Content.cpp
    game::GameUpdaterManifest ReadBundle(const std::string& bundle) const;
    std::vector<rest::BundleAndVersion> GetVersions(const std::vector<std::string>& bundles) const;
    std::string GetPing(Call& call);
    std::string GetGeneral(Call& call);
    std::string GetBundleVersion(Call& call);
    std::string GetBundleVersions(Call& call);
    std::string GetBundleVersionsV2(Call& call);
    std::string GetBundleManifest(Call& call);
    std::string EconomyCheck(Call& call);
    std::string WardrobeReport(Call& call);

    // Tournaments.cpp
    std::string GetTournamentStatus(Call& call);
    std::string JoinTournament(Call& call);
    std::string PostTournamentScore(Call& call);
    std::string LeaveTournament(Call& call);
    std::string GetTournamentReward(Call& call);
    std::string TournamentSkipWait(Call& call);
    std::string GetTournamentDefinition(Call& call);
    // The tournament that players of that rank can enter now.
    std::string FindDefinition(const std::string& rank) const;
    game::TournamentDefinition ReadDefinition(const std::string& id) const;
    int64_t GetBegin(const game::TournamentDefinition& definition) const; // of the present one
    std::vector<rest::TournamentPlayer> GetCompetitors(const TournamentState& state,
                                                       const game::TournamentDefinition& definition) const;
    std::string WriteStatus(const Player& player, const std::string& rank, const char* failureReason = nullptr);
    void AddScore(Player& player, std::string id, int64_t score, const std::optional<engine::Json>& metadata) const;

    // Guests.cpp
    static std::string GetCompetitorName(const std::string& id); // empty for who is none
    engine::Json MakeGuestMetadata(const std::string& id) const;
    static std::string FindGuestFriend(const rest::ExternalID& account);
    std::optional<rest::LevelScore> GetGuestScore(const std::string& id, const std::string& level) const;
    rest::FriendNewState MakeGuestState(const std::string& id) const;

    const Settings m_settings;
    const int64_t m_start;
    std::mutex m_mutex;
    PlayerStore m_players;
    mutable engine::Json m_catalogue; // once guests have to dress
};

} // namespace server
