/*
 * Shows one of several texts and, when clicked, a list to choose another. Open puts a layer on the
 * canvas's root, moves a copy of the list pattern there, fills it with AddRows and positions it
 * with Place. A changed row leads to ChooseRow, which closes the list and sets the value. All that
 * is open hangs below m_layer, so Close only has to destroy that one object.
 */
#include "engine/text/Dropdown.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Input.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Toggle.h"
#include "engine/data/Clone.h"

#include <algorithm>

namespace engine {

namespace {

// Covers the screen behind the open list: a tap there and the back key close it, and nothing else notices them.
class DropdownLayer final : public InputTarget {
public:
    static void Describe(Describer<DropdownLayer>& type) { type.Base<InputTarget>(); }
    void SetOwner(Dropdown& owner) { m_owner = &owner; }

    void WhenClicked(PointerEvent& /*event*/) override { Close(); }
    void WhenSelected(PointerEvent& /*event*/) override {}
    bool WhenKeyPressed(const KeyInput& input) override {
        if (input.key == Key::Back)
            Close();
        // Other keys are reported as not handled.
        return input.key == Key::Back;
    }

private:
    void Close() {
        if (m_owner)
            m_owner->Close();
    }

    Ref<Dropdown> m_owner;
};

float GetLowEdge(const RectTransform& rect) {
    return rect.GetWorldCorners()[0].y;
}

float GetHighEdge(const RectTransform& rect) {
    return rect.GetWorldCorners()[2].y;
}

} // namespace

void Dropdown::Describe(Describer<Dropdown>& type) {
    type.Base<Control>()
        .NeedsRect()
        .Field<&Dropdown::m_options>("options")
        .Field<&Dropdown::m_value>("value")
        .Field<&Dropdown::m_label>("label")
        .Field<&Dropdown::m_list>("list")
        .Field<&Dropdown::m_onChanged>("onChanged")
        .AfterChange<&Dropdown::ShowValue>()
        .Action("SetValue", &Dropdown::Choose);
}

void Dropdown::SetOptions(std::vector<std::string> options) {
    Close();
    m_options = std::move(options);
    // Brings the value into the new range without an event: 4 becomes 2 when three options are
    // left. The text is shown again afterwards because an unchanged number returns early, though
    // its option may be another.
    SetValue(m_value, false);
    ShowValue();
}

void Dropdown::SetValue(int value, bool notify) {
    // Without options the upper end would be -1; the inner max makes it 0, as clamp needs a range
    // in order.
    value = std::clamp(value, 0, std::max(int(m_options.size()) - 1, 0));
    if (std::exchange(m_value, value) == value)
        return;
    ShowValue();
    if (notify)
        m_onChanged.Raise(value);
}

void Dropdown::ShowValue() {
    // As size_t a negative value is huge, so a value outside the options on either side shows no
    // text.
    if (m_label)
        m_label->SetText(size_t(m_value) < m_options.size() ? m_options[size_t(m_value)] : "");
}

void Dropdown::WhenEnabled() {
    Control::WhenEnabled();
    ShowValue();
}

void Dropdown::WhenDisabled() {
    Control::WhenDisabled();
    // The layer isn't below this object but below the canvas's root, so it has to be closed
    // separately.
    Close();
}

void Dropdown::WhenClicked(PointerEvent& /*event*/) {
    if (CanBeUsed())
        Open();
}

void Dropdown::Open() {
    Canvas* const canvas = GetObject().GetComponentInParent<Canvas>();
    if (IsOpen() || !m_list || !canvas || m_options.empty())
        return;
    SceneObject& layer = SceneObject::Create("Choices", &canvas->GetRoot().GetObject());
    m_layer = &layer;
    layer.FindRect()->Stretch();
    layer.AddComponent<PointerArea>();
    layer.AddComponent<DropdownLayer>().SetOwner(*this);
    Input::Select(&layer);

    RectTransform& list = Clone(*m_list, &GetObject());
    // Size and place are read while the copy still has the pattern's anchors and parent, and set
    // again once the anchors have changed.
    const Vector2 size = list.GetSize();
    const Vector3 place = list.GetPosition();
    list.SetAnchorMin({0.5f, 0.5f}); // its size is its own from now on
    list.SetAnchorMax({0.5f, 0.5f});
    list.SetSize(size);
    list.SetPosition(place);
    list.GetObject().SetParent(&layer);
    AddRows(list.GetObject());
    list.GetObject().SetActive(true);
    // Comes last, since it measures the list with its rows.
    Place(list);
}

void Dropdown::Close() {
    if (SceneObject* const layer = m_layer.Get()) {
        layer->SetActive(false);
        Destroy(layer);
    }
    m_layer = nullptr;
}

void Dropdown::AddRows(SceneObject& list) {
    // The first Toggle in the list is the pattern for the rows. Without one the list opens as it
    // is.
    auto* const pattern = list.GetComponentInChildren<Toggle>(true);
    if (!pattern)
        return;
    for (int i = 0; i < int(m_options.size()); ++i) {
        Toggle& row = Clone(*pattern, pattern->GetObject().GetParent());
        if (auto* const text = row.GetObject().GetComponentInChildren<Text>(true))
            text->SetText(m_options[size_t(i)]);
        // Set without an event and before ChooseRow is bound, so marking the current row doesn't
        // choose it.
        row.SetOn(i == m_value, false);
        row.OnChanged().Add(Bind<&Dropdown::ChooseRow>(this, i));
        row.GetObject().SetActive(true);
    }
    pattern->GetObject().SetActive(false);
}

void Dropdown::Place(RectTransform& list) {
    // The heights below are right only after the new rows have been laid out.
    RebuildLayout(list.GetObject());
    auto* const view = list.GetObject().GetComponentInChildren<ScrollView>();
    if (view && view->GetContent()) {
        const float spare = view->GetViewport().GetHeight() - view->GetContent()->GetHeight();
        const float top = GetHighEdge(list);
        // Takes away room that the rows don't fill: a viewport of 300 with rows of 120 shrinks the
        // list by 180. Longer rows give a negative number, and the list keeps its height and
        // scrolls.
        list.SetSize(Axis::Vertical, list.GetHeight() - std::max(spare, 0.f));
        // The change of height may have moved the upper edge; this puts it back.
        list.SetPosition(list.GetPosition() + Vector3(0, top - GetHighEdge(list), 0));
        const auto rows = view->GetContent()->GetObject().GetComponentsInChildren<Toggle>();
        // The value fits as an index only while the hidden pattern isn't among these rows.
        if (size_t(m_value) < rows.size())
            view->CentreOn(rows[size_t(m_value)]->GetRect());
    }
    const RectTransform& screen = *m_layer->FindRect();
    // Mirrors the list above the dropdown with the same gap. With the dropdown from 80 to 100 and
    // the list from -22 to 78, the gap is 2 and the way 100 + 2 + 22 = 124, so the list ends up
    // from 102 to 202. It moves only if it sticks out below and fits above.
    const float wayUp = GetHighEdge(GetRect()) + (GetLowEdge(GetRect()) - GetHighEdge(list)) - GetLowEdge(list);
    if (GetLowEdge(list) < GetLowEdge(screen) && GetHighEdge(list) + wayUp <= GetHighEdge(screen))
        list.SetPosition(list.GetPosition() + Vector3(0, wayUp, 0));
}

void Dropdown::ChooseRow(bool /*isOn*/, int row) {
    // Closed first, so listeners to the change find no open list. Tapping the current row also
    // closes it, but SetValue then raises nothing.
    Close();
    SetValue(row);
}

} // namespace engine
