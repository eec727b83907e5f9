/*
 * Fills a label's text with a quantity and pins the label to a point of another object.
 */
#include "ui/PopupButtonSticker.h"

#include "engine/core/RectTransform.h"
#include "engine/text/Text.h"
#include "ui/I2Tags.h"

namespace game {

void PopupButtonSticker::Describe(engine::Describer<PopupButtonSticker>& type) {
    type.Base<Component>().Field<&PopupButtonSticker::m_text>("m_text");
}

void PopupButtonSticker::SetupText(std::string_view term, std::string_view quantityTag, int quantity) {
    m_text->SetText(term);
    I2Tags::Of(*m_text).SetVariable(quantityTag, VariableContext(std::to_string(quantity)));
}

void PopupButtonSticker::AttachToObject(engine::SceneObject& object, engine::Vector2 position) {
    GetObject().SetParent(&object, false);
    // Both anchors get the same point, so the label keeps to that spot without stretching when the
    // object changes size: 0.5,1 holds it at the middle of the top edge.
    GetRect().SetAnchorMin(position);
    GetRect().SetAnchorMax(position);
    GetRect().SetAnchoredPosition({0, 0});
}

} // namespace game
