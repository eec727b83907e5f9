// On the 3D book: hands on what its animations tell.
#pragma once
#include "engine/core/Component.h"
#include "engine/data/DesignerEvent.h"

namespace game {

// Turns calls made by name into designer events, one for each moment of the book that is told.
// Describe registers both sides: the fields, so that listeners can be attached as data, and the
// actions that raise them. Nothing is remembered between calls, and no order among them is
// checked.
class Diary3DAnimationCallbacks final : public engine::Component {
public:
    // Actions are found by these strings, not by the names of the methods. Whoever renames a
    // method should keep its string, or change the data that uses it too.
    static void Describe(engine::Describer<Diary3DAnimationCallbacks>& type) {
        type.Base<Component>()
            .Field<&Diary3DAnimationCallbacks::m_startAnimationFinished>("m_startAnimationFinished")
            .Field<&Diary3DAnimationCallbacks::m_openAnimationFinished>("m_openAnimationFinished")
            .Field<&Diary3DAnimationCallbacks::m_closeAnimationFinished>("m_closeAnimationFinished")
            .Field<&Diary3DAnimationCallbacks::m_pageTurnAnimationFinished>("m_pageTurnAnimationFinished")
            .Action("StartAnimationFinished", &Diary3DAnimationCallbacks::StartAnimationFinished)
            .Action("OpenAnimationFinished", &Diary3DAnimationCallbacks::OpenAnimationFinished)
            .Action("CloseAnimationFinished", &Diary3DAnimationCallbacks::CloseAnimationFinished)
            .Action("PageTurnAnimationFinished", &Diary3DAnimationCallbacks::PageTurnAnimationFinished);
    }

    // Raises the event at every call, so an animation that tells its end twice reaches the
    // listeners twice.
    void StartAnimationFinished() { m_startAnimationFinished.Raise(); }
    void OpenAnimationFinished() { m_openAnimationFinished.Raise(); }
    void CloseAnimationFinished() { m_closeAnimationFinished.Raise(); }
    void PageTurnAnimationFinished() { m_pageTurnAnimationFinished.Raise(); }

private:
    engine::DesignerEvent<> m_startAnimationFinished;
    engine::DesignerEvent<> m_openAnimationFinished;
    engine::DesignerEvent<> m_closeAnimationFinished;
    engine::DesignerEvent<> m_pageTurnAnimationFinished;
};

} // namespace game
