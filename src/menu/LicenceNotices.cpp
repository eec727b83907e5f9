/*
 * Reads the packed notices, lists their names and writes the chosen text into a popup. The first
 * enabling fills the list, and each name keeps its index, through which a click finds its notice.
 * The popup writes its paragraphs in portions over several frames and drops them when it is
 * disabled.
 */
#include "menu/LicenceNotices.h"

#include "engine/canvas/ScrollView.h"
#include "engine/data/Files.h"
#include "engine/text/Text.h"
#include "framework/NumberText.h"
#include "saves/DataCompressor.h"

namespace game {

namespace {

constexpr size_t kLongest = 16 << 20;
constexpr size_t kLettersAFrame = 1500; // about a screen

void RemoveChildren(engine::SceneObject* parent) {
    // Backwards, so that the indices still to come hold even if a child leaves the list at once.
    // No parent means no children.
    for (size_t i = parent ? parent->GetChildCount() : 0; i-- > 0;)
        engine::Destroy(&parent->GetChild(i));
}

} // namespace

void LicenceNotices::Describe(engine::Describer<LicenceNotices>& type) {
    type.Base<Component>()
        .Field<&LicenceNotices::m_names>("m_names")
        .Field<&LicenceNotices::m_name>("m_name")
        .Field<&LicenceNotices::m_text>("m_text");
}

std::vector<LicenceNotices::Notice> LicenceNotices::Read() {
    std::vector<Notice> notices;
    const auto packed = engine::ReadFile(engine::Folders::GetPackedByBuild() / "notices.gz");
    // A file that is absent or cannot be unpacked gives empty text instead of an error.
    const std::string text = (packed ? Decompress(*packed, kLongest) : std::nullopt).value_or("");
    for (const std::string_view notice : Split(text, '\f')) {
        // A form feed parts the notices, and the first line of each is its name. Without a line
        // break the whole notice is the name and its text is empty.
        const size_t end = notice.find('\n');
        notices.push_back({std::string(notice.substr(0, end)), std::string(notice.substr(std::min(end, notice.size())))});
    }
    return notices;
}

void LicenceNotices::WhenEnabled() {
    // The names are made once. They refer to m_notices by index, so its order must not change
    // afterwards.
    if (!m_notices.empty() || !m_names || !m_name)
        return;
    m_notices = Read();
    for (size_t i = 0; i < m_notices.size(); ++i)
        m_name->InstantiateAs<LicenceName>(m_names.Get()).Setup(*this, i, m_notices[i].name);
}

void LicenceNotices::Open(size_t index) {
    if (m_text)
        m_text->Show(m_notices[index]);
}

void LicenceName::Describe(engine::Describer<LicenceName>& type) {
    type.Base<Component>().Field<&LicenceName::m_label>("m_label").Action("Open", &LicenceName::Open);
}

void LicenceName::Setup(LicenceNotices& notices, size_t index, const std::string& name) {
    m_notices = &notices;
    m_index = index;
    if (m_label)
        m_label->SetText(name);
}

void LicenceName::Open() {
    if (m_notices)
        m_notices->Open(m_index);
}

void LicenceText::Describe(engine::Describer<LicenceText>& type) {
    type.Base<Component>()
        .Field<&LicenceText::m_title>("m_title")
        .Field<&LicenceText::m_list>("m_list")
        .Field<&LicenceText::m_paragraphs>("m_paragraphs")
        .Field<&LicenceText::m_paragraph>("m_paragraph");
}

void LicenceText::Show(const LicenceNotices::Notice& notice) {
    GetObject().SetActive(true);
    if (m_title)
        m_title->SetText(notice.name);
    if (m_list)
        m_list->SetVerticalPosition(1);
    if (m_paragraphs && m_paragraph)
        StartRoutine(Write(notice.text));
}

void LicenceText::WhenDisabled() {
    RemoveChildren(m_paragraphs.Get());
}

// Takes the text by value, as the routine lives on over later frames.
engine::Routine LicenceText::Write(std::string text) {
    size_t letters = 0;
    for (size_t at = 0; at < text.size();) {
        // A blank line ends a paragraph; the last one ends with the text. Paragraphs of 700 and
        // 900 letters make 1600, which is past the limit, so the third waits for the next frame.
        const size_t end = std::min(text.find("\n\n", at), text.size());
        if (const std::string_view paragraph = Trim(std::string_view(text).substr(at, end - at)); !paragraph.empty())
            m_paragraph->Instantiate(m_paragraphs.Get()).GetComponent<engine::Text>()->SetText(paragraph);
        letters += end - at;
        at = end + 2;
        if (letters < kLettersAFrame)
            continue;
        letters = 0;
        co_yield engine::NextFrame();
    }
}

} // namespace game
