/*
 * Steps through a row of pages: WhenCreated ties the button to ShowNextContainer, which hides the
 * shown page and shows the next.
 */
#include "tournaments/TournamentInfoPopup.h"

namespace game {

void TournamentInfoPopup::Describe(engine::Describer<TournamentInfoPopup>& type) {
    type.Base<Popup>()
        .Field<&TournamentInfoPopup::m_containers>("m_containers")
        .Field<&TournamentInfoPopup::m_continueButton>("m_continueButton");
}

void TournamentInfoPopup::WhenCreated() {
    Popup::WhenCreated();
    if (m_continueButton)
        m_continueButton->OnClick().Add(engine::Bind<&TournamentInfoPopup::ShowNextContainer>(this));
}

void TournamentInfoPopup::ShowNextContainer() {
    // Adding 1 first lets an empty list close too. With three pages the third press closes.
    if (m_currentContainer + 1 >= m_containers.size())
        return Close();
    m_containers[m_currentContainer]->SetActive(false);
    m_containers[++m_currentContainer]->SetActive(true);
}

} // namespace game
