#include "engine/display/AtlasPage.h"

#include "engine/core/Clock.h"
#include "engine/display/Window.h"

#include <memory>
#include <utility>

namespace engine {

namespace {

std::vector<AtlasPage*>& Pages() {
    static auto* pages = new std::vector<AtlasPage*>;
    return *pages;
}

} // namespace

AtlasPage::AtlasPage(int width, int height, PixelReader reader) :
    Texture(width, height, [this] { return m_ahead.valid() ? m_ahead.get() : m_read(); }), m_read(std::move(reader)) {
    hasMipmaps = true;
    Pages().push_back(this);
}

AtlasPage::~AtlasPage() {
    std::erase(Pages(), this);
}

bool AtlasPage::IsReady() const {
    if (!m_pixels.empty())
        return true;
    if (!m_ahead.valid())
        m_ahead = std::async(std::launch::async, m_read);
    if (m_ahead.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
        return false;
    // One a frame, as uploading takes time too.
    static std::pair<uint64_t, const AtlasPage*> latest;
    if (latest.first != Clock::GetFrameCount())
        latest = {Clock::GetFrameCount(), this};
    return latest.second == this;
}

bool AtlasPage::Expect(const Texture* texture) {
    const auto* const page = dynamic_cast<const AtlasPage*>(texture);
    if (!page)
        return true;
    page->m_lastFrame = Clock::GetFrameCount();
    return page->m_handle || page->IsReady();
}

void AtlasPage::FreeUnseen() {
    constexpr size_t kMostPixels = 6 << 20;
    if (!Window::IsOpen() || Window::IsHidden())
        return;
    size_t pixels = 0;
    AtlasPage* oldest = nullptr;
    for (AtlasPage* page : Pages()) {
        constexpr uint64_t kMoment = 60; // frames
        if (!page->m_handle || page->m_lastFrame + kMoment > Clock::GetFrameCount())
            continue;
        pixels += size_t(page->m_width) * size_t(page->m_height);
        if (!oldest || page->m_lastFrame < oldest->m_lastFrame)
            oldest = page;
    }
    if (pixels > kMostPixels)
        oldest->m_handle.Release();
}

} // namespace engine
