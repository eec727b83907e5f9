/*
 * Checks how a player profile and its parts survive being turned into save data and back. The
 * fixture's two helpers do the conversion: one parses XML text into a fresh PlayerProfile, the
 * other walks the same members to produce text, either for the device or for the cloud. One long
 * sample profile serves as both input and expected output, and the cloud test reuses it. Smaller
 * tests follow single rules through the same path, such as score states and sealed secrets. The
 * last two work directly on the score table and on the leaderboard metadata, without XML.
 */
#include "player/PlayerProfile.h"
#include "engine/core/Component.h"
#include "framework/InstantMessageSystem.h"
#include "player/LeaderboardEntry.h"
#include "support/PlayerFolder.h"

#include <gmock/gmock.h>

using game::PlayerProfile;
using game::XmlDocReader;
using game::XmlDocWriter;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::Pair;

namespace {

// The helpers are static because they need nothing from the fixture instance, and protected
// because TEST_F derives a class from this one for each test, so the test bodies can call them
// unqualified.
class Profile : public test::PlayerFolder {
protected:
    // Starts from a default profile and lets the document overwrite members, so whatever the text
    // leaves out keeps its default. The problem check is a non-fatal expectation: on a bad
    // document the test is marked failed, but the profile read so far is still returned and the
    // caller runs on.
    static PlayerProfile Read(std::string_view text) {
        // The braces matter: with round brackets this line would be parsed as the declaration of a
        // function taking a std::string called text. The view is turned into a std::string of its
        // own first.
        const XmlDocReader document{std::string(text)};
        PlayerProfile profile;
        document.GetRoot().SetObjectMembersFromSaveData(profile);
        // Checked after the members have been read, not straight after parsing, so a problem the
        // document holds at either point fails the test.
        EXPECT_EQ(document.GetProblem(), "");
        return profile;
    }
    // The counterpart of Read: the root gets the same name that the sample text uses, and the
    // members are added below it. The flag defaults to the device form, so a test has to ask for
    // the cloud form explicitly.
    static std::string Write(const PlayerProfile& profile, bool isCloudSave = false) {
        XmlDocWriter document("PlayerProfile", isCloudSave);
        document.GetRoot().AddSaveDataFromObjectMembers(profile);
        return document.Save();
    }
};

// The form of files that players have.
constexpr std::string_view kFullProfile = R"(<PlayerProfile>
  <PendingDanceBucketUnlocks type="string">jive_1,jive_2</PendingDanceBucketUnlocks>
  <Inventory>
    <Content type="dictionary" keyType="string" valueType="InventoryCounter">
      <InventoryCounter id="coins">
        <gained type="long">500</gained>
        <spent type="long">20</spent>
        <purchased type="long">100</purchased>
      </InventoryCounter>
    </Content>
    <Transactions type="list" valueType="TransactionLogEntry" />
    <SeenItems type="set" keyType="string">
      <item>outfit_ball</item>
    </SeenItems>
    <OutfitEnvironments type="dictionary" keyType="string" valueType="String">
      <String id="outfit_ball" value="BG02" />
    </OutfitEnvironments>
  </Inventory>
  <FemaleCharacterCostume>
    <Earrings type="string">earrings_pearl</Earrings>
    <Hair type="string">hair_bob</Hair>
    <HairColour type="string">colour_red</HairColour>
    <MasksGlasses type="string">mask_cat</MasksGlasses>
    <Head>
      <m_face type="string">face_1</m_face>
      <m_brows type="string">brows_1</m_brows>
      <m_nose type="string">nose_1</m_nose>
      <m_eyes type="string">eyes_1</m_eyes>
      <m_skinColour type="string">skin_1</m_skinColour>
      <m_eyeColour type="string">eye_green</m_eyeColour>
    </Head>
    <Neck type="string">neck_gold</Neck>
    <Outfit type="string">outfit_ball</Outfit>
    <Shoes type="string">shoes_heels</Shoes>
    <Wrist type="string">wrist_silk</Wrist>
    <Makeup>
      <m_face type="string">blush</m_face>
      <m_lips type="string">lips_red</m_lips>
    </Makeup>
  </FemaleCharacterCostume>
  <PlayerSavedChoices>
    <choice id="bandstand" val="roses" />
    <choice id="bench" val="" />
  </PlayerSavedChoices>
  <DanceUnlockNotification type="string">jive_3</DanceUnlockNotification>
  <ObjectivesCompleted type="int">4</ObjectivesCompleted>
  <PaddingLevelsPlayed type="int">5</PaddingLevelsPlayed>
  <PaddingLevelsChapter type="string">3-7</PaddingLevelsChapter>
  <RegenerationStartTime type="long">1700000001</RegenerationStartTime>
  <EnergyRegenerationStartTime type="long">1700000002</EnergyRegenerationStartTime>
  <LastAdRefillTIme type="long">1700000003</LastAdRefillTIme>
  <LifeModificationData>
    <RapidRechargeActivationTime type="long">1700000004</RapidRechargeActivationTime>
    <RapidRechargeEndTime type="long">1700000005</RapidRechargeEndTime>
    <ModifiedLifeRegenerationStartTime type="bool">True</ModifiedLifeRegenerationStartTime>
    <InfiniteLifeActivationTime type="long">1700000006</InfiniteLifeActivationTime>
    <InfiniteLifeEndTime type="long">1700000007</InfiniteLifeEndTime>
  </LifeModificationData>
  <LastTournamentTicketFillDate type="long">1700000008</LastTournamentTicketFillDate>
  <TournamentLaterButtonPressTime type="long">1700000009</TournamentLaterButtonPressTime>
  <RecommendationsShownTime>
    <RecommendationAfterCampaign>
      <ExtraLife type="string">1700000010</ExtraLife>
      <FreeCoins type="string">1700000011</FreeCoins>
    </RecommendationAfterCampaign>
    <RecommendationAfterTournament>
      <TournamentBlueShell type="string">1700000012</TournamentBlueShell>
    </RecommendationAfterTournament>
  </RecommendationsShownTime>
  <IsFemale type="bool">False</IsFemale>
  <DidVisitShop type="bool">True</DidVisitShop>
  <FtueProgress>
    <TutorialManagerDecision type="int">1</TutorialManagerDecision>
    <CurrentTutorialId type="string">Wardrobe</CurrentTutorialId>
    <CurrentStepId type="string">pick</CurrentStepId>
    <EnteredTournamentBucketId type="string" />
    <CompletedTutorials type="list" valueType="String">
      <String>
        <tutorialId type="string">Start</tutorialId>
      </String>
    </CompletedTutorials>
  </FtueProgress>
  <DailyRewardProgress>
    <DailyRewardsData>
      <WeekId type="string">week_2</WeekId>
      <WeekOffset type="int">1</WeekOffset>
      <DayOffset type="int">3</DayOffset>
      <LastOpenTime type="long">1700000013</LastOpenTime>
      <CurrentWeekOpenedRewards type="string">;;shoes_heels;;;;</CurrentWeekOpenedRewards>
    </DailyRewardsData>
    <SeasonalRewardsData>
      <WeekOffset type="int">0</WeekOffset>
      <DayOffset type="int">0</DayOffset>
      <LastOpenTime type="long">0</LastOpenTime>
      <CurrentWeekOpenedRewards type="string">;;;;;;</CurrentWeekOpenedRewards>
      <DaysWithGifts type="list" valueType="Int32">
        <Int32>
          <dayOffset type="int">2</dayOffset>
        </Int32>
      </DaysWithGifts>
    </SeasonalRewardsData>
    <PastWeekIDs type="list" valueType="String">
      <String value="week_1" />
    </PastWeekIDs>
  </DailyRewardProgress>
  <DiaryAnalyticsCampaignStep type="int">14</DiaryAnalyticsCampaignStep>
  <ChallengesData ShowNewPlayerChallenges="True" LoggedInFacebook="False" BoughtWardrobeItem="True" OvertookFriendOnFbLeaderboards="False">
    <HighestTournamentScore type="long">9000000000</HighestTournamentScore>
    <SpinnersUsed type="long">2</SpinnersUsed>
    <DailyChallengesCompleted type="long">3</DailyChallengesCompleted>
    <TotalScoreInLevels type="long">4</TotalScoreInLevels>
    <TotalLevelsCompleted type="int">5</TotalLevelsCompleted>
    <LastDayPlayed type="long">1700000014</LastDayPlayed>
    <DaysPlayed type="long">6</DaysPlayed>
    <DaysPlayedInRow type="long">7</DaysPlayedInRow>
    <MostDaysPlayedInRow type="long">8</MostDaysPlayedInRow>
    <TournamentsEntered type="int">9</TournamentsEntered>
    <TournamentsWon type="int">10</TournamentsWon>
    <TournamentCurrentWinStreak type="int">11</TournamentCurrentWinStreak>
    <TournamentHighestWinStreak type="int">12</TournamentHighestWinStreak>
    <TournamentFinishedTop3 type="int">13</TournamentFinishedTop3>
    <TournamentFinishedTop3CurrentStreak type="int">14</TournamentFinishedTop3CurrentStreak>
    <TournamentFinishedTop3HighestStreak type="int">15</TournamentFinishedTop3HighestStreak>
    <TotalScoreInTournaments type="long">16</TotalScoreInTournaments>
    <CollectedColourTiles type="dictionary" keyType="string" valueType="Int64">
      <Int64 id="TileColour1" value="101" />
      <Int64 id="TileColour2" value="102" />
      <Int64 id="TileColour3" value="0" />
      <Int64 id="TileColour4" value="0" />
      <Int64 id="TileColour5" value="0" />
      <Int64 id="TileColour6" value="0" />
      <Int64 id="TileColour7" value="0" />
    </CollectedColourTiles>
    <DanceBucketsUsed type="dictionary" keyType="string" valueType="Int64">
      <Int64 id="TileColour1" value="0" />
      <Int64 id="TileColour2" value="0" />
      <Int64 id="TileColour3" value="0" />
      <Int64 id="TileColour4" value="0" />
      <Int64 id="TileColour5" value="0" />
      <Int64 id="TileColour6" value="0" />
      <Int64 id="TileColour7" value="0" />
    </DanceBucketsUsed>
    <SpecialTilesCollected type="dictionary" keyType="string" valueType="Int64">
      <Int64 id="Big2x2Bomb" value="0" />
      <Int64 id="ColourBomb" value="0" />
      <Int64 id="Fish" value="103" />
      <Int64 id="LineBomb" value="0" />
      <Int64 id="SquareBomb" value="0" />
      <Int64 id="of a later version" value="1" />
    </SpecialTilesCollected>
    <SpecialTilesMade type="dictionary" keyType="string" valueType="Int64">
      <Int64 id="Big2x2Bomb" value="0" />
      <Int64 id="ColourBomb" value="0" />
      <Int64 id="Fish" value="0" />
      <Int64 id="LineBomb" value="0" />
      <Int64 id="SquareBomb" value="0" />
    </SpecialTilesMade>
    <LevelsCompletedInChapter type="dictionary" keyType="string" valueType="Int64">
      <Int64 id="Breakdance" value="0" />
      <Int64 id="ChaCha" value="0" />
      <Int64 id="Charleston" value="0" />
      <Int64 id="Jazz" value="0" />
      <Int64 id="Jive" value="104" />
      <Int64 id="Quickstep" value="0" />
      <Int64 id="Salsa" value="0" />
      <Int64 id="Tango" value="0" />
      <Int64 id="Waltz" value="0" />
    </LevelsCompletedInChapter>
    <CombosMade type="dictionary" keyType="string" valueType="Int64">
      <Int64 id="ColourColour" value="0" />
      <Int64 id="CornerColour" value="0" />
      <Int64 id="CornerCorner" value="0" />
      <Int64 id="CornerUmbrella" value="0" />
      <Int64 id="StripeColour" value="0" />
      <Int64 id="StripeCorner" value="0" />
      <Int64 id="StripeStripe" value="105" />
      <Int64 id="StripeUmbrella" value="0" />
      <Int64 id="UmbrellaColour" value="0" />
      <Int64 id="UmbrellaUmbrella" value="0" />
    </CombosMade>
    <DailyChallenges type="list" valueType="TimedChallengeProgress">
      <TimedChallengeProgress>
        <Challenge>
          <Rewards type="list" valueType="DiaryReward">
            <DiaryReward>
              <Type type="string">Currency</Type>
              <ItemID type="string">Coins</ItemID>
              <Currency type="string">Diamonds</Currency>
              <Quantity type="int">50</Quantity>
              <Price type="int">0</Price>
            </DiaryReward>
          </Rewards>
          <SortingPriority type="int">2</SortingPriority>
          <UID type="string">collect_red</UID>
          <Type type="string">CollectTiles</Type>
          <ItemID type="string">Tile</ItemID>
          <Attrib type="string">TileColour1</Attrib>
          <SuccessReqd type="bool">False</SuccessReqd>
          <NumRequired type="long">100</NumRequired>
          <Cost type="int">0</Cost>
        </Challenge>
        <ProgressValue type="long">20</ProgressValue>
        <Claimed type="bool">False</Claimed>
        <EndTime type="long">1700000015</EndTime>
      </TimedChallengeProgress>
    </DailyChallenges>
    <Achievements type="list" valueType="AchievementProgress">
      <AchievementProgress>
        <Challenge>
          <Rewards type="list" valueType="DiaryReward">
            <DiaryReward>
              <Type type="string" />
              <Quantity type="int">0</Quantity>
              <Price type="int">0</Price>
            </DiaryReward>
          </Rewards>
          <SortingPriority type="int">0</SortingPriority>
          <SuccessReqd type="bool">False</SuccessReqd>
          <NumRequired type="long">0</NumRequired>
          <Cost type="int">0</Cost>
        </Challenge>
        <ProgressValue type="long">0</ProgressValue>
        <Claimed type="bool">True</Claimed>
        <CurrentChallengeIndex type="int">3</CurrentChallengeIndex>
      </AchievementProgress>
    </Achievements>
  </ChallengesData>
  <ItemsRecommendation>
    <BoughtOutfitsToRecommend type="list" valueType="BoughtItem">
      <BoughtItem>
        <ItemId type="string">outfit_ball</ItemId>
        <ItemType type="int">1</ItemType>
      </BoughtItem>
    </BoughtOutfitsToRecommend>
    <CampaignRecommendedItems type="dictionary" keyType="string" valueType="RecommendedItems">
      <RecommendedItems id="level_9">
        <RecommendedItem>
          <ItemId type="string">outfit_ball</ItemId>
          <ItemType type="int">1</ItemType>
          <RecommendedItemType type="int">1</RecommendedItemType>
        </RecommendedItem>
        <RecommendedItem>
          <ItemId type="string">shoes_heels</ItemId>
          <ItemType type="int">3</ItemType>
          <RecommendedItemType type="int">2</RecommendedItemType>
        </RecommendedItem>
        <RecommendedItem>
          <ItemId type="string" />
          <ItemType type="int">0</ItemType>
          <RecommendedItemType type="int">0</RecommendedItemType>
        </RecommendedItem>
      </RecommendedItems>
    </CampaignRecommendedItems>
    <PreviousTournamentSeed type="int">77</PreviousTournamentSeed>
    <ItemRecommendedForTournament>
      <RecommendedItem>
        <ItemId type="string">outfit_gala</ItemId>
        <ItemType type="int">1</ItemType>
        <RecommendedItemType type="int">0</RecommendedItemType>
      </RecommendedItem>
      <RecommendedItem>
        <ItemId type="string" />
        <ItemType type="int">0</ItemType>
        <RecommendedItemType type="int">0</RecommendedItemType>
      </RecommendedItem>
      <RecommendedItem>
        <ItemId type="string" />
        <ItemType type="int">0</ItemType>
        <RecommendedItemType type="int">0</RecommendedItemType>
      </RecommendedItem>
    </ItemRecommendedForTournament>
  </ItemsRecommendation>
  <OstrelEnvironment type="string">dev</OstrelEnvironment>
  <OstrelPublicKey type="string">cHVibGlj</OstrelPublicKey>
  <OstrelID type="string">player-1</OstrelID>
  <LastCloudSaveID type="int">31</LastCloudSaveID>
  <Match3AdDay type="int">32</Match3AdDay>
  <Match3AdCount type="int">33</Match3AdCount>
  <PreviousTimeTournamentVisit type="long">1700000016</PreviousTimeTournamentVisit>
  <TournamentCache>
    <InTournament type="int">1</InTournament>
    <LastSeenBucket type="string">bucket-1</LastSeenBucket>
    <Players type="dictionary" keyType="string" valueType="CachedPlayer">
      <CachedPlayer id="player-1">
        <Name type="string">Zoë</Name>
        <Pos type="int">2</Pos>
      </CachedPlayer>
      <CachedPlayer id="player-2">
        <Pos type="int">0</Pos>
      </CachedPlayer>
    </Players>
    <Timestamp type="long">133444736000000000</Timestamp>
    <CooldownTime type="long">30</CooldownTime>
    <TimeRemaining type="long">3600</TimeRemaining>
    <Score>
      <TournamentID type="string">cup-1</TournamentID>
      <BucketID type="string">bucket-1</BucketID>
      <LevelIndex type="int">4</LevelIndex>
      <IsTutorial type="bool">True</IsTutorial>
      <Score type="long">1640</Score>
      <BaseScore type="long">820</BaseScore>
      <DanceType type="DanceType">Jive</DanceType>
      <FemaleCharacterCostume>
        <Head />
        <Outfit type="string">outfit_gala</Outfit>
        <Makeup />
      </FemaleCharacterCostume>
      <Spending>
        <BucketID type="string" />
        <InitialTimeRemaining type="long">0</InitialTimeRemaining>
        <SpentSoftCurrency type="int">40</SpentSoftCurrency>
        <SpentHardCurrency type="int">0</SpentHardCurrency>
        <Sessions type="int">0</Sessions>
        <MovesBought type="int">5</MovesBought>
        <BoostersUsed type="int">0</BoostersUsed>
        <ExtraMovesAdsWatched type="int">0</ExtraMovesAdsWatched>
        <CooldownsSkipped type="int">0</CooldownsSkipped>
      </Spending>
      <Failures type="int">2</Failures>
      <FailureReason type="string">TournamentFinished</FailureReason>
      <Multipliers type="list" valueType="Multiplier">
        <Multiplier>
          <Threshold type="long">30</Threshold>
          <Factor type="float">2</Factor>
        </Multiplier>
      </Multipliers>
      <Refundable type="list" valueType="InventoryItem">
        <InventoryItem>
          <id type="string">coins</id>
          <gained type="long">40</gained>
          <spent type="long">0</spent>
          <purchased type="long">0</purchased>
        </InventoryItem>
      </Refundable>
    </Score>
    <LevelReward>
      <CurrencyType type="string">Coins</CurrencyType>
      <Amount type="int">15</Amount>
      <GachaBox type="string">hatbox</GachaBox>
    </LevelReward>
    <CatchUp>
      <BucketID type="string">bucket-1</BucketID>
      <ExtraMoves type="int">3</ExtraMoves>
      <RandomBoosters type="int">1</RandomBoosters>
      <ScoreMultiplier type="float">1.5</ScoreMultiplier>
    </CatchUp>
  </TournamentCache>
  <TournamentAnalytics>
    <BucketID type="string">bucket-1</BucketID>
    <InitialTimeRemaining type="long">86400</InitialTimeRemaining>
    <SpentSoftCurrency type="int">1</SpentSoftCurrency>
    <SpentHardCurrency type="int">2</SpentHardCurrency>
    <Sessions type="int">3</Sessions>
    <MovesBought type="int">4</MovesBought>
    <BoostersUsed type="int">5</BoostersUsed>
    <ExtraMovesAdsWatched type="int">6</ExtraMovesAdsWatched>
    <CooldownsSkipped type="int">7</CooldownsSkipped>
  </TournamentAnalytics>
  <VisitedTournaments type="bool">True</VisitedTournaments>
  <Name type="string">Zoë &lt;3</Name>
  <IAPCount type="int">1</IAPCount>
  <LatestIapTime type="long">1700000017</LatestIapTime>
  <AppVersion type="string">1.9.1</AppVersion>
  <LastAppVersion type="string">1.8.0</LastAppVersion>
  <MostRecentDanceImprovement type="string">jive</MostRecentDanceImprovement>
  <PreviouslyUpdatedRank type="string">Rookie</PreviouslyUpdatedRank>
  <NotificationSettings>
    <AllowNotifications type="bool">True</AllowNotifications>
    <RequestNMoreTimes type="int">0</RequestNMoreTimes>
    <RequestAgainOnDate type="string">2024,3,5</RequestAgainOnDate>
  </NotificationSettings>
  <DiarySettings>
    <TransitionShownChapter type="string">2</TransitionShownChapter>
    <TransitionShownDay type="int">5</TransitionShownDay>
    <BundleVersion type="string">41</BundleVersion>
    <ChapterID type="string">2</ChapterID>
    <DayNumber type="int">5</DayNumber>
    <EndOfDiary type="bool">False</EndOfDiary>
    <NextTaskID type="string">t2</NextTaskID>
    <DisplayDates type="dictionary" keyType="string" valueType="String">
      <String id="2-5">
        <Date type="string">2024,7,4</Date>
      </String>
    </DisplayDates>
    <Tasks type="list" valueType="DiaryTaskProgressXML">
      <DiaryTaskProgressXML>
        <UID type="string">t1</UID>
        <Complete type="bool">True</Complete>
        <Rewards type="list" valueType="DiaryRewardXML">
          <DiaryRewardXML>
            <Type type="string">Scenery</Type>
            <ItemID type="string">bandstand/roses</ItemID>
            <Quantity type="int">1</Quantity>
          </DiaryRewardXML>
        </Rewards>
      </DiaryTaskProgressXML>
      <DiaryTaskProgressXML>
        <UID type="string">t2</UID>
        <Complete type="bool">False</Complete>
        <Rewards type="list" valueType="DiaryRewardXML" />
      </DiaryTaskProgressXML>
    </Tasks>
  </DiarySettings>
  <StartDate type="long">1690000000</StartDate>
  <CanSeeChallengeExclaim type="bool">True</CanSeeChallengeExclaim>
  <DynamicDifficultyState>
    <m_levelIndex type="int">8</m_levelIndex>
    <m_currentCampaignLevelLosses type="int">2</m_currentCampaignLevelLosses>
    <m_campaignIntraLevelHandicap type="float">-2</m_campaignIntraLevelHandicap>
    <m_replayIntraLevelHandicap type="float">-0.5</m_replayIntraLevelHandicap>
    <m_replayIntraLevelIndex type="int">3</m_replayIntraLevelIndex>
    <m_intraSessionHandicap type="float">1.5</m_intraSessionHandicap>
    <m_intraSessionMarkerTime type="long">133444736000000001</m_intraSessionMarkerTime>
    <m_dressRecommendationPurchased type="int">1</m_dressRecommendationPurchased>
    <longLosses type="list" valueType="Int32">
      <Int32>
        <entry type="int">3</entry>
      </Int32>
      <Int32>
        <entry type="int">1</entry>
      </Int32>
    </longLosses>
  </DynamicDifficultyState>
  <LevelScores>
    <Scores type="dictionary" keyType="string" valueType="LevelScore">
      <LevelScore id="L1">
        <Score type="int">1000</Score>
        <Stars type="int">2</Stars>
      </LevelScore>
      <LevelScore id="L2">
        <Score type="int">2000</Score>
        <Stars type="int">3</Stars>
      </LevelScore>
    </Scores>
  </LevelScores>
  <FriendCache>
    <Cache type="dictionary" keyType="string" valueType="CachedFriend">
      <CachedFriend id="player-2">
        <Token type="string">t-9</Token>
        <Scores type="dictionary" keyType="string" valueType="LevelScore">
          <LevelScore id="L1">
            <Score type="int">500</Score>
            <Stars type="int">1</Stars>
          </LevelScore>
        </Scores>
        <Chapter type="string">1</Chapter>
        <Day type="int">4</Day>
        <Task type="string" />
      </CachedFriend>
    </Cache>
  </FriendCache>
</PlayerProfile>
)";

