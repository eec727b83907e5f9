/*
 * Shows a score as a number, a bar and a row of star markers. Setup has to come first: it sets the
 * range of the bar, makes and places the markers, and resets everything to zero. SetScore then
 * changes only the number and a target, while EachFixedStep moves the bar closer to that target
 * and switches each star when the bar, not the score, passes its value.
 */
#include "match3/view/Match3ScoreBarRenderer.h"
#include "services/AudioHandler.h"

#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Slider.h"
#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"

namespace game {

namespace {

constexpr uint32_t kStarSounds[] = {engine::HashName("ui_BRX_match3_star1"), engine::HashName("ui_BRX_match3_star2"),
                                    engine::HashName("ui_BRX_match3_star3")};

void SetupMarker(engine::SceneObject& marker, const std::string* text, const engine::Asset<engine::Sprite>& image,
                 const engine::Colour& tint) {
    if (auto* label = marker.GetComponentInChildren<engine::Text>(true)) {
        // The pointer itself decides: null hides the label, while an empty string leaves it
        // active.
        label->GetObject().SetActive(text);
        label->SetText(text ? *text : std::string());
    }
    // Without an image the marker keeps the picture and colour of its template.
    const engine::SceneObject* const star = image ? marker.FindChild("Star") : nullptr;
    auto* const picture = star ? star->GetComponent<engine::Image>() : nullptr;
    if (!picture)
        return;
    picture->SetSprite(image);
    picture->SetColour(tint);
}

} // namespace

void Match3ScoreBarRenderer::Describe(engine::Describer<Match3ScoreBarRenderer>& type) {
    type.Base<Component>()
        .Field<&Match3ScoreBarRenderer::m_slider>("m_slider")
        .Field<&Match3ScoreBarRenderer::m_numberText>("m_numberText")
        .Field<&Match3ScoreBarRenderer::m_starsParent>("m_starsParent")
        .Field<&Match3ScoreBarRenderer::m_referenceOffStar>("m_referenceOffStar")
        .Field<&Match3ScoreBarRenderer::m_referenceGotStar>("m_referenceGotStar")
        .Field<&Match3ScoreBarRenderer::m_homingFraction>("m_homingFraction");
}

void Match3ScoreBarRenderer::Setup(std::vector<int> starScoreValues, bool showNumber, std::span<const std::string> starTexts,
                                   const engine::Asset<engine::Sprite>& starImage) {
    m_starScoreValues = std::move(starScoreValues);
    if (m_starScoreValues.empty())
        return;
    // The last value becomes the full length of the bar, which is why the scores must come in
    // rising order.
    m_slider->SetRange(0, float(m_starScoreValues.back()));
    // Markers are made anew only when their number changes. Otherwise the present ones stay, with
    // the texts and picture they were made with, and are just moved and reset below.
    if (m_stars.size() != m_starScoreValues.size())
        MakeStars(starTexts, starImage);
    GeneralHelpers::EnableObject(m_numberText.Get(), showNumber);
    SetStarPositions();
    Reset();
}

void Match3ScoreBarRenderer::MakeStars(std::span<const std::string> texts, const engine::Asset<engine::Sprite>& image) {
    for (const Star& star : m_stars) {
        engine::Destroy(star.off.Get());
        engine::Destroy(star.got.Get());
    }
    m_stars.clear();
    engine::SceneObject* const parent = &m_starsParent->GetObject();
    for (size_t i = 0; i < m_starScoreValues.size(); ++i) {
        const Star star{&m_referenceOffStar->Instantiate(parent), &m_referenceGotStar->Instantiate(parent)};
        // There may be fewer texts than stars; the rest get null and so no label.
        const std::string* const text = i < texts.size() ? &texts[i] : nullptr;
        // The marker of a star not yet earned shows the same picture in half-transparent black.
        SetupMarker(*star.off, text, image, {0, 0, 0, 0.5f});
        SetupMarker(*star.got, text, image, {});
        m_stars.push_back(star);
    }
}

void Match3ScoreBarRenderer::SetStarPositions() {
    for (size_t i = 0; i < m_stars.size(); ++i)
        for (const auto& marker : {m_stars[i].off, m_stars[i].got}) {
            // Needs the range set in Setup. Scores of 1000, 2000 and 4000 give the places 0.25,
            // 0.5 and 1 along the bar.
            const float place = float(m_starScoreValues[i]) / m_slider->GetMaximum();
            engine::RectTransform& rect = *marker->FindRect();
            rect.SetAnchorMin({place, 0.5f});
            rect.SetAnchorMax({place, 0.5f});
            // The anchor carries the horizontal place, so the offset in x must be 0; the height
            // set in the template is kept.
            rect.SetAnchoredPosition({0, rect.GetAnchoredPosition().y});
        }
}

void Match3ScoreBarRenderer::ShowStar(size_t index, bool got) {
    m_stars[index].off->SetActive(!got);
    m_stars[index].got->SetActive(got);
}

void Match3ScoreBarRenderer::Reset() {
    // Target and shown score are cleared together, so EachFixedStep rests until SetScore brings a
    // new score.
    m_targetSliderScore = m_sliderScore = 0;
    if (m_numberText)
        m_numberText->SetText("0");
    for (size_t i = 0; i < m_stars.size(); ++i)
        ShowStar(i, false);
    m_slider->SetValue(0);
}

void Match3ScoreBarRenderer::SetScore(int score) {
    if (score == m_targetSliderScore)
        return;
    m_targetSliderScore = score;
    if (m_numberText)
        m_numberText->SetText(GeneralHelpers::FormatWithGroups(score));
}

void Match3ScoreBarRenderer::EachFixedStep() {
    if (m_sliderScore == m_targetSliderScore)
        return;
    // Covers a fraction of what is left, so the bar slows down as it nears the target. From 0 to
    // 100 with 0.2 it goes 20, 36, 49, 60. Rounding up gives a rising score at least one point per
    // step, without which the last few points would never be reached.
    m_sliderScore += int(std::ceil(float(m_targetSliderScore - m_sliderScore) * m_homingFraction));
    m_slider->SetValue(float(m_sliderScore));
    for (size_t i = 0; i < m_stars.size(); ++i) {
        const bool isReached = m_sliderScore >= m_starScoreValues[i];
        // The active marker is the memory of what was shown before, so a sound plays only in the
        // step in which the bar crosses the value.
        if (isReached == m_stars[i].got->IsActiveSelf())
            continue;
        ShowStar(i, isReached);
        // Stars beyond the third repeat the third sound.
        if (isReached)
            AudioHandler::Play(kStarSounds[std::min(i, std::size(kStarSounds) - 1)]);
    }
}

void Match3ScoreBarRenderer::BounceFirstUnfilledStar(bool bounce) {
    for (const Star& star : m_stars) {
        // A star that was reached has its off marker inactive and is passed over, as is a marker
        // without an animator.
        auto* const animator = star.off->IsActiveSelf() ? star.off->GetComponent<engine::Animator>() : nullptr;
        if (!animator)
            continue;
        animator->SetTrigger(bounce ? "outOfMovesBounce" : "returnToIdle");
        // The bounce goes to one star only. Calming runs on through all the unfilled ones, so the
        // caller need not know which one was bouncing.
        if (bounce)
            return;
    }
}

} // namespace game
