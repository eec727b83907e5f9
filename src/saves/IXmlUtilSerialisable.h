// A block of saved data that has an XML form of its own.
#pragma once
#include "engine/core/Type.h"

namespace game {

class XmlReaderNode;
class XmlWriterNode;

class IXmlUtilSerialisable : public engine::SavedForm {
public:
    // The element is there and named already: the block adds its children and attributes.
    virtual void SerialiseXml(XmlWriterNode node) const = 0;
    // Called with the same element. What the element lacks keeps its value.
    virtual void DeserialiseXml(XmlReaderNode node) = 0;
};

} // namespace game
