/*
 * Keeps a list of the enabled layout rules and arranges again those parts of the tree whose rules
 * are marked or whose fingerprint of sizes and children no longer fits. UpdateLayout first
 * compares a sum of counters, so a frame without changes ends there. From a stale rule it climbs
 * to the topmost object that the change can reach, and RebuildLayout works down from that one,
 * widths before heights.
 */
#include "engine/canvas/Layout.h"

#include "engine/canvas/Graphic.h"

#include <algorithm>
#include <limits>

namespace engine {

namespace {
struct State {
    std::vector<LayoutRule*> rules; // those that are switched on
    // Begins at 1, so that the version differs from `seen` at the start and the first UpdateLayout
    // does its work.
    uint32_t marks = 1;
    uint64_t seen = 0;
};
// Allocated once and never deleted, so rules that are switched off while the program ends still
// find the list.
State& TheState() {
    static auto* state = new State;
    return *state;
}

// The counters only grow, so their sum tells whether anything that layouts depend on has changed.
uint64_t GetVersion() {
    return uint64_t(GetTreeVersion()) + RectTransform::GetResizeVersion() + TheState().marks;
}

template <class Visitor>
void VisitRules(const SceneObject& object, Visitor&& visit) {
    static const Type& ruleType = TypeOf<LayoutRule>();
    for (Component* component : object.GetComponents())
        if (component->IsEnabled() && component->Exists() && component->GetType().IsA(ruleType))
            visit(*static_cast<LayoutRule*>(component));
}

void FitItself(const SceneObject& object, Axis axis) {
    VisitRules(object, [&](LayoutRule& rule) { rule.FitItself(axis); });
}

// From the top down: sizes that come from within are known without arranging.
void ArrangeBelow(const SceneObject& object, Axis axis) {
    // Children fit themselves before the rules place them, since a group that doesn't control
    // sizes reads each child's present one.
    for (const SceneObject* child : object.GetChildren())
        FitItself(*child, axis);
    VisitRules(object, [&](LayoutRule& rule) { rule.ArrangeChildren(axis); });
    // Only now do the children have their final size on this axis, which they share out among
    // their own.
    for (const SceneObject* child : object.GetChildren())
        if (child->IsActiveSelf() && child->Exists())
            ArrangeBelow(*child, axis);
}

// Sizes spread upwards as long as each object's parent arranges its children.
SceneObject* FindTop(const LayoutRule& rule) {
    // Any enabled rule on a parent counts. For a text in a column, in a row, in a plain panel, the
    // row is the top.
    SceneObject* top = &rule.GetObject();
    for (SceneObject* parent = top->GetParent(); parent; parent = parent->GetParent()) {
        bool arranges = false;
        VisitRules(*parent, [&](LayoutRule&) { arranges = true; });
        if (!arranges)
            break;
        top = parent;
    }
    return top;
}

// Multiplying after each value makes the order count: two children that swap places give another
// fingerprint.
void Mix(uint64_t& fingerprint, uint64_t value) {
    fingerprint = (fingerprint ^ value) * 0x9E3779B97F4A7C15u;
}
void Mix(uint64_t& fingerprint, Vector2 size) {
    Mix(fingerprint, std::bit_cast<uint32_t>(size.x));
    Mix(fingerprint, std::bit_cast<uint32_t>(size.y));
}
} // namespace

// Takes the largest need of all rules and graphics on the object, part by part, then lets the
// layout element replace single parts. A graphic that prefers 80 and a group that prefers 120 give
// 120; an element with a preferred size of 50 turns that into 50.
LayoutSize GetLayoutSize(const SceneObject& object, Axis axis) {
    static const Type& elementType = TypeOf<LayoutElement>();
    static const Type& graphicType = TypeOf<Graphic>();
    const int i = int(axis);
    const LayoutElement* element = nullptr;
    LayoutSize size;
    const auto include = [&](const LayoutSize& need) {
        size = {std::max(size.minimum, need.minimum), std::max(size.preferred, need.preferred),
                std::max(size.flexible, need.flexible)};
    };
    VisitRules(object, [&](const LayoutRule& rule) { include(rule.GetNeed(axis)); });
    for (Component* component : object.GetComponents()) {
        if (!component->IsEnabled() || !component->Exists())
            continue;
        if (&component->GetType() == &elementType) {
            element = static_cast<LayoutElement*>(component);
        } else if (component->GetType().IsA(graphicType)) {
            // A height is asked for at the present width, so the width must be settled first.
            // Widths are asked for without a limit.
            const float limit = axis == Axis::Horizontal ? std::numeric_limits<float>::infinity() : object.FindRect()->GetWidth();
            include({0, static_cast<Graphic*>(component)->GetPreferredSize(limit)[i], 0});
        }
    }
    if (element) {
        // Zero replaces the need as well; only negative numbers leave it.
        if (element->GetMinimum()[i] >= 0)
            size.minimum = element->GetMinimum()[i];
        if (element->GetPreferred()[i] >= 0)
            size.preferred = element->GetPreferred()[i];
        if (element->GetFlexible()[i] >= 0)
            size.flexible = element->GetFlexible()[i];
    }
    // The minimum wins over a smaller preferred size. LineGroup relies on this order when it
    // clamps between the two.
    size.preferred = std::max(size.preferred, size.minimum);
    return size;
}

// The parent's rules are marked too, as they share out room by what this object asks for. Objects
// further up are found by FindTop.
void MarkLayout(const SceneObject& object) {
    const auto mark = [](LayoutRule& rule) { rule.MarkChanged(); };
    VisitRules(object, mark);
    if (object.GetParent())
        VisitRules(*object.GetParent(), mark);
}

void RebuildLayout(SceneObject& object) {
    // The whole part is done for widths before any height, because heights may depend on widths.
    for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
        FitItself(object, axis);
        ArrangeBelow(object, axis);
    }
    for (LayoutRule* rule : TheState().rules) {
        if (!rule->GetObject().IsBelow(object))
            continue;
        rule->m_isOld = false;
        // Taken after arranging, so that the sizes just set don't make the rule look stale again.
        rule->m_fingerprint = rule->GetFingerprint();
    }
}

