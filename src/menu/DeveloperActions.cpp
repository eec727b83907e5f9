/*
 * Offers developers' shortcuts as named actions: they change the inventory, the speed of the
 * clock, the stored consent, the tutorials, the calendar and the surroundings. Each call is handed
 * to the manager in charge and does nothing where that manager or the profile is absent.
 */
#include "menu/DeveloperActions.h"

#include "engine/core/Clock.h"
#include "engine/data/Preferences.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "rewards/daily/DailyRewardsManager.h"
#include "services/SceneController.h"
#include "services/TermsAndConditions.h"
#include "tutorials/FtueManager.h"

#include <cstdlib>

namespace game {

void DeveloperActions::Describe(engine::Describer<DeveloperActions>& type) {
    type.Base<Component>()
        .Action("Give", &DeveloperActions::Give)
        .Action("SetTimeScale", &DeveloperActions::SetTimeScale)
        .Action("ForgetTerms", &DeveloperActions::ForgetTerms)
        .Action("SkipTutorials", &DeveloperActions::SkipTutorials)
        .Action("ShowNextPresent", &DeveloperActions::ShowNextPresent)
        .Action("ChangePlace", &DeveloperActions::ChangePlace);
}

// Splits at the first space and books the amount as received or as spent, never as a negative
// number. "coins 1000" receives 1000 and spends 0; "coins -50" receives 0 and spends 50. Text
// without a space is ignored, and an amount that is no number counts as 0.
void DeveloperActions::Give(std::string itemAndCount) {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const size_t space = itemAndCount.find(' ');
    if (!profile || space == std::string::npos)
        return;
    const int count = std::atoi(itemAndCount.c_str() + space);
    Transaction gift(TransactionType::DevCheat, TransactionEnvironment::Unknown);
    gift.items.emplace_back(itemAndCount.substr(0, space), std::max(count, 0), std::max(-count, 0));
    profile->Inventory.ApplyTransaction(gift);
}

void DeveloperActions::SetTimeScale(float scale) {
    engine::Clock::SetTimeScale(scale);
}

void DeveloperActions::ForgetTerms() {
    engine::Preferences::SetInt(TermsAndConditions::TERMS_AND_CONDITIONS_KEY, 0);
}

void DeveloperActions::SkipTutorials() {
    if (FtueManager* const tutorials = FtueManager::Instance())
        tutorials->SkipWholeTutorial();
}

void DeveloperActions::ShowNextPresent() {
    if (DailyRewardsManager* const calendar = DailyRewardsManager::Instance())
        calendar->ShowNextDay();
}

void DeveloperActions::ChangePlace(std::string environment) {
    if (SceneController* const scenes = SceneController::Instance())
        scenes->ChangeEnvironment(environment, SceneController::EnvironmentRequestor::Diary);
}

} // namespace game
