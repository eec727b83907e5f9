/*
 * Keeps the cached friends in a save, as a dictionary by friend id with a group of values for each
 * friend. The element names are repeated in both methods, so a change to one needs the same change
 * in the other.
 */
#include "player/FriendCache.h"

#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"

namespace game {

void FriendCache::SerialiseXml(XmlWriterNode node) const {
    node.AddDictionaryStringKey("Cache", m_cache, [](XmlWriterNode entry, const std::shared_ptr<const CachedFriend>& cached) {
        entry.AddSaveDataValueString("Token", cached->Token, false);
        entry.AddSimpleDictionaryStringKey("Scores", cached->Scores);
        entry.AddSaveDataValueString("Chapter", cached->Chapter, false);
        entry.AddSaveDataValueInt("Day", cached->Day);
        entry.AddSaveDataValueString("Task", cached->Task, false);
    });
}

void FriendCache::DeserialiseXml(XmlReaderNode node) {
    node.GetFirstChild("Cache").ReadDictionaryStringKey(
        m_cache, [](XmlReaderNode entry, std::shared_ptr<const CachedFriend>& result) {
            // Filled while it can still be changed, then handed over as a pointer to const.
            // Reading makes new objects and so leaves alone those that a save under way may still
            // hold.
            auto cached = std::make_shared<CachedFriend>();
            cached->Token = entry.GetFirstChild("Token").GetSaveDataValueString();
            entry.GetFirstChild("Scores").ReadSimpleDictionaryStringKey(cached->Scores);
            cached->Chapter = entry.GetFirstChild("Chapter").GetSaveDataValueString();
            cached->Day = entry.GetFirstChild("Day").GetSaveDataValueInt();
            cached->Task = entry.GetFirstChild("Task").GetSaveDataValueString();
            result = std::move(cached);
            return true;
        });
}

} // namespace game