// A full round trip compared as text, so element order, indentation, type attributes and the final
// newline all count. A member added to the profile and written by default will fail here until the
// sample has it in the right place.
TEST_F(Profile, KeepsEveryBlockInItsForm) {
    // The sample is chosen for its edge cases. It has a dictionary key named "of a later version",
    // which must be kept, an escaped "<" and a non-ASCII letter in a name, lists with no entries,
    // and strings that are written as empty elements beside others that are left out altogether.
    const PlayerProfile profile = Read(kFullProfile);
    // Also guards number widths. HighestTournamentScore is 9000000000, too large for 32 bits.
    // m_intraSessionMarkerTime is 133444736000000001, beyond the 53 bits a double holds exactly:
    // doubles of that size are 16 apart, so a detour through one would end in 000 instead of 001
    // and break the comparison.
    EXPECT_EQ(Write(profile), kFullProfile);
    // L1 has 2 stars and L2 has 3. The 1 star in FriendCache belongs to another player's table and
    // must not be added.
    EXPECT_EQ(profile.LevelScores.TotalStarsFromLevels(), 5);
    // The rewards are one string split at semicolons, with empty slots kept: ";;shoes_heels;;;;"
    // has two empty slots before the item, which puts it at index 2. Dropping empty parts would
    // move it to index 0 and lose the day it stands for.
    EXPECT_EQ(profile.DailyRewardProgress.DailyRewardsData.CurrentWeekOpenedRewards[2], "shoes_heels");
    // An empty root must leave the profile just as its constructor made it. Comparing the written
    // texts covers the saved members without needing an equality operator on the profile.
    EXPECT_EQ(Write(Read("<PlayerProfile/>")), Write(PlayerProfile()));
    // Here the analytics block exists but nothing in it has been filled in.
    PlayerProfile inTournament;
    inTournament.TournamentAnalytics.emplace();
    // An empty bucket id inside a block that is present is still written, as a self-closing
    // element, rather than being skipped.
    EXPECT_THAT(Write(inTournament), HasSubstr("<BucketID type=\"string\" />"));
}

