// The kinds within the kinds of catalogue items. The catalogue knows them by number.
#pragma once
#include "engine/core/Describe.h"
#include "framework/ParseEnum.h"
#include "player/ItemType.h"

#include <optional>

namespace game {

enum class HairType : int32_t { TiedBack, Loose, Special };
enum class HeadType : int32_t { Face, Nose, Eyes, SkinColour, EyeColour };
enum class MakeupType : int32_t { Face, Lips };
enum class OutfitType : int32_t { Training, Tango, Salsa, Jazz, Jive, ChaCha };
enum class ShoeType : int32_t { Heels, Trainers, Boots };

// Why the player can't have an item yet.
enum class LockType : int32_t { Unlocked, Diary, Tournament, DailyReward };

// What prize boxes sort accessories by.
enum class GachaAccessoryType : int32_t {
    HairStyle,
    MasksGlasses,
    Neck,
    Wrist,
    Earrings,
    Shoes,
    FaceMakeup,
    LipMakeup,
    HairColour
};

// A value of one of the enumerations above, or of ItemType, that knows which one it belongs to:
//     item.GetSubType() == OutfitType::Training    is only true for outfits
class ItemSubType {
public:
    template <class E>
        requires std::is_enum_v<E>
    ItemSubType(E value) : m_enumeration(&engine::ValueTypeOf<E>()), m_value(int32_t(value)) {}

    bool operator==(const ItemSubType&) const = default;
    auto operator<=>(const ItemSubType&) const = default;
    int32_t GetNumber() const { return m_value; }
    std::string GetName() const { return detail::NameEnumMember(*m_enumeration, m_value); }

private:
    const engine::ValueType* m_enumeration;
    int32_t m_value;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::HairType> {
    static constexpr EnumerationValue values[] = {{"TiedBack", 0}, {"Loose", 1}, {"Special", 2}};
};
template <>
struct engine::EnumerationNames<game::HeadType> {
    static constexpr EnumerationValue values[] = {{"Face", 0}, {"Nose", 1}, {"Eyes", 2}, {"SkinColour", 3}, {"EyeColour", 4}};
};
template <>
struct engine::EnumerationNames<game::MakeupType> {
    static constexpr EnumerationValue values[] = {{"Face", 0}, {"Lips", 1}};
};
template <>
struct engine::EnumerationNames<game::OutfitType> {
    static constexpr EnumerationValue values[] = {{"Training", 0}, {"Tango", 1}, {"Salsa", 2},
                                                  {"Jazz", 3},     {"Jive", 4},  {"ChaCha", 5}};
};
template <>
struct engine::EnumerationNames<game::ShoeType> {
    static constexpr EnumerationValue values[] = {{"Heels", 0}, {"Trainers", 1}, {"Boots", 2}};
};
template <>
struct engine::EnumerationNames<game::LockType> {
    static constexpr EnumerationValue values[] = {{"Unlocked", 0}, {"Diary", 1}, {"Tournament", 2}, {"DailyReward", 3}};
};
template <>
struct engine::EnumerationNames<game::GachaAccessoryType> {
    static constexpr EnumerationValue values[] = {{"HairStyle", 0},  {"MasksGlasses", 1}, {"Neck", 2},
                                                  {"Wrist", 3},      {"Earrings", 4},     {"Shoes", 5},
                                                  {"FaceMakeup", 6}, {"LipMakeup", 7},    {"HairColour", 8}};
};
