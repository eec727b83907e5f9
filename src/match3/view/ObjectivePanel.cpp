/*
 * Turns the objectives of a level into banner texts and rows of goals. SetupBannerText handles the
 * banners and leaves the wording to DescribeGoal, which other callers can use with a text of their
 * own. SetupObjectives builds the rows, either from the plain objectives or reduced to what a
 * played level still lacked. A panel with m_showsMissing does the latter by itself whenever it is
 * enabled.
 */
#include "match3/view/ObjectivePanel.h"

#include "engine/text/Text.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/play/BoardManager.h"
#include "match3/play/Match3ObjectiveSet.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/ObjectiveTypes.h"
#include "match3/view/ObjectiveRenderer.h"
#include "match3/view/StarObjectiveRenderer.h"
#include "ui/I2Tags.h"

namespace game {

namespace {

constexpr engine::Colour kMissing = engine::Colour::FromRgb(0xD43845);

engine::Asset<ObjectiveTypes> GetTypes() {
    return engine::Asset<ObjectiveTypes>("ObjectiveTypes");
}

} // namespace

void ObjectivePanel::Describe(engine::Describer<ObjectivePanel>& type) {
    type.Base<Component>()
        .Field<&ObjectivePanel::m_referenceStarObjectiveRenderer>("m_referenceStarObjectiveRenderer")
        .Field<&ObjectivePanel::m_rowsParent>("m_rowsParent")
        .Field<&ObjectivePanel::m_levelIDBannerTexts>("m_levelIDBannerTexts")
        .Field<&ObjectivePanel::m_objectivesBannerText>("m_objectivesBannerText")
        .Field<&ObjectivePanel::m_showsMissing>("m_showsMissing");
}

void ObjectivePanel::WhenEnabled() {
    auto* const played = m_showsMissing ? engine::FindComponentOfType<Match3ObjectiveSet>() : nullptr;
    // The cast gives null when the generator holds another kind of objective set. Unless both the
    // played and the asked objectives are found, the panel stays as it was.
    const auto* const asked =
        BoardManager::Generator ? dynamic_cast<const ObjectiveSet*>(BoardManager::Generator->ObjectiveSet.get()) : nullptr;
    if (played && asked)
        SetupObjectives(*asked, played);
}

void ObjectivePanel::SetupBannerText(const BoardGenerator& level) {
    for (const auto& text : m_levelIDBannerTexts) {
        // LEVEL is the number for the tag set below. A level without diary data has no number and
        // gets the other tag.
        if (level.DiaryLevel())
            I2Tags::Of(*text).SetVariable("LEVEL", int64_t(level.DiaryLevel()->DisplayedLevelNumber));
        text->SetText(level.DiaryLevel() ? "<CURRENT_LEVEL>" : "<DREAM_LEVEL>");
    }
    const auto* const objectives = dynamic_cast<const ObjectiveSet*>(level.ObjectiveSet.get());
    if (m_objectivesBannerText && objectives)
        DescribeGoal(*m_objectivesBannerText, *objectives, &ObjectiveType::m_objectivesBannerText2);
}

// The member pointer picks which of the type's texts is used, so one method serves different
// banners. Only the first objective of the first star is described; if there is none, the text is
// left untouched.
void ObjectivePanel::DescribeGoal(engine::Text& text, const ObjectiveSet& objectives, std::string ObjectiveType::*banner) {
    if (objectives.StarObjectives.empty() || objectives.StarObjectives[0].m_objectives.empty())
        return;
    const ObjectiveType* const kind = GetTypes()->FindObjectiveType(objectives.StarObjectives[0].m_objectives[0].m_objectiveType);
    if (kind && !kind->m_suitableTileColours.empty()) {
        const TileProperties& tile = *BoardProperties::ReferenceTiles->GetProperties(TileType::Tile);
        // Colour values count from 1 here and the terms from 0, so a first suitable colour of 1
        // asks for term 0.
        const std::string term(tile.GetTileTerm(int(kind->m_suitableTileColours[0]) - 1));
        I2Tags::Of(text).SetVariable("COLOUR", VariableContext(term, true));
    }
    // An unknown type, or one without words for this banner, falls back to a general term, so the
    // text is not left with an empty tag.
    const bool hasText = kind && !(kind->*banner).empty();
    text.SetText("<" + (hasText ? kind->*banner : "OBJECTIVE_BACKER_IDIOT") + ">");
}

void ObjectivePanel::ClearClones() {
    // The rows are objects in the scene, so clearing the list alone would leave them on screen.
    for (const auto& row : m_starObjectiveRenderers)
        engine::Destroy(&row->GetObject());
    m_starObjectiveRenderers.clear();
}

void ObjectivePanel::SetupObjectives(const ObjectiveSet& objectives, Match3ObjectiveSet* failed) {
    // Makes repeated calls replace the rows instead of adding to them.
    ClearClones();
    for (size_t i = 0; i < objectives.StarObjectives.size(); ++i) {
        // Stars that were earned get no row at all.
        if (failed && failed->IsStarObjectiveComplete(int(i)))
            continue;
        auto* const row = &m_referenceStarObjectiveRenderer->InstantiateAs<StarObjectiveRenderer>(m_rowsParent.Get());
        m_starObjectiveRenderers.push_back(row);
        for (size_t j = 0; j < objectives.StarObjectives[i].m_objectives.size(); ++j) {
            const ObjectiveSet::Objective& objective = objectives.StarObjectives[i].m_objectives[j];
            // Both sets are read with the same indices, so the failed set must belong to the same
            // level, with its stars and objectives in the same order.
            const Match3Objective* const played = failed ? &failed->GetStarObjectives()[i].Objectives[j] : nullptr;
            const ObjectiveType* const kind = GetTypes()->FindObjectiveType(objective.m_objectiveType);
            // Within a star that was missed, the parts that were completed are left out too, as
            // are objectives of unknown type.
            if (!kind || (played && played->Completed))
                continue;
            ObjectiveRenderer& renderer = row->AddObjective();
            // If 30 were asked for and 12 are still to do, a lost level shows 12, a new one 30.
            renderer.Setup(*kind, played ? played->GetLeftToDo() : objective.m_count);
            if (played)
                renderer.SetTextColour(kMissing);
        }
    }
}

void ObjectivePanel::ShowStarImages(bool show) {
    for (const auto& row : m_starObjectiveRenderers)
        row->ShowStarImage(show);
}

} // namespace game
