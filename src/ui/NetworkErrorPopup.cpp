/*
 * Turns a failed request into a popup text that blames the network, the server or the client, with
 * the error code as a variable.
 */
#include "ui/NetworkErrorPopup.h"

#include "backend/NetUtil.h"

namespace game {

namespace {

const char* GetText(const OstrelRequestOutcome& outcome) {
    // The connection is looked up only if the outcome itself doesn't speak of the network. Being
    // offline now takes precedence, even over a server error.
    const bool hasNetwork = !outcome.IsOutcome(RequestErrorCode::NetworkError) &&
                            !outcome.IsOutcome(RequestErrorCode::FakeNoInternet) && NetUtil::IsConnectedToNetwork(true);
    if (!hasNetwork)
        return "<NETWORK_ERROR_NETWORK>";
    return outcome.IsServerError() ? "<NETWORK_ERROR_SERVER>" : "<NETWORK_ERROR_CLIENT>";
}

} // namespace

void SetupNetworkErrorPopup(SimplePopupCreator& popup, const OstrelRequestOutcome& outcome, std::string title) {
    popup.SetupPopupForType(std::move(title), GetText(outcome), {}, SimplePopupCreator::PopupType::JustText);
    StringVariableContextDictionary variables;
    variables["CODE"] = {std::to_string(outcome.GetErrorCode())};
    popup.SetVariables(std::move(variables));
    popup.AddOKButton();
}

} // namespace game
