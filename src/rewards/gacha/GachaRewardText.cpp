/*
 * Turns a text of weighted choices into the id of one catalogue item. PickGachaItem parses each
 * part to an entry, draws one entry by weight, collects the items of that category which pass
 * CheckItem, and picks among those with equal chance. The entries are views into the reward text,
 * which must stay alive during the call.
 */
#include "rewards/gacha/GachaRewardText.h"

#include "engine/core/Random.h"
#include "fashion/CatalogueManager.h"
#include "framework/NumberText.h"
#include "framework/ParseEnum.h"

namespace game {

namespace {

struct Entry {
    std::string_view category;
    std::string_view subType; // empty for any
    float weight = 0;
};

// A part without a weight, such as "Shoes:Heels", gets the weight 0, as does one whose weight is
// no number.
Entry Parse(std::string_view text) {
    const std::vector<std::string_view> fields = Split(text, ':');
    if (fields.empty())
        return {};
    const auto weight = [](std::string_view field) { return ParseFloat(field).value_or(0); };
    if (fields.size() == 2) // a sub-type begins with a letter
        return !fields[1].empty() && fields[1][0] > '9' ? Entry{fields[0], fields[1]} : Entry{fields[0], {}, weight(fields[1])};
    if (fields.size() == 3)
        return {fields[0], fields[1], weight(fields[2])};
    return {fields[0], {}};
}

const Entry& Choose(const std::vector<Entry>& entries) {
    float sum = 0;
    for (const Entry& entry : entries)
        sum += entry.weight;
    // Without weights there is nothing to draw against, so each entry is equally likely.
    if (sum == 0)
        return entries[size_t(engine::RandomRange(0, int(entries.size())))];
    // For "Outfit:3,Shoes:Heels:1" the sum is 4: a draw of 2.5 stops at the outfit (3 > 2.5), one
    // of 3.5 goes on to the shoes. The strict comparison passes over a leading entry of weight 0.
    const float drawn = engine::RandomRange(0.0f, sum);
    float total = 0;
    for (const Entry& entry : entries)
        if ((total += entry.weight) > drawn)
            return entry;
    return entries.front();
}

bool CheckItem(const CatalogueItem& item, const CatalogueManager& catalogue, bool isFemale, std::string_view subType) {
    if (item.m_hidden || item.m_femaleItem != isFemale || item.m_cost == 0 || item.GetSubType() == OutfitType::Training)
        return false;
    if (!subType.empty() && item.GetSubType().GetName() != subType)
        return false;
    return catalogue.CheckIfUnlockedItem(item);
}

} // namespace

std::string PickGachaItem(std::string_view rewardText, const CatalogueManager& catalogue, bool isFemale) {
    std::vector<Entry> entries;
    for (const std::string_view text : Split(rewardText))
        entries.push_back(Parse(text));
    if (entries.empty())
        return {};
    const Entry& chosen = Choose(entries);
    std::vector<const CatalogueItem*> items;
    if (const auto type = FindEnum<ItemType>(chosen.category); type && type != ItemType::None)
        catalogue.m_catalogueData.Enumerate(
            [&](const CatalogueItem& item) {
                if (CheckItem(item, catalogue, isFemale, chosen.subType))
                    items.push_back(&item);
                return true;
            },
            *type);
    if (items.empty())
        return std::string(chosen.category);
    return items[size_t(engine::RandomRange(0, int(items.size())))]->m_itemID;
}

} // namespace game
