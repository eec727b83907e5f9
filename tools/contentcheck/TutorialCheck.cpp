/*
 * Compares the list of tutorials with the content that the template "Tutorials" holds for their
 * steps. The two are joined by a binding, made of the tutorial's id, "-" and the step's id. The
 * constructor first sorts all content by binding, then checks each tutorial for its name, start,
 * steps, requirements and followers. While doing so it collects the bindings of the steps, and at
 * the end it reports content that belongs to none of them.
 */
#include "TutorialCheck.h"

#include "engine/core/Log.h"
#include "engine/data/Template.h"
#include "engine/data/Translations.h"
#include "framework/NumberText.h"
#include "framework/ParseEnum.h"
#include "tutorials/AdaptiveContentBase.h"
#include "tutorials/TutorialData.h"
#include "ui/MenuScreenType.h"

#include <algorithm>
#include <fmt/format.h>
#include <map>
#include <set>

using namespace game;

namespace {

// What lets the player, or the game, end a step. Everything else only shows, waits or prepares.
bool CanEndStep(std::string_view action) {
    // These are beginnings of names, not whole names: "FinishState" also covers any longer action
    // that starts with it. A new action that can end a step must match one of them, or steps that
    // rely on it are reported as endless.
    constexpr std::string_view kEnds[] = {"FinishO",
                                          "FinishState",
                                          "Override",
                                          "MakeCopyButtonCopyTop",
                                          "MakeCopyButtonTop",
                                          "MakeBoosterButtonCopy",
                                          "AddStateChange",
                                          "FocusOn",
                                          "FocusTab",
                                          "HighlightBuckets",
                                          "ShowSkippableInputBlocker",
                                          "WaitForSwap",
                                          "WaitForAnySwap",
                                          "WaitForDoubleTap",
                                          "WaitForDiagonal",
                                          "WaitForHint",
                                          "WaitForOffBoardBooster",
                                          "ModifyNameEntryPopup",
                                          "SendPostMatch3Analytics",
                                          "CompletelyOverride",
                                          "ShowFreeEnergyPopup",
                                          "SkipFtue",
                                          "SkipTutorial"};
    return std::ranges::any_of(kEnds, [action](std::string_view end) { return action.starts_with(end); });
}

// Keeps a reference to the data and pointers to the content, so both have to outlive it.
class TutorialCheck {
public:
    TutorialCheck(const FtueTutorialsData& data, const engine::SceneObject& steps) : m_data(data) {
        // Content with several bindings is entered under each of them. This must be complete
        // before the first step is checked.
        for (const AdaptiveContentBase* const content : steps.GetComponentsInChildren<AdaptiveContentBase>(true))
            for (const std::string& binding : content->GetBindings())
                m_contents.emplace(binding, content);
        for (const TutorialData& tutorial : data.Tutorials)
            Check(tutorial);
        // Only now are the bindings of all steps known; any earlier, content of later tutorials
        // would be reported.
        for (const auto& [binding, content] : m_contents)
            if (!m_steps.contains(binding))
                Report(binding, "there is content for it, but no such step");
    }

private:
    static void Report(std::string_view place, std::string_view problem) {
        engine::LogError(fmt::format("data/FtueTutorialsData.json, {}: {}", place, problem));
    }

    void Check(const TutorialData& tutorial) {
        if (tutorial.Trigger == TutorialTrigger::Match3Loss && tutorial.Paramater == "freeMovesPopup")
            return; // a gift without steps
        const std::string& id = tutorial.TutorialId;
        // The "-" is kept out of ids so that bindings stay unique: tutorial "a-b" with step "c"
        // and tutorial "a" with step "b-c" would both give "a-b-c". Comparing addresses finds a
        // tutorial that its own id does not lead to.
        if (id.empty() || id.find('-') != std::string::npos || m_data.Find(id) != &tutorial)
            Report(id, "it has no steps, or no name of its own without \"-\"");
        CheckStart(tutorial);
        for (const TutorialData::Step& step : tutorial.Steps)
            CheckStep(id + "-" + step.Id);
        for (const std::string_view required : Split(tutorial.Requirements))
            if (!m_data.Find(required))
                Report(id, fmt::format("it waits for \"{}\", which does not exist", required));
        // Holds what one walk has already visited, and is emptied before it serves for the second
        // walk.
        std::set<const TutorialData*> seen;
        if (Requires(tutorial, tutorial, seen))
            Report(id, "it waits for itself");
        seen.clear();
        // Follows the chain until there is no next tutorial. If A leads to B, B to C and C back to
        // B, the second B is not inserted and the walk ends; without the set it would go on for
        // ever. A is reported then, although it is not part of the circle itself.
        for (const TutorialData* next = &tutorial; next; next = m_data.Find(next->NextTutorial))
            if (!seen.insert(next).second)
                return Report(id, "what follows it leads back to it");
    }

