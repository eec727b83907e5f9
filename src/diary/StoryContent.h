// The days so far as posts, the latest first: a date, a photo, what it says, and how many liked it.
#pragma once
#include "diary/DiaryDayConfig.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/ScrollView.h"
#include "engine/data/Template.h"
#include "engine/text/Text.h"

namespace game {

class StoryDisplay final : public engine::Component {
public:
    static void Describe(engine::Describer<StoryDisplay>& type);

    // The position is that of the day in the whole diary, from 0. The date is as profiles keep it.
    void Setup(const DiaryDayConfig& day, const std::string& displayDate, int position);
    // Grows with what the player has done, and with the diary.
    static int64_t CountLikes(int position);

private:
    engine::Ref<engine::Text> m_dateText;
    engine::Ref<engine::Image> m_photo;
    engine::Ref<engine::Text> m_likesText;
    engine::Ref<engine::Text> m_descriptionText;
};

class StoryContent final : public engine::Component {
public:
    static void Describe(engine::Describer<StoryContent>& type);

    void SetupStories();

    void WhenEnabled() override { SetupStories(); }
    void WhenStarted() override;
    void WhenDestroyed() override;

private:
    bool OnDayUpdated();
    void OnFameChanged() { OnDayUpdated(); }

    engine::Asset<engine::Template> m_danceStoryDisplayRef;
    engine::Ref<engine::SceneObject> m_container;
    engine::Ref<engine::ScrollView> m_scrollRect;
    std::vector<engine::Ref<StoryDisplay>> m_storyDisplays; // used again
};

} // namespace game
