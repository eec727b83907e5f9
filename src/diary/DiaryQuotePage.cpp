/*
 * Picks one page when the diary opens, either the poster or a random quote page, and destroys the
 * rest. SelectPage is meant for a single call, as it also empties the list of pages.
 */
#include "diary/DiaryQuotePage.h"

#include "engine/core/Random.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

namespace game {

void DiaryQuotePage::Describe(engine::Describer<DiaryQuotePage>& type) {
    type.Base<Component>()
        .Field<&DiaryQuotePage::m_quotePages>("m_quotePages")
        .Field<&DiaryQuotePage::m_posterPage>("m_posterPage");
}

bool DiaryQuotePage::SelectPage() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const bool showsPoster = m_posterPage && (!profile || profile->Inventory.IsNewProfile() || ForceShowPoster);
    if (m_posterPage) {
        m_posterPage->SetActive(showsPoster);
        if (!showsPoster)
            engine::Destroy(m_posterPage.Get());
    }
    // No index equals -1, so with the poster showing the loop below destroys each quote page.
    // Empty references are skipped, even when one is chosen.
    const int chosen = showsPoster ? -1 : engine::RandomRange(0, int(m_quotePages.size()));
    for (int i = 0; i < int(m_quotePages.size()); ++i)
        if (engine::SceneObject* const page = m_quotePages[size_t(i)].Get()) {
            page->SetActive(i == chosen);
            if (i != chosen)
                engine::Destroy(page);
        }
    m_quotePages.clear();
    return showsPoster;
}

} // namespace game
