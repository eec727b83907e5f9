// For tests that write what belongs to the player: a folder of their own, gone again after each test.
#pragma once
#include "engine/data/Files.h"
#include "support/TestGame.h"

#include <unistd.h>

namespace test {

class PlayerFolder : public Game {
protected:
    PlayerFolder() {
        std::filesystem::remove_all(m_folder); // of a run that was killed
        engine::Folders::SetPersistent(m_folder);
    }
    ~PlayerFolder() override {
        engine::DestroyEverything(); // what is being saved is finished
        engine::FinishWrites(std::chrono::minutes(1));
        std::filesystem::remove_all(m_folder);
    }

    const std::filesystem::path m_folder = std::filesystem::temp_directory_path() / ("player" + std::to_string(::getpid()));
    const std::filesystem::path m_file = m_folder / "PlayerProfile.dat";
};

} // namespace test
