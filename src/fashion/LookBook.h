// For developers: puts dancers in rows, each in other clothes, to see at a glance what does not fit together. The scene
// screens/LookBook shows the whole wardrobe with it.
#pragma once
#include "engine/core/Component.h"

#include <string>
#include <vector>

namespace engine {
class Camera;
} // namespace engine

namespace game {

class CharacterCustomisation;

class LookBook final : public engine::Component {
public:
    static void Describe(engine::Describer<LookBook>& type);
    void WhenStarted() override;
    // Shows the object after this one in its place.
    void TurnPage();

private:
    void AddLine(int line, int count);
    void AddDancer(const std::string& look, float x, int line);

    engine::Ref<CharacterCustomisation> m_dancer; // copied for each look; itself switched off
    engine::Ref<engine::Camera> m_camera;         // copied for each line of the page
    // Ids of catalogue items, with spaces between them. Every one of the first list is shown with every one of the second.
    std::vector<std::string> m_looks;
    std::vector<std::string> m_with{""};
    int32_t m_perLine = 8;
    float m_turn = 0; // degrees
};

} // namespace game
