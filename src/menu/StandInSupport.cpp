/*
 * Plays the part of a support service on the device itself: a popup collects the player's letters,
 * and each wait for a reply ends in one fixed answer. A letter goes from Send through the Sent
 * event to OnSent, which stores, shows and saves it and then starts AnswerLater. All that lasts is
 * in m_desk, which Save writes to a JSON file and WhenCreated reads back. m_conversation is set
 * only while the popup is open and decides whether an answer is shown at once or counted as
 * unread.
 */
#include "menu/StandInSupport.h"

#include "engine/canvas/Layout.h"
#include "engine/data/Files.h"
#include "engine/data/JsonFields.h"
#include "engine/display/InputQueue.h"
#include "engine/text/Text.h"
#include "framework/FileUtil.h"
#include "ui/PopupManager.h"

namespace game {

using engine::Bind;

namespace {

std::filesystem::path GetFile() {
    return engine::Folders::GetPersistent() / "support.json";
}

engine::SceneObject* GetPopups() {
    const PopupManager* const popups = PopupManager::Instance();
    return popups ? popups->GetPopupsContainer() : nullptr;
}

} // namespace

void SupportConversation::Letter::Describe(engine::Describer<Letter>& type) {
    type.Field<&Letter::IsAnswer>("IsAnswer").Field<&Letter::Text>("Text");
}

void SupportConversation::Describe(engine::Describer<SupportConversation>& type) {
    type.Base<Popup>()
        .Field<&SupportConversation::m_letters>("m_letters")
        .Field<&SupportConversation::m_list>("m_list")
        .Field<&SupportConversation::m_field>("m_field")
        .Field<&SupportConversation::m_room>("m_room")
        .Field<&SupportConversation::m_letter>("m_letter")
        .Field<&SupportConversation::m_answer>("m_answer")
        .Action("Send", &SupportConversation::Send);
}

// Only answers are rich text. The player's own letters are shown as typed, with any markup left as
// plain characters.
void SupportConversation::Add(const Letter& letter) {
    const engine::SceneObject& sheet = (letter.IsAnswer ? m_answer : m_letter)->Instantiate(m_letters.Get());
    if (auto* const text = sheet.GetComponentInChildren<engine::Text>()) {
        text->SetRichText(letter.IsAnswer);
        text->SetText(letter.Text);
    }
    if (!m_list)
        return;
    // The new sheet has to be laid out first, or the scroll position would be worked out from the
    // list's old height.
    engine::UpdateLayout();
    m_list->SetVerticalPosition(0); // the newest
}

void SupportConversation::EachFrame() {
    if (m_room && engine::InputQueue::WantsText())
        m_room->SetBool("Move", true);
}

void SupportConversation::Send() {
    // An empty text and one of spaces only both give npos and stay in the field. " hi" gives 1 and
    // is sent with its leading space.
    const std::string text = m_field->GetText();
    if (text.find_first_not_of(' ') == text.npos)
        return;
    m_field->SetText("");
    Sent.Raise(text);
}

void StandInSupport::Desk::Describe(engine::Describer<Desk>& type) {
    type.Field<&Desk::Player>("Player").Field<&Desk::About>("About").Field<&Desk::Unread>("Unread").Field<&Desk::Letters>(
        "Letters");
}

void StandInSupport::Describe(engine::Describer<StandInSupport>& type) {
    type.Base<SupportSdk>()
        .Field<&StandInSupport::m_answerTime>("m_answerTime")
        .Field<&StandInSupport::m_questionsPopup>("m_questionsPopup")
        .Field<&StandInSupport::m_conversationPopup>("m_conversationPopup");
}

void StandInSupport::WhenCreated() {
    std::error_code error;
    // With an error code, exists() does not throw. A failed look counts as no file, and the desk
    // keeps its empty defaults.
    if (std::filesystem::exists(GetFile(), error))
        FileUtil::ReadJSONFile(GetFile(), m_desk);
}

// What was still to be answered when the game ended is answered now.
void StandInSupport::WhenStarted() {
    // The test for empty comes first, as back() must not be called on an empty vector.
    if (!m_desk.Letters.empty() && !m_desk.Letters.back().IsAnswer)
        StartRoutine(AnswerLater());
}

void StandInSupport::LogIn(const std::string& id, const std::string& name) {
    // Id "42" and name "Ann" become "Ann (42)". This stays in memory until the next Save.
    m_desk.Player = name + " (" + id + ")";
}

void StandInSupport::ShowFAQ(const engine::Json& metadata) {
    m_desk.About = metadata.Write();
    m_questionsPopup->Instantiate(GetPopups());
}

void StandInSupport::ShowConversation(const engine::Json& metadata) {
    m_desk.About = metadata.Write();
    m_conversation = &m_conversationPopup->InstantiateAs<SupportConversation>(GetPopups());
    // The welcome goes to the popup only, not into Letters, so it is not saved and appears once at
    // the top of each conversation.
    m_conversation->Add({true, "<SUPPORT_WELCOME>"});
    for (const SupportConversation::Letter& letter : m_desk.Letters)
        m_conversation->Add(letter);
    m_conversation->Sent.Add(Bind<&StandInSupport::OnSent>(this));
    m_conversation->PopupClosed.Add(Bind<&StandInSupport::OnConversationClosed>(this));
    // Reaches the file with the next Save, such as the one when the conversation closes.
    m_desk.Unread = 0;
}

// The reference goes first, so that an answer due later is counted as unread. SupportController
// hears SessionEnded and asks for the count again, which updates its marks.
void StandInSupport::OnConversationClosed(Popup& /*conversation*/) {
    m_conversation = nullptr;
    Save();
    SessionEnded.Raise();
}

void StandInSupport::OnSent(const std::string& text) {
    // The letter must be stored before AnswerLater starts, because the routine judges by the last
    // letter.
    m_desk.Letters.push_back({false, text});
    if (m_conversation)
        m_conversation->Add(m_desk.Letters.back());
    Save();
    StartRoutine(AnswerLater());
}

// Each letter starts its own wait, and the first to end answers for all letters so far. With 6
// seconds and letters at 0 and 2, the answer comes at 6, and the routine that ends at 8 finds an
// answer last and stops. Letters is not empty here, since both callers make sure of one and
// nothing removes letters.
engine::Routine StandInSupport::AnswerLater() {
    co_yield engine::RealSeconds(m_answerTime);
    if (m_desk.Letters.back().IsAnswer)
        co_return; // one answer for several letters
    m_desk.Letters.push_back({true, "<SUPPORT_ANSWER>"});
    if (m_conversation)
        m_conversation->Add(m_desk.Letters.back());
    else
        ++m_desk.Unread;
    Save();
    RequestUnreadMessageCount();
}

void StandInSupport::RequestUnreadMessageCount() {
    MessageCount.Raise(std::to_string(m_desk.Unread));
}

void StandInSupport::Save() {
    engine::WriteFileLater(GetFile(), engine::WriteJson(m_desk).Write(1));
}

} // namespace game
