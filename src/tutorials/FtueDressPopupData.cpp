/*
 * Ties each field of the popup's texts and of its dress setups to the string that the engine's
 * describer knows it by; the strings equal the member names, PupupColourTag in its odd spelling
 * included.
 */
#include "tutorials/FtueDressPopupData.h"

namespace game {

void FtueDressPopupData::DressSetup::Describe(engine::Describer<DressSetup>& type) {
    type.Field<&DressSetup::DressId>("DressId").Field<&DressSetup::Image>("Image").Field<&DressSetup::PopupColourValue>(
        "PopupColourValue");
}

void FtueDressPopupData::Describe(engine::Describer<FtueDressPopupData>& type) {
    type.Field<&FtueDressPopupData::PopupTitleTerm>("PopupTitleTerm")
        .Field<&FtueDressPopupData::PopupTextTerm>("PopupTextTerm")
        .Field<&FtueDressPopupData::PupupColourTag>("PupupColourTag")
        .Field<&FtueDressPopupData::DressSetups>("DressSetups");
}

} // namespace game
