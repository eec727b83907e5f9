/*
 * Shows the name of a dance step on a banner tinted in a tile's colour and uncovers it letter by
 * letter. Setup fills in tints and text and leaves the object inactive, so it has to come before
 * Trigger, which shows whatever was set last. Trigger starts the routine that reveals the letters
 * and switches the object off when the animation has ended.
 */
#include "dance/BucketUsedBanner.h"

#include "dance/DanceStepManager.h"
#include "engine/animation/Animator.h"
#include "engine/text/Text.h"
#include "match3/rules/BoardProperties.h"
#include "ui/I2Tags.h"

#include <algorithm>

namespace game {

namespace {
// The same hue, as strong as can be and a little darker.
engine::Colour Deepen(const engine::Colour& colour) {
    const float value = std::max({colour.r, colour.g, colour.b}), least = std::min({colour.r, colour.g, colour.b});
    // A grey has no spread between its parts, and stretching it would divide by zero.
    if (value == least)
        return {0.9f * colour.r, 0.9f * colour.g, 0.9f * colour.b, colour.a};
    // The least part drops to 0 and the greatest to 0.9 of itself: (0.8, 0.6, 0.4) becomes (0.72,
    // 0.36, 0).
    const auto stretch = [&](float part) { return 0.9f * value * (part - least) / (value - least); };
    return {stretch(colour.r), stretch(colour.g), stretch(colour.b), colour.a};
}

// The names of steps are quoted, in the manner of each language. A banner needs no quotes.
std::string TakeOffQuotes(std::string_view name) {
    const auto continues = [](char byte) { return (uint8_t(byte) & 0xC0) == 0x80; }; // within a character
    // Drops the first and last characters whatever they are, counting in UTF-8: quotes of three
    // bytes around "Dip" leave bytes 3 to 5 of 9.
    size_t begin = std::min<size_t>(1, name.size()), end = name.size();
    while (begin < end && continues(name[begin]))
        ++begin;
    while (end > begin && continues(name[end - 1]))
        --end;
    // Takes the last character's lead byte, unless a single character has already left nothing.
    end -= end > begin;
    return std::string(name.substr(begin, end - begin));
}
} // namespace

void BucketUsedBanner::Describe(engine::Describer<BucketUsedBanner>& type) {
    type.Base<Component>()
        .Field<&BucketUsedBanner::m_animator>("m_animator")
        .Field<&BucketUsedBanner::m_tintImage>("m_tintImage")
        .Field<&BucketUsedBanner::m_tintImageBG>("m_tintImageBG")
        .Field<&BucketUsedBanner::m_moveNameText>("m_moveNameText")
        .Field<&BucketUsedBanner::m_textRevealDelay>("m_textRevealDelay")
        .Field<&BucketUsedBanner::m_framesPerCharReveal>("m_framesPerCharReveal");
}

void BucketUsedBanner::Setup(const DanceStepDefinition& step, TileColour colour) {
    GetObject().SetActive(false);
    const engine::Colour tint = BoardProperties::BoardLifeParameters.GetTileColour(colour);
    if (m_tintImage)
        m_tintImage->SetColour(tint);
    if (m_tintImageBG)
        m_tintImageBG->SetColour(Deepen(tint));
    if (m_moveNameText)
        m_moveNameText->SetText(TakeOffQuotes(I2Tags::TranslateText("<" + step.name + ">")));
}

void BucketUsedBanner::Trigger() {
    GetObject().SetActive(false); // begins its animation anew
    GetObject().SetActive(true);
    StartRoutine(Reveal());
}

// The letters that don't show yet keep their room.
engine::Routine BucketUsedBanner::Reveal() {
    if (!m_moveNameText || !m_animator)
        co_return;
    const int length = m_moveNameText->GetCharacterCount();
    int frames = 0;
    m_moveNameText->SetVisibleCharacters(0);
    while (!m_animator->HasEnded("BucketUsedBanner")) {
        // Frames count only after the delay: at 3 a letter, the first appears on the third.
        if (m_animator->GetCurrentState().normalisedTime > m_textRevealDelay)
            m_moveNameText->SetVisibleCharacters(std::min(++frames / m_framesPerCharReveal, length));
        co_yield engine::NextFrame();
    }
    GetObject().SetActive(false);
}

} // namespace game
