// A small label with a number that is stuck onto a popup's button.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Maths.h"

#include <string_view>

namespace engine {
class Text;
}

namespace game {

class PopupButtonSticker final : public engine::Component {
public:
    static void Describe(engine::Describer<PopupButtonSticker>& type);

    // The term's text has a variable of that name for the quantity.
    void SetupText(std::string_view term, std::string_view quantityTag, int quantity);
    // In front of what the object has; 0,0 is its lower left corner and 1,1 its upper right.
    void AttachToObject(engine::SceneObject& object, engine::Vector2 position);

private:
    engine::Ref<engine::Text> m_text;
};

} // namespace game
