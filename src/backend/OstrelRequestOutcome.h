// How a call to the backend ended: one code and a message.
#pragma once
#include <cstdint>
#include <string>

namespace game {

// 1 to 599 are what the server answered, also those without a name here. From 600 on the device itself gave up.
enum class RequestErrorCode : int32_t {
    NetworkError = 0, // no answer came
    OK = 200,
    Created = 201,
    PartialContent = 206,
    BadRequest = 400,
    NotFound = 404,
    InternalServerError = 500,
    UnspecifiedError = 600, // of every call until it ends
    ProfileNotFound = 601,
    ResponseParseFailure = 602,
    FakeNoInternet = 603, // there is no server to ask
};

class OstrelRequestOutcome {
public:
    OstrelRequestOutcome() = default;
    OstrelRequestOutcome(RequestErrorCode code, std::string message = {}) { Set(code, std::move(message)); }

    void Set(RequestErrorCode code, std::string message = {}) { Set(int32_t(code), std::move(message)); }
    void Set(int32_t code, std::string message = {}) {
        m_code = code;
        m_message = std::move(message);
    }

    int32_t GetErrorCode() const { return m_code; }
    const std::string& GetMessage() const { return m_message; }
    // "404 (NotFound)"
    std::string GetErrorCodeInfoStr() const;

    bool IsOutcome(RequestErrorCode code) const { return m_code == int32_t(code); }
    bool IsSuccess() const { return m_code >= 200 && m_code <= 399; }
    bool IsFail() const { return m_code >= 400 || m_code == 0; }
    bool IsClientError() const { return m_code >= 400 && m_code <= 499; }
    bool IsServerError() const { return m_code >= 500 && m_code <= 599; }
    bool IsOtherError() const { return m_code >= 600 || m_code == 0; }
    // Whether the same call may well succeed later: without an answer only while there is a network.
    bool IsRetryError(bool isConnected = true) const;

private:
    int32_t m_code = int32_t(RequestErrorCode::UnspecifiedError);
    std::string m_message;
};

} // namespace game
