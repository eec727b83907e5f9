// The player's accounts at other services, and the first time that the backend hears of him.
#include "backend/BackendServices.h"
#include "backend/BrixoOstrelCloudSave.h"
#include "backend/BrixoOstrelManager.h"
#include "framework/InstantMessageSystem.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

#include <algorithm>

namespace game {

using engine::Routine;
using rest::DefaultApi;

// A list because the backend's operations take lists; it holds one account or none.
std::vector<ExternalIDStructure> BrixoOstrelManager::GetLocalExternalIDs() {
    const auto account = BackendServices::Get().GetSocialAccount();
    return account ? std::vector{*account} : std::vector<ExternalIDStructure>();
}

// The call runs later on the worker, so the lambda keeps copies of the accounts and of the
// identity as it is now. The auth goes along here and in MarkActiveExternalID, while comparing and
// looking up send type and id only.
Routine BrixoOstrelManager::SetExternalIDs(std::vector<ExternalIDStructure> accounts,
                                           std::shared_ptr<OstrelRequestOutcome> result) {
    return RunCall(std::move(result), [=, who = m_identity](DefaultApi& api) {
        api.SetExternalIDsV2(who.OstrelID, {ToServerFormat(accounts, &ExternalIDStructure::CreateServerFormatWithAuth), {}},
                             who.OnBehalfOf);
        return RequestErrorCode::OK;
    });
}

// The copy in the vector lets the caller's account go before the call ends.
Routine BrixoOstrelManager::SetExternalIDs(const ExternalIDStructure& account, std::shared_ptr<OstrelRequestOutcome> result) {
    return SetExternalIDs(std::vector{account}, std::move(result));
}

Routine BrixoOstrelManager::MarkActiveExternalID(std::vector<ExternalIDStructure> accounts,
                                                 std::shared_ptr<OstrelRequestOutcome> result) {
    return RunCall(std::move(result), [=, who = m_identity](DefaultApi& api) {
        api.MarkActiveExternalID(who.OstrelID, {ToServerFormat(accounts, &ExternalIDStructure::CreateServerFormatWithAuth)},
                                 who.OnBehalfOf);
        return RequestErrorCode::OK;
    });
}

Routine BrixoOstrelManager::CompareViaExternalID(std::vector<ExternalIDStructure> accounts, int32_t cloudSaveID,
                                                 std::shared_ptr<CompareViaExternalIDOutput> result) {
    return Run(result, [=, who = m_identity](DefaultApi& api) {
        const rest::CompareViaExternalIDOutput reply = api.CompareViaExternalID(
            {ToServerFormat(accounts, &ExternalIDStructure::CreateServerFormat), cloudSaveID}, who.OnBehalfOf);
        // The call may be repeated, so what an earlier attempt left is dropped. No list at all
        // means that the server sent none, an empty one that none of these accounts matched.
        result->m_better.reset();
        if (reply.MatchedIds)
            result->m_better.emplace();
        // The server names an account by type and id only. The search by text, such as
        // "facebook_id_42", finds the caller's own entry, which still has its auth; an account
        // that the caller didn't ask about is left out.
        for (const rest::ExternalID& matched : reply.MatchedIds.value_or(std::vector<rest::ExternalID>())) {
            const ExternalIDStructure wanted(matched.Type.value_or(""), matched.Id.value_or(""));
            const auto own = std::ranges::find(accounts, wanted.ToString(), &ExternalIDStructure::ToString);
            if (own != accounts.end())
                result->m_better->push_back(*own);
        }
        result->m_success = reply.Success.value_or(false);
        result->m_csidMatched = reply.CsidMatched.value_or(false);
        return RequestErrorCode::OK;
    });
}

Routine BrixoOstrelManager::LookupExternalIDs(std::vector<ExternalIDStructure> accounts,
                                              std::shared_ptr<LookupProfilesByExternalIDsOutput> result) {
    return Run(result, [=, who = m_identity](DefaultApi& api) {
        const bool isReadable = result->TryParseInFromJSON(
            api.LookupExternalIDs({ToServerFormat(accounts, &ExternalIDStructure::CreateServerFormat)}, who.OnBehalfOf));
        return isReadable ? RequestErrorCode::OK : RequestErrorCode::ResponseParseFailure;
    });
}

bool BrixoOstrelManager::AttemptToCreateAOstrelID() {
    if (!m_isInitialised || IsCloudLoadingOrSaving() || !PlayerManager::CurrentProfile())
        return false;
    // Set before the routine starts, so that a second attempt is refused until EnsureHaveOstrelID
    // clears it. The routine relies on the profile checked above.
    m_cloudLoadState = ECloudLoadSaveState::EnsureHaveOstrelID;
    StartRoutine(EnsureHaveOstrelID());
    return true;
}

Routine BrixoOstrelManager::EnsureHaveOstrelID() {
    if (m_identity.OstrelID.empty()) {
        const PlayerProfile& profile = *PlayerManager::CurrentProfile();
        const auto result = std::make_shared<CreateProfileOutput>();
        BrixoOstrelCloudSave cloudSave(*this, false);
        // The id in the profile is handed over only when no public key goes with it; otherwise the
        // text is empty. Whether it worked shows in m_identity, not in the result.
        co_yield cloudSave.CreateProfile(profile.OstrelPublicKey.empty() ? profile.OstrelID : "", result);
        if (!m_identity.OstrelID.empty())
            InstantMessageSystem::SendMessage(PlayerManager::OSTREL_ID_AVAILABLE);
    }
    // Cleared after a failure too, or AttemptToCreateAOstrelID would refuse from then on.
    m_cloudLoadState = ECloudLoadSaveState::None;
}

} // namespace game