    // Whether a tutorial can begin depends on its trigger. The first four need another tutorial
    // that names this one as its next; two others need a parameter that can be read; the rest
    // pass.
    void CheckStart(const TutorialData& tutorial) const {
        const bool isFollower = std::ranges::any_of(
            m_data.Tutorials, [&](const TutorialData& other) { return other.NextTutorial == tutorial.TutorialId; });
        switch (tutorial.Trigger) {
        case TutorialTrigger::Sequence:
        case TutorialTrigger::DressTutorial:
        case TutorialTrigger::Removed_ClaimButtonState:
        case TutorialTrigger::Match3Loss:
            if (!isFollower)
                Report(tutorial.TutorialId, "nothing starts it");
            break;
        case TutorialTrigger::MenuSceneEnter:
            if (!FindEnum<MenuScreenType>(tutorial.Paramater))
                Report(tutorial.TutorialId, "there is no such screen");
            break;
        case TutorialTrigger::Match3Tutorial:
            // Only a dynamic tutorial has to give its level as a number.
            if (tutorial.Dynamic && !ParseInt(tutorial.Paramater))
                Report(tutorial.TutorialId, "the level is no number");
            break;
        default:
            break;
        }
    }

    void CheckStep(const std::string& binding) {
        if (!m_steps.insert(binding).second)
            Report(binding, "there are two steps of that name");
        // Several contents may share a binding; an empty range means that the step has none.
        const auto [first, last] = m_contents.equal_range(binding);
        if (first == last)
            return Report(binding, "nothing happens in it, and it never ends");
        // One content that can end the step is enough for all of them. The loop still visits the
        // others, because their texts are checked too.
        bool ends = false;
        for (auto each = first; each != last; ++each) {
            ends = ends || each->second->HasButton() || std::ranges::any_of(each->second->GetActions(), &CanEndStep);
            const std::string& message = each->second->GetMessage();
            if (!message.empty() && !engine::Translations::Has(message))
                Report(binding, "there is no text " + message);
        }
        if (!ends)
            Report(binding, "nothing ends it");
    }

    // Searches the requirements in depth for the wanted tutorial. If A needs B, B needs C and C
    // needs A, the search from A passes B and C and then meets A, which gives true. A circle that
    // leaves out A, such as B and C needing each other, ends at the second B because it was seen,
    // and is reported when B itself is checked.
    bool Requires(const TutorialData& tutorial, const TutorialData& wanted, std::set<const TutorialData*>& seen) const {
        for (const std::string_view id : Split(tutorial.Requirements)) {
            const TutorialData* const required = m_data.Find(id);
            if (required == &wanted || (required && seen.insert(required).second && Requires(*required, wanted, seen)))
                return true;
        }
        return false;
    }

    const FtueTutorialsData& m_data;
    std::multimap<std::string, const AdaptiveContentBase*> m_contents; // by binding
    // Bindings of the steps checked so far, both to find doubles and to recognise content without
    // a step.
    std::set<std::string> m_steps;
};

} // namespace

void CheckTutorials() {
    const engine::Asset<FtueTutorialsData> data("FtueTutorialsData");
    const engine::Asset<engine::Template> steps("Tutorials");
    // Both assets are locals here and so outlive the temporary object that points into them.
    if (data && steps)
        TutorialCheck(*data, *steps->GetOriginal());
}
