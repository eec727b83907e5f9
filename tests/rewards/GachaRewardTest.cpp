/*
 * Checks how rewards of other kinds, such as challenges, come to hold items from a gacha, and
 * which look a box gets. A short text or the name of a box is turned into lines that are added to
 * an existing transaction; things the player owns become coins, and convertedFrom remembers what
 * they were. The last two tests cover the assets: meshes and textures for a kind of box, and the
 * mapping from a box's name to its type, tag and tier.
 */
#include "RewardsTest.h"
#include "rewards/gacha/GachaController.h"
#include "rewards/gacha/GachaOfflineManager.h"
#include "services/MeshManager.h"
#include "services/TextureManager.h"
#include "support/SceneText.h"
#include "ui/GachaAssetsManager.h"

namespace game {

namespace {

using test::Draws;
using testing::ElementsAre;
using testing::HasSubstr;
using BoxType = GachaAssetsManager::BoxType;
using TagType = GachaAssetsManager::TagType;

class GachaRewards : public test::RewardsWithProfile {
protected:
    GachaRewards() {
        // Some items are there to be passed over. Whether the draw is 0 or 0.99, an outfit comes
        // out as Gown, so Basic and Suit are no candidates; shoes come out as Heels or Boots, so
        // neither the hidden Secret nor Gift, which has no cost, is one.
        UseCatalogue(R"({
            "m_outfit": [{"m_itemID": "Gown", "m_itemType": 1, "m_cost": 120, "m_subType": 1}, {"m_itemID": "Basic", "m_itemType": 1, "m_cost": 120},
                         {"m_itemID": "Suit", "m_itemType": 1, "m_cost": 120, "m_subType": 1, "m_femaleItem": false}],
            "m_shoes": [{"m_itemID": "Heels", "m_itemType": 3, "m_cost": 1}, {"m_itemID": "Boots", "m_itemType": 3, "m_cost": 50, "m_subType": 2},
                        {"m_itemID": "Secret", "m_itemType": 3, "m_cost": 50, "m_hidden": true}, {"m_itemID": "Gift", "m_itemType": 3}]})");
    }
};

TEST_F(GachaRewards, AreChosenByTheirText) {
    struct Case {
        const char* text;
        std::vector<double> draws;
        const char* expected;
    };
    // A text lists choices separated by commas, each a kind with an optional item and weight. With
    // 3 and 1 the total is 4: 0.74 lands at 2.96 and takes the outfit, 0.76 lands at 3.04 and
    // takes the Boots. Without a weight a choice counts 1. Names are case-sensitive, and a kind
    // for which no item is found stands as the id itself, as with Neck. A draw of exactly 1 ends
    // at the first choice, even though its weight is 0.
    const Case cases[] = {
        {"coins", {0}, "coins"},
        {"Outfit", {0, 0.99}, "Gown"},
        {"Shoes", {0, 0.99}, "Boots"},
        {"Shoes:Heels", {0, 0.99}, "Heels"},
        {"Shoes:heels", {0}, "Shoes"},
        {"Outfit:3,Shoes:Boots:1", {0.74, 0}, "Gown"},
        {"Outfit:3,Shoes:Boots:1", {0.76, 0}, "Boots"},
        {"Outfit,Shoes", {0.51, 0}, "Heels"},
        {"Outfit:0,Shoes:2", {0, 0}, "Heels"},
        {"Outfit:0,Shoes:2", {1, 0}, "Gown"},
        {"Shoes:", {0, 0}, "Heels"},
        {"Neck", {0}, "Neck"},
    };
    for (const Case& each : cases) {
        const Draws draws(each.draws);
        Transaction reward(TransactionType::Challenge, TransactionEnvironment::Challenge);
        GachaController::AddGachaReward(reward, each.text, 3);
        EXPECT_EQ(reward.items.front().id, each.expected) << each.text;
        // The quantity is passed on unchanged, whatever was chosen.
        EXPECT_EQ(reward.items.front().counter.gained, 3);
    }
}

TEST_F(GachaRewards, BecomeCoinsWhenThePlayerHasThem) {
    // Gift is owned too but has no cost, so there is nothing to convert it into and it stays as it
    // is.
    Give({{"Gown", 1}, {"Heels", 1}, {"Gift", 1}});
    Transaction reward(TransactionType::Challenge, TransactionEnvironment::Challenge);
    for (const char* const id : {"diamonds", "Gown", "Gift", "Heels"})
        GachaController::AddGachaReward(reward, id, 1);
    std::vector<std::pair<std::string, int64_t>> lines;
    for (const InventoryItem& line : reward.items)
        lines.emplace_back(line.id, line.counter.gained);
    // A fifth of the Gown's 120 is 24, and the Heels for 1 are raised to one coin. The two lines
    // of coins stay apart, since each has its own entry in convertedFrom.
    EXPECT_THAT(lines,
                ElementsAre(std::pair("diamonds", 1), std::pair("coins", 24), std::pair("Gift", 1), std::pair("coins", 1)));
    EXPECT_THAT(reward.convertedFrom, ElementsAre("", "Gown", "", "Heels"));
}

TEST_F(GachaRewards, ABoxJoinsThem) {
    // A box that cannot be read must not take its neighbours with it: the one called broken is
    // reported, and old can still be opened.
    WriteFile("gacha.json", R"({"gachaBoxes": [
        {"name": "old", "duplicatemode": "DontCare", "slots": [{"m_outfitOptions": [{"type": "Any"}]}]},
        {"name": "broken", "slots": [{"m_currencyOptions": [{"weight": -1}]}]},
        {"name": "empty", "slots": [{"m_outfitOptions": [{"tier": "Legendary"}]}]}]})");
    // All outfits are owned, so the box gives coins whichever one it draws, and no scripted draw
    // is needed.
    Give({{"Gown", 1}, {"Basic", 1}, {"Suit", 1}});
    engine::SceneObject::Create("Boxes").AddComponent<GachaOfflineManager>();
    Transaction reward(TransactionType::Challenge, TransactionEnvironment::Challenge);
    // This line was there before the box and has no entry in convertedFrom. The list has to be
    // filled up with an empty one, or Gown and its like would be matched with the trophy.
    reward.items.emplace_back("trophy", 1);
    for (const char* const box : {"old", "broken", "empty", "unknown"})
        GachaOfflineManager::AddGachaBox(reward, box, TransactionEnvironment::Challenge);
    ASSERT_EQ(reward.items.size(), 2u);
    EXPECT_EQ(reward.items[1].id, "coins");
    EXPECT_EQ(reward.convertedFrom.size(), 2u);
    EXPECT_EQ(reward.convertedFrom[0], "");
    // The three useless boxes leave the reward as it was and one message each.
    EXPECT_THAT(TakeLog(), ElementsAre(HasSubstr("\"broken\": Option 0: Invalid weight"), HasSubstr("\"empty\" has nothing"),
                                       HasSubstr("no prize box \"unknown\"")));
}

