// A price with its currency, and the old price struck through where it was lowered.
#pragma once
#include "engine/core/Component.h"
#include "engine/display/Sprite.h"
#include "player/CurrencyType.h"

#include <optional>
#include <string>
#include <string_view>

namespace engine {
class Button;
class Image;
class Text;
} // namespace engine

namespace game {

class CurrencyDisplay final : public engine::Component {
public:
    // Amounts as they are shown: a price in real money comes formatted from the store.
    struct Values {
        CurrencyType m_newCurrency = CurrencyType::Coins;
        std::string m_newValue;
        CurrencyType m_origCurrency = CurrencyType::Coins;
        std::optional<std::string> m_origValue;

        bool operator==(const Values&) const = default;
    };
    static void Describe(engine::Describer<CurrencyDisplay>& type);

    void Config(const Values& values);
    void Disable();
    // On which the price stands; none for a price alone.
    engine::Button* Button() const;

    // The term that draws the currency within a text; empty for those that have none.
    static std::string_view CurrencyGlyph(CurrencyType type);
    static engine::Asset<engine::Sprite> CurrencyImage(CurrencyType type);
    // In the inventory; empty for those that are not kept there.
    static std::string_view CurrencyID(CurrencyType type);

private:
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::Text> m_newText;
    engine::Ref<engine::Text> m_originalText;
    engine::Ref<engine::SceneObject> m_strikethrough;
};

} // namespace game
