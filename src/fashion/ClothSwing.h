// Lets joints lean as the cloth on the same object hangs: a skirt opens when its wearer turns, follows late and swings back; hair
// falls to the ground and not to the feet. All this comes on top of what the joints do by themselves.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Maths.h"

#include <string>
#include <vector>

namespace game {

class DressCloth;

class ClothSwing final : public engine::Component {
public:
    static void Describe(engine::Describer<ClothSwing>& type);
    void WhenStarted() override;
    void EachFrame() override;
    void EachLateFrame() override;
    void WhenDisabled() override;
    void WhenDestroyed() override;

private:
    struct Joint {
        engine::Ref<engine::SceneObject> object;
        int ring; // of the cloth: its point, seen from the one above it, tells how the joint leans
        int spoke;
        engine::Quaternion local{1, 0, 0, 0}; // how it is turned by itself
        engine::Quaternion world{1, 0, 0, 0};
    };
    void FollowBody();
    void Lean(const Joint& joint) const;
    void Straighten();

    std::string m_body;                // the bone that the cloth hangs on, below this object's parent
    std::string m_wall;                // the bone that it lies against; none: the same
    std::vector<std::string> m_joints; // ring by ring, from spoke to spoke; an empty name for none
    int32_t m_spokes = 1;
    bool m_onlyTurns = false; // the cloth knows of turns about the vertical, not of steps, leaps and bends
    float m_strength = 1;     // part of the cloth's angle
    float m_most = 40;        // degrees

    engine::Ref<DressCloth> m_cloth;
    std::vector<engine::Ref<engine::SceneObject>> m_points; // of the cloth, that hang freely: they go with it
    engine::Ref<engine::Transform> m_bodyBone;
    engine::Ref<engine::Transform> m_wallBone;
    std::vector<Joint> m_leaning;
    engine::Vector3 m_place{0, 0, 0}; // of the cloth, when it was last seen
    engine::Quaternion m_turn{1, 0, 0, 0};
    bool m_isLeaning = false;
};

} // namespace game
