/*
 * Keeps task definitions by UID, and the player's progress in two indexes that share the same
 * objects: a map by UID and a list for each type. Adding and removing must change both indexes
 * together. Loading finds the definition of each saved progress by its UID, so a progress whose
 * definition isn't registered is dropped.
 */
#include "player/GameTasks.h"

#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"

#include <algorithm>

namespace game {

namespace {
// Guards the array of lists, which has one place for each type before Noof: types 0 to 2 pass,
// while Noof, which is 3, would index past its end.
bool IsTaskType(EGameTaskType type) {
    return type >= EGameTaskType::Achievement && type < EGameTaskType::Noof;
}
} // namespace

void GameTaskProgress::GetProgress(int32_t& progress, int32_t& required) const {
    progress = m_progress;
    required = m_def ? m_def->NumRequired : 0;
}

void GameTaskProgress::SerialiseXml(XmlWriterNode node) const {
    node.AddSaveDataValueString("def", UID(), false);
    node.AddSaveDataValueInt("progress", m_progress);
}

bool GameTaskProgress::DeserialiseXml(const GameTaskManager& manager, XmlReaderNode node) {
    m_def = manager.GetGameTaskDef(node.GetFirstChild("def").GetSaveDataValueString());
    const XmlReaderNode progress = node.GetFirstChild("progress");
    // -1 stands for a missing number, so a progress that was saved before it was ever set is
    // turned down as well.
    m_progress = progress.IsValid() ? progress.GetSaveDataValueInt() : -1;
    return m_def && m_progress != -1;
}

void GameTaskManager::AddGameTaskDef(std::shared_ptr<const GameTaskDef> def) {
    // A progress holds its own pointer to its definition, so one that exists already stays with
    // the earlier definition.
    if (def)
        m_defs[def->UID] = def;
}

void GameTaskManager::AddGameTaskProgress(const Progress& progress) {
    // The type is checked before the map is touched, and the list grows only if the UID was new. A
    // progress without a definition has the type Noof and enters neither index.
    if (progress && IsTaskType(progress->Type()) && m_progress.emplace(progress->UID(), progress).second)
        m_progressByTaskType[size_t(progress->Type())].push_back(progress);
}

bool GameTaskManager::RemoveGameTaskProgress(const GameTaskProgress& progress) {
    const auto found = m_progress.find(progress.UID());
    if (found == m_progress.end())
        return false;
    const Progress stored = found->second; // it may be the one that was handed in
    m_progress.erase(found);
    // The stored object decides the list, since the one handed in may be another object with the
    // same UID.
    std::erase(m_progressByTaskType[size_t(stored->Type())], stored);
    return true;
}

void GameTaskManager::RemoveGameTaskProgressOfType(EGameTaskType type) {
    if (!IsTaskType(type))
        return;
    // Relies on every listed progress being in the map too, as the result of find is erased
    // without a check.
    std::vector<Progress>& ofType = m_progressByTaskType[size_t(type)];
    for (const Progress& progress : ofType)
        m_progress.erase(m_progress.find(progress->UID()));
    ofType.clear();
}

void GameTaskManager::RemoveAllGameTaskProgress() {
    m_progress.clear();
    m_progressByTaskType = {};
}

void GameTaskManager::EnumerateTaskProgress(const std::function<void(GameTaskProgress&)>& callback, EGameTaskType type) const {
    for (size_t i = 0; i < m_progressByTaskType.size(); ++i) {
        if (type != EGameTaskType::Noof && size_t(type) != i)
            continue;
        // The copy also keeps the objects alive: if the callback for the first task removes the
        // second of the same type, the second is still visited.
        const std::vector<Progress> ofType = m_progressByTaskType[i]; // the callback may remove some
        for (const Progress& progress : ofType)
            callback(*progress);
    }
}

void GameTaskManager::SerialiseXmlProgress(XmlWriterNode node, bool /*isCloudSave*/) const {
    // DiaryTask is left out for every kind of save. Within a type the list's order is written, so
    // reading restores it.
    for (const EGameTaskType type : {EGameTaskType::Achievement, EGameTaskType::DailyTask}) {
        for (const Progress& progress : m_progressByTaskType[size_t(type)]) {
            const XmlWriterNode element = node.AddChild("TaskProgress");
            element.AddAttribute("type", GetEnumName(type));
            progress->SerialiseXml(element);
        }
    }
}

void GameTaskManager::DeserialiseXmlProgress(XmlReaderNode node) {
    RemoveAllGameTaskProgress();
    for (const XmlReaderNode child : node) {
        if (child.GetName() != "TaskProgress")
            continue;
        // An unknown type becomes Noof, for which no object is made, and the element is skipped.
        // The list that a progress ends up in follows from its definition, not from this
        // attribute.
        const Progress progress = CreateTaskProgressInstance(child.GetAttributeEnum("type", EGameTaskType::Noof));
        if (progress && progress->DeserialiseXml(*this, child))
            AddGameTaskProgress(progress);
    }
}

GameTaskManager::Progress GameTaskManager::CreateTaskProgressInstance(EGameTaskType type) {
    return IsTaskType(type) ? std::make_shared<GameTaskProgress>() : nullptr;
}

std::shared_ptr<GameTaskDef> GameTaskManager::CreateTaskDefInstance(EGameTaskType type) {
    return IsTaskType(type) ? std::make_shared<GameTaskDef>(type) : nullptr;
}

} // namespace game
