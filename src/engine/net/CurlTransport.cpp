/*
 * Moves HttpOperations with libcurl's multi interface, all on one thread that the constructor
 * starts. Send only queues an operation under the mutex and wakes that thread; building handles,
 * moving bytes and reading results happen in Run. Each round of Run starts what waits, lets
 * libcurl work, which hands bodies to the operation through ReceiveBody, then ends completed and
 * silent transfers and drops those whose operation is done. The map of transfers belongs to that
 * thread alone and needs no lock.
 */
#include "engine/net/CurlTransport.h"

#include "engine/net/Http.h"

#include <chrono>
#include <curl/curl.h>
#include <map>
#include <pthread.h>
#include <thread>

namespace engine {

namespace {

constexpr long kConnectTimeOut = 15; // seconds
constexpr long kMostRedirects = 5;

using Time = std::chrono::steady_clock::time_point;

// libcurl keeps the address of a Transfer as the user data of ReceiveBody, so it must stay where
// it is: it can't be copied and lives behind a unique_ptr. The shared operation keeps the request
// alive for as long as libcurl reads from it.
struct Transfer {
    std::shared_ptr<HttpOperation> operation;
    CURL* handle = curl_easy_init();
    curl_slist* headers = nullptr;
    curl_off_t movedBytes = 0; // either way, when it was last looked at
    // Counts from the creation, so looking up the name and connecting count as silence too.
    Time lastMove = std::chrono::steady_clock::now();

    Transfer() = default;
    Transfer(const Transfer&) = delete;
    Transfer& operator=(const Transfer&) = delete;
    ~Transfer() {
        // The handle goes first, because libcurl uses the header list without copying it.
        curl_easy_cleanup(handle);
        curl_slist_free_all(headers);
    }
};

// libcurl passes 1 as the size of an item, so the last number is the whole count of bytes. Any
// other result than that count ends the transfer with an error.
size_t ReceiveBody(const char* bytes, size_t, size_t size, void* user) {
    Transfer& transfer = *static_cast<Transfer*>(user);
    curl_off_t expected = 0;
    // Without a length from the server this gives -1, and the progress stays at 0.
    if (curl_easy_getinfo(transfer.handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &expected) == CURLE_OK && expected > 0)
        transfer.operation->SetExpectedBytes(uint64_t(expected));
    return transfer.operation->Receive({bytes, size}) ? size : CURL_WRITEFUNC_ERROR;
}

void SetMethod(CURL* handle, const HttpRequest& request) {
    // A POST or PUT without bytes still goes the way of a body, so that a length of 0 is sent.
    const bool hasBody = !request.body.empty() || request.method == "POST" || request.method == "PUT";
    if (hasBody) {
        curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
        // Not copied by libcurl: the bytes stay in the operation's constant request. The explicit
        // size lets them contain zeros.
        curl_easy_setopt(handle, CURLOPT_POSTFIELDS, request.body.data());
    }
    if (request.method == "HEAD")
        curl_easy_setopt(handle, CURLOPT_NOBODY, 1L); // or it would wait for the bytes that the answer only counts
    // libcurl picks POST when there are post fields and GET otherwise; any other name must be set.
    // A DELETE without a body differs from "GET" and is named here, and so is a GET with a body,
    // which would go out as POST.
    if (request.method != (hasBody ? "POST" : "GET"))
        curl_easy_setopt(handle, CURLOPT_CUSTOMREQUEST, request.method.c_str());
}

void SetUp(Transfer& transfer) {
    const HttpRequest& request = transfer.operation->GetRequest();
    CURL* const handle = transfer.handle;
    curl_easy_setopt(handle, CURLOPT_URL, request.url.c_str());
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    SetMethod(handle, request);
    // A header name with a colon and nothing after it makes libcurl leave out the one it would add
    // itself.
    transfer.headers = curl_slist_append(nullptr, "Expect:");                // no round trip before larger bodies
    transfer.headers = curl_slist_append(transfer.headers, "Content-Type:"); // none but the caller's
    for (const HttpHeader& header : request.headers)
        transfer.headers = curl_slist_append(transfer.headers, (header.name + ": " + header.value).c_str());
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, transfer.headers);
    if (request.file.empty() && request.method != "HEAD") // who asks for a size means that of the file
        curl_easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, "");

    curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, long(request.followsRedirects));
    curl_easy_setopt(handle, CURLOPT_MAXREDIRS, kMostRedirects);
    curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT, kConnectTimeOut);
    // Seconds become milliseconds: 2.5 gives 2500. 0 stays 0, which is no limit for libcurl too.
    curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, long(request.timeOut * 1000));
    // Keeps libcurl from using signals for its time limits, which doesn't go with several threads.
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L); // ending doesn't wait for a name that is being looked up

    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, &ReceiveBody);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, &transfer);
    curl_easy_setopt(handle, CURLOPT_PRIVATE, &transfer);
}

