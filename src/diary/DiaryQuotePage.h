// Chooses the page at which the diary opens while the game starts.
#pragma once
#include "engine/core/Component.h"

#include <vector>

namespace game {

class DiaryQuotePage final : public engine::Component {
public:
    static void Describe(engine::Describer<DiaryQuotePage>& type);

    // The next page is the poster, whoever plays.
    static inline bool ForceShowPoster = false;
    // True for the poster, which new players see. The other pages are gone then.
    bool SelectPage();

private:
    std::vector<engine::Ref<engine::SceneObject>> m_quotePages;
    engine::Ref<engine::SceneObject> m_posterPage;
};

} // namespace game
