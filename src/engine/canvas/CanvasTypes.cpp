#include "engine/canvas/CanvasTypes.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Mask.h"
#include "engine/canvas/SafeArea.h"

namespace engine {

void RegisterCanvasTypes() {
    RegisterTypes<Canvas, CanvasGroup, Graphic, Mask, SafeArea>();
}

} // namespace engine
