/*
 * Shows one dance as a button, open or locked. Setup works out from the diary whether the dance is
 * open and keeps that with the callback; Pressed later goes by what was kept, and either passes on
 * the dance or explains the lock. So Setup has to run again when the diary's progress changes.
 */
#include "tournaments/TournamentDanceDisplay.h"

#include "dance/DanceStepManager.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "diary/DiaryUnlockInfo.h"
#include "engine/canvas/Image.h"
#include "engine/text/Text.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/ThumbnailManager.h"
#include "framework/GeneralHelpers.h"
#include "framework/ParseEnum.h"
#include "services/AudioHandler.h"
#include "ui/SimplePopupCreator.h"

namespace game {

namespace {
constexpr engine::Colour kFaint{1, 1, 1, 0.2f};
}

void TournamentDanceDisplay::Describe(engine::Describer<TournamentDanceDisplay>& type) {
    type.Base<Component>()
        .Field<&TournamentDanceDisplay::m_danceImage>("m_danceImage")
        .Field<&TournamentDanceDisplay::m_danceLocked>("m_danceLocked")
        .Field<&TournamentDanceDisplay::m_danceName>("m_danceName")
        .Action("Pressed", &TournamentDanceDisplay::Pressed);
}

void TournamentDanceDisplay::Setup(const DanceDefinition& dance, const engine::Delegate<DanceType>& chosen) {
    m_danceType = dance.danceType;
    GetObject().SetName(std::string(GetEnumName(m_danceType)));
    m_callback = chosen;
    const DiaryUnlockInfo* const unlocks = DiaryManager::UnlockInfo();
    const DiaryProgressTracker* const progress = DiaryManager::ProgressTracker();
    m_firstLevel = unlocks ? unlocks->FirstLevelForDance(m_danceType) : -1;
    // A dance opens as soon as its first level is the next to play: if that is level 12, then with
    // 11 completed. Without unlocks, progress or such a level it stays locked.
    m_unlocked = m_firstLevel != -1 && progress && progress->CompletedLevels() + 1 >= m_firstLevel;
    GeneralHelpers::Enable(m_danceLocked.Get(), !m_unlocked);
    if (m_danceName)
        m_danceName->SetText("<" + dance.name + ">");
    // Stands after everything that works without a picture, so that lock and name are right even
    // if the image is missing.
    if (!m_danceImage)
        return;
    if (const CatalogueHandler* const catalogue = CatalogueHandler::Instance())
        m_danceImage->SetSprite(catalogue->GetCatalogueManager().m_thumbnailManager.GetThumbnail(dance.icon));
    // Set for open dances too, because the same object may have been faint from an earlier Setup.
    m_danceImage->SetColour(m_unlocked ? engine::Colour(1, 1, 1, 1) : kFaint);
}

void TournamentDanceDisplay::Pressed() {
    AudioHandler::Play("ui_BRX_button_generic");
    // The callback is called for an open dance alone, and m_unlocked becomes true only in Setup,
    // which has stored the callback by then.
    if (m_unlocked)
        m_callback(m_danceType);
    else
        ShowLockedPopup();
}

void TournamentDanceDisplay::ShowLockedPopup() const {
    SimplePopupCreator popup;
    // Without a first level there is nothing to work towards, so the text says that the dance is
    // still to come instead of naming a level.
    popup.SetupPopupForType("<LOCKED>", m_firstLevel == -1 ? "<COMING_SOON>" : "<CHAPTER_UNLOCK_DANCE>", {},
                            SimplePopupCreator::PopupType::JustText);
    popup.SetVariables({{"LEVEL", {int64_t(m_firstLevel)}}});
    popup.AddOKButton();
    popup.CreatePopup();
}

} // namespace game
