/*
 * Keeps a text with item counts up to date. DefineVariables ties three global variables to
 * functions that read the current profile, and each component localises the text beside it again
 * when the inventory reports a change.
 */
#include "ui/InventoryText.h"

#include "engine/text/Text.h"
#include "framework/InstantMessageSystem.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "ui/I2Tags.h"

namespace game {

using engine::Bind;

namespace {

std::string CountItem(const std::string& /*variable*/, const std::string& item) {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // Without a profile the count is 0.
    return std::to_string(profile ? profile->Inventory.Get(item).Count() : 0);
}

// The item is a template argument, so each one gets a plain function that Bind can take at compile
// time.
template <const std::string_view& Item>
std::string Count(const std::string& variable) {
    return CountItem(variable, std::string(Item));
}

constexpr std::string_view kCoins = "coins";
constexpr std::string_view kDiamonds = "diamonds";
constexpr std::string_view kStars = "stars";

} // namespace

void InventoryText::Describe(engine::Describer<InventoryText>& type) {
    type.Base<Component>();
}

void InventoryText::DefineVariables() {
    I2Tags::SetGlobalVariable("COINS_OWNED", VariableContext(Bind<&Count<kCoins>>()));
    I2Tags::SetGlobalVariable("DIAMONDS_OWNED", VariableContext(Bind<&Count<kDiamonds>>()));
    I2Tags::SetGlobalVariable("STARS_OWNED", VariableContext(Bind<&Count<kStars>>()));
}

void InventoryText::WhenEnabled() {
    InstantMessageSystem::AddListener(Inventory::INVENTORY_CHANGED, Bind<&InventoryText::Refresh>(this));
    // Changes that came while the listener was off were not heard, so the text is brought up to
    // date here.
    Refresh();
}

void InventoryText::WhenDisabled() {
    // Names the same method and object as WhenEnabled, to match the listener added there.
    InstantMessageSystem::RemoveListener(Inventory::INVENTORY_CHANGED, Bind<&InventoryText::Refresh>(this));
}

bool InventoryText::Refresh() {
    if (auto* const text = GetComponent<engine::Text>())
        text->Localise();
    return false;
}

} // namespace game
