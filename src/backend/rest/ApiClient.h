// One request to the backend from its parts to its answer.
#pragma once
#include "backend/rest/Signing.h"
#include "engine/net/Http.h"

#include <atomic>
#include <map>
#include <stdexcept>

namespace game::rest {

// How every failed call leaves this layer.
class ApiException : public std::runtime_error {
public:
    ApiException(int32_t errorCode, const std::string& message) : std::runtime_error(message), ErrorCode(errorCode) {}
    const int32_t ErrorCode; // the status of the answer, or a RequestErrorCode
};

struct ApiRequest {
    std::string method;
    std::string path; // below the address of the backend, its values encoded
    Parameters query = {};
    std::string onBehalfOf = {}; // who signs; nobody when it is empty
    std::vector<engine::HttpHeader> headers = {};
    std::optional<std::string> body = {};
};

class ApiClient {
public:
    explicit ApiClient(std::string basePath) : m_basePath(std::move(basePath)) {}

    // Blocks. An answer of any status comes back, also none.
    engine::HttpResponse CallApi(const ApiRequest& request);

    // For other threads. After Close every call ends at once.
    void Close();
    // For every request from now on, in place of an earlier one of that name.
    void AddDefaultHeader(std::string name, std::string value);
    // Until then a request ends after a few silent seconds, later after a minute: the start of the game waits for the first ones.
    void BePatient() { m_isPatient = true; }
    OstrelAuthenticator Authenticator;

private:
    std::vector<engine::HttpHeader> MakeHeaders(const ApiRequest& request) const;
    std::shared_ptr<engine::HttpOperation> Start(engine::HttpRequest request);

    const std::string m_basePath;
    std::atomic<bool> m_isPatient = false; // also once the backend has answered
    mutable std::mutex m_mutex;            // guards what follows
    std::map<std::string, std::string> m_defaultHeaders;
    std::shared_ptr<engine::HttpOperation> m_running;
    bool m_isClosed = false;
};

} // namespace game::rest
