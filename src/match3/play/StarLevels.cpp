/*
 * Finds the milestone that a star count leads to, and the stars between it and the one before.
 */
#include "match3/play/StarLevels.h"

namespace game {

// The result points into the vector, which must outlive it. Totals have to ascend.
StarLevelMilestones StarLevelMilestones::GetMilestone(const std::vector<StarLevelMilestone>& milestones, int stars) {
    if (milestones.empty())
        return {};
    int previousTotal = 0;
    for (size_t i = 0; i + 1 < milestones.size(); ++i) {
        // With totals 10, 25 and 45, 12 stars give the second milestone and a span of 25 - 10 =
        // 15.
        if (milestones[i].m_totalStars > stars)
            return {&milestones[i], milestones[i].m_totalStars - previousTotal};
        previousTotal = milestones[i].m_totalStars;
    }
    return {&milestones.back(), 0};
}

} // namespace game
