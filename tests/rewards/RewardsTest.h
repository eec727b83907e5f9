// A player with a small catalogue, and settings that each test writes itself.
#pragma once
#include "engine/data/JsonFields.h"
#include "fashion/UnlockInfo.h"
#include "framework/BundleFiles.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "support/PlayerFolder.h"

#include <gmock/gmock.h>
#include <map>

namespace test {

// Gives parts of the whole, 0 to 1, in turn; the last one again and again.
class Draws final : public engine::RandomSource {
public:
    explicit Draws(std::vector<double> parts) : m_parts(std::move(parts)) { engine::SetRandomSource(this); }
    ~Draws() override { engine::SetRandomSource(nullptr); }
    uint32_t Next() override {
        const double part = m_parts[m_next];
        if (m_next + 1 < m_parts.size())
            ++m_next;
        return uint32_t(part * 4294967295.0);
    }

private:
    std::vector<double> m_parts;
    size_t m_next = 0;
};

class Rewards : public PlayerFolder, private game::BundleFileSource {
protected:
    Rewards();
    ~Rewards() override;

    // A file of the bundle "Economy"; those that no test writes are missing.
    void WriteFile(const std::string& path, std::string_view text);
    // One day with nine levels and a task that costs nine stars.
    void WriteStory();
    // Reads a record from text, and fails the test when something doesn't fit.
    template <class T>
    static T Read(std::string_view text) {
        T value;
        ReadInto(&value, engine::ValueTypeOf<T>(), text);
        return value;
    }

private:
    static void ReadInto(void* value, const engine::ValueType& type, std::string_view text);
    std::optional<std::filesystem::path> GetFilePath(std::string_view bundle, std::string_view path) override;
    std::optional<std::filesystem::path> GetFilePathFromFilename(std::string_view, std::string_view) override { return {}; }
    std::string GetCurrentVersion(std::string_view) override { return "1"; }
};

// With a loaded profile. Everything in the catalogue is unlocked.
class RewardsWithProfile : public Rewards, private game::UnlockServices {
protected:
    RewardsWithProfile();
    ~RewardsWithProfile() override { game::UnlockServices::Set(nullptr); }

    static game::PlayerProfile& GetProfile() { return *game::PlayerManager::CurrentProfile(); }
    static int64_t Count(std::string_view item) { return GetProfile().Inventory.Get(item).Count(); }
    static void Give(std::vector<game::InventoryItem> items);
    // Before anybody asks for the catalogue.
    void UseCatalogue(std::string_view text) { WriteFile("Catalogue.json", text); }

private:
    std::optional<game::UnlockInfo> GetDiaryUnlockInfo(const game::CatalogueItem&) override { return game::UnlockInfo(); }
};

} // namespace test
