/*
 * Fills one page layout with a diary day, morning or evening, and writes its texts out one after
 * the other. SetupFromConfig comes first: it gives the texts their variables and switches off
 * those with a teletype. After it, either BeginTeletype or SkipTeletype has to follow, or these
 * texts stay hidden. The queue of teletypes drives the writing: EachFrame drops the front one when
 * it is fully revealed and starts the next, and an empty queue means that nothing is being
 * written.
 */
#include "diary/DiaryPageDisplay.h"

#include "engine/data/Translations.h"
#include "fashion/CatalogueHandler.h"
#include "framework/TimeUtil.h"
#include "ui/DateToText.h"
#include "ui/I2Tags.h"

namespace game {

namespace {

constexpr int kMostLines = 4; // of a layout

// "C1D1_P2" is the second paragraph of an entry; "C1D1_P2_M" what it says of a man.
std::string_view FindParagraph(std::string_view entry, int number) {
    const std::string term = std::string(entry) + "_P" + std::to_string(number);
    // The plain term wins, and the one for a man is tried only when it does not exist.
    for (const std::string& each : {term, term + "_M"})
        if (engine::Translations::Has(each))
            return engine::Translations::Get(each);
    return {};
}

// The first days of older diaries name none.
std::string GetPhoto(const DiaryDayConfig& day, bool isEvening) {
    const std::string& name = isEvening ? day.EndOfDayPhoto : day.Photo;
    if (!name.empty() || day.ChapterID != "1")
        return name;
    // Day 3 is the only one of these with an evening picture. The morning of day 2 gives
    // "polaroid_ch1_02", its evening an empty name.
    if (day.DayNumber == 3)
        return isEvening ? "polaroid_ch1_04" : "polaroid_ch1_03";
    const bool isEarly = day.DayNumber == 1 || day.DayNumber == 2;
    return isEarly && !isEvening ? "polaroid_ch1_0" + std::to_string(day.DayNumber) : std::string();
}

TextVariables MakeVariables(const std::string& shortDate, std::string_view entry) {
    auto variables = std::make_shared<StringVariableContextDictionary>();
    // A date that can't be read gives empty texts for all four date variables, and the page is
    // still filled.
    const auto date = TimeUtil::FromShortDateString(shortDate);
    const int day = date ? int(unsigned(date->day())) : 0;
    (*variables)["DATE"] = date ? DateToText::GetLongDate(*date) : std::string();
    (*variables)["MONTH"] = date ? DateToText::GetMonth(*date) : std::string();
    (*variables)["DAY"] = date ? std::to_string(day) : std::string();
    (*variables)["DAYTH"] = date ? std::string(GetDaySuffix(day)) : std::string();
    bool isOver = false;
    // Runs to the first missing paragraph, but at least to kMostLines, so that a layout finds an
    // empty text for lines the entry lacks. Two paragraphs fill LINE1 and LINE2 and leave LINE3
    // and LINE4 empty; six go up to LINE6, with an empty LINE7. A gap ends the entry: without a
    // second paragraph the third is not looked for.
    for (int number = 1; !isOver || number <= kMostLines; ++number) {
        const std::string_view paragraph = isOver ? std::string_view() : FindParagraph(entry, number);
        isOver = paragraph.empty();
        (*variables)["LINE" + std::to_string(number)] = std::string(paragraph);
    }
    return variables;
}

} // namespace

void DiaryPageDisplay::Describe(engine::Describer<DiaryPageDisplay>& type) {
    type.Base<Component>()
        .Field<&DiaryPageDisplay::m_layout>("m_layout")
        .Field<&DiaryPageDisplay::m_text>("m_text")
        .Field<&DiaryPageDisplay::m_photo>("m_photo")
        .Field<&DiaryPageDisplay::m_caption>("m_caption");
}

void DiaryPageDisplay::SetupFromConfig(const DiaryDayWithProgress& day, bool showOutro) {
    const DiaryDayConfig& config = *day.config;
    const std::string& entry = showOutro ? config.EndOfDayDiaryEntry : config.DiaryEntry;
    const TextVariables variables = MakeVariables(day.date, entry);
    for (const auto& text : m_text) {
        if (!text)
            continue;
        // Hidden until its turn comes, or else the whole text would be seen before it is written.
        if (text->GetComponent<BrixoTeletypeFancy>())
            text->SetEnabled(false);
        // The caption is left out because it gets a term of its own below, such as
        // "<C1D1_CAPTION>".
        if (text != m_caption)
            I2Tags::Of(*text).SetVariables(variables);
    }
    const std::string photo = GetPhoto(config, showOutro);
    const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
    if (m_photo && catalogue)
        m_photo->SetSprite(catalogue->GetCatalogueManager().m_thumbnailManager.GetThumbnail(photo));
    if (m_caption)
        m_caption->SetText("<" + entry + "_CAPTION>");
}

// Without any teletype in the layout the callback comes at once, from within this call.
void DiaryPageDisplay::BeginTeletype(engine::Delegate<> finished) {
    m_teletypeFinished = std::move(finished);
    m_teletype.clear();
    for (const auto& text : m_text)
        if (BrixoTeletypeFancy* const teletype = text ? text->GetComponent<BrixoTeletypeFancy>() : nullptr)
            m_teletype.push_back(teletype);
    AdvanceTeletype();
}

void DiaryPageDisplay::AdvanceTeletype() {
    if (m_teletype.empty())
        return m_teletypeFinished();
    // The text was switched off by SetupFromConfig and has to be on before its writing can be
    // seen.
    if (engine::Text* const text = m_teletype.front()->GetComponent<engine::Text>())
        text->SetEnabled(true);
    m_teletype.front()->BeginTeletype();
}

void DiaryPageDisplay::EachFrame() {
    if (m_teletype.empty() || !m_teletype.front()->IsAllRevealed())
        return;
    // After the last one the queue is empty, so AdvanceTeletype calls back, and the check above
    // keeps later frames from doing it again.
    m_teletype.pop_front();
    AdvanceTeletype();
}

void DiaryPageDisplay::SkipTeletype() {
    // Emptied first, so EachFrame finds nothing to finish and the callback stays silent.
    m_teletype.clear();
    for (const auto& text : m_text)
        if (BrixoTeletypeFancy* const teletype = text ? text->GetComponent<BrixoTeletypeFancy>() : nullptr) {
            text->SetEnabled(true);
            teletype->SkipTeletype();
        }
}

} // namespace game
