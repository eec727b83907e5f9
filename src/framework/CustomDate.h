// Dates as settings of the game hold them.
#pragma once
#include "engine/core/Describe.h"

#include <string>

namespace game {

// Plain numbers: nothing here checks that they form a real date, and the zeros of a fresh one form
// none.
struct CustomDate {
    int32_t Year = 0;
    int32_t Month = 0;
    int32_t Day = 0;

    static void Describe(engine::Describer<CustomDate>& type) {
        type.Field<&CustomDate::Year>("Year").Field<&CustomDate::Month>("Month").Field<&CustomDate::Day>("Day");
    }
};

// Start and End are kept as text and not parsed here. A range whose Repeat is not set is Daily,
// not Never.
struct DateRange {
    enum class Repetition { Daily, Weekly, Monthly, Yearly, Never };

    std::string Start;
    std::string End;
    Repetition Repeat = Repetition::Daily;

    static void Describe(engine::Describer<DateRange>& type) {
        type.Field<&DateRange::Start>("Start").Field<&DateRange::End>("End").Field<&DateRange::Repeat>("Repeat");
    }
};

} // namespace game
