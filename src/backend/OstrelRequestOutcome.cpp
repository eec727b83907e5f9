/*
 * Writes the code of a call as text and decides whether the call is worth repeating.
 */
#include "backend/OstrelRequestOutcome.h"

#include "framework/ParseEnum.h"

#include <fmt/format.h>

// Has to stand before GetEnumName is used with this enum below, since a template can't be
// specialised after it was instantiated.
template <>
struct engine::EnumerationNames<game::RequestErrorCode> {
    using enum game::RequestErrorCode;
    static constexpr EnumerationValue values[] = {
        {"NetworkError", int64_t(NetworkError)},
        {"OK", int64_t(OK)},
        {"Created", int64_t(Created)},
        {"PartialContent", int64_t(PartialContent)},
        {"BadRequest", int64_t(BadRequest)},
        {"NotFound", int64_t(NotFound)},
        {"InternalServerError", int64_t(InternalServerError)},
        {"UnspecifiedError", int64_t(UnspecifiedError)},
        {"ProfileNotFound", int64_t(ProfileNotFound)},
        {"ResponseParseFailure", int64_t(ResponseParseFailure)},
        {"FakeNoInternet", int64_t(FakeNoInternet)},
    };
};

namespace game {

std::string OstrelRequestOutcome::GetErrorCodeInfoStr() const {
    return fmt::format("{} ({})", m_code, GetEnumName(RequestErrorCode(m_code)));
}

bool OstrelRequestOutcome::IsRetryError(bool isConnected) const {
    if (IsOutcome(RequestErrorCode::NetworkError))
        return isConnected;
    // True for 500 to 599, but also for 600 and 602, while a 404 is final. 601 and 603 have to be
    // left out by name because they too are above 500.
    return m_code >= 500 && !IsOutcome(RequestErrorCode::ProfileNotFound) && !IsOutcome(RequestErrorCode::FakeNoInternet);
}

} // namespace game
