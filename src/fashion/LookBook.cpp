/*
 * Builds a page of dressed dancers when it starts. The two lists of ids are combined into looks,
 * each line of the page gets its own copy of the camera, and each look its own copy of the dancer.
 * AddLine and AddDancer move down by the same distance per line, which is what keeps a camera and
 * its dancers together. TurnPage replaces the whole page with the next sibling.
 */
#include "fashion/LookBook.h"

#include "engine/core/Log.h"
#include "engine/core/Transform.h"
#include "engine/data/Clone.h"
#include "engine/display/Camera.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/CharacterCustomisation.h"
#include "framework/NumberText.h"

namespace game {

namespace {

constexpr float kLineDistance = 10; // far enough that no camera sees another line

} // namespace

void LookBook::WhenStarted() {
    const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
    // AddDancer fetches the catalogue again without checking it, and m_perLine is a divisor below,
    // so both are settled here.
    if (!m_dancer || !m_camera || !catalogue || !catalogue->IsLoaded() || m_perLine < 1)
        return;
    std::vector<std::string> looks;
    // The single empty text in m_with by default shows each look as it is; with no entry at all
    // the page would stay empty. Two entries and three looks make six dancers, the three for the
    // first entry coming first.
    for (const std::string& with : m_with)
        for (const std::string& look : m_looks)
            looks.push_back(with.empty() ? look : with + " " + look);
    // Rounds up, so a line that is only partly filled still gets a camera: 17 looks at 8 per line
    // make 24 / 8 = 3.
    const int lines = (int(looks.size()) + m_perLine - 1) / m_perLine;
    for (int line = 0; line < lines; ++line)
        AddLine(line, lines);
    // A strip keeps the full width of the view but only its share of the height, so at the same
    // orthographic height it shows as many times more across as there are lines.
    const float width = m_camera->orthographicHeight * m_camera->GetAspect() * float(lines);
    for (size_t i = 0; i < looks.size(); ++i) {
        const int place = int(i) % m_perLine;
        // Dancers stand in the middle of equal cells around 0: of 8, the first is at -0.4375 of
        // the width and the last at +0.4375.
        AddDancer(looks[i], width * ((float(place) + 0.5f) / float(m_perLine) - 0.5f), int(i) / m_perLine);
    }
}

void LookBook::AddLine(int line, int count) {
    engine::Camera& camera = engine::Clone(*m_camera, &GetObject());
    camera.SetViewport({0, 1 - float(line + 1) / float(count), 1, 1 / float(count)});
    camera.GetTransform().SetLocalPosition(m_camera->GetTransform().GetLocalPosition() +
                                           engine::Vector3(0, -kLineDistance * float(line), 0));
    camera.GetObject().SetActive(true);
}

void LookBook::AddDancer(const std::string& look, float x, int line) {
    const CatalogueManager& catalogue = CatalogueHandler::Instance()->GetCatalogueManager();
    CharacterCustomisation& dancer = engine::Clone(*m_dancer, &GetObject());
    dancer.GetTransform().SetLocalPosition({x, -kLineDistance * float(line), 0});
    dancer.GetTransform().SetLocalAngles({0, m_turn, 0});
    dancer.GetObject().SetActive(true);
    // Without a costume to fill, the dancer stays on the page as it was copied.
    const std::shared_ptr<CharacterCustomisation::CharacterCostume> costume = dancer.FromPlayerProfileCostume(nullptr);
    if (!costume)
        return;
    for (const std::string_view id : Split(look, ' ')) {
        const CatalogueItem* const item = catalogue.m_catalogueData.Find(id);
        if (!item)
            engine::LogErrorOnce("The look book names an unknown item: " + std::string(id));
        costume->Equip(item);
    }
    dancer.SetRendererCostume(costume, false);
}

void LookBook::TurnPage() {
    const engine::SceneObject* const book = GetObject().GetParent();
    // Read while this page still counts among its siblings, which is why it is destroyed last. On
    // the last page nothing happens, and it stays.
    const size_t next = GetObject().GetSiblingIndex() + 1;
    if (!book || next >= book->GetChildCount())
        return;
    book->GetChild(next).SetActive(true);
    engine::Destroy(&GetObject());
}

void LookBook::Describe(engine::Describer<LookBook>& type) {
    type.Base<Component>()
        .Field<&LookBook::m_dancer>("m_dancer")
        .Field<&LookBook::m_camera>("m_camera")
        .Field<&LookBook::m_looks>("m_looks")
        .Field<&LookBook::m_with>("m_with")
        .Field<&LookBook::m_perLine>("m_perLine")
        .Field<&LookBook::m_turn>("m_turn")
        .Action("TurnPage", &LookBook::TurnPage);
}

} // namespace game
