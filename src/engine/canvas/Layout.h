// Components that size and place rectangles by themselves.
//
// What they depend on is watched: when a size, a child or a wish has changed, everything concerned is arranged in the frame's
// layout step. At rest that costs nothing. A component that is switched off leaves the rectangles as they are.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/RectTransform.h"

namespace engine {

// What an object asks for along one axis. Room beyond everybody's preferred size is shared out by the flexible parts.
struct LayoutSize {
    float minimum = 0;
    float preferred = 0;
    float flexible = 0;
};

// From the object's layout element, else from what it shows and holds. Heights may depend on the present width.
LayoutSize GetLayoutSize(const SceneObject& object, Axis axis);
// Tells that the object asks for another size than before.
void MarkLayout(const SceneObject& object);
// Arranges the object and all below it before the call returns.
void RebuildLayout(SceneObject& object);
// Does the frame's layout step before the call returns: whatever has changed is arranged.
void UpdateLayout();

// Base of what arranges: groups place what lies below them, fitters size their own object.
class LayoutRule : public Component {
public:
    static void Describe(Describer<LayoutRule>& type);
    void WhenEnabled() override;
    void WhenDisabled() override;

    // What its object needs for it.
    virtual LayoutSize GetNeed(Axis /*axis*/) const { return {}; }
    virtual void FitItself(Axis /*axis*/) {}
    virtual void ArrangeChildren(Axis /*axis*/) {}

protected:
    friend void MarkLayout(const SceneObject& object);
    friend void RebuildLayout(SceneObject& object);
    friend void UpdateLayout();
    void MarkChanged();
    static bool TakesPart(const SceneObject& child);
    template <class Visitor>
    void VisitChildren(Visitor&& visit) const {
        for (SceneObject* child : GetObject().GetChildren())
            if (TakesPart(*child))
                visit(*child);
    }

private:
    uint64_t GetFingerprint() const;

    bool m_isOld = true;
    uint64_t m_fingerprint = 0; // of sizes and children when it was last arranged
};

// Overrides what an object asks for. Negative numbers leave it to what the object shows.
class LayoutElement final : public Component {
public:
    static void Describe(Describer<LayoutElement>& type);
    void WhenEnabled() override { MarkLayout(GetObject()); }
    void WhenDisabled() override { MarkLayout(GetObject()); }

    Vector2 GetMinimum() const { return m_minimum; }
    void SetMinimum(Vector2 size) { Set(m_minimum, size); }
    Vector2 GetPreferred() const { return m_preferred; }
    void SetPreferred(Vector2 size) { Set(m_preferred, size); }
    Vector2 GetFlexible() const { return m_flexible; }
    void SetFlexible(Vector2 size) { Set(m_flexible, size); }
    // Whether groups pass it over.
    bool IsIgnored() const { return m_ignored; }
    void SetIgnored(bool ignored);

private:
    void Set(Vector2& member, Vector2 value);

    Vector2 m_minimum{-1, -1};
    Vector2 m_preferred{-1, -1};
    Vector2 m_flexible{-1, -1};
    bool m_ignored = false;
};

} // namespace engine