// The saved form in these cases holds only a failure reason, and the state is derived from it on
// reading. An empty reason means the score is still waiting, "TournamentFinished" means it came
// too late, and the other two texts, one shaped like a server answer and one plain wording, both
// give Refused.
TEST_F(Profile, KnowsWhetherACupsScoreStillWaits) {
    using enum game::ScoreState;
    // The first element spells out std::pair so that the type of the list can be deduced; the bare
    // braces after it are then converted to that same type. The deduced first member is a const
    // char*, which is why it is wrapped in std::string before being joined below.
    for (const auto& [reason, state] : {std::pair{"", Waiting},
                                        {"TournamentFinished", TooLate},
                                        {"400 (BadRequest)", Refused},
                                        {"it never counted", Refused}}) {
        // For the first case this yields a FailureReason element with nothing between its tags, so
        // the Waiting result is tested with the element present, not missing.
        const std::string score = R"(<Score><FailureReason type="string">)" + std::string(reason) + "</FailureReason></Score>";
        // The smallest document that reaches the score: only the path from the root through
        // TournamentCache is given, and the rest of the profile stays at its defaults.
        const PlayerProfile profile = Read("<PlayerProfile><TournamentCache>" + score + "</TournamentCache></PlayerProfile>");
        // Score is reached through a pointer-like member, so the presence of a Score element must
        // be enough to create it, even when its only content is an empty reason.
        EXPECT_EQ(profile.TournamentCache.Score->State, state) << reason;
        // Repeats the check after writing and reading again. This catches a writer that drops or
        // rewords the reason, for example one that turns Refused into an empty text that would
        // then be read as Waiting.
        EXPECT_EQ(Read(Write(profile)).TournamentCache.Score->State, state) << reason;
    }
}

