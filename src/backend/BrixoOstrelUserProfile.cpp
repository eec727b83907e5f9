/*
 * Turns a profile into the few named texts that the backend stores, and reads it back from them.
 * The time of the version travels as eighteen digits, which ToText writes and ReadTime checks
 * strictly. The user's id and IAPCount aren't among the texts, so whoever fills a profile has to
 * set them apart.
 */
#include "backend/BrixoOstrelUserProfile.h"

#include <algorithm>
#include <charconv>
#include <fmt/format.h>

namespace game {

using namespace std::chrono;
using engine::TimePoint;

namespace {

using Constants = BrixoOstrelProfileConstants;
using TenThousandths = duration<int64_t, std::ratio<1, 10'000>>;

// Whole years only: 64-bit nanoseconds around 1970 reach from September 1677 to April 2262.
constexpr year kFirst(1678), kLast(2261); // that a clock can hold
constexpr TimePoint kEarliest = sys_days(kFirst / January / 1);

// Year, month, day, hour, minute, second, and ten thousandths of it: eighteen digits.
std::string ToText(TimePoint time) {
    // Rounding down, not towards zero, keeps the clock part from being negative before 1970. 5
    // March 2024, 07:08:09.5 gives "202403050708095000".
    const year_month_day day(floor<days>(time));
    const hh_mm_ss clock(floor<TenThousandths>(time - floor<days>(time)));
    return fmt::format("{:04}{:02}{:02}{:02}{:02}{:02}{:04}", int(day.year()), unsigned(day.month()), unsigned(day.day()),
                       clock.hours().count(), clock.minutes().count(), clock.seconds().count(), clock.subseconds().count());
}

std::optional<TimePoint> ReadTime(std::string_view text) {
    constexpr size_t kLength = 18;
    // With digits only, the number reader below can't fail or meet a sign.
    if (text.size() != kLength || !std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; }))
        return std::nullopt;
    // Eats the text from the front, so the order of the calls is the order of the fields.
    const auto take = [&text](size_t digits) {
        int number = 0;
        std::from_chars(text.data(), text.data() + digits, number);
        text.remove_prefix(digits);
        return number;
    };
    const year y(take(4));
    const month m(unsigned(take(2)));
    const day d(unsigned(take(2)));
    const hours hour(take(2));
    const minutes minute(take(2));
    const seconds second(take(2));
    // Refuses 30 February, a second of 60 and years that would overflow, before anything is added
    // up.
    if (!(y / m / d).ok() || y < kFirst || y > kLast || hour >= days(1) || minute >= hours(1) || second >= minutes(1))
        return std::nullopt;
    return TimePoint(sys_days(y / m / d)) + hour + minute + second + TenThousandths(take(4));
}

} // namespace

BrixoOstrelUserProfile::KeyValueStore BrixoOstrelUserProfile::GetKeyValueStore() const {
    KeyValueStore store{{Constants::ITEMID_PLAYER_PROFILE, PlayerProfileData}, {Constants::ITEMID_PLAYER_NAME, PlayerName}};
    if (m_versionUtcTimestamp)
        store[Constants::ITEMID_VERSION_UTC_TIMESTAMP] = ToText(*m_versionUtcTimestamp);
    return store;
}

void BrixoOstrelUserProfile::SetKeyValueStore(const KeyValueStore& store) {
    const auto find = [&](const char* name) {
        const auto found = store.find(name);
        return found == store.end() ? std::string() : found->second;
    };
    PlayerProfileData = find(Constants::ITEMID_PLAYER_PROFILE);
    PlayerName = find(Constants::ITEMID_PLAYER_NAME);
    // A time from before stays when the store brings none.
    if (!m_versionUtcTimestamp)
        m_versionUtcTimestamp = kEarliest;
    // Asks for the name itself, as find gives an empty text for a missing one, and that would
    // become the present time.
    if (store.contains(Constants::ITEMID_VERSION_UTC_TIMESTAMP))
        m_versionUtcTimestamp = ReadTime(find(Constants::ITEMID_VERSION_UTC_TIMESTAMP)).value_or(engine::GetUtcNow());
}

} // namespace game
