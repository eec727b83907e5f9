// For tests that write what belongs to the player: a folder of their own, gone again after each test.
#pragma once
#include "engine/canvas/InputScript.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "support/TestGame.h"

#include <fmt/format.h>
#include <unistd.h>

namespace test {

class PlayerFolder : public Game {
protected:
    PlayerFolder() {
        std::filesystem::remove_all(m_folder); // of a run that was killed
        engine::Folders::SetPersistent(m_folder);
        engine::ScriptPatience::TimeForWorkers = std::chrono::minutes(1); // the machine may have much else to do
    }
    ~PlayerFolder() override {
        engine::DestroyEverything(); // what is being saved is finished
        engine::Preferences::Save();
        engine::FinishWrites(std::chrono::minutes(1));
        std::filesystem::remove_all(m_folder);
    }

    const std::filesystem::path m_folder = std::filesystem::temp_directory_path() / MakeName();
    const std::filesystem::path m_file = m_folder / "PlayerProfile.dat";

private:
    // Another one each time, as the game remembers what it has read of a folder.
    static std::string MakeName() {
        static int s_count = 0;
        return fmt::format("player{}-{}", ::getpid(), ++s_count);
    }
};

} // namespace test
