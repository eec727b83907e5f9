// Somebody whose levels want little.
#pragma once
#include "boot/LevelPlayer.h"
#include "engine/core/Scene.h"
#include "match3/play/Match3ObjectiveSet.h"

namespace test {

struct LuckyPlayer {
    // One more piece of each kind is enough.
    static void WantLittle() {
        auto* const objectives = engine::FindComponentOfType<game::Match3ObjectiveSet>();
        if (!objectives)
            return;
        for (game::Match3StarObjective& group : objectives->GetStarObjectives())
            for (game::Match3Objective& objective : group.Objectives)
                if (!objective.Completed && !objective.CountsDown())
                    objective.TargetCount -= objective.GetLeftToDo() - 1;
    }
    // Plays the level on the screen, or the next one.
    static engine::Routine Win() {
        const engine::Routine play = game::LevelPlayer::Play();
        while (play.Advance()) {
            if (game::LevelPlayer::IsLevelWaiting())
                WantLittle();
            co_yield play.GetCurrent();
        }
    }
};

} // namespace test