TEST_F(GachaRewards, ABoxMayBeAModel) {
    // Common is listed without a mesh or texture and Mystery is not listed at all; both must come
    // back as nothing rather than fail.
    test::LoadSceneText(R"([{"name": "Archives", "AssetBundleManager": {"m_preloadAssetBundles": ["meshes", "textures"]}},
        {"name": "Art", "GachaAssetsManager": {"m_boxAssets": {"Common": {}, "Rare": {"m_mesh": "Earrings_F_N001", "m_texture": "head_f"}}}}])");
    const GachaAssetsManager& art = *GachaAssetsManager::Instance();
    const MeshManager meshes;
    const TextureManager textures;
    EXPECT_TRUE(art.GetMesh(BoxType::Rare, meshes));
    EXPECT_TRUE(art.GetTexture(BoxType::Rare, textures));
    for (const BoxType picture : {BoxType::Common, BoxType::Mystery}) {
        EXPECT_FALSE(art.GetMesh(picture, meshes));
        EXPECT_FALSE(art.GetTexture(picture, textures));
    }
}

TEST_F(GachaRewards, EachBoxHasItsLook) {
    // A value holds up to three parts: the box's own type, the tag and the tier of the tag. Any of
    // them may be left out.
    WriteFile("gacha2.json", R"({"GachaArtMapping": {"m_kvps": [
        {"m_key": "plain", "m_value": "Rare"}, {"m_key": "tag", "m_value": ";Shoes;Legendary"}, {"m_key": "small", "m_value": "legendary;coin"},
        {"m_key": "open", "m_value": "Rare;Shoes;"}, {"m_key": "odd", "m_value": "Golden"}]}})");
    const auto& art = engine::SceneObject::Create("Art").AddComponent<GachaAssetsManager>();
    struct Case {
        const char* id;
        std::optional<BoxType> own;
        TagType tag;
        BoxType tier;
    };
    // Keys must match exactly, so Plain is unknown, while the values may be written in lower case.
    // FindBoxType tells a missing type from Common; GetBoxType does not.
    const Case cases[] = {
        {"plain", BoxType::Rare, TagType::Random, BoxType::Common},
        {"tag", {}, TagType::Shoes, BoxType::Legendary},
        {"small", BoxType::Legendary, TagType::Coin, BoxType::Common},
        {"unknown", {}, TagType::Random, BoxType::Common},
        {"Plain", {}, TagType::Random, BoxType::Common},
    };
    for (const Case& each : cases) {
        EXPECT_EQ(art.FindBoxType(each.id), each.own) << each.id;
        EXPECT_EQ(art.GetBoxType(each.id), each.own.value_or(BoxType::Common)) << each.id;
        EXPECT_EQ(art.GetGachaTagType(each.id), each.tag) << each.id;
        EXPECT_EQ(art.GetTagTier(each.id), each.tier) << each.id;
    }
    EXPECT_EQ(art.GetTagTier("open"), BoxType::Common);
    EXPECT_EQ(art.GetBoxType("odd"), BoxType::Common);
    // The doubled space is where the empty tier of open stands. The log holds nothing else, so the
    // empty first part of tag passes without a message.
    EXPECT_THAT(TakeLog(), ElementsAre(HasSubstr("convert  to enum BoxType"), HasSubstr("convert Golden to enum BoxType")));
}

} // namespace

} // namespace game
