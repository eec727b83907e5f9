/*
 * Adds the arrow and the prize to a row of the table and opens a preview of that prize.
 * SetupPlayer stores the prize, and ShowReward reads it at a later touch, so the popup belongs to
 * whatever the row was last filled with.
 */
#include "tournaments/leaderboards/TournamentPlayer.h"

#include "engine/canvas/Image.h"
#include "framework/GeneralHelpers.h"
#include "framework/ParseEnum.h"
#include "player/CurrencyType.h"
#include "services/AudioHandler.h"
#include "shop/GachaSummaryItem.h"
#include "shop/OfferPopup.h"
#include "shop/ShopManager.h"

#include <algorithm>

namespace game {

void TournamentPlayer::Describe(engine::Describer<TournamentPlayer>& type) {
    type.Base<LeaderboardPlayer>()
        .Field<&TournamentPlayer::m_positionChange>("m_positionChange")
        .Field<&TournamentPlayer::m_prizeObject>("m_prizeObject")
        .Field<&TournamentPlayer::m_prize>("m_prize")
        .Action("ShowReward", &TournamentPlayer::ShowReward);
}

void TournamentPlayer::SetupPlayer(const engine::Asset<engine::Sprite>& positionChange, int position, const std::string& name,
                                   int64_t points, bool selected, bool isCurrentPlayer, const Prize& prize) {
    // Rows are used again and may have been switched off by the table.
    GetObject().SetActive(true);
    GeneralHelpers::EnableObject(m_positionChange.Get(), bool(positionChange));
    if (m_positionChange)
        m_positionChange->SetSprite(positionChange);
    LeaderboardPlayer::SetupPlayer(position, name, points, selected, isCurrentPlayer);
    GeneralHelpers::Enable(m_prizeObject.Get(), bool(prize.picture));
    if (m_prize)
        m_prize->SetSprite(prize.picture);
    // Replaces the former prize even when the new one is empty, so a reused row cannot open an old
    // one. The share of the cup in it keeps the reward pointer valid.
    m_reward = prize;
}

void TournamentPlayer::ShowReward() {
    ShopManager* const shop = ShopManager::Instance();
    if (!m_reward.reward || !shop)
        return;
    std::vector<GachaSummaryItem> items;
    const TournamentDefinition::RankedReward& reward = *m_reward.reward;
    // A currency that cannot be read counts as coins.
    const CurrencyType currency = ParseEnumWithDefault(reward.CurrencyType, CurrencyType::Coins);
    if (currency == CurrencyType::Gacha) {
        const auto& boxes = m_reward.cup->GachaSummary;
        const auto box = std::ranges::find(boxes, reward.GachaBox, &rest::GachaSummary::Id);
        // A box that the cup's summary does not list, or lists without contents, leaves the items
        // empty.
        if (box != boxes.end() && box->Items)
            for (const rest::GachaSummaryItem& line : *box->Items)
                if (const auto item = GachaSummaryItem::FromBackend(line))
                    items.push_back(*item);
    } else if (currency == CurrencyType::Coins || currency == CurrencyType::Diamonds) {
        GachaSummaryItem& item = items.emplace_back();
        item.Type = currency == CurrencyType::Coins ? GachaItemType::Coins : GachaItemType::Diamonds;
        // A fixed amount is a range with equal ends: 50 coins are from 50 to 50.
        item.GuaranteedMin = item.GuaranteedMax = reward.Amount;
    }
    // Other currencies end here too, before the sound, so such a touch does nothing.
    if (items.empty())
        return;
    AudioHandler::Play("ui_BRX_button_generic");
    if (OfferPopup* const popup = shop->OpenGachaPreview("<TOURNAMENT_PRIZE>", items, reward.GachaBox))
        popup->SetTournamentStyle();
}

} // namespace game
