/*
 * Fills one entry of a challenge list from a ChallengeState. SetupChallenge resolves the type,
 * item and attribute of the challenge to a picture and the words its description needs, then
 * SetupProgress switches the entry between under way, ready to claim and claimed. The reward
 * picture is worked out only for an entry that is ready. SetupChallenge has to run before Claim,
 * which works with the UID and the kind of challenge stored there. Nothing is counted here: the
 * numbers come finished in the state, and ChallengesManager decides whether a claim holds.
 */
#include "rewards/challenges/ChallengeDisplay.h"

#include "dance/DanceStepManager.h"
#include "diary/DiaryDayConfig.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Slider.h"
#include "engine/text/Text.h"
#include "fashion/CatalogueHandler.h"
#include "framework/GeneralHelpers.h"
#include "framework/NumberText.h"
#include "framework/ParseEnum.h"
#include "services/AudioHandler.h"
#include "ui/GachaAssetsManager.h"
#include "ui/I2Tags.h"

namespace game {

namespace {

using Sprite = engine::Asset<engine::Sprite>;

// Picture, colour and dance each stay empty where the challenge has none.
struct Objective {
    Sprite picture;
    std::string colour; // terms, as far as the description names them
    std::string dance;
};

// A piece that stands for all that are counted under that name.
TileType GetTileType(std::string_view name) {
    // A name that doesn't parse ends up as Tile, so GetObjective treats it as a plain piece with a
    // colour.
    return EqualsIgnoringCase(name, "LineBomb") ? TileType::HorizontalLineBomb : ParseEnumWithDefault(name, TileType::Tile);
}

// The maps may lack a key; a miss gives an empty sprite rather than an error.
Sprite Find(const auto& icons, auto key) {
    const auto found = icons.find(key);
    return found == icons.end() ? Sprite() : found->second;
}

// Starts from the icon of the type, which buckets, tiles and known dances then replace with a
// picture of their own.
Objective GetObjective(const Challenge& challenge, const ChallengeIcons& icons) {
    const auto type = ParseEnum<EDiaryTaskType>(challenge.Type);
    Objective objective{Find(icons.m_objectiveIcons, type), {}, {}};
    const auto getTile = [&](TileType tile) {
        return icons.m_referenceTiles ? icons.m_referenceTiles->GetProperties(tile) : nullptr;
    };
    const bool areTiles = type == EDiaryTaskType::CollectTiles || type == EDiaryTaskType::CreateTiles;
    const TileType piece = areTiles ? GetTileType(challenge.ItemID) : TileType::Tile;
    // Buckets and plain pieces are told apart by colour. For a bomb, Attrib isn't read.
    const bool hasColour = type == EDiaryTaskType::UseBucket || (areTiles && piece == TileType::Tile);
    const int colour = int(hasColour ? ParseEnum<TileColour>(challenge.Attrib) : TileColourNone);
    // Colours count from one and their terms from zero, so colour 3 reads term 2. Anything below
    // one leaves the term empty.
    if (const TileProperties* const plain = getTile(TileType::Tile); plain && colour > 0)
        objective.colour = "<" + std::string(plain->GetTileTerm(colour - 1)) + ">";
    if (type == EDiaryTaskType::UseBucket) {
        objective.picture = Find(icons.m_bucketIcons, TileColour(colour));
    } else if (areTiles) {
        const TileProperties* const tile = getTile(piece);
        objective.picture = tile ? tile->GetSprite(colour - 1) : Sprite();
    } else if (type == EDiaryTaskType::CompleteLevelsInChapter) {
        // Attrib names the dance of the chapter. Without a definition for it the icon of the type
        // stays and the term is empty.
        const DanceDefinition* const dance =
            DanceStepManager::Instance().GetDanceDefiniton(ParseEnum<DanceType>(challenge.Attrib));
        if (dance) {
            objective.dance = "<" + dance->name + ">";
            objective.picture = CatalogueHandler::Instance()->GetCatalogueManager().m_thumbnailManager.GetThumbnail(dance->icon);
        }
    }
    return objective;
}

// Of a box that has no look of its own: the further the achievement, the finer.
GachaAssetsManager::BoxType GetBoxOfTier(int tier) {
    using enum GachaAssetsManager::BoxType;
    // Tiers count from zero: 0 gives Common, 1 Rare, 2 Legendary, and any other number Common.
    return tier == 1 ? Rare : tier == 2 ? Legendary : Common;
}

// Done or not: there is nothing to count.
bool HasCount(const Challenge& challenge) {
    switch (ParseEnum<EDiaryTaskType>(challenge.Type)) {
    case EDiaryTaskType::UnlockTournaments:
    case EDiaryTaskType::LoginFacebook:
    case EDiaryTaskType::BuyCosmetic:
    case EDiaryTaskType::OvertakeFriendOnFbLeaderboards:
        // SetupProgress hides the count for these, though the word for a claimed challenge still
        // appears.
        return false;
    default:
        return true;
    }
}

} // namespace

Sprite GetPicture(const Challenge& challenge, const ChallengeIcons& icons) {
    return GetObjective(challenge, icons).picture;
}

void ChallengeIcons::Describe(engine::Describer<ChallengeIcons>& type) {
    type.Field<&ChallengeIcons::m_objectiveIcons>("m_objectiveIcons")
        .Field<&ChallengeIcons::m_bucketIcons>("m_bucketIcons")
        .Field<&ChallengeIcons::m_referenceTiles>("m_referenceTiles");
}

void ChallengeDisplay::Describe(engine::Describer<ChallengeDisplay>& type) {
    type.Base<Component>()
        .Field<&ChallengeDisplay::m_title>("m_title")
        .Field<&ChallengeDisplay::m_text>("m_text")
        .Field<&ChallengeDisplay::m_progressText>("m_progressText")
        .Field<&ChallengeDisplay::m_titleIncompleteColor>("m_titleIncompleteColor")
        .Field<&ChallengeDisplay::m_titleCompleteColor>("m_titleCompleteColor")
        .Field<&ChallengeDisplay::m_completeBackground>("m_completeBackground")
        .Field<&ChallengeDisplay::m_claimedBackground>("m_claimedBackground")
        .Field<&ChallengeDisplay::m_exclaim>("m_exclaim")
        .Field<&ChallengeDisplay::m_objectiveImage>("m_objectiveImage")
        .Field<&ChallengeDisplay::m_rewardImage>("m_rewardImage")
        .Field<&ChallengeDisplay::m_progressSlider>("m_progressSlider")
        .Field<&ChallengeDisplay::m_claimButton>("m_claimButton")
        .Field<&ChallengeDisplay::m_medals>("m_medals")
        .Field<&ChallengeDisplay::m_medalEmptySprite>("m_medalEmptySprite")
        .Field<&ChallengeDisplay::m_medalFilledSprite>("m_medalFilledSprite")
        .Action("Claim", &ChallengeDisplay::Claim);
}

void ChallengeDisplay::SetupChallenge(const ChallengeState& state, const ChallengeIcons& icons) {
    m_uid = state.Challenge.UID;
    // GetAchievements fills in the number of tiers and GetDailyChallenges doesn't, which tells the
    // two kinds apart. Has to be set before SetupProgress, which chooses pictures by it.
    m_isAchievement = state.NumberOfTiers > 0;
    const Objective objective = GetObjective(state.Challenge, icons);
    m_title->SetText("<" + state.Challenge.Title + ">");
    m_text->SetText("<" + state.Challenge.Description + ">");
    I2Tags& variables = I2Tags::Of(*m_text);
    // All four are set each time, even to nothing, so that an entry filled again doesn't keep the
    // colour or dance of the challenge before.
    variables.SetVariable("COUNT", state.Challenge.NumRequired);
    variables.SetVariable("COLOUR", objective.colour);
    variables.SetVariable("DANCE_TYPE", objective.dance);
    variables.SetVariable("CHAPTER", state.Challenge.Attrib);
    m_objectiveImage->SetSprite(objective.picture);
    SetupProgress(state);
}

void ChallengeDisplay::SetupProgress(const ChallengeState& state) {
    // GetState reports a claimed challenge as full, so asking for completeness alone would bring
    // the claim button back.
    const bool isReady = state.IsComplete() && !state.Claimed;
    GeneralHelpers::Enable(m_completeBackground.Get(), isReady);
    GeneralHelpers::Enable(m_claimedBackground.Get(), state.Claimed);
    GeneralHelpers::Enable(m_exclaim.Get(), isReady);
    GeneralHelpers::Enable(m_claimButton.Get(), isReady);
    GeneralHelpers::EnableObject(m_rewardImage.Get(), isReady);
    // The objective gives way to the reward once that can be claimed. Achievements show their
    // medals instead of it.
    GeneralHelpers::EnableObject(m_objectiveImage.Get(), !isReady && !m_isAchievement);
    GeneralHelpers::EnableObject(m_progressSlider.Get(), !isReady);
    GeneralHelpers::EnableObject(m_progressText.Get(), !isReady && (state.Claimed || HasCount(state.Challenge)));
    m_title->SetColour(isReady ? m_titleCompleteColor : m_titleIncompleteColor);
    m_progressSlider->SetValue(state.GetFraction());
    m_progressText->SetText(state.Claimed ? "<COMPLETED>"
                                          : GeneralHelpers::FormatNumber(state.Progress) + "/" +
                                                GeneralHelpers::FormatNumber(state.Challenge.NumRequired));
    SetupMedals(state, !isReady);
    if (isReady)
        SetupReward(state);
}

void ChallengeDisplay::SetupReward(const ChallengeState& state) {
    const GachaAssetsManager* const art = GachaAssetsManager::Instance();
    if (!art)
        return;
    // Holds for a challenge whose rewards include no box.
    auto boxType = art->GetDefaultBoxType();
    bool hasCoins = false;
    for (const DiaryReward& reward : state.Challenge.Rewards) {
        const auto type = ParseEnum<EDiaryRewardType>(reward.Type);
        hasCoins |= type == EDiaryRewardType::Currency;
        // With several boxes the last one decides. If a box has no look of its own, an achievement
        // at tier 1 shows Rare, while a daily challenge shows the default.
        if (type == EDiaryRewardType::OfflineGacha)
            boxType =
                art->FindBoxType(reward.ItemID).value_or(m_isAchievement ? GetBoxOfTier(state.Tier) : art->GetDefaultBoxType());
    }
    // Coins among the rewards choose the alternative image. A box type without an asset leaves the
    // sprite as it was.
    if (const GachaAsset* const box = art->GetGachaAsset(boxType))
        m_rewardImage->SetSprite(hasCoins ? box->m_alternativeImage : box->m_image);
}

// With five medals, three tiers and Tier 1, the first three medals are shown and the first of them
// is filled. Tiers beyond the number of medals aren't shown.
void ChallengeDisplay::SetupMedals(const ChallengeState& state, bool show) {
    for (size_t i = 0; i < m_medals.size(); ++i) {
        GeneralHelpers::EnableObject(m_medals[i].Get(), show && int(i) < state.NumberOfTiers);
        if (m_medals[i])
            m_medals[i]->SetSprite(int(i) < state.Tier ? m_medalFilledSprite : m_medalEmptySprite);
    }
}

void ChallengeDisplay::Claim() {
    ChallengesManager* const challenges = ChallengesManager::Instance();
    if (!challenges)
        return;
    AudioHandler::Play("ui_BRX_button_claim");
    // The entry doesn't change itself: the manager looks the UID up in the matching list, checks
    // again that it can be claimed, and raises the event for the change.
    m_isAchievement ? challenges->ClaimAchievementReward(m_uid) : challenges->ClaimDailyChallengeReward(m_uid);
}

} // namespace game
