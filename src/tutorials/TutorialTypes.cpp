/*
 * Makes the components and data tables of the tutorials known to the engine in a single call.
 */
#include "tutorials/TutorialTypes.h"

#include "engine/data/Content.h"
#include "tutorials/AdaptiveContentMessenger.h"
#include "tutorials/BucketUseReminder.h"
#include "tutorials/FtueHelper.h"
#include "tutorials/FtueLevel.h"
#include "tutorials/FtueManager.h"
#include "tutorials/FtuePointer.h"
#include "tutorials/FtueScoringInterface.h"
#include "tutorials/GameAdaptiveContent.h"
#include "tutorials/MenuAdaptiveContent.h"
#include "tutorials/MenuIdleHandler.h"

namespace game {

void RegisterTutorialTypes() {
    // The step contents are listed together with FtueAdaptiveContent, the base from which
    // MenuAdaptiveContent derives.
    engine::RegisterTypes<AdaptiveContentMessenger, BucketUseReminder, FtueHelper, FtueLevel, FtueManager, FtuePointer,
                          FtueSceneController, FtueScoringInterface, FtueAdaptiveContent, GameAdaptiveContent,
                          MenuAdaptiveContent, MenuIdleHandler>();
    // Tables are data rather than parts of a scene, so they are registered one by one through a
    // call of their own.
    engine::RegisterTable<FtueTutorialsData>();
    engine::RegisterTable<FtueDressPopupData>();
}

} // namespace game
