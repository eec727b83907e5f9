// The panel that says what a piece of clothing is called, what it is like and how rare it is.
#pragma once
#include "engine/core/Component.h"

#include <string>
#include <vector>

namespace engine {
class Image;
class Text;
} // namespace engine

namespace game {

class CatalogueItem;

class CatalogueItemInfoDisplay final : public engine::Component {
public:
    static void Describe(engine::Describer<CatalogueItemInfoDisplay>& type);

    void Setup(const CatalogueItem& item);
    // A booster, which is no item: its words alone.
    void Setup(std::string title, std::string description);
    void Hide();

    // None while a booster or nothing is shown.
    const CatalogueItem* GetItem() const { return m_item; }

private:
    void ShowWords(const std::string& name, const std::string& description);

    engine::Ref<engine::Text> m_name;
    bool m_colourName = false; // in the colour of its tier
    engine::Ref<engine::Text> m_description;
    engine::Ref<engine::SceneObject> m_dressBoosterGroup; // never shown
    engine::Ref<engine::Image> m_panelBackground;
    engine::Ref<engine::Text> m_tierText;
    std::vector<engine::Ref<engine::Image>> m_tierColouredImages; // only an item has a tier
    const CatalogueItem* m_item = nullptr;
};

} // namespace game
