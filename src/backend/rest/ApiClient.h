// One request to the backend from its parts to its answer.
#pragma once
#include "backend/rest/FormBody.h"
#include "engine/core/Clock.h"
#include "engine/net/Http.h"

#include <atomic>
#include <concepts>
#include <map>
#include <stdexcept>

namespace game::rest {

// How every failed call leaves this layer.
class ApiException : public std::runtime_error {
public:
    ApiException(int32_t errorCode, const std::string& message, std::string errorContent = {}) :
        std::runtime_error(message), ErrorCode(errorCode), ErrorContent(std::move(errorContent)) {}
    const int32_t ErrorCode;        // the status of the answer, or a RequestErrorCode
    const std::string ErrorContent; // what the backend said, or why nothing came from it
};

// How values are written in addresses and headers.
std::string ParameterToString(const std::string& value);
std::string ParameterToString(int32_t value);
std::string ParameterToString(std::same_as<bool> auto value) { // not what converts to it, such as "text"
    return value ? "True" : "False";
}
std::string ParameterToString(engine::TimePoint value); // "2026-03-05T08:00:00.0000000Z"
std::string ParameterToString(const std::vector<std::string>& values);

struct ApiRequest {
    std::string method;
    std::string path; // below the address of the backend, its values encoded
    Parameters query = {};
    std::string onBehalfOf = {}; // who signs; nobody when it is empty
    std::vector<engine::HttpHeader> headers = {};
    std::optional<std::string> body = {}; // JSON; without one there may be a form:
    Parameters form = {};
    std::vector<FileParameter> files = {};
};

class ApiClient {
public:
    explicit ApiClient(std::string basePath) : m_basePath(std::move(basePath)) {}

    // Blocks. An answer of any status comes back, also none.
    engine::HttpResponse CallApi(const ApiRequest& request);

    // For other threads: the running call ends without an answer.
    void Cancel();
    // The same, and after Close every call ends at once.
    void Close();
    // For every request from now on, in place of an earlier one of that name.
    void AddDefaultHeader(std::string name, std::string value);
    // Keys for services beside the backend, with a word such as "Bearer" before them. Empty for an unknown name.
    void SetApiKey(std::string name, std::string key, std::string prefix = {});
    std::string GetApiKeyWithPrefix(const std::string& name) const;
    // Until then a request ends after a few silent seconds, later after a minute: the start of the game waits for the first ones.
    void BePatient() { m_isPatient = true; }
    OstrelAuthenticator Authenticator;

private:
    std::vector<engine::HttpHeader> MakeHeaders(const ApiRequest& request, const std::string& contentType) const;
    std::shared_ptr<engine::HttpOperation> Start(engine::HttpRequest request);

    const std::string m_basePath;
    std::atomic<bool> m_isPatient = false; // also once the backend has answered
    mutable std::mutex m_mutex;            // guards what follows
    std::map<std::string, std::string> m_defaultHeaders;
    std::map<std::string, std::string> m_apiKeys; // with their prefixes
    std::shared_ptr<engine::HttpOperation> m_running;
    bool m_isClosed = false;
};

} // namespace game::rest
