// A help desk on this device only: common questions with their answers, and letters that lie in the player's folder
// ("support.json"), where the game's makers can read them.
#pragma once
#include "engine/animation/Animator.h"
#include "engine/canvas/ScrollView.h"
#include "engine/data/Template.h"
#include "engine/text/InputField.h"
#include "menu/SupportController.h"
#include "ui/Popup.h"

namespace game {

// The player's letters and what was answered, the newest below.
class SupportConversation final : public Popup {
public:
    struct Letter {
        bool IsAnswer = false;
        std::string Text;
        static void Describe(engine::Describer<Letter>& type);
    };
    static void Describe(engine::Describer<SupportConversation>& type);

    void EachFrame() override;

    void Add(const Letter& letter);

    engine::Event<const std::string&> Sent;

private:
    void Send();

    engine::Ref<engine::SceneObject> m_letters;
    engine::Ref<engine::ScrollView> m_list;
    engine::Ref<engine::InputField> m_field;
    engine::Ref<engine::Animator> m_room; // moves up for the keyboard
    engine::Asset<engine::Template> m_letter;
    engine::Asset<engine::Template> m_answer;
};

class StandInSupport final : public SupportSdk {
public:
    static void Describe(engine::Describer<StandInSupport>& type);
    void WhenCreated() override;
    void WhenStarted() override;

    void LogIn(const std::string& id, const std::string& name) override;
    void LogOut() override { m_desk.Player.clear(); }
    void ShowFAQ(const engine::Json& metadata) override;
    void ShowConversation(const engine::Json& metadata) override;
    void RequestUnreadMessageCount() override;

    // What the file holds.
    struct Desk {
        std::string Player; // who writes
        std::string About;  // what the game knows of the player, as JSON
        int Unread = 0;
        std::vector<SupportConversation::Letter> Letters;
        static void Describe(engine::Describer<Desk>& type);
    };

private:
    void OnSent(const std::string& text);
    void OnConversationClosed(Popup& conversation);
    engine::Routine AnswerLater();
    void Save();

    float m_answerTime = 6; // seconds
    engine::Asset<engine::Template> m_questionsPopup;
    engine::Asset<engine::Template> m_conversationPopup;
    engine::Ref<SupportConversation> m_conversation;
    Desk m_desk;
};

} // namespace game
