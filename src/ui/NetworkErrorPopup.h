// What the player is told when a call to the backend has failed.
#pragma once
#include "backend/OstrelRequestOutcome.h"
#include "ui/SimplePopupCreator.h"

namespace game {

// Fills in texts and an OK button; the caller opens the popup.
void SetupNetworkErrorPopup(SimplePopupCreator& popup, const OstrelRequestOutcome& outcome,
                            std::string title = "<NETWORK_ERROR_TITLE>");

} // namespace game
