/*
 * Describes the fields of tutorials and their steps to the engine, and finds tutorials by name or
 * trigger and steps by name. The searches go from the front, so the order of the data decides
 * between duplicates.
 */
#include "tutorials/TutorialData.h"

#include <algorithm>

namespace game {

void TutorialData::Step::Describe(engine::Describer<Step>& type) {
    type.Field<&Step::Id>("Id").Field<&Step::IsKeyStep>("IsKeyStep").Field<&Step::IsAnalytic>("IsAnalytic");
}

void TutorialData::Describe(engine::Describer<TutorialData>& type) {
    type.Field<&TutorialData::TutorialId>("TutorialId")
        .Field<&TutorialData::NextTutorial>("NextTutorial")
        .Field<&TutorialData::Steps>("Steps")
        .Field<&TutorialData::Trigger>("Trigger")
        .Field<&TutorialData::Paramater>("Paramater")
        .Field<&TutorialData::Requirements>("Requirements")
        .Field<&TutorialData::Dynamic>("Dynamic");
}

int TutorialData::FindStep(std::string_view id) const {
    const auto found = std::ranges::find(Steps, id, &Step::Id);
    // The third step gives 2; an unknown name gives -1, which must be tested before it is used as
    // an index.
    return found == Steps.end() ? -1 : int(found - Steps.begin());
}

void FtueTutorialsData::Describe(engine::Describer<FtueTutorialsData>& type) {
    type.Field<&FtueTutorialsData::Tutorials>("Tutorials");
}

const TutorialData* FtueTutorialsData::Find(std::string_view id) const {
    const auto found = std::ranges::find(Tutorials, id, &TutorialData::TutorialId);
    // A first match without steps gives null, even if a later tutorial has the same name. The
    // pointer leads into Tutorials and is good only while that vector stays unchanged.
    return found == Tutorials.end() || found->Steps.empty() ? nullptr : &*found;
}

const TutorialData* FtueTutorialsData::FindFirst(TutorialTrigger trigger) const {
    // Only the trigger is compared: Requirements and Paramater are left for the caller to check.
    const auto found = std::ranges::find(Tutorials, trigger, &TutorialData::Trigger);
    return found == Tutorials.end() || found->Steps.empty() ? nullptr : &*found;
}

} // namespace game
