#include "engine/display/AtlasPage.h"

#include "engine/core/Clock.h"
#include "engine/display/GraphicsDevice.h"
#include "engine/display/Screen.h"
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

// Pictures have a pixel for each unit of the canvas, which is 1080 wide. Small windows show half of them.
int GetDivisor() {
    return !Window::IsHidden() && Screen::GetSize().x <= 540 ? 2 : 1;
}

std::vector<uint8_t> Halve(const std::vector<uint8_t>& pixels, size_t width, size_t height) {
    std::vector<uint8_t> half((width / 2) * (height / 2) * 4);
    uint8_t* to = half.data();
    for (size_t y = 0; y + 1 < height; y += 2)
        for (size_t x = 0; x + 1 < width; x += 2)
            for (size_t channel = 0; channel < 4; ++channel) {
                const uint8_t* const from = &pixels[(y * width + x) * 4 + channel];
                *to++ = uint8_t((from[0] + from[4] + from[width * 4] + from[width * 4 + 4] + 2) / 4);
            }
    return half;
}

} // namespace

AtlasPage::AtlasPage(int width, int height, PixelReader reader) : Texture(width, height, reader), m_read(std::move(reader)) {
    hasMipmaps = true;
    Pages().push_back(this);
}

AtlasPage::~AtlasPage() {
    std::erase(Pages(), this);
}

bool AtlasPage::IsFineEnough() const {
    return IsOnCard() && m_divisor <= GetDivisor();
}

void AtlasPage::StartReading() const {
    if (m_ahead.valid() || !m_rows.empty())
        return;
    m_rowsDivisor = GetDivisor();
    m_ahead = std::async(std::launch::async, [read = m_read, width = m_width, height = m_height, divisor = m_rowsDivisor] {
        std::vector<uint8_t> pixels = read();
        MultiplyByAlpha(pixels.data(), pixels.data(), pixels.size() / 4);
        if (divisor > 1)
            pixels = Halve(pixels, size_t(width), size_t(height));
        return pixels;
    });
}

void AtlasPage::Upload(int mostRows) const {
    const int width = m_width / m_rowsDivisor, height = m_height / m_rowsDivisor;
    if (IsOnCard()) { // fewer pixels, seen until this moment
        m_handle.Release();
        mostRows = height;
    }
    const bool isNew = !m_handle;
    glActiveTexture(GL_TEXTURE8); // the others are in use
    glBindTexture(GL_TEXTURE_2D, m_handle.Make());
    if (isNew) {
        GraphicsDevice::ForgetBoundTextures(); // it may have the name of one that is gone
        MakeTextureStorage(*this, m_rowsDivisor);
        m_divisor = m_rowsDivisor;
        m_uploadedRows = 0;
        if (mostRows < height) // making room takes long enough
            return;
    }
    const int rows = std::min(mostRows, height - m_uploadedRows);
    const size_t done = size_t(m_uploadedRows) * size_t(width) * 4;
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, m_uploadedRows, width, rows, GL_RGBA, GL_UNSIGNED_BYTE, &m_rows[done]);
    m_uploadedRows += rows;
    if (m_uploadedRows == height) {
        glGenerateMipmap(GL_TEXTURE_2D);
        m_rows = std::vector<uint8_t>(); // with its memory
    }
}

bool AtlasPage::Expect(const Texture* texture) {
    const auto* const page = dynamic_cast<const AtlasPage*>(texture);
    if (!page)
        return true;
    page->m_lastFrame = Clock::GetFrameCount();
    if (page->IsFineEnough())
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
        pixels += size_t(page->m_width / page->m_divisor) * size_t(page->m_height / page->m_divisor);
        if (!oldest || page->m_lastFrame < oldest->m_lastFrame)
            oldest = page;
    }
    if (pixels > kMostPixels)
        oldest->m_handle.Release();
}

} // namespace engine
