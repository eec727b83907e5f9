// One request to the backend from its parts to its answer.
#pragma once
#include "backend/rest/Signing.h"
#include "engine/net/Http.h"

#include <atomic>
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
    void SetUserAgent(std::string userAgent);
    OstrelAuthenticator Authenticator;

private:
    std::vector<engine::HttpHeader> MakeHeaders(const ApiRequest& request) const;
    std::shared_ptr<engine::HttpOperation> Start(engine::HttpRequest request);

    const std::string m_basePath;
    std::atomic<bool> m_hasAnswered = false; // the backend, to any request
    mutable std::mutex m_mutex;              // guards what follows
    std::string m_userAgent;
    std::shared_ptr<engine::HttpOperation> m_running;
    bool m_isClosed = false;
};

} // namespace game::rest
