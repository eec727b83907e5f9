/*
 * Opens the prize boxes read from "gacha.json" and tells what they hold. Opening, summary and
 * availability all pass through UseBox, which looks up the box, builds a player from the current
 * profile and hands both to the caller's function. The box table is loaded once and kept, whereas
 * the player is built anew for each call, so he reflects the inventory of that moment.
 */
#include "rewards/gacha/GachaOfflineManager.h"

#include "fashion/CatalogueHandler.h"
#include "framework/JSONBundle.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "rewards/gacha/GachaSim.h"
#include "shop/ShopManager.h"
#include "ui/GachaAssetsManager.h"

#include <fmt/format.h>

namespace game {

void GachaOfflineManager::Describe(engine::Describer<GachaOfflineManager>& type) {
    type.Base<Component>().Action("ShowContents", &GachaOfflineManager::ShowContents);
}

const GachaBoxes& GachaOfflineManager::GetBoxes() {
    if (!m_boxes)
        JSONBundle("Economy", "gacha.json").LoadBundle(m_boxes.emplace());
    return *m_boxes;
}

// Calls it with the box and the player. What is wrong with the box is logged, and an empty result comes back.
template <class Result, class Use>
Result GachaOfflineManager::UseBox(std::string_view boxName, Use&& use) {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
    const GachaBox* const box = GetBoxes().Find(boxName);
    // A missing profile or catalogue ends here too, with the same message as an unknown name. The
    // empty result is no transaction, no lines or false, depending on the caller.
    if (!profile || !catalogue || !box) {
        engine::LogError(fmt::format("There is no prize box \"{}\"", boxName));
        return {};
    }
    try {
        // The player lives just for this call, and with him the lists of items he caches, so
        // nothing stale reaches the next opening.
        return use(*box, GachaOffline::ThePlayer(catalogue->GetCatalogueManager(), profile->Inventory));
    } catch (const std::exception& exception) {
        engine::LogError(fmt::format("The prize box \"{}\": {}", boxName, exception.what()));
        return {};
    }
}

std::optional<Transaction> GachaOfflineManager::OpenGacha(std::string_view boxName, TransactionEnvironment environment) {
    return UseBox<std::optional<Transaction>>(boxName, [&](const GachaBox& box, const GachaOffline::Player& player) {
        auto transaction = box.OpenBox(player, environment);
        // Having nothing to give is no exception but an empty result of OpenBox, hence a warning
        // here and not the error of UseBox.
        if (!transaction)
            engine::LogWarning(fmt::format("The prize box \"{}\" has nothing for this player", boxName));
        return transaction;
    });
}

void GachaOfflineManager::AddGachaBox(Transaction& reward, std::string_view boxName, TransactionEnvironment environment) {
    GachaOfflineManager* const manager = Instance();
    const auto box = manager ? manager->OpenGacha(boxName, environment) : std::nullopt;
    if (!box)
        return;
    // The entries of convertedFrom match the items by position, so the list is first padded to the
    // items already there. A reward of two items without conversions, joined by one converted
    // item, ends up with two blank entries and then the new one. This must precede the insertion
    // of the items, which changes the size used for padding.
    if (!box->convertedFrom.empty()) {
        reward.convertedFrom.resize(reward.items.size());
        reward.convertedFrom.insert(reward.convertedFrom.end(), box->convertedFrom.begin(), box->convertedFrom.end());
    }
    reward.items.insert(reward.items.end(), box->items.begin(), box->items.end());
}

std::vector<GachaSummaryItem> GachaOfflineManager::GetSummary(std::string_view boxName, bool generic) {
    return UseBox<std::vector<GachaSummaryItem>>(boxName, [&](const GachaBox& box, const GachaOffline::Player& player) {
        // Kind by kind: a slot that has coins or clothes would else promise a hundred things.
        const GachaOffline::HypotheticalPlayer anybody(player.GetCatalogue(), GachaOffline::PurchaseState::Available,
                                                       GachaOffline::SummaryMode::AccessoryType);
        // Even the generic summary borrows its catalogue from the real player, so it too comes out
        // empty without a profile.
        return MakeSummaryItems(
            GachaOffline::GachaSim::GetSummary(box, generic ? static_cast<const GachaOffline::Player&>(anybody) : player));
    });
}

void GachaOfflineManager::ShowContents(std::string boxName) {
    // Indexed by the value of the box type, so the order must follow that enumeration.
    constexpr const char* kTitles[] = {"<BOX_COMMON>", "<BOX_RARE>", "<BOX_LEGENDARY>", "<BOX_MYSTERY>"};
    const GachaAssetsManager* const art = GachaAssetsManager::Instance();
    if (ShopManager* const shop = ShopManager::Instance(); shop && art)
        shop->OpenGachaPreview(kTitles[size_t(art->GetBoxType(boxName))], GetSummary(boxName, true), boxName);
}

bool GachaOfflineManager::IsGachaAvailable(std::string_view boxName) {
    return UseBox<bool>(boxName, [](const GachaBox& box, const GachaOffline::Player& player) {
        return GachaOffline::GachaSim::IsGachaAvailable(box, player);
    });
}

} // namespace game
