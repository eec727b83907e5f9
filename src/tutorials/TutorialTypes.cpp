#include "tutorials/TutorialTypes.h"

#include "engine/data/Content.h"
#include "tutorials/AdaptiveContentMessenger.h"
#include "tutorials/FtueHelper.h"
#include "tutorials/FtueManager.h"
#include "tutorials/FtuePointer.h"

namespace game {

void RegisterTutorialTypes() {
    engine::RegisterTypes<AdaptiveContentMessenger, FtueHelper, FtueManager, FtuePointer, FtueSceneController>();
    engine::RegisterTable<FtueTutorialsData>();
    engine::RegisterTable<FtueDressPopupData>();
}

} // namespace game
