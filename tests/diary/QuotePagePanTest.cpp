#include "diary/DiaryQuotePagePan.h"
#include "engine/EngineTypes.h"
#include "engine/core/RectTransform.h"
#include "support/SceneText.h"
#include "support/TestGame.h"

namespace {

using QuotePagePan = test::Game;

TEST_F(QuotePagePan, ThePageMovesAsFarAsItsContentNeeds) {
    engine::RegisterEngineTypes();
    engine::RegisterTypes<game::DiaryQuotePagePan>();
    test::LoadSceneText(R"([{"name": "View", "rect": {"size": [100, 300]},
        "DiaryQuotePagePan": {"m_view": ".", "m_content": "Content", "m_adjust": "Page"},
        "children": [{"name": "Content", "rect": {}}, {"name": "Page", "rect": {"size": [100, 100]}}]}])");
    engine::SceneObject& view = *engine::FindObjectByName("View");
    for (const auto& [height, pivot] : {std::pair(150.f, 0.25f), {300.f, 1.f}, {900.f, 1.f}, {100.f, 0.f}}) {
        view.FindChild("Content")->FindRect()->SetSize({100, height});
        RunFrames();
        EXPECT_FLOAT_EQ(view.FindChild("Page")->FindRect()->GetPivot().y, pivot) << height;
    }
}

} // namespace
