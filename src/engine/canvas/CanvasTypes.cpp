/*
 * Hooks the canvas code into the engine: its component types, its work in the input, fixed step,
 * layout and draw parts of a frame, and two functions that the scene renderer calls by pointer.
 */
#include "engine/canvas/CanvasTypes.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/CanvasRenderer.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Input.h"
#include "engine/canvas/InputScript.h"
#include "engine/canvas/LayoutFitters.h"
#include "engine/canvas/LayoutGroups.h"
#include "engine/canvas/Mask.h"
#include "engine/canvas/PointerEvents.h"
#include "engine/canvas/SafeArea.h"
#include "engine/canvas/ScrollBar.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Toggle.h"
#include "engine/core/Frame.h"
#include "engine/display/DisplayTypes.h"
#include "engine/display/SceneRenderer.h"

namespace engine {

void RegisterCanvasTypes() {
    RegisterDisplayTypes(); // overlays lie on top of what cameras draw
    RegisterTypes<Canvas, CanvasGroup, Mask, SafeArea, Image, RawImage, PointerArea>();
    RegisterTypes<PointerEvents, Button, Toggle, ToggleGroup, Slider, ScrollBar, ScrollView>();
    RegisterTypes<LayoutElement, HorizontalGroup, VerticalGroup, GridGroup, ContentSizeFitter, AspectRatioFitter>();
    AddFrameStep(FrameStep::Input, &Input::Process);
    AddFrameStep(FrameStep::AfterFixedStep, &Input::EndFixedStep);
    AddFrameStep(FrameStep::Layout, &UpdateLayout);
    AddFrameStep(FrameStep::Draw, &CanvasRenderer::DrawOverlays);
    // Canvases in the world have no frame step of their own here: the scene renderer gets both
    // functions and passes in the camera or the list to fill.
    SceneRenderer::SetCanvasDrawer(&CanvasRenderer::DrawInWorld);
    SceneRenderer::SetCoverFinder(&CanvasRenderer::FindCovers);
    // Added to the Draw step after DrawOverlays: keep that order, so that the picture can hold the
    // overlays too.
    AddFrameStep(FrameStep::Draw, &InputScript::TakePicture);
}

} // namespace engine