// The cloud form is the same profile written with the flag set. Listed blocks must be missing from
// it, and one ordinary block must still be there. A member newly meant for the device alone should
// be added to the list of names.
TEST_F(Profile, TheCloudCopyLacksWhatBelongsToTheDevice) {
    PlayerProfile profile = Read(kFullProfile);
    // The sample has no private key and no session token, so both are set by hand. Otherwise their
    // absence from the cloud text would prove nothing, as there would have been nothing to leave
    // out.
    profile.OstrelPrivateKey.Set("key");
    profile.OstrelSessionToken.Set("token");
    const std::string cloud = Write(profile, true);
    // Each name is searched with a line break, exactly two spaces and the opening bracket before
    // it, which matches only direct children of the root. A deeper element of the same name is
    // indented further and does not count. With no closing bracket in the pattern, it fits tags
    // with and without attributes, but also any longer name that starts the same way.
    for (const char* name :
         {"Inventory", "OstrelEnvironment", "OstrelPublicKey", "OstrelPrivateKey", "OstrelID", "OstrelSessionToken",
          "LastCloudSaveID", "TournamentCache", "Name", "IAPCount", "LatestIapTime", "LevelScores", "FriendCache"})
        EXPECT_THAT(cloud, Not(HasSubstr("\n  <" + std::string(name)))) << name;
    // Shows that the search pattern does match this writer's layout. Without it, an empty document
    // or a changed indentation would let every check in the loop pass.
    EXPECT_THAT(cloud, HasSubstr("\n  <DiarySettings"));
}

