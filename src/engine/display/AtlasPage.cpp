/*
 * Brings atlas pages to the card bit by bit and takes them away again. Expect notes that a page is
 * seen, starts a thread that reads and shrinks its picture, collects the result without waiting
 * and has Upload send part of it; Finish does the same with waiting. A page counts as being on the
 * card only when its last level is there. FreeUnseen goes through the list of living pages, which
 * the constructor and destructor keep, and drops what has been out of sight.
 */
#include "engine/display/AtlasPage.h"

#include "engine/core/Clock.h"
#include "engine/display/GraphicsDevice.h"
#include "engine/display/Screen.h"
#include "engine/display/TextureStorage.h"
#include "engine/display/Window.h"

#include <GLES3/gl3.h>
#include <algorithm>
#include <chrono>
#include <climits>
#include <thread>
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
    const size_t halfWidth = std::max<size_t>(width / 2, 1), halfHeight = std::max<size_t>(height / 2, 1);
    // A side of 1 pixel has no neighbour, so its step is 0 and the same pixel counts twice. With
    // an odd side, such as 5, the half has 2 pixels and the last row or column is left out.
    const size_t right = width > 1 ? 4 : 0, above = height > 1 ? width * 4 : 0; // to the neighbours
    std::vector<uint8_t> half(halfWidth * halfHeight * 4);
    uint8_t* to = half.data();
    for (size_t y = 0; y < halfHeight; ++y)
        for (size_t x = 0; x < halfWidth; ++x)
            for (size_t channel = 0; channel < 4; ++channel) {
                const uint8_t* const from = &pixels[(y * 2 * width + x * 2) * 4 + channel];
                *to++ = uint8_t((from[0] + from[right] + from[above] + from[above + right] + 2) / 4);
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

// A page read at full size also serves a small window (1 <= 2), but a halved one is too coarse
// once the window has grown (2 <= 1 fails).
bool AtlasPage::IsFineEnough() const {
    return IsOnCard() && m_divisor <= GetDivisor();
}

// Cards would make the smaller levels too, but as pictures of their own, all in one frame.
AtlasPage::Levels AtlasPage::Read(const PixelReader& read, size_t width, size_t height, int divisor) {
    Levels levels{read()};
    // Before any halving, so that the colour of transparent pixels doesn't bleed into the
    // averages.
    MultiplyByAlpha(levels[0].data(), levels[0].data(), levels[0].size() / 4);
    for (; divisor > 1; divisor /= 2, width /= 2, height /= 2)
        levels[0] = Halve(levels[0], width, height);
    for (; std::max(width, height) > 1; width = std::max<size_t>(width / 2, 1), height = std::max<size_t>(height / 2, 1))
        levels.push_back(Halve(levels.back(), width, height));
    return levels;
}

void AtlasPage::StartReading() const {
    if (m_ahead.valid() || !m_levels.empty())
        return;
    // Kept with the reading, as the window may change its size before the levels are uploaded.
    m_levelsDivisor = GetDivisor();
    m_ahead = std::async(std::launch::async, &Read, m_read, size_t(m_width), size_t(m_height), m_levelsDivisor);
}

void AtlasPage::Upload(int mostPixels) const {
    // A coarser page is on the card and its finer levels have come. The old texture goes, so the
    // new one has to be complete within this call, or the page would vanish for some frames.
    if (IsOnCard()) { // fewer pixels, seen until this moment
        m_handle.Release();
        mostPixels = INT_MAX;
    }
    const bool isNew = !m_handle;
    glActiveTexture(GL_TEXTURE8); // the others are in use
    glBindTexture(GL_TEXTURE_2D, m_handle.Make());
    if (isNew) {
        GraphicsDevice::ForgetBoundTextures(); // it may have the name of one that is gone
        MakeTextureStorage(*this, m_levelsDivisor);
        m_divisor = m_levelsDivisor;
        m_level = 0;
        m_uploadedRows = 0;
        m_isWhole = false;
        if (mostPixels < INT_MAX) // making room takes long enough
            return;
    }
    while (m_level < m_levels.size() && mostPixels > 0) {
        // The same rounding as in Halve, so the size fits the bytes in m_levels.
        const int width = std::max((m_width / m_divisor) >> m_level, 1);
        const int height = std::max((m_height / m_divisor) >> m_level, 1);
        // At least one row, so that it gets on even when little of the allowance is left. 524288
        // pixels are 256 rows of a level that is 2048 wide.
        const int rows = std::clamp(mostPixels / width, 1, height - m_uploadedRows);
        const uint8_t* const from = &m_levels[m_level][size_t(m_uploadedRows) * size_t(width) * 4];
        glTexSubImage2D(GL_TEXTURE_2D, GLint(m_level), 0, m_uploadedRows, width, rows, GL_RGBA, GL_UNSIGNED_BYTE, from);
        mostPixels -= rows * width;
        m_uploadedRows += rows;
        if (m_uploadedRows == height) {
            ++m_level;
            m_uploadedRows = 0;
        }
    }
    m_isWhole = m_level == m_levels.size();
    if (m_isWhole)
        std::thread([levels = std::exchange(m_levels, {})] {}).detach(); // to give back that much memory takes long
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
        page->m_levels = page->m_ahead.get();
    constexpr int kPixelsAtATime = 1 << 19;
    static uint64_t lastUpload = 0;
    // All pages share lastUpload, so one page at most uploads its part in a frame. The others keep
    // their levels and get their turn in a later one.
    if (!page->m_levels.empty() && std::exchange(lastUpload, Clock::GetFrameCount()) != Clock::GetFrameCount())
        page->Upload(kPixelsAtATime);
    return page->IsOnCard();
}

// It starts no reading itself, so Expect has to come first. The texture must be an AtlasPage, as
// nothing checks it here.
void AtlasPage::Finish(const Texture& texture) {
    const auto& page = static_cast<const AtlasPage&>(texture);
    if (page.m_ahead.valid())
        page.m_levels = page.m_ahead.get();
    page.Upload(INT_MAX);
}

void AtlasPage::ForgetReading() const {
    // A reading that still runs is left alone: to drop its future would wait for the thread. A
    // later call gets rid of it.
    if (m_ahead.valid() && m_ahead.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
        m_ahead = {};
    m_levels = {};
    // Half uploaded. Without a handle, the next Upload starts again from the first row.
    if (!IsOnCard())
        m_handle.Release();
}

void AtlasPage::FreeUnseen() {
    constexpr size_t kMostPixels = 1 << 20;
    if (!Window::IsOpen() || Window::IsHidden())
        return;
    size_t pixels = 0;
    AtlasPage* oldest = nullptr;
    for (AtlasPage* page : Pages()) {
        constexpr uint64_t kMoment = 120; // frames
        // A page last seen in frame 500 counts as unseen from frame 620 on.
        if (page->m_lastFrame + kMoment > Clock::GetFrameCount())
            continue;
        page->ForgetReading();
        if (!page->IsOnCard())
            continue;
        pixels += size_t(page->m_width / page->m_divisor) * size_t(page->m_height / page->m_divisor);
        if (!oldest || page->m_lastFrame < oldest->m_lastFrame)
            oldest = page;
    }
    // One page for each call, the one unseen for longest. Two unseen pages of 1024 x 1024 exceed
    // the limit of 1048576 pixels, so the older goes; the other just fits and stays.
    if (pixels > kMostPixels)
        oldest->m_handle.Release();
}

} // namespace engine
