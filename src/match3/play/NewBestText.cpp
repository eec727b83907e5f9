/*
 * Works out, whenever it is enabled, the difference between the score of the parent Match3Results
 * and the one saved in the player's profile. Without such a parent, or a text on the same object,
 * it does nothing.
 */
#include "match3/play/NewBestText.h"

#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"
#include "match3/play/Match3Results.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "ui/I2Tags.h"

namespace game {

void NewBestText::Describe(engine::Describer<NewBestText>& type) {
    type.Base<Component>();
}

// The profile gets the new score only later, in the menu.
void NewBestText::WhenEnabled() {
    const auto* results = GetComponentInParent<Match3Results>();
    auto* text = GetComponent<engine::Text>();
    if (!results || !text)
        return;
    const PlayerProfile* profile = PlayerManager::CurrentProfile();
    const auto* saved = profile ? profile->LevelScores.GetScore(results->GetLevelIDForScoring()) : nullptr;
    // No profile or no saved score above 0 means a gain of 0. With 1000 saved, 1200 gives 200 and
    // shows the text, 900 gives -100 and hides it.
    const int gain = saved && saved->Score > 0 ? results->GetScore() - saved->Score : 0;
    text->SetEnabled(gain > 0);
    I2Tags::Of(*text).SetVariable("COUNT", GeneralHelpers::FormatWithGroups(gain));
}

} // namespace game
