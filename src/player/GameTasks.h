// Tasks with a number to reach, whoever sets them: what there is to do, and how far the player is with each.
#pragma once
#include "engine/core/Describe.h"

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace game {

class GameTaskManager;
class XmlReaderNode;
class XmlWriterNode;

enum class EGameTaskType : int32_t { Achievement, DailyTask, DiaryTask, Noof }; // Noof also stands for all of them, and for none

struct GameTaskDef {
    explicit GameTaskDef(EGameTaskType type) : Type(type) {}
    GameTaskDef(std::string uid, EGameTaskType type) : UID(std::move(uid)), Type(type) {}
    virtual ~GameTaskDef() = default;

    std::string UID;
    EGameTaskType Type;
    int32_t NumRequired = 1;
};

class GameTaskProgress {
public:
    GameTaskProgress() = default;
    explicit GameTaskProgress(std::shared_ptr<const GameTaskDef> def) : m_def(std::move(def)) {}
    virtual ~GameTaskProgress() = default;

    std::string_view UID() const { return m_def ? std::string_view(m_def->UID) : std::string_view(); }
    EGameTaskType Type() const { return m_def ? m_def->Type : EGameTaskType::Noof; }

    virtual bool IsComplete() const { return m_def && m_progress >= m_def->NumRequired; }
    virtual void GetProgress(int32_t& progress, int32_t& required) const;
    virtual void AddProgress(int32_t count) { m_progress += count; }
    virtual void SetProgress(int32_t count) { m_progress = count; }
    virtual void SerialiseXml(XmlWriterNode node) const;
    // False for a task that the manager doesn't know, or whose progress is missing.
    virtual bool DeserialiseXml(const GameTaskManager& manager, XmlReaderNode node);

private:
    std::shared_ptr<const GameTaskDef> m_def;
    int32_t m_progress = -1; // not yet set or read
};

class GameTaskManager {
public:
    using Progress = std::shared_ptr<GameTaskProgress>;

    virtual ~GameTaskManager() = default;

    // A definition takes the place of an earlier one with its UID; a progress doesn't.
    void AddGameTaskDef(std::shared_ptr<const GameTaskDef> def);
    void AddGameTaskProgress(const Progress& progress);
    // None when there is no such task, or when it is of another class.
    template <class T = GameTaskDef>
    std::shared_ptr<const T> GetGameTaskDef(std::string_view uid) const {
        const auto found = m_defs.find(uid);
        return found == m_defs.end() ? nullptr : std::dynamic_pointer_cast<const T>(found->second);
    }
    template <class T = GameTaskProgress>
    std::shared_ptr<T> GetGameTaskProgress(std::string_view uid) const {
        const auto found = m_progress.find(uid);
        return found == m_progress.end() ? nullptr : std::dynamic_pointer_cast<T>(found->second);
    }

    // False when there is none with its UID.
    bool RemoveGameTaskProgress(const GameTaskProgress& progress);
    void RemoveGameTaskProgressOfType(EGameTaskType type);
    void RemoveAllGameTaskProgress();
    void EnumerateTaskProgress(const std::function<void(GameTaskProgress&)>& callback, EGameTaskType type) const;

    // The diary keeps its tasks in a record of its own.
    static bool ExcludeTaskTypeFromCloudSave(EGameTaskType type) { return type == EGameTaskType::DiaryTask; }
    virtual void SerialiseXmlProgress(XmlWriterNode node, bool isCloudSave) const;
    // In place of all progress there was. The definitions must be there already.
    virtual void DeserialiseXmlProgress(XmlReaderNode node);

    // None for Noof.
    static Progress CreateTaskProgressInstance(EGameTaskType type);
    static std::shared_ptr<GameTaskDef> CreateTaskDefInstance(EGameTaskType type);

private:
    std::map<std::string, std::shared_ptr<const GameTaskDef>, std::less<>> m_defs;
    std::map<std::string, Progress, std::less<>> m_progress;
    std::array<std::vector<Progress>, size_t(EGameTaskType::Noof)> m_progressByTaskType; // in the order of their coming
};

} // namespace game

template <>
struct engine::EnumerationNames<game::EGameTaskType> {
    static constexpr EnumerationValue values[] = {{"Achievement", 0}, {"DailyTask", 1}, {"DiaryTask", 2}, {"Noof", 3}};
};
