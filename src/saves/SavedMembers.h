// A block of saved data whose XML form is its described members:
//     struct NotificationSettings final : SavedMembers<NotificationSettings>
#pragma once
#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"

namespace game {

template <class T>
class SavedMembers : public IXmlUtilSerialisable {
public:
    void SerialiseXml(XmlWriterNode node) const override { node.AddSaveDataFromObjectMembers(static_cast<const T&>(*this)); }
    void DeserialiseXml(XmlReaderNode node) override { node.SetObjectMembersFromSaveData(static_cast<T&>(*this)); }
};

} // namespace game
