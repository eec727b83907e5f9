// A speech bubble over one of the couple.
#pragma once
#include "engine/canvas/Image.h"
#include "engine/core/Component.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {
class Text;
} // namespace engine

namespace game {

class NarrativeSpeechBubble final : public engine::Component {
public:
    static void Describe(engine::Describer<NarrativeSpeechBubble>& type);
    using Variables = std::vector<std::pair<std::string, std::string>>;

    // The text is a term. It stays for that long once it is written out, or until a tap; 0: until Hide. False when there is
    // nobody who could speak.
    bool ShowSpeechBubble(bool forPartner, std::string_view term, float seconds, const Variables& variables = {});
    void Hide();
    void SkipTeletype();
    bool IsTeletyping() const;
    bool Visible() const { return GetObject().IsActiveInHierarchy(); }

    void SetPlayerNameForSpeech(const std::string& name);
    void SetBubbleMaterial(engine::Asset<engine::Material> material);
    void ResetBubbleMaterial() { SetBubbleMaterial({}); }

private:
    void FitBody();
    bool UpdatePosition(bool forPartner);
    engine::Routine HideAfter(float seconds);

    engine::Ref<engine::Text> m_text;
    engine::Ref<engine::RectTransform> m_speechPointerL; // for who stands in the left half of the screen
    engine::Ref<engine::RectTransform> m_speechPointerR;
    engine::Ref<engine::RectTransform> m_speechBubble;
    float m_widestText = 0;
    engine::Vector2 m_margin{0, 0}; // what the body is larger than its text
    engine::RoutineHandle m_countdown;
};

} // namespace game
