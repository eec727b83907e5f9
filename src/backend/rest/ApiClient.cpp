/*
 * Turns an ApiRequest into one HTTP request and blocks until it ends. CallApi builds the address,
 * body and headers, signs for the identity that the request names, and lets Start send it; Start
 * keeps the operation so that Cancel and Close can end it from another thread. One mutex guards
 * the default headers, keys, running operation and closed flag that those threads share. The
 * identity must be known to Authenticator before the call, or the request goes out unsigned.
 */
#include "backend/rest/ApiClient.h"

#include "backend/NetUtil.h"
#include "backend/OstrelRequestOutcome.h"
#include "engine/net/Url.h"

#include <fmt/chrono.h>

namespace game::rest {

namespace {

std::string MakeUrl(const std::string& basePath, const ApiRequest& request) {
    std::string url = basePath + request.path.substr(1);
    char separator = '?';
    for (const auto& [name, value] : request.query) {
        url += fmt::format("{}{}={}", separator, name, engine::EncodeUrlPart(value));
        separator = '&';
    }
    return url;
}

// Of "https://host/api/" it is "/api/".
std::string_view GetPathOf(std::string_view url) {
    const size_t scheme = url.find("://");
    const size_t path = scheme == url.npos ? url.npos : url.find('/', scheme + 3);
    return path == url.npos ? "/" : url.substr(path);
}

// JSON wins over form fields and files when a request has both.
FormBody MakeBody(const ApiRequest& request) {
    if (request.body)
        return {"application/json", *request.body};
    return request.form.empty() && request.files.empty() ? FormBody() : MakeFormBody(request.form, request.files);
}

// Fields are signed as if they stood in the address.
Parameters GetSignedParameters(const ApiRequest& request) {
    Parameters parameters = request.query;
    parameters.insert(parameters.end(), request.form.begin(), request.form.end());
    return parameters;
}

} // namespace

std::string ParameterToString(const std::string& value) {
    return value;
}
std::string ParameterToString(int32_t value) {
    return std::to_string(value);
}
std::string ParameterToString(engine::TimePoint value) {
    using namespace std::chrono;
    // Rounding down keeps the rest at zero or more, also before 1970. It is written in steps of
    // 100 ns, thus seven digits: a quarter of a second is 250000000 / 100 = 2500000.
    const auto second = floor<seconds>(value);
    return fmt::format("{:%FT%T}.{:07}Z", fmt::gmtime(system_clock::to_time_t(second)),
                       nanoseconds(value - second).count() / 100);
}
std::string ParameterToString(const std::vector<std::string>& values) {
    return fmt::format("{}", fmt::join(values, ","));
}

std::vector<engine::HttpHeader> ApiClient::MakeHeaders(const ApiRequest& request, const std::string& contentType) const {
    std::vector<engine::HttpHeader> headers = request.headers;
    if (!contentType.empty())
        headers.push_back({"Content-Type", contentType});
    if (request.onBehalfOf.empty())
        return headers;
    const std::optional<SigningInfo> identity = Authenticator.GetSigningInfo(request.onBehalfOf);
    if (!identity) {
        headers.push_back({"X-OnBehalfOf", request.onBehalfOf}); // the backend will refuse it
        return headers;
    }
    // The signature covers the decoded path with that of the base in front: "/api/" and
    // "/diary/v1/42/" give "/api/diary/v1/42/".
    const std::string path = engine::DecodeUrl(std::string(GetPathOf(m_basePath)) + request.path.substr(1));
    const std::string text = GetTextToSign(request.method, path, GetSignedParameters(request), request.body.value_or(""));
    headers.push_back({"QVAuthorisation", fmt::format("QV-AUTH2 Signature={}, SignedHeaders=, Key={}, Token={}",
                                                      EncodeBase64Url(Sign(text, identity->PrivateKey)),
                                                      EncodeBase64Url(identity->PublicKey), identity->Token)});
    return headers;
}

std::shared_ptr<engine::HttpOperation> ApiClient::Start(engine::HttpRequest request) {
    // One lock spans the check and the storing, so Close either finds this operation to cancel or
    // keeps it from being sent.
    const std::lock_guard lock(m_mutex);
    if (m_isClosed)
        return nullptr;
    for (const auto& [name, value] : m_defaultHeaders)
        request.headers.push_back({name, value});
    m_running = engine::SendHttp(std::move(request));
    return m_running;
}

engine::HttpResponse ApiClient::CallApi(const ApiRequest& request) {
    constexpr double kTimeOut = 60;
    constexpr double kLongestFirstSilence = 7;
    if (m_basePath.empty())
        throw ApiException(int32_t(RequestErrorCode::FakeNoInternet), "there is no backend");
    if (NetUtil::DebugIsFakeNoInternet())
        throw ApiException(int32_t(RequestErrorCode::FakeNoInternet), "there is no internet, as a developer wishes");
    FormBody body = MakeBody(request);
    const auto operation = Start({.url = MakeUrl(m_basePath, request),
                                  .method = request.method,
                                  .headers = MakeHeaders(request, body.contentType),
                                  .body = std::move(body.bytes),
                                  .timeOut = kTimeOut,
                                  .longestSilence = m_isPatient ? kTimeOut : kLongestFirstSilence,
                                  .followsRedirects = false}); // the signature holds for one address only
    if (!operation)
        return {.error = "the game is closing"};
    // The mutex is free again here; were it held while waiting, Cancel could not get in.
    engine::HttpResponse response = operation->Wait();
    // A status of 500 counts too: the backend was reached.
    if (response.status)
        BePatient();
    return response;
}

void ApiClient::Cancel() {
    const std::lock_guard lock(m_mutex);
    if (m_running)
        m_running->Cancel();
}

void ApiClient::Close() {
    {
        // This lock must end before Cancel, which takes the same mutex; one thread can't lock a
        // std::mutex twice.
        const std::lock_guard lock(m_mutex);
        m_isClosed = true;
    }
    Cancel();
}

void ApiClient::AddDefaultHeader(std::string name, std::string value) {
    const std::lock_guard lock(m_mutex);
    m_defaultHeaders[std::move(name)] = std::move(value);
}

void ApiClient::SetApiKey(std::string name, std::string key, std::string prefix) {
    const std::lock_guard lock(m_mutex);
    // "Bearer" and "abc" are kept as "Bearer abc"; without a prefix there is no leading space.
    m_apiKeys[std::move(name)] = prefix.empty() ? std::move(key) : prefix + " " + key;
}

std::string ApiClient::GetApiKeyWithPrefix(const std::string& name) const {
    const std::lock_guard lock(m_mutex);
    const auto found = m_apiKeys.find(name);
    return found == m_apiKeys.end() ? "" : found->second;
}

} // namespace game::rest
