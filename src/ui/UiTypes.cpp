/*
 * Makes the UI's types known to the engine and connects its texts with the game's translations and
 * variables. All of it happens in RegisterUiTypes, which passes the types as template arguments
 * and creates none of the components itself. A new component of the UI needs its header above and
 * its name in one of the lists.
 */
#include "ui/UiTypes.h"

#include "engine/data/Content.h"
#include "engine/text/Text.h"
#include "player/PlayerManager.h"
#include "ui/AndroidPermissionsChecker.h"
#include "ui/AutoTranslator.h"
#include "ui/BackgroundController.h"
#include "ui/BrixoTeletype.h"
#include "ui/BumpToRefresh.h"
#include "ui/ButtonSound.h"
#include "ui/CamMovement.h"
#include "ui/CameraFitters.h"
#include "ui/CanvasGroupFader.h"
#include "ui/CreateSimplePopup.h"
#include "ui/DevTools.h"
#include "ui/DevWindows.h"
#include "ui/DimmerZoomIn.h"
#include "ui/FontManager.h"
#include "ui/GachaAssetsManager.h"
#include "ui/GeneralInputBlocker.h"
#include "ui/GenericTab.h"
#include "ui/HardwareBackButton.h"
#include "ui/I2Tags.h"
#include "ui/IdleFader.h"
#include "ui/InventoryText.h"
#include "ui/LabelWarpText.h"
#include "ui/LanguageButton.h"
#include "ui/LifecycleEvents.h"
#include "ui/LoadingScreenInfo.h"
#include "ui/LoadingScreenSwitcher.h"
#include "ui/Motions.h"
#include "ui/MouseFollow.h"
#include "ui/NameEntryPopup.h"
#include "ui/OpenURLHelper.h"
#include "ui/PictureRayCasters.h"
#include "ui/PopupButtonSticker.h"
#include "ui/PopupManager.h"
#include "ui/ProgressNotice.h"
#include "ui/QualitySettingButtons.h"
#include "ui/RenderTextureController.h"
#include "ui/ScreenFitters.h"
#include "ui/SmallBehaviours.h"
#include "ui/SmartHideable.h"
#include "ui/StickyScrollbarEntries.h"
#include "ui/ToggleMute.h"
#include "ui/UIButtonNoInternet.h"
#include "ui/UILinearTrailRenderer.h"
#include "ui/UIParticleAttraction.h"
#include "ui/UIParticleSystemPool.h"
#include "ui/UIVisibilityEvent.h"

namespace game {

void RegisterUiTypes() {
    // The words are content and not a component, so they are registered by a call of their own,
    // with their name as a template argument.
    engine::RegisterContent<ForbiddenWords, "words">();
    // Each type stands in just one of these calls. UIObjectMover is in none: it is a plain struct
    // without a Describe, kept and called by its owner. ToggleMute::AudioButton is missing too, as
    // it is described as a part of ToggleMute.
    engine::RegisterTypes<AndroidPermissionsChecker, BrixoTeletype, BrixoTeletypeFancy, BumpToRefresh, ButtonSound,
                          CameraAspectRatio, CameraStopper, CameraViewAdjust, CanvasGroupFader, CanvasScaleFromCamera,
                          CreateSimplePopup, CurrencyDisplay, DevOptionsInputBlocker, DevTools, Dimmer, DimmerZoomIn, FontManager,
                          FontResponder, GachaAssetsManager, GeneralInputBlocker, GenericTab, GenericTabManager,
                          HardwareBackButton, HardwareBackButtonManager, I2Tags, I2TagsFancy, IdleFader, InventoryText,
                          LabelWarpText, LanguageButton, LifecycleEvents, LoadingScreenInfo, NameEntryPopup, OpenHyperlinks,
                          MeshCollider, OpenURLHelper, PhysicsRaycastForwarder, Popup, PopupManager, ProgressNotice,
                          QualitySettingButtons, RawImageRaycastForwarder, RenderTextureController, SimplePopup,
                          SkinnedMeshCollider, SmartHideableSimple, StickyScrollbarEntries, TextWithTimer, ToggleMute,
                          UIButtonNoInternet, UIParticleAttraction, UIVisibilityEvent>();
    // Two pairs here depend on each other: UILinearTrailRenderer draws nothing without a
    // UITrailCache in the scene, and UIPoolingParticleSystem waits until it finds a
    // UIParticleSystemPool.
    engine::RegisterTypes<AutoTranslator, BackgroundController, MouseFollow, PopupButtonSticker, UILinearTrailRenderer,
                          UIParticleSystemPool, UIPoolingParticleSystem, UITrailCache>();
    engine::RegisterTypes<CamMovement, Crashes, DebugOutputWindow, DevOptionButton, DevSafeArea, LogMessages,
                          OffsetCameraShadowTest, TestLogoSpawner, UIDebugger>();
    engine::RegisterTypes<DeviceScreenHandler, SafeAreaScaler, TransformWidthLimiter, UIDeviceHandler, UIScaler,
                          UIScaleToParent>();
    engine::RegisterTypes<HueShifter, Rotator, ScalePulser, Spinner, SpriteCycler, UIBounce>();
    engine::RegisterTypes<DisableTrigger, DoubleClickHandler, EmojiReplacer, LoadingScreenSwitcher, OnLoadEvents, ResetScrollRect,
                          ResetTrigger, SelfDisablingButton, UIReparent>();
    // Only hands over the function; no text is translated at this point. The same class expands
    // the tags that TimeToText::GetDuration puts together.
    engine::Text::SetLocaliser(&I2Tags::Localise);
    InventoryText::DefineVariables();
}

} // namespace game
