/*
 * Lets libcurl parse, join and escape addresses and copies the text it allocates into strings. A
 * step that fails gives an empty string.
 */
#include "engine/net/Url.h"

#include <curl/curl.h>
#include <memory>

namespace engine {

namespace {

// Text that libcurl made, if it could.
std::string Take(char* text) {
    const std::unique_ptr<char, decltype(&curl_free)> owned(text, &curl_free);
    return text ? text : "";
}

} // namespace

std::string ResolveUrl(const std::string& base, const std::string& url) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> handle(curl_url(), &curl_url_cleanup);
    const auto add = [&](const std::string& part) {
        // A second address set on the same handle is resolved against the first. Empty parts are
        // skipped: without a base the address must be absolute, and without an address the base
        // comes back.
        return part.empty() || curl_url_set(handle.get(), CURLUPART_URL, part.c_str(), CURLU_URLENCODE) == CURLUE_OK;
    };
    char* text = nullptr;
    if (!add(base) || !add(url) || curl_url_get(handle.get(), CURLUPART_URL, &text, 0) != CURLUE_OK)
        return {};
    const std::string result = Take(text);
    return result.starts_with("http://") || result.starts_with("https://") ? result : std::string();
}

std::string EncodeUrlPart(const std::string& text) {
    // Length 0 lets libcurl measure the text itself.
    return Take(curl_easy_escape(nullptr, text.c_str(), 0));
}

std::string DecodeUrl(const std::string& url) {
    return Take(curl_easy_unescape(nullptr, url.c_str(), 0, nullptr));
}

} // namespace engine