// Covers the way a secret takes through a save: a plain value found in a file is accepted, the
// next write replaces it with a sealed form, and reading that form gives the original value back.
TEST_F(Profile, SecretsAreNeverWrittenInTheClear) {
    // The key stands in the file unsealed, so the reader has to tell a plain value from a sealed
    // one and take the plain one as it is.
    PlayerProfile profile =
        Read(R"(<PlayerProfile><OstrelPrivateKey type="string">b2xkIGtleQ==</OstrelPrivateKey></PlayerProfile>)");
    // The second secret is set in code instead of being read, so both ways for a value to get into
    // the profile are followed by the same write.
    profile.OstrelSessionToken.Set("token-123");
    const std::string text = Write(profile);
    EXPECT_THAT(text, Not(HasSubstr("b2xkIGtleQ==")));
    EXPECT_THAT(text, Not(HasSubstr("token-123")));
    const PlayerProfile again = Read(text);
    // The text must come back character for character as it stood in the first file; it is treated
    // as opaque and not decoded on the way.
    EXPECT_EQ(again.OstrelPrivateKey.Get(), "b2xkIGtleQ==");
    EXPECT_EQ(again.OstrelSessionToken.Get(), "token-123");
    // Writing an unchanged secret again must give the same sealed text. A scheme that drew fresh
    // random data at each write would fail here, and would make every save differ even when
    // nothing in the profile had changed.
    EXPECT_EQ(Write(again), text);

    game::SecretText damaged;
    // A copy, so that the damage below does not touch the profile the sealed text came from.
    std::string sealed = again.OstrelSessionToken.GetSealed();
    // The choice between two letters guarantees a real change: 'A' becomes 'B', and anything else
    // becomes 'A'. Always writing 'A' would change nothing whenever that character was already
    // there. The index requires the sealed text to be longer than 20 characters.
    sealed[20] = sealed[20] == 'A' ? 'B' : 'A';
    damaged.SetSealed(sealed);
    // A sealed text that was altered must give an empty secret, not a garbled one and not an
    // exception, so callers see the same value as for an empty secret.
    EXPECT_EQ(damaged.Get(), "");
}

