/*
 * Keeps the state of a request while it is carried, and picks who carries it. SendHttp gives a
 * shared operation to the transport that was set, or else to the one of libcurl. The transport
 * passes pieces to Receive, which gathers them in memory or in a part file, and Finish settles the
 * response. The first Finish wins, be it the transport's or that of Cancel, and the response
 * doesn't change afterwards, so it can be read without the lock.
 */
#include "engine/net/Http.h"

#include "engine/net/CurlTransport.h"

#include <algorithm>
#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <strings.h>

namespace engine {

namespace {

std::atomic<HttpTransport*> g_transport = nullptr;
std::optional<bool> g_reachable;

bool HasOutsideNetwork() {
    ifaddrs* addresses = nullptr;
    if (getifaddrs(&addresses) != 0)
        return true; // the device doesn't say: a request will show
    bool found = false;
    for (const ifaddrs* each = addresses; each && !found; each = each->ifa_next) {
        // An interface without an address has a null pointer here.
        const bool hasAddress = each->ifa_addr && (each->ifa_addr->sa_family == AF_INET || each->ifa_addr->sa_family == AF_INET6);
        found = hasAddress && (each->ifa_flags & IFF_UP) && (each->ifa_flags & IFF_RUNNING) && !(each->ifa_flags & IFF_LOOPBACK);
    }
    freeifaddrs(addresses);
    return found;
}

bool IsOnThisDevice(std::string_view url) {
    const size_t scheme = url.find("://");
    if (scheme == url.npos)
        return false;
    const std::string_view host = url.substr(scheme + 3);
    return host.starts_with("localhost") || host.starts_with("127.") || host.starts_with("[::1]");
}

} // namespace

std::string_view HttpResponse::GetHeader(std::string_view name) const {
    const auto found = std::ranges::find_if(headers, [&](const HttpHeader& header) {
        // The sizes are compared first, or "Content" would match the start of "Content-Type".
        return header.name.size() == name.size() && strncasecmp(header.name.data(), name.data(), name.size()) == 0;
    });
    return found == headers.end() ? std::string_view() : std::string_view(found->value);
}

HttpOperation::~HttpOperation() {
    // Removes the part file of an operation that goes away before it was finished.
    CloseFile(false);
}

float HttpOperation::GetProgress() const {
    if (IsDone())
        return 1;
    const uint64_t expected = m_expectedBytes.load(std::memory_order_relaxed);
    // 300 of 1200 bytes give 0.25. An unknown length gives 0, and more bytes than announced stay
    // at 1.
    return expected ? std::min(1.0f, float(double(GetReceivedBytes()) / double(expected))) : 0;
}

const HttpResponse& HttpOperation::GetResponse() const {
    static const HttpResponse none;
    return IsDone() ? m_response : none;
}

const HttpResponse& HttpOperation::Wait() const {
    std::unique_lock lock(m_mutex);
    m_ended.wait(lock, [&] { return IsDone(); });
    return m_response;
}

void HttpOperation::Cancel() {
    Finish({.error = "cancelled"});
}

std::filesystem::path HttpOperation::GetPartFile() const {
    return m_request.file.string() + ".part";
}

bool HttpOperation::Receive(std::string_view bytes) {
    const std::lock_guard lock(m_mutex);
    // False makes the transport stop. The reason stays in m_failure until Finish puts it in place
    // of the transport's own error.
    if (IsDone() || !m_failure.empty())
        return false;
    m_receivedBytes += bytes.size();
    if (m_request.file.empty()) {
        if (m_body.size() + bytes.size() > m_request.largestBody) {
            m_failure = "the answer is too large";
            return false;
        }
        m_body += bytes;
        return true;
    }
    WriteFile(bytes);
    return m_failure.empty();
}

// Call it with the lock held. The file is opened at the first piece; if the folder couldn't be
// made, opening fails and reports it.
void HttpOperation::WriteFile(std::string_view bytes) {
    if (!m_file) {
        std::error_code ignored;
        std::filesystem::create_directories(m_request.file.parent_path(), ignored);
        m_file = std::fopen(GetPartFile().c_str(), "wb");
    }
    if (!m_file || std::fwrite(bytes.data(), 1, bytes.size(), m_file) != bytes.size())
        m_failure = "can't write " + m_request.file.filename().string();
}

void HttpOperation::CloseFile(bool keep) {
    if (!m_file)
        return;
    // Closing writes what is still buffered and can fail, so its result decides whether the file
    // is whole. Only then does the part file get the real name. The pointer is emptied so that a
    // later call does nothing.
    const bool isWhole = std::fclose(std::exchange(m_file, nullptr)) == 0;
    std::error_code error;
    if (keep && isWhole)
        std::filesystem::rename(GetPartFile(), m_request.file, error);
    else
        std::filesystem::remove(GetPartFile(), error);
    if (keep && (!isWhole || error))
        m_failure = "can't write " + m_request.file.filename().string();
}

void HttpOperation::Finish(HttpResponse response) {
    const std::lock_guard lock(m_mutex);
    if (IsDone())
        return;
    m_response = std::move(response);
    // A failed transfer has status 0 and doesn't get the part of a body that had arrived.
    if (!m_body.empty() && m_response.status != 0)
        m_response.body = std::move(m_body);
    if (m_response.IsSuccess() && !m_request.file.empty() && m_receivedBytes == 0)
        WriteFile(""); // nothing came, and that is the whole file
    // Must come before the look at m_failure, which it may set. An answer such as 404 loses its
    // part file but keeps its status.
    CloseFile(m_response.IsSuccess());
    if (!m_failure.empty())
        m_response = {.error = m_failure};
    // Stored last, with release, so that whoever sees IsDone also sees the finished response.
    // Holding the lock keeps Wait from missing the notification between its check and its sleep.
    m_done.store(true, std::memory_order_release);
    m_ended.notify_all();
}

std::shared_ptr<HttpOperation> SendHttp(HttpRequest request) {
    auto operation = std::make_shared<HttpOperation>(std::move(request));
    // Read once, so that the test and the call use the same transport.
    HttpTransport* const transport = g_transport;
    (transport ? *transport : GetCurlTransport()).Send(operation);
    return operation;
}

HttpTransport* SetHttpTransport(HttpTransport* transport) {
    return g_transport.exchange(transport);
}

bool IsNetworkReachable(std::string_view url) {
    if (g_reachable)
        return *g_reachable;
    return IsOnThisDevice(url) || HasOutsideNetwork();
}

void SetNetworkReachable(std::optional<bool> reachable) {
    g_reachable = reachable;
}

} // namespace engine
