// The notices of what others made and the game is built of: a list of names, each of which opens its text.
#pragma once
#include "engine/core/Component.h"
#include "engine/data/Template.h"

#include <string>
#include <vector>

namespace engine {
class ScrollView;
class Text;
} // namespace engine

namespace game {

class LicenceText;

class LicenceNotices final : public engine::Component {
public:
    struct Notice {
        std::string name;
        std::string text;
    };
    // What the build has gathered; empty when there is nothing.
    static std::vector<Notice> Read();

    static void Describe(engine::Describer<LicenceNotices>& type);
    void WhenEnabled() override;

    void Open(size_t index);

private:
    engine::Ref<engine::SceneObject> m_names;
    engine::Asset<engine::Template> m_name;
    engine::Ref<LicenceText> m_text;

    std::vector<Notice> m_notices;
};

// One of the names.
class LicenceName final : public engine::Component {
public:
    static void Describe(engine::Describer<LicenceName>& type);
    void Setup(LicenceNotices& notices, size_t index, const std::string& name);
    void Open();

private:
    engine::Ref<engine::Text> m_label;
    engine::Ref<LicenceNotices> m_notices;
    size_t m_index = 0;
};

// The popup with a text. Its first paragraphs are there at once, the others while the player reads.
class LicenceText final : public engine::Component {
public:
    static void Describe(engine::Describer<LicenceText>& type);
    void Show(const LicenceNotices::Notice& notice);
    void WhenDisabled() override;

private:
    engine::Routine Write(std::string text);

    engine::Ref<engine::Text> m_title;
    engine::Ref<engine::ScrollView> m_list;
    engine::Ref<engine::SceneObject> m_paragraphs;
    engine::Asset<engine::Template> m_paragraph;
};

} // namespace game
