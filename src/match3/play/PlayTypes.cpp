/*
 * Registers what playing a level needs with the engine: the booster data as a table, the
 * components as types. A new component of this kind has to be added to the list, and its
 * definition included above.
 */
#include "match3/play/PlayTypes.h"

#include "engine/data/Content.h"
#include "match3/play/BoardEditor.h"
#include "match3/play/BoardManager.h"
#include "match3/play/BoardView.h"
#include "match3/play/BoosterChoicePopup.h"
#include "match3/play/DynamicDifficulty.h"
#include "match3/play/ExtraMovesManager.h"
#include "match3/play/HeadlessLevel.h"
#include "match3/play/LevelButtons.h"
#include "match3/play/LevelOffers.h"
#include "match3/play/LifeManager.h"
#include "match3/play/Match3Bot.h"
#include "match3/play/Match3MovesCounter.h"
#include "match3/play/Match3ObjectiveSet.h"
#include "match3/play/Match3Results.h"
#include "match3/play/Match3ResultsStars.h"
#include "match3/play/ObjectiveScoringInterface.h"
#include "match3/play/OffBoardBoosterInfo.h"
#include "match3/play/OutOfMovesPopup.h"
#include "match3/play/SuperQuibTime.h"

namespace game {

void RegisterMatch3PlayTypes() {
    // OffBoardBoosterInfo is data that OffBoardBoosterManager holds as an asset, not a component
    // in a scene, so it goes in by another call.
    engine::RegisterTable<OffBoardBoosterInfo>();
    // ScoringInterface is in the list although it has pure virtual methods and cannot be created
    // itself; ObjectiveScoringInterface stands beside it.
    engine::RegisterTypes<BoardEditor, BoardManager, BoardView, BoosterChoicePopup, BoosterChoicePopupEntry, ClosesWithLevel,
                          CompletedObjectives, DoubleUmbrellaAnimCallback, DressBoosterButton, DynamicDifficulty,
                          ExtraMovesManager, LevelBuckets, LevelIntro, LevelOffers, LevelSounds, LifeManager, Match3Bot,
                          Match3MovesCounter, Match3ObjectiveSet, Match3Results, Match3ResultsStars, ObjectFlyer,
                          ObjectiveScoringInterface, OffBoardBoosterButton, OffBoardBoosterManager, OutOfMovesPopup, QuitMatch3,
                          ResignedPlayer, RestartMatch3, ScoringInterface, SuperQuibTime>();
}

} // namespace game
