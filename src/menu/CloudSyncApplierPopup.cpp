/*
 * Lets the player choose between the save on the phone and those from the cloud, with a card for
 * each. Setup fills the cards at once with name, stars and coins, behind a spinner where the
 * portrait will be. The portraits follow when CloudSyncApplier runs CaptureImage on one card after
 * another, since they share the same heroine. A tap on a card reaches Selected, which hands the
 * outcome and the id of the save to CloudSyncApplier::Choose.
 */
#include "menu/CloudSyncApplierPopup.h"

#include "backend/BrixoOstrelCloudSave.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/core/RectTransform.h"
#include "engine/display/Camera.h"
#include "engine/display/RenderTexture.h"
#include "engine/text/Text.h"
#include "fashion/CharacterCostumeSwapper.h"
#include "fashion/CharacterCustomisation.h"
#include "fashion/WardrobeCurtainManager.h"
#include "framework/GeneralHelpers.h"
#include "menu/CloudSyncApplier.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "ui/DateToText.h"
#include "ui/I2Tags.h"

namespace game {

using engine::Bind;

namespace {

void SetAmount(engine::Text* text, int64_t amount) {
    if (text)
        I2Tags::Of(*text).SetVariable("AMOUNT", std::to_string(amount));
}

int64_t CountOf(const std::vector<rest::InventoryItem>& items, std::string_view id) {
    int64_t count = 0;
    for (const rest::InventoryItem& item : items)
        if (item.Id == id)
            count = item.Gained.value_or(0) - item.Spent.value_or(0);
    return count;
}

void SetLayerBelow(engine::SceneObject& object, int layer) {
    object.SetLayer(layer);
    for (engine::SceneObject* const child : object.GetChildren())
        SetLayerBelow(*child, layer);
}

// In front of the heroine, from her knees up; nothing around her is in the picture.
void TakePortrait(engine::SceneObject& heroine, const engine::Asset<engine::Texture>& picture) {
    constexpr int kPortraitLayer = 30;
    // One layer is remembered for the whole figure, so all parts of her end up on the layer of her
    // root object.
    const int layer = heroine.GetLayer();
    // The camera below draws nothing but this layer, which is what leaves the scenery out. Other
    // objects must stay off layer 30, or they could get into the picture.
    SetLayerBelow(heroine, kPortraitLayer);
    engine::SceneObject& object = engine::SceneObject::Create("CloudSyncApplier camera", &heroine);
    // The position is relative to her, as the camera is her child: 1.2 up and 3.1 ahead, then
    // turned by 180 degrees to look back at her.
    object.GetTransform().SetLocalPosition({0, 1.2f, 3.1f});
    object.GetTransform().SetLocalAngles({0, 180, 0});
    auto& camera = object.AddComponent<engine::Camera>();
    // Disabled, so that it takes no part in the normal frames; the call to Draw makes the one
    // picture.
    camera.SetEnabled(false);
    camera.SetFieldOfView(19);
    camera.layers = 1u << kPortraitLayer;
    camera.clearColour = engine::Colour::FromRgb(0xF9E3C4);
    camera.SetTarget(picture);
    camera.Draw();
    // Destroyed at once, so that the camera is gone before her children are walked through again.
    engine::DestroyNow(&object);
    SetLayerBelow(heroine, layer);
}

} // namespace

void CloudSyncApplierPopupOption::Describe(engine::Describer<CloudSyncApplierPopupOption>& type) {
    type.Base<engine::Component>()
        .Field<&CloudSyncApplierPopupOption::m_title>("m_title")
        .Field<&CloudSyncApplierPopupOption::m_name>("m_name")
        .Field<&CloudSyncApplierPopupOption::m_date>("m_date")
        .Field<&CloudSyncApplierPopupOption::m_image>("m_image")
        .Field<&CloudSyncApplierPopupOption::m_imageSpinner>("m_imageSpinner")
        .Field<&CloudSyncApplierPopupOption::m_stars>("m_stars")
        .Field<&CloudSyncApplierPopupOption::m_coins>("m_coins")
        .Field<&CloudSyncApplierPopupOption::m_button>("m_button");
}

void CloudSyncApplierPopupOption::Setup(Content content) {
    m_title->SetText(content.title);
    m_name->SetText(content.name);
    // The player's own save comes without a date, and its label is hidden.
    GeneralHelpers::EnableObject(m_date.Get(), content.date.has_value());
    if (content.date)
        I2Tags::Of(*m_date).SetVariable("DATE", DateToText::GetDateAndTime(*content.date));
    SetAmount(m_stars.Get(), content.stars);
    SetAmount(m_coins.Get(), content.coins);
    m_button->OnClick().Add(content.onClicked);
    // The spinner stands in for the picture until ShowPortrait swaps them, or until CaptureImage
    // gives up.
    GeneralHelpers::Enable(m_imageSpinner.Get(), true);
    GeneralHelpers::EnableObject(m_image.Get(), false);
    m_profileBlob = std::move(content.profileBlob);
}

engine::Routine CloudSyncApplierPopupOption::CaptureImage(engine::Ref<CloudSyncApplierPopupOption> option) {
    // An empty blob marks the player's own save, for which she is pictured as she stands. That
    // card has to come before the others change her costume, and Setup adds it first.
    if (!option->m_profileBlob.empty()) {
        const auto load = PlayerManager::Instance()->GetDataSaver().LoadPlayerProfileFromBase64Data(option->m_profileBlob);
        co_yield engine::Wait(load);
        CharacterCustomisation* const heroine = CharacterCustomisation::InstanceFemale();
        if (load->GetProfile() && heroine) {
            const auto& costume = load->GetProfile()->FemaleCharacterCostume;
            heroine->SetRendererCostume(heroine->FromPlayerProfileCostume(costume ? &*costume : nullptr), false);
        } else {
            // A save that cannot be read, or a missing heroine, leaves the card without a picture,
            // but its button still works. The card itself may have gone during the load, hence the
            // check.
            GeneralHelpers::Enable(option ? option->m_imageSpinner.Get() : nullptr, false);
            co_return;
        }
    }
    // Until the curtain is away and the costume change is done, the portrait could show her in the
    // wrong clothes.
    while (WardrobeCurtainManager::IsVisible() || CharacterCostumeSwapper::IsAnySwapping())
        co_yield engine::NextFrame();
    if (option) // the player may have chosen already
        option->ShowPortrait();
}

void CloudSyncApplierPopupOption::ShowPortrait() {
    GeneralHelpers::Enable(m_imageSpinner.Get(), false);
    CharacterCustomisation* const heroine = CharacterCustomisation::InstanceFemale();
    if (!heroine || !m_image)
        return;
    const engine::Asset<engine::Texture> picture(std::make_shared<engine::RenderTexture>(352, 380));
    TakePortrait(heroine->GetObject(), picture);
    // The texture is set before the image is shown, so the card does not appear with an empty
    // picture.
    m_image->SetTexture(picture);
    GeneralHelpers::EnableObject(m_image.Get(), true);
}

void CloudSyncApplierPopup::Describe(engine::Describer<CloudSyncApplierPopup>& type) {
    type.Base<Popup>().Field<&CloudSyncApplierPopup::m_row>("m_row").Field<&CloudSyncApplierPopup::m_referenceOption>(
        "m_referenceOption");
}

void CloudSyncApplierPopup::AddOption(CloudSyncApplierPopupOption::Content content) {
    auto* const option = &m_referenceOption->InstantiateAs<CloudSyncApplierPopupOption>(m_row.Get());
    option->Setup(std::move(content));
    m_options.push_back(option);
}

void CloudSyncApplierPopup::Setup(std::shared_ptr<CloudSyncOutcome> result) {
    // Kept because Selected passes it on when the player taps a card.
    m_result = std::move(result);
    const PlayerProfile& own = *PlayerManager::CurrentProfile();
    AddOption({.title = "<CURRENT_SAVE>",
               .name = own.Name,
               .date = {},
               .stars = own.GetDanceStars(),
               .coins = own.GetSoftCurrency(),
               .profileBlob = {},
               .onClicked = Bind<&CloudSyncApplierPopup::Selected>(this, std::string())});
    // Stars from levels and from the inventory are added up: 40 from levels, with 12 gained and 5
    // spent in the inventory, show as 47. The id bound to the button is what tells ApplyCloudSync
    // later which save was meant.
    for (const LoginV1Output::CompareProfile& other : m_result->m_otherProfiles)
        AddOption({.title = "<FACEBOOK_SAVE>",
                   .name = other.Profile.PlayerName,
                   .date = other.Timestamp,
                   .stars = other.LevelStars + CountOf(other.Inventory, PlayerProfile::ms_DanceProgressStars),
                   .coins = CountOf(other.Inventory, PlayerProfile::ms_SoftCurrencyID),
                   .profileBlob = other.Profile.PlayerProfileData,
                   .onClicked = Bind<&CloudSyncApplierPopup::Selected>(this, other.Profile.m_ostrelUserId)});
    EnableCloseButton(false);
    constexpr size_t kVisible = 2;
    constexpr float kPeek = 34; // the next one can be seen to be there, and the first is still whole
    // With three cards the row moves 34 to the left; with one or two it stays where the template
    // has it.
    if (m_options.size() > kVisible)
        m_row->FindRect()->SetAnchoredPosition({-kPeek, 0});
}

void CloudSyncApplierPopup::Selected(const std::string& profileToUse) {
    // Choose comes before Close because it still needs m_result from this popup. Without an
    // applier the popup just closes, and no save is changed.
    if (CloudSyncApplier* const applier = CloudSyncApplier::Instance())
        applier->Choose(m_result, profileToUse);
    Close();
}

} // namespace game
