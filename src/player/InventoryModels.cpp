/*
 * Binds the members of the inventory messages to the names under which they travel. The types
 * nest: SetInventoryInput is the outermost, its log holds InventoryTransactionInput entries, and
 * these hold items, chests, scenery and a score, so one name list serves wherever its type
 * appears. The quoted names are the agreement with the backend: a C++ member can be renamed
 * freely, but a changed string changes the message.
 */
#include "player/InventoryModels.h"

#include "engine/core/Describe.h"

namespace game::rest {

// One type for two uses: a line of a transaction, where the counters are changes, and a total in
// SetInventoryInput. Only ConvertLine fills diaryRewardType; for totals it stays null.
void InventoryItem::Describe(engine::Describer<InventoryItem>& type) {
    type.Field<&InventoryItem::Id>("id")
        .Field<&InventoryItem::Gained>("gained")
        .Field<&InventoryItem::Purchased>("purchased")
        .Field<&InventoryItem::Spent>("spent")
        .Field<&InventoryItem::DiaryRewardType>("diaryRewardType");
}

// The type and state are texts made from enumerator names, so renaming an enumerator alters what
// is sent although nothing changes here.
void InventoryChest::Describe(engine::Describer<InventoryChest>& type) {
    type.Field<&InventoryChest::Id>("id")
        .Field<&InventoryChest::Type>("type")
        .Field<&InventoryChest::State>("state")
        .Field<&InventoryChest::Slot>("slot")
        .Field<&InventoryChest::OpeningTime>("openingTime");
}

void InventoryDance::Describe(engine::Describer<InventoryDance>& type) {
    type.Field<&InventoryDance::Id>("id").Field<&InventoryDance::Xp>("xp");
}

void InventoryDanceStep::Describe(engine::Describer<InventoryDanceStep>& type) {
    type.Field<&InventoryDanceStep::Id>("id").Field<&InventoryDanceStep::Level>("level");
}

void InventoryScenery::Describe(engine::Describer<InventoryScenery>& type) {
    type.Field<&InventoryScenery::Id>("id").Field<&InventoryScenery::Val>("val");
}

void KvPair::Describe(engine::Describer<KvPair>& type) {
    type.Field<&KvPair::Key>("key").Field<&KvPair::Val>("val");
}

void LevelScore::Describe(engine::Describer<LevelScore>& type) {
    type.Field<&LevelScore::Level>("level")
        .Field<&LevelScore::Score>("score")
        .Field<&LevelScore::Stars>("stars")
        .Field<&LevelScore::Meta>("meta");
}

// ConvertEntry leaves danceSteps, dances, spinnerSegment and convertedFrom null, and time too
// while the entry has no server time.
void InventoryTransactionInput::Describe(engine::Describer<InventoryTransactionInput>& type) {
    type.Field<&InventoryTransactionInput::Type>("type")
        .Field<&InventoryTransactionInput::Id>("id")
        .Field<&InventoryTransactionInput::ShopOfferInstanceID>("shopOfferInstanceID")
        .Field<&InventoryTransactionInput::Time>("time")
        .Field<&InventoryTransactionInput::Ctime>("ctime")
        .Field<&InventoryTransactionInput::Items>("items")
        .Field<&InventoryTransactionInput::Chests>("chests")
        .Field<&InventoryTransactionInput::DanceSteps>("danceSteps")
        .Field<&InventoryTransactionInput::Dances>("dances")
        .Field<&InventoryTransactionInput::Scenery>("scenery")
        .Field<&InventoryTransactionInput::DiaryTask>("diaryTask")
        .Field<&InventoryTransactionInput::TournamentID>("tournamentID")
        .Field<&InventoryTransactionInput::LevelScore>("levelScore")
        .Field<&InventoryTransactionInput::SpinnerSegment>("spinnerSegment")
        .Field<&InventoryTransactionInput::ConvertedFrom>("convertedFrom");
}

// These two names start with capitals, unlike the others in the messages. The spelling is part of
// the format.
void BundleAndVersion::Describe(engine::Describer<BundleAndVersion>& type) {
    type.Field<&BundleAndVersion::BundleName>("BundleName").Field<&BundleAndVersion::Version>("Version");
}

// The log says what changed and the inventory what the counters came to. PeekTransactionLog sends
// the latter only when more is false.
void SetInventoryInput::Describe(engine::Describer<SetInventoryInput>& type) {
    type.Field<&SetInventoryInput::Log>("log")
        .Field<&SetInventoryInput::Inventory>("inventory")
        .Field<&SetInventoryInput::Chests>("chests")
        .Field<&SetInventoryInput::DanceSteps>("danceSteps")
        .Field<&SetInventoryInput::Dances>("dances")
        .Field<&SetInventoryInput::Scenery>("scenery")
        .Field<&SetInventoryInput::More>("more")
        .Field<&SetInventoryInput::BundleVersions>("bundleVersions")
        .Field<&SetInventoryInput::AppVersion>("appVersion")
        .Field<&SetInventoryInput::DiaryDate>("diaryDate")
        .Field<&SetInventoryInput::DiaryDay>("diaryDay");
}

} // namespace game::rest
