/*
 * Builds and opens a popup about the next free gift, whose OK button and closing are both answered
 * by NotificationManager.
 */
#include "ui/NotificationRequest.h"

#include "services/NotificationManager.h"
#include "ui/SimplePopupCreator.h"

namespace game {

void NotificationRequest::Show(int64_t secondsBetweenFreeGifts) {
    // Rounds to the nearest hour by adding half of one: 5399 seconds give 1, 5400 give 2.
    const int64_t hours = (secondsBetweenFreeGifts + 1800) / 3600;
    SimplePopupCreator popup;
    popup.SetupPopupForType("<FREE_GIFTBOX_1>",
                            secondsBetweenFreeGifts > 0 ? "<NOTIFICATIONREQ_FREEBOX_BODY>" : "<NOTIFICATIONREQ_FREEBOX_BODY2>",
                            engine::Asset<engine::Sprite>("hatbox_day"), SimplePopupCreator::PopupType::Cutdown);
    // Same condition as for the body above: HOURS is filled in only for the text chosen when there
    // is time left to wait.
    if (secondsBetweenFreeGifts > 0)
        popup.SetVariables({{"HOURS", VariableContext(std::to_string(hours))}});
    popup.AddOKButton(engine::Bind<&NotificationManager::OnNotificationRequestOKPressed>());
    popup.SetClosedCallback(engine::Bind<&NotificationManager::OnNotificationRequestPopupClosed>());
    popup.CreatePopup();
}

} // namespace game
