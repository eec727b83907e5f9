/*
 * Ties the members of the diary's structs to their JSON names, so that the generic code of
 * ModelText can write, read and log them. Records nest: a history holds days, a day holds tasks
 * and rewards, and a task holds rewards of its own. A member without a Field call would be neither
 * sent nor filled, and ReadModel wouldn't complain, because it skips names that it doesn't know.
 */
#include "backend/rest/DiaryModels.h"

#include "engine/core/Describe.h"

namespace game::rest {

// The name "dbEvalKey" stands in DiaryHistoryOutput too, so a change of spelling concerns both.
void Body2::Describe(engine::Describer<Body2>& type) {
    type.Field<&Body2::DbEvalKey>("dbEvalKey");
}

void DiaryReward::Describe(engine::Describer<DiaryReward>& type) {
    type.Field<&DiaryReward::Type>("type")
        .Field<&DiaryReward::Itemid>("itemid")
        .Field<&DiaryReward::Qty>("qty")
        .Field<&DiaryReward::Currency>("currency")
        .Field<&DiaryReward::Price>("price")
        .Field<&DiaryReward::Transaction>("transaction");
}

void DiaryTaskProgress::Describe(engine::Describer<DiaryTaskProgress>& type) {
    type.Field<&DiaryTaskProgress::Id>("id")
        .Field<&DiaryTaskProgress::Progress>("progress")
        .Field<&DiaryTaskProgress::Transaction>("transaction")
        .Field<&DiaryTaskProgress::Complete>("complete")
        .Field<&DiaryTaskProgress::Rewards>("rewards");
}

// Used by three answers: DiaryHistoryOutput lists such days, DiaryFinishDayOutput and
// DiaryRefreshDayOutput hold one each.
void DiaryDayHistory::Describe(engine::Describer<DiaryDayHistory>& type) {
    type.Field<&DiaryDayHistory::DayDef>("dayDef")
        .Field<&DiaryDayHistory::Date>("date")
        .Field<&DiaryDayHistory::DisplaySeq>("displaySeq")
        .Field<&DiaryDayHistory::Progress>("progress")
        .Field<&DiaryDayHistory::Rewards>("rewards");
}

void DiaryHistoryOutput::Describe(engine::Describer<DiaryHistoryOutput>& type) {
    type.Field<&DiaryHistoryOutput::Days>("days").Field<&DiaryHistoryOutput::DbEvalKey>("dbEvalKey");
}

// These names are sent exactly as spelled here; the tolerance for letter case exists only when
// reading.
void DiaryFinishDayInput::Describe(engine::Describer<DiaryFinishDayInput>& type) {
    type.Field<&DiaryFinishDayInput::BundleVersion>("bundleVersion")
        .Field<&DiaryFinishDayInput::CurrentBundleVersion>("currentBundleVersion")
        .Field<&DiaryFinishDayInput::Chapter>("chapter")
        .Field<&DiaryFinishDayInput::Day>("day")
        .Field<&DiaryFinishDayInput::Date>("date")
        .Field<&DiaryFinishDayInput::Progress>("progress")
        .Field<&DiaryFinishDayInput::Rewards>("rewards");
}

void DiaryFinishDayOutput::Describe(engine::Describer<DiaryFinishDayOutput>& type) {
    type.Field<&DiaryFinishDayOutput::NewDay>("newDay");
}

void DiaryRefreshDayInput::Describe(engine::Describer<DiaryRefreshDayInput>& type) {
    type.Field<&DiaryRefreshDayInput::BundleVersion>("bundleVersion")
        .Field<&DiaryRefreshDayInput::Date>("date")
        .Field<&DiaryRefreshDayInput::Progress>("progress");
}

// A refund that is absent or null in the answer leaves Refund empty, so callers must test it
// before use.
void DiaryRefreshDayOutput::Describe(engine::Describer<DiaryRefreshDayOutput>& type) {
    type.Field<&DiaryRefreshDayOutput::Day>("day").Field<&DiaryRefreshDayOutput::Refund>("refund");
}

} // namespace game::rest