void UpdateLayout() {
    // Arranging one part may resize another one that has been arranged already.
    constexpr int kMostRounds = 4;
    State& state = TheState();
    for (int round = 0; round < kMostRounds && state.seen != GetVersion(); ++round) {
        // Read before arranging: a resize that the arranging causes then changes the version and
        // leads to another round. What is still unsettled after the last round is taken up by the
        // next call.
        state.seen = GetVersion();
        // A rebuild refreshes the rules below its top as well, so later ones in the list are often
        // passed over.
        for (size_t i = 0; i < state.rules.size(); ++i)
            if (const LayoutRule* rule = state.rules[i]; rule->m_isOld || rule->m_fingerprint != rule->GetFingerprint())
                RebuildLayout(*FindTop(*rule));
    }
}

void LayoutRule::Describe(Describer<LayoutRule>& type) {
    type.Base<Component>().NeedsRect().AfterChange<&LayoutRule::MarkChanged>();
}

void LayoutRule::WhenEnabled() {
    TheState().rules.push_back(this);
    MarkChanged();
}

void LayoutRule::WhenDisabled() {
    std::erase(TheState().rules, this);
}

void LayoutRule::MarkChanged() {
    m_isOld = true;
    ++TheState().marks;
}

bool LayoutRule::TakesPart(const SceneObject& child) {
    if (!child.IsActiveSelf() || !child.Exists() || !child.FindRect())
        return false;
    const auto* element = child.GetComponent<LayoutElement>();
    // An element that is switched off can't keep its child out of the group.
    return !element || !element->IsEnabled() || !element->IsIgnored();
}

// Covers what a rule reads: its own size, the parent's, which fitters use, and the children that
// take part. Hiding a child or adding one therefore shows up without a mark.
uint64_t LayoutRule::GetFingerprint() const {
    uint64_t fingerprint = 0;
    Mix(fingerprint, GetRect().GetSize());
    if (const SceneObject* parent = GetObject().GetParent(); parent && parent->FindRect())
        Mix(fingerprint, parent->FindRect()->GetSize());
    VisitChildren([&](const SceneObject& child) {
        Mix(fingerprint, std::hash<ObjectId>()(child.GetId()));
        Mix(fingerprint, child.FindRect()->GetSize());
    });
    return fingerprint;
}

void LayoutElement::Describe(Describer<LayoutElement>& type) {
    type.Base<Component>()
        .Property<&LayoutElement::GetMinimum, &LayoutElement::SetMinimum>("minimum")
        .Property<&LayoutElement::GetPreferred, &LayoutElement::SetPreferred>("preferred")
        .Property<&LayoutElement::GetFlexible, &LayoutElement::SetFlexible>("flexible")
        .Property<&LayoutElement::IsIgnored, &LayoutElement::SetIgnored>("ignored");
}

// Marks only on a real change, so code may set the same size every frame without causing a
// rebuild.
void LayoutElement::Set(Vector2& member, Vector2 value) {
    if (member == value)
        return;
    member = value;
    MarkLayout(GetObject());
}

void LayoutElement::SetIgnored(bool ignored) {
    if (std::exchange(m_ignored, ignored) != ignored)
        MarkLayout(GetObject());
}

} // namespace engine
