// One layout of the diary's page: fills in the day.
#pragma once
#include "diary/DiaryProgressTracker.h"
#include "engine/canvas/Image.h"
#include "engine/text/Text.h"
#include "ui/BrixoTeletype.h"

#include <deque>

namespace game {

class DiaryPageDisplay final : public engine::Component {
public:
    static void Describe(engine::Describer<DiaryPageDisplay>& type);

    // What days call it.
    const std::string& GetLayout() const { return m_layout; }
    // The morning of the day, or its evening.
    void SetupFromConfig(const DiaryDayWithProgress& day, bool showOutro);
    // Writes one text after the other, then calls back.
    void BeginTeletype(engine::Delegate<> finished);
    // Shows all of it, and calls nobody.
    void SkipTeletype();

    void EachFrame() override;
    void WhenDisabled() override { m_teletype.clear(); }

private:
    void AdvanceTeletype();

    std::string m_layout;
    std::vector<engine::Ref<engine::Text>> m_text; // those with a teletype are written out
    engine::Ref<engine::Image> m_photo;
    engine::Ref<engine::Text> m_caption;
    std::deque<engine::Ref<BrixoTeletypeFancy>> m_teletype; // still to be written
    engine::Delegate<> m_teletypeFinished;
};

} // namespace game
