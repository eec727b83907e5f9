/*
 * Shows one row of a leaderboard: place or medal, name, letter, picture, points, and the
 * animations of a climb. SetupPlayer resets a row for its next use, so a picture, a click handler
 * or a pinned copy has to be given after it. Colours and selection are passed on to the pinned
 * copy while one is linked. Positions count from 0 inside and from 1 on the screen, and the
 * position also decides which animations are played.
 */
#include "tournaments/leaderboards/LeaderboardPlayer.h"

#include "engine/canvas/Image.h"
#include "engine/core/Hash.h"
#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"

namespace game {

namespace {

constexpr engine::AnimatorName kSpeed = "animationSpeed";
constexpr engine::AnimatorName kRestingStates[] = {"Rank1Static", "Rank2Static", "Rank3Static"};
constexpr int kTopPlaces = 4; // from here on a climb is a big one

// Takes the first whole UTF-8 character, not the first byte: bytes of the form 10xxxxxx continue a
// character, so the two bytes of "É" stay together. An empty name gives an empty string.
std::string GetFirstLetter(const std::string& text) {
    size_t end = 1;
    while (end < text.size() && (uint8_t(text[end]) & 0xC0) == 0x80)
        ++end;
    return text.substr(0, end);
}

} // namespace

void LeaderboardPlayer::Describe(engine::Describer<LeaderboardPlayer>& type) {
    type.Base<Component>()
        .Field<&LeaderboardPlayer::m_position>("m_position")
        .Field<&LeaderboardPlayer::m_name>("m_name")
        .Field<&LeaderboardPlayer::m_points>("m_points")
        .Field<&LeaderboardPlayer::m_barColour>("m_barColour")
        .Field<&LeaderboardPlayer::m_animator>("m_animator")
        .Field<&LeaderboardPlayer::m_currentPlayerMark>("m_currentPlayerMark")
        .Field<&LeaderboardPlayer::m_medalImage>("m_medalImage")
        .Field<&LeaderboardPlayer::m_medals>("m_medals")
        .Field<&LeaderboardPlayer::m_defaultPositionColor>("m_defaultPositionColor")
        .Field<&LeaderboardPlayer::m_topPositionColor>("m_topPositionColor")
        .Field<&LeaderboardPlayer::m_defaultNameColour>("m_defaultNameColour")
        .Field<&LeaderboardPlayer::m_ownNameColour>("m_ownNameColour")
        .Field<&LeaderboardPlayer::m_face>("m_face")
        .Field<&LeaderboardPlayer::m_letter>("m_letter")
        .Field<&LeaderboardPlayer::m_pictureFrame>("m_pictureFrame")
        .Field<&LeaderboardPlayer::m_picture>("m_picture")
        .Field<&LeaderboardPlayer::m_faceColours>("m_faceColours")
        .Field<&LeaderboardPlayer::m_defaultPanelSprite>("m_defaultPanelSprite")
        .Field<&LeaderboardPlayer::m_selectedPanelSprite>("m_selectedPanelSprite");
}

void LeaderboardPlayer::SetupPlayer(int position, const std::string& name, int64_t points, bool selected, bool isCurrentPlayer) {
    // Unlinked first, or the colours and selection set below would also reach the copy pinned for
    // the previous list.
    m_stickyEntry = nullptr;
    SetCurrentPosition(position);
    if (m_name) {
        // Without rich text, markup typed into a name shows as plain characters.
        m_name->SetRichText(false);
        m_name->SetText(name);
    }
    SetNameColour(isCurrentPlayer ? m_ownNameColour : m_defaultNameColour);
    ShowLetter(name);
    // Rows are used again, so the last player's picture must not stay when the new one has none.
    SetPicture(nullptr);
    SetCurrentPoints(points);
    SetSelected(selected);
    GeneralHelpers::Enable(m_currentPlayerMark.Get(), isCurrentPlayer);
}

void LeaderboardPlayer::ShowLetter(const std::string& name) {
    if (m_letter) {
        m_letter->SetRichText(false);
        m_letter->SetText(GetFirstLetter(name));
    }
    // The colour follows from the name, so a player keeps it whatever the row: a hash of 17 with 5
    // colours picks index 2. The check for an empty list also prevents a remainder by zero.
    if (m_face && !m_faceColours.empty())
        m_face->SetColour(m_faceColours[engine::HashName(name) % m_faceColours.size()]);
}

// An empty picture also hides the frame.
void LeaderboardPlayer::SetPicture(const engine::Asset<engine::Sprite>& picture) {
    if (m_picture)
        m_picture->SetSprite(picture);
    GeneralHelpers::Enable(m_pictureFrame.Get(), bool(picture));
}

void LeaderboardPlayer::SetCurrentPosition(int position) {
    m_currentPosition = position;
    if (m_position)
        m_position->SetText(FormatPosition(position + 1));
    // Medals go by index: with three of them, positions 0 to 2 show a medal and position 3 shows
    // the number for 4. A negative position becomes a huge size_t and gets none.
    const bool hasMedal = m_medalImage && size_t(position) < m_medals.size();
    GeneralHelpers::EnableObject(m_medalImage.Get(), hasMedal);
    GeneralHelpers::EnableObject(m_position.Get(), !hasMedal);
    if (hasMedal)
        m_medalImage->SetSprite(m_medals[size_t(position)]);
    SetPositionColour(hasMedal ? m_topPositionColor : m_defaultPositionColor);
}

void LeaderboardPlayer::SetPositionColour(engine::Colour colour) {
    if (m_position)
        m_position->SetColour(colour);
    if (m_stickyEntry)
        m_stickyEntry->SetPositionColour(colour);
}

void LeaderboardPlayer::SetNameColour(engine::Colour colour) {
    if (m_name)
        m_name->SetColour(colour);
    if (m_stickyEntry)
        m_stickyEntry->SetNameColour(colour);
}

// The number is kept beside the text because the climb compares scores and counts up from it.
void LeaderboardPlayer::SetCurrentPoints(int64_t points) {
    m_pointsValue = points;
    if (m_points)
        m_points->SetText(GeneralHelpers::FormatWithGroups(points));
}

void LeaderboardPlayer::SetSelected(bool selected) {
    m_selected = selected;
    if (m_barColour)
        m_barColour->SetSprite(selected ? m_selectedPanelSprite : m_defaultPanelSprite);
    if (m_stickyEntry)
        m_stickyEntry->SetSelected(selected);
}

void LeaderboardPlayer::SetOnClick(const engine::Delegate<>& click) {
    engine::Button* const button = GetComponent<engine::Button>();
    if (!button)
        return;
    // A fresh event drops the handlers of earlier lists; otherwise a row used again would call one
    // more handler with each Add.
    button->SetClickEvent(std::make_shared<engine::DesignerEvent<>>());
    button->OnClick().Add(click);
    button->SetEnabled(true);
}

void LeaderboardPlayer::DisableButton() {
    GeneralHelpers::Enable(GetComponent<engine::Button>(), false);
}

void LeaderboardPlayer::SetDefaultState() {
    if (!m_animator)
        return;
    // A climb leaves its own speed behind, and the resting states should play at the normal one.
    m_animator->SetFloat(kSpeed, 1);
    // The top three positions have a resting state each, and the rest share "Default". The
    // comparison guards the array index, also against a negative position.
    const bool isAtTop = size_t(m_currentPosition) < std::size(kRestingStates);
    m_animator->Play(isAtTop ? kRestingStates[m_currentPosition] : "Default");
}

void LeaderboardPlayer::TriggerPlayerUp() {
    // Called before the swap changes the position, so this is the place the row is leaving: from
    // position 3 it plays "playerUpTop", from 4 still "playerUp".
    if (m_animator)
        m_animator->SetTrigger(m_currentPosition < kTopPlaces ? "playerUpTop" : "playerUp");
}

void LeaderboardPlayer::TriggerPlayerDown() {
    if (m_animator)
        m_animator->SetTrigger("playerDown");
}

void LeaderboardPlayer::SetAnimationSpeedDependingOnLength(float seconds) {
    if (m_animator && seconds > 0)
        m_animator->SetFloat(kSpeed, m_animator->GetCurrentState().length * m_animator->GetFloat(kSpeed) / seconds);
}

} // namespace game