// libcurl's own limit is an average over several seconds and comes that much later.
bool IsSilentForTooLong(Transfer& transfer, Time now) {
    curl_off_t received = 0;
    curl_off_t sent = 0;
    long headers = 0;
    curl_easy_getinfo(transfer.handle, CURLINFO_SIZE_DOWNLOAD_T, &received);
    curl_easy_getinfo(transfer.handle, CURLINFO_SIZE_UPLOAD_T, &sent);
    curl_easy_getinfo(transfer.handle, CURLINFO_HEADER_SIZE, &headers);
    // Bytes in either direction and headers all count as life. With a longest silence of 30 and
    // the last change seen at second 10, the transfer fails at the first look after second 40.
    const curl_off_t moved = received + sent + headers;
    if (moved != std::exchange(transfer.movedBytes, moved))
        transfer.lastMove = now;
    const double longest = transfer.operation->GetRequest().longestSilence;
    return longest > 0 && std::chrono::duration<double>(now - transfer.lastMove).count() > longest;
}

// Only a failed transfer gives an error and status 0; a 404 is a whole answer and keeps its status
// and headers. The body isn't here, since Finish adds what Receive has collected.
HttpResponse ReadResponse(CURL* handle, CURLcode result) {
    if (result != CURLE_OK)
        return {.error = curl_easy_strerror(result)};
    HttpResponse response;
    long status = 0;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
    response.status = int(status);
    // -1 means the last request, so after redirects only the headers of the final answer are
    // taken.
    for (curl_header* header = nullptr; (header = curl_easy_nextheader(handle, CURLH_HEADER, -1, header));)
        response.headers.push_back({header->name, header->value});
    return response;
}

class CurlTransport final : public HttpTransport {
public:
    CurlTransport() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        m_multi = curl_multi_init();
        m_thread = std::thread([this] {
            pthread_setname_np(pthread_self(), "Network");
            Run();
        });
    }
    ~CurlTransport() override {
        // The flag must be set before the wake-up, or the thread could go back to sleep for up to
        // a minute. The multi handle is cleaned up only after the join, since Run still takes its
        // transfers out of it.
        m_ending = true;
        curl_multi_wakeup(m_multi);
        m_thread.join();
        curl_multi_cleanup(m_multi);
    }

    void Send(std::shared_ptr<HttpOperation> operation) override {
        {
            const std::lock_guard lock(m_mutex);
            m_waiting.push_back(std::move(operation));
        }
        // A wake-up between two polls isn't lost: the next poll returns at once.
        curl_multi_wakeup(m_multi);
    }

private:
    void Run() {
        while (!m_ending) {
            StartWaiting();
            int running = 0;
            curl_multi_perform(m_multi, &running);
            // Completed transfers are taken before the check for silence, so that an answer that
            // is already whole doesn't fail. Dropping comes last and also removes what FailSilent
            // has just ended.
            TakeFinished();
            FailSilent();
            DropCancelled();
            // Cancel doesn't wake this thread, and silence makes no event, so it looks every 100
            // ms while there are transfers. Idle, it sleeps until Send or the destructor wakes it,
            // or for a minute.
            curl_multi_poll(m_multi, nullptr, 0, m_transfers.empty() ? 60'000 : 100, nullptr);
        }
        for (auto& [handle, transfer] : m_transfers) {
            curl_multi_remove_handle(m_multi, handle);
            // Releases whoever blocks in Wait for a transfer that is still under way.
            transfer->operation->Cancel();
        }
        m_transfers.clear();
    }

    void StartWaiting() {
        std::vector<std::shared_ptr<HttpOperation>> waiting;
        {
            const std::lock_guard lock(m_mutex);
            // Swapping keeps the lock short: Send doesn't wait while handles are set up.
            waiting.swap(m_waiting);
        }
        for (std::shared_ptr<HttpOperation>& operation : waiting) {
            auto transfer = std::make_unique<Transfer>();
            transfer->operation = std::move(operation);
            SetUp(*transfer);
            curl_multi_add_handle(m_multi, transfer->handle);
            // std::move is only a cast here; the pointer moves in the assignment, after the key
            // has been read through it.
            m_transfers[transfer->handle] = std::move(transfer);
        }
    }

    void TakeFinished() {
        int left = 0;
        while (const CURLMsg* message = curl_multi_info_read(m_multi, &left)) {
            if (message->msg != CURLMSG_DONE)
                continue;
            CURL* const handle = message->easy_handle;
            HttpResponse response = ReadResponse(handle, message->data.result);
            curl_multi_remove_handle(m_multi, handle); // the message is gone with it
            // Out of the map, the transfer lives until the end of this round, so the operation can
            // still be finished. Finish changes nothing if it was cancelled meanwhile.
            const auto transfer = m_transfers.extract(handle);
            transfer.mapped()->operation->Finish(std::move(response));
        }
    }

    void FailSilent() {
        const Time now = std::chrono::steady_clock::now();
        for (auto& [handle, transfer] : m_transfers)
            if (IsSilentForTooLong(*transfer, now))
                transfer->operation->Finish({.error = "the server is silent"});
    }

    void DropCancelled() {
        std::erase_if(m_transfers, [&](const auto& entry) {
            if (!entry.second->operation->IsDone())
                return false;
            // libcurl wants a handle out of the multi handle before it is cleaned up, which
            // happens when the entry is erased.
            curl_multi_remove_handle(m_multi, entry.first);
            return true;
        });
    }

    CURLM* m_multi = nullptr;
    std::map<CURL*, std::unique_ptr<Transfer>> m_transfers;
    std::mutex m_mutex;
    std::vector<std::shared_ptr<HttpOperation>> m_waiting;
    std::atomic<bool> m_ending = false;
    std::thread m_thread;
};

} // namespace

HttpTransport& GetCurlTransport() {
    static CurlTransport transport; // its thread ends with the program
    return transport;
}

} // namespace engine
