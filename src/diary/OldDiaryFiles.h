// The diary's progress as games before 1.9.1 kept it: in files of its own, beside the profile.
#pragma once

namespace game {

struct DiarySettings;

struct OldDiaryFiles {
    // Takes the progress over when the settings have none, and deletes the files once they have. True when something may have
    // changed.
    static bool Take(DiarySettings& settings);
};

} // namespace game
