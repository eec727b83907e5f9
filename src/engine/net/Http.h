// Requests to servers. They run on a thread of their own; routines wait for them, worker threads may block:
//
//     const auto download = engine::SendHttp({.url = address, .file = target});
//     co_yield engine::Wait(download);
//     if (download->GetResponse().IsSuccess()) ...
#pragma once
#include "engine/core/Routine.h"

#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct HttpHeader {
    std::string name;
    std::string value;
};

struct HttpRequest {
    std::string url = {}; // http or https
    std::string method = "GET";
    std::vector<HttpHeader> headers = {};
    std::string body = {};
    std::filesystem::path file = {}; // where the answer's body goes instead of memory; the file appears once it is whole
    double timeOut = 0;              // seconds for everything; 0 for none
    double longestSilence = 30;      // seconds without a byte after which it fails; 0 for ever
    uint64_t largestBody = 64 << 20; // of an answer that is kept in memory
    bool followsRedirects = true;
};

struct HttpResponse {
    int status = 0; // 0 when no whole answer came: see error
    std::vector<HttpHeader> headers = {};
    std::string body = {};
    std::string error = {};

    bool IsSuccess() const { return status >= 200 && status < 300; }
    // The first header of that name in any case; empty when there is none.
    std::string_view GetHeader(std::string_view name) const;
};

class HttpOperation final : public AsyncOperation {
public:
    explicit HttpOperation(HttpRequest request) : m_request(std::move(request)) {}
    ~HttpOperation() override;

    bool IsDone() const override { return m_done.load(std::memory_order_acquire); }
    float GetProgress() const override;
    uint64_t GetReceivedBytes() const { return m_receivedBytes.load(std::memory_order_relaxed); }
    // Empty until it is done.
    const HttpResponse& GetResponse() const;
    // Blocks until it is done. Not for the main thread.
    const HttpResponse& Wait() const;
    // Ends it at once without an answer. Any thread may call this.
    void Cancel();

    // For transports, on any thread.
    const HttpRequest& GetRequest() const { return m_request; }
    void SetExpectedBytes(uint64_t bytes) { m_expectedBytes.store(bytes, std::memory_order_relaxed); }
    // A piece of the body. False when no more is wanted.
    bool Receive(std::string_view bytes);
    // The response's own body is used when none was received piece by piece.
    void Finish(HttpResponse response);

private:
    void WriteFile(std::string_view bytes);
    void CloseFile(bool keep);
    std::filesystem::path GetPartFile() const;

    const HttpRequest m_request;
    std::atomic<uint64_t> m_receivedBytes = 0;
    std::atomic<uint64_t> m_expectedBytes = 0;
    std::atomic<bool> m_done = false;

    mutable std::mutex m_mutex; // guards what follows until it is done
    mutable std::condition_variable m_ended;
    std::string m_body;
    std::FILE* m_file = nullptr;
    std::string m_failure;
    HttpResponse m_response;
};

std::shared_ptr<HttpOperation> SendHttp(HttpRequest request);

// Who carries the requests.
class HttpTransport {
public:
    virtual ~HttpTransport() = default;
    virtual void Send(std::shared_ptr<HttpOperation> operation) = 0;
};
// For tests and tools; none sets the network back. The transport must outlive its use. Gives the one before.
HttpTransport* SetHttpTransport(HttpTransport* transport);

// Whether the device has a network through which that address might be reached. An address on the device itself always is.
bool IsNetworkReachable(std::string_view url = {});
// For tests: what is reported instead of the device's own answer.
void SetNetworkReachable(std::optional<bool> reachable);

} // namespace engine
