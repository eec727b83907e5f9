// The weather of the scenery: that of the story's next task, else that of the month.
#pragma once
#include "engine/data/DesignerEvent.h"
#include "framework/Singleton.h"

#include <map>
#include <vector>

namespace game {

enum class Weather : int32_t { None, Rain, Snow, Misty, Sunny };
enum class Month : int32_t { January, February, March, April, May, June, July, August, September, October, November, December };

class SeasonManager final : public SceneSingleton<SeasonManager> {
public:
    static void Describe(engine::Describer<SeasonManager>& type);
    void WhenCreated() override;
    void WhenEnabled() override { SetupWeather(); }
    void WhenDestroyed() override;

    // Makes it the weather that it should be. Called when scenery was loaded and when the story went on.
    void SetupWeather();

private:
    bool OnDiaryDayUpdated();
    bool OnDiaryTodayUpdated();
    void MakeWeather(Weather weather);

    struct DateActions {
        static void Describe(engine::Describer<DateActions>& type);

        Month m_month = Month::January;
        Weather m_weather = Weather::None;
    };

    std::vector<DateActions> m_dateActions;
    std::map<Weather, engine::DesignerEvent<>> m_weatherDictionary;
    int m_currentMonth = 0; // whose weather was last made, 1 to 12
};

} // namespace game

template <>
struct engine::EnumerationNames<game::Weather> {
    static constexpr EnumerationValue values[] = {{"None", 0}, {"Rain", 1}, {"Snow", 2}, {"Misty", 3}, {"Sunny", 4}};
};
template <>
struct engine::EnumerationNames<game::Month> {
    static constexpr EnumerationValue values[] = {
        {"January", 0}, {"February", 1}, {"March", 2},     {"April", 3},   {"May", 4},       {"June", 5},
        {"July", 6},    {"August", 7},   {"September", 8}, {"October", 9}, {"November", 10}, {"December", 11},
    };
};
