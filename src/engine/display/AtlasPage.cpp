#include "engine/display/AtlasPage.h"

#include "engine/core/Clock.h"
#include "engine/display/GraphicsDevice.h"
#include "engine/display/TextureStorage.h"
#include "engine/display/Window.h"

#include <GLES3/gl3.h>
#include <algorithm>
#include <chrono>
#include <utility>

namespace engine {

namespace {

std::vector<AtlasPage*>& Pages() {
    static auto* pages = new std::vector<AtlasPage*>;
    return *pages;
}

} // namespace

AtlasPage::AtlasPage(int width, int height, PixelReader reader) : Texture(width, height, reader), m_read(std::move(reader)) {
    hasMipmaps = true;
    Pages().push_back(this);
}

AtlasPage::~AtlasPage() {
    std::erase(Pages(), this);
}

void AtlasPage::StartReading() const {
    if (m_ahead.valid() || !m_rows.empty())
        return;
    m_ahead = std::async(std::launch::async, [read = m_read] {
        std::vector<uint8_t> pixels = read();
        MultiplyByAlpha(pixels.data(), pixels.data(), pixels.size() / 4);
        return pixels;
    });
}

void AtlasPage::Upload(int mostRows) const {
    const bool isNew = !m_handle;
    glActiveTexture(GL_TEXTURE8); // the others are in use
    glBindTexture(GL_TEXTURE_2D, m_handle.Make());
    if (isNew) {
        GraphicsDevice::ForgetBoundTextures(); // it may have the name of one that is gone
        MakeTextureStorage(*this);
        m_uploadedRows = 0;
        if (mostRows < m_height) // making room takes long enough
            return;
    }
    const int rows = std::min(mostRows, m_height - m_uploadedRows);
    const size_t done = size_t(m_uploadedRows) * size_t(m_width) * 4;
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, m_uploadedRows, m_width, rows, GL_RGBA, GL_UNSIGNED_BYTE, &m_rows[done]);
    m_uploadedRows += rows;
    if (m_uploadedRows == m_height) {
        glGenerateMipmap(GL_TEXTURE_2D);
        m_rows = {};
    }
}

bool AtlasPage::Expect(const Texture* texture) {
    const auto* const page = dynamic_cast<const AtlasPage*>(texture);
    if (!page)
        return true;
    page->m_lastFrame = Clock::GetFrameCount();
    if (page->IsOnCard())
        return true;
    page->StartReading();
    if (page->m_ahead.valid() && page->m_ahead.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
        page->m_rows = page->m_ahead.get();
    constexpr int kRowsAtATime = 256;
    static uint64_t lastUpload = 0;
    if (!page->m_rows.empty() && std::exchange(lastUpload, Clock::GetFrameCount()) != Clock::GetFrameCount())
        page->Upload(kRowsAtATime);
    return page->IsOnCard();
}

void AtlasPage::Finish(const Texture& texture) {
    const auto& page = static_cast<const AtlasPage&>(texture);
    if (page.m_ahead.valid())
        page.m_rows = page.m_ahead.get();
    page.Upload(page.m_height);
}

void AtlasPage::FreeUnseen() {
    constexpr size_t kMostPixels = 3 << 20;
    if (!Window::IsOpen() || Window::IsHidden())
        return;
    size_t pixels = 0;
    AtlasPage* oldest = nullptr;
    for (AtlasPage* page : Pages()) {
        constexpr uint64_t kMoment = 60; // frames
        if (!page->IsOnCard() || page->m_lastFrame + kMoment > Clock::GetFrameCount())
            continue;
        pixels += size_t(page->m_width) * size_t(page->m_height);
        if (!oldest || page->m_lastFrame < oldest->m_lastFrame)
            oldest = page;
    }
    if (pixels > kMostPixels)
        oldest->m_handle.Release();
}

} // namespace engine
