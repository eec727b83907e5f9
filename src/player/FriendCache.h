// What the backend last told about friends who play the game too.
#pragma once
#include "player/SavedLevelScores.h"

#include <memory>

namespace game {

struct FriendCache final : IXmlUtilSerialisable {
    struct CachedFriend {
        std::string Token;                                                       // changes with the friend's state
        std::map<std::string, SavedLevelScores::LevelScore, std::less<>> Scores; // by level
        std::string Chapter;                                                     // the friend's place in the diary
        int32_t Day = 0;
        std::string Task;
    };

    void SerialiseXml(XmlWriterNode node) const override;
    void DeserialiseXml(XmlReaderNode node) override;

    // By the friend's id at the backend. Saves under way share the friends: news about one make a new object.
    std::map<std::string, std::shared_ptr<const CachedFriend>, std::less<>> m_cache;
};

} // namespace game
