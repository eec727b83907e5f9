// What a tutorial says about the clothes that the heroine wears: content/data/FtueDressPopupData.json.
#pragma once
#include "engine/core/Asset.h"
#include "engine/core/Describe.h"
#include "engine/display/Sprite.h"

#include <string>
#include <vector>

namespace game {

struct FtueDressPopupData {
    struct DressSetup {
        static void Describe(engine::Describer<DressSetup>& type);

        std::string DressId; // of the catalogue
        engine::Asset<engine::Sprite> Image;
        std::string PopupColourValue;
    };
    static void Describe(engine::Describer<FtueDressPopupData>& type);

    std::string PopupTitleTerm;
    std::string PopupTextTerm;
    std::string PupupColourTag; // the variable of the text that the colour stands for
    std::vector<DressSetup> DressSetups;
};

} // namespace game
