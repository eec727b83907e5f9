#include "engine/net/Url.h"

#include <curl/curl.h>
#include <memory>

namespace engine {

std::string ResolveUrl(const std::string& base, const std::string& url) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> handle(curl_url(), &curl_url_cleanup);
    const auto add = [&](const std::string& part) {
        return part.empty() || curl_url_set(handle.get(), CURLUPART_URL, part.c_str(), CURLU_URLENCODE) == CURLUE_OK;
    };
    char* text = nullptr;
    if (!add(base) || !add(url) || curl_url_get(handle.get(), CURLUPART_URL, &text, 0) != CURLUE_OK)
        return {};
    std::string result(text);
    curl_free(text);
    return result.starts_with("http://") || result.starts_with("https://") ? result : std::string();
}

} // namespace engine
