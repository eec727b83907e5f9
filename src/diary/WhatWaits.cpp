#include "diary/WhatWaits.h"

#include "dance/DanceProgressManager.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "engine/text/Text.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "ui/I2Tags.h"

namespace game {

namespace {
constexpr int kStarsOfLevel = 3;
}

void WhatWaits::Describe(engine::Describer<WhatWaits>& type) {
    type.Base<Component>().Field<&WhatWaits::m_text>("m_text");
}

void WhatWaits::WhenEnabled() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const DiaryProgressTracker* const progress = DiaryManager::ProgressTracker();
    if (!profile || !progress || !m_text)
        return;
    const int stars = profile->GetDanceStars(), hidden = kStarsOfLevel * progress->CompletedLevels() - stars;
    const DanceProgressManager* const ranks = DanceProgressManager::Instance();
    const RankSettings::Rank* const next = ranks ? ranks->GetNextRank() : nullptr;
    const bool canRise = next && next->StarsNeeded > stars;
    I2Tags& tags = I2Tags::Of(*m_text);
    tags.SetVariable("STAR_COUNT", int64_t(hidden));
    if (canRise) {
        tags.SetVariable("NUM", int64_t(next->StarsNeeded - stars));
        tags.SetVariable("LEAGUE", VariableContext(next->RankName, true));
    }
    m_text->SetText(hidden <= 0 ? "<OPEN_EVERY_DAY_ALL>" : canRise ? "<OPEN_EVERY_DAY_RANK>" : "<OPEN_EVERY_DAY_MORE>");
}

} // namespace game
