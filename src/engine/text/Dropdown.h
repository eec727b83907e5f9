// One of several choices. A tap shows them all, on top of everything else, until the player has chosen.
#pragma once
#include "engine/canvas/Control.h"
#include "engine/data/DesignerEvent.h"
#include "engine/text/Text.h"

#include <string>
#include <vector>

namespace engine {

// Its list is an inactive object below it that shows itself as a copy: as high as the options need, but no higher than it was
// made, and above the control where there is no room below. The first toggle in it is the pattern of a row.
class Dropdown final : public Control {
public:
    static void Describe(Describer<Dropdown>& type);
    Dropdown() : Control(1) {}

    const std::vector<std::string>& GetOptions() const { return m_options; }
    void SetOptions(std::vector<std::string> options);
    // Counted from 0.
    int GetValue() const { return m_value; }
    void SetValue(int value, bool notify = true);
    DesignerEvent<int>& OnChanged() { return m_onChanged; }

    bool IsOpen() const { return bool(m_layer); }
    void Open();
    void Close();

    void WhenEnabled() override;
    void WhenDisabled() override;
    void WhenClicked(PointerEvent& event) override;

private:
    void Choose(int value) { SetValue(value); } // for scene data
    void ChooseRow(bool isOn, int row);
    void ShowValue();
    void AddRows(SceneObject& list);
    void Place(RectTransform& list);

    std::vector<std::string> m_options; // may be terms
    int m_value = 0;
    Ref<Text> m_label; // shows the choice
    Ref<RectTransform> m_list;
    DesignerEvent<int> m_onChanged;
    Ref<SceneObject> m_layer; // takes the taps beside the open list
};

} // namespace engine