// Counts the messages it receives, so the test can tell an update that was announced from one that
// was not.
struct ScoreListener final : engine::Component {
    // Names the base type to the engine's describer and registers nothing else; the counter is
    // left undescribed.
    static void Describe(engine::Describer<ScoreListener>& type) { type.Base<engine::Component>(); }
    // The parameters are ignored because only the number of calls matters. The incremented count
    // converts to the bool that is returned, so the result is true from the first call on.
    bool Count(const game::InstantMessageSystem::Parameters*) { return ++calls; }
    int calls = 0;
};

// Score and stars are kept as separate records: each rises on its own and neither is lowered by a
// later, weaker result. A message goes out only when at least one of them improves.
TEST_F(Profile, KeepsTheBestScoreAndTheBestStars) {
    // The component is created on a scene object, and the binding below holds its address, so it
    // has to stay alive for as long as scores are updated in this test.
    auto& listener = engine::SceneObject::Create("listener").AddComponent<ScoreListener>();
    game::InstantMessageSystem::AddListener(game::SavedLevelScores::SAVED_SCORE_UPDATED,
                                            engine::Bind<&ScoreListener::Count>(&listener));
    using Score = game::SavedLevelScores::LevelScoreWithID;
    // One update and what must hold after it. The total is over all levels so far, and calls is
    // the running count since the start, not the number caused by this update alone.
    struct Case {
        Score given;
        int score, stars, total, calls;
    };
    game::SavedLevelScores scores;
    // The order matters, since the cases share one table. {800, 3} after {1000, 2} keeps the 1000
    // but takes the 3 stars. {900, 2} improves nothing, so calls stays at 2. {1100, 1} raises the
    // score and leaves the 3 stars. The new level L2 then adds its own star, for a total of 4.
    for (const Case& each : {
             Case{{{1000, 2}, "L1"}, 1000, 2, 2, 1},
             Case{{{800, 3}, "L1"}, 1000, 3, 3, 2},
             Case{{{900, 2}, "L1"}, 1000, 3, 3, 2},
             Case{{{1100, 1}, "L1"}, 1100, 3, 3, 3},
             Case{{{10, 1}, "L2"}, 10, 1, 4, 4},
         }) {
        scores.UpdateScore(each.given);
        // GetScore returns a pointer that is null for an unknown level; it can be dereferenced
        // here because the update just above has stored an entry for this level.
        EXPECT_EQ(scores.GetScore(each.given.Level)->Score, each.score);
        EXPECT_EQ(scores.GetScore(each.given.Level)->Stars, each.stars);
        EXPECT_EQ(scores.TotalStarsFromLevels(), each.total);
        EXPECT_EQ(listener.calls, each.calls);
    }
    // Setting replaces the whole table and does not merge. Of the two entries for L3 the second
    // stands as a whole, with its 1 star, although the first had 3; taking the best of both would
    // give 3, and adding them 4.
    scores.SetScores({{{1, 3}, "L3"}, {{2, 1}, "L3"}});
    EXPECT_EQ(scores.GetScore("L1"), nullptr);
    // Also shows that L2 is gone and that the total was worked out anew: its star would have made
    // this 2.
    EXPECT_EQ(scores.TotalStarsFromLevels(), 1);
    // The count goes from 4 to 5, so replacing the table sends one message in all, not one for
    // each entry.
    EXPECT_EQ(listener.calls, 5);
}

