// The player's saves side by side: the one on this phone and those of the account.
#pragma once
#include "engine/core/Clock.h"
#include "engine/data/Template.h"
#include "ui/Popup.h"

#include <optional>
#include <vector>

namespace engine {
class Button;
class RawImage;
class Text;
} // namespace engine

namespace game {

struct CloudSyncOutcome;

class CloudSyncApplierPopupOption final : public engine::Component {
public:
    struct Content {
        std::string title; // a term
        std::string name;
        std::optional<engine::TimePoint> date;
        int64_t stars = 0;
        int64_t coins = 0;
        std::string profileBlob; // the save itself; empty for the player's own
        engine::Delegate<> onClicked;
    };
    static void Describe(engine::Describer<CloudSyncApplierPopupOption>& type);
    void Setup(Content content);
    // Dresses the heroine as she is in that save and takes her picture. The player may choose before it is ready.
    static engine::Routine CaptureImage(engine::Ref<CloudSyncApplierPopupOption> option);

private:
    void ShowPortrait();

    engine::Ref<engine::Text> m_title;
    engine::Ref<engine::Text> m_name;
    engine::Ref<engine::Text> m_date;
    engine::Ref<engine::RawImage> m_image;
    engine::Ref<engine::SceneObject> m_imageSpinner;
    engine::Ref<engine::Text> m_stars;
    engine::Ref<engine::Text> m_coins;
    engine::Ref<engine::Button> m_button;
    std::string m_profileBlob;
};

class CloudSyncApplierPopup final : public Popup {
public:
    static void Describe(engine::Describer<CloudSyncApplierPopup>& type);
    void Setup(std::shared_ptr<CloudSyncOutcome> result);
    const std::vector<engine::Ref<CloudSyncApplierPopupOption>>& GetOptions() const { return m_options; }

private:
    void Selected(const std::string& profileToUse);
    void AddOption(CloudSyncApplierPopupOption::Content content);

    engine::Ref<engine::SceneObject> m_row;
    engine::Asset<engine::Template> m_referenceOption;
    std::vector<engine::Ref<CloudSyncApplierPopupOption>> m_options;
    std::shared_ptr<CloudSyncOutcome> m_result;
};

} // namespace game
