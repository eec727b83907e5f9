// Soft shadows on the floor where a character stands.
#pragma once
#include "engine/core/Component.h"

#include <string>
#include <vector>

namespace engine {

// They lie on the floor of its object, under those objects below it that are named, such as the feet.
class ContactShadow final : public Component {
public:
    static void Describe(Describer<ContactShadow>& type);

    void WhenStarted() override;
    void EachLateFrame() override;

private:
    struct Spot {
        Ref<SceneObject> target;
        Ref<SceneObject> shadow;
    };
    std::vector<std::string> m_under;
    std::vector<Spot> m_spots;
};

} // namespace engine