// Follows the metadata in both directions: from an entry to key and JSON text pairs, then from
// parsed JSON back into the same entry, which still holds the values set at the start.
TEST_F(Profile, OtherPlayersSeeTheDressAndTheDance) {
    game::LeaderboardEntry entry;
    entry.DanceType = game::DanceType::Jive;
    entry.FemaleCharacterCostume->Outfit = "outfit_ball";
    entry.FemaleCharacterCostume->Head.m_eyeColour = "eye_green";
    // The costume is one flat object. Parts of Head and Makeup become keys with a "head-" or
    // "makeup-" prefix, and members that were not set are written as null, not left out. The
    // adjacent literals are joined without a line break, so the expected text is a single line.
    constexpr std::string_view costume =
        R"({"earrings":null,"hair":null,"hairColour":null,"masksGlasses":null,"neck":null,"outfit":"outfit_ball","shoes":null,)"
        R"("wrist":null,"makeup-face":null,"makeup-lips":null,"head-face":null,"head-brows":null,"head-nose":null,"head-eyes":null,)"
        R"("head-skinColour":null,"head-eyeColour":"eye_green"})";
    // ElementsAre fixes the number and order of the pairs as well as their content. The dance is
    // itself JSON text, so its quotation marks are part of the value.
    EXPECT_THAT(entry.MetadataPairs(),
                ElementsAre(game::KvPair{"danceType", "\"Jive\""}, game::KvPair{"femaleCharacter", std::string(costume)}));

    engine::Json metadata;
    std::string error;
    // A fatal assertion, because the steps below would have nothing meaningful to read if parsing
    // failed. The text mixes a key that differs only in case, a dance name in lower case and a
    // number where a string is expected.
    ASSERT_TRUE(engine::Json::Parse(R"({"DanceType":"Waltz","danceType":"salsa","femaleCharacter":{"shoes":"heels","neck":7}})",
                                    metadata, error));
    entry.SetMetadataFromJSON(metadata);
    // The dance must come from "danceType" and not from the look-alike "DanceType", whose value is
    // Waltz, while the value "salsa" is matched to Salsa regardless of case.
    EXPECT_EQ(entry.DanceType, game::DanceType::Salsa);
    EXPECT_EQ(entry.FemaleCharacterCostume->Shoes, "heels");
    // A number is taken over as its text instead of being rejected or read as empty.
    EXPECT_EQ(entry.FemaleCharacterCostume->Neck, "7");
    // The outfit set at the start is gone, so the received costume replaces the old one
    // completely; a merge would have left "outfit_ball" in place.
    EXPECT_EQ(entry.FemaleCharacterCostume->Outfit, "");
    // This path takes the plain name, without the JSON quotation marks that MetadataPairs puts
    // around it. A name that matches no dance falls back to Any, so the Salsa from before does not
    // linger.
    entry.SetMetadata("danceType", "Disco");
    EXPECT_EQ(entry.DanceType, game::DanceType::Any);
    // The count is exact: no log entry at all would fail the test, and so would a second one.
    EXPECT_EQ(TakeLog().size(), 1u);
}

} // namespace
