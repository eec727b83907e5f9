/*
 * Parses XML text with pugixml and lets light cursors read it, either by name or straight into
 * described objects. For an object, SetMembers walks the child elements, SetMember finds the field
 * for each, and SetValue unwraps pointers, hands blocks to their own reader or converts text.
 * Values that do not fit are passed over and the target keeps what it had. Graver problems go
 * through MarkMalformed into the document, and reading goes on, so IsValid has to be asked again
 * after reading.
 */
#include "saves/XmlReader.h"

#include "framework/NumberText.h"
#include "saves/XmlConverters.h"

#include <fmt/format.h>
#include <pugixml.hpp>

namespace game {

using engine::Kind;

// Members are destroyed in reverse order, so the tree goes before the text it points into.
struct XmlDocReader::Document {
    std::string text; // the tree points into it
    pugi::xml_document xml;
};

std::string_view XmlReaderNode::GetName() const {
    return pugi::xml_node(m_node).name();
}

// An element that begins with text yields no child here, even if elements follow, so a loop over
// it ends at once. NextSibling, in contrast, skips text between elements.
XmlReaderNode XmlReaderNode::FirstChild() const {
    const pugi::xml_node child = pugi::xml_node(m_node).first_child();
    return child.type() == pugi::node_element ? XmlReaderNode(m_document, child.internal_object()) : XmlReaderNode();
}

XmlReaderNode XmlReaderNode::NextSibling() const {
    pugi::xml_node next = pugi::xml_node(m_node).next_sibling();
    while (next && next.type() != pugi::node_element)
        next = next.next_sibling();
    // After the last element this holds the document but a null node. Iterators compare the node
    // alone, so it still equals end().
    return {m_document, next.internal_object()};
}

XmlReaderNode XmlReaderNode::GetFirstChild(std::string_view name) const {
    for (const XmlReaderNode child : *this)
        if (child.GetName() == name)
            return child;
    return {};
}

// The view points into the document, or at a literal when there is no leading text, so its data is
// not null.
std::string_view XmlReaderNode::GetText() const {
    const pugi::xml_node child = pugi::xml_node(m_node).first_child();
    return child.type() == pugi::node_pcdata || child.type() == pugi::node_cdata ? child.value() : "";
}

std::string XmlReaderNode::GetValue() const {
    return std::string(GetText());
}

std::string XmlReaderNode::GetSaveDataValueString() const {
    return FindAttribute("type") == "string" ? GetValue() : std::string();
}
// The type attribute must match exactly: a 3 marked "long" reads as 0 here, not as 3.
int32_t XmlReaderNode::GetSaveDataValueInt() const {
    return FindAttribute("type") == "int" ? ParseInt(GetText()).value_or(0) : 0;
}
int64_t XmlReaderNode::GetSaveDataValueLong() const {
    return FindAttribute("type") == "long" ? ParseLong(GetText()).value_or(0) : 0;
}

// A missing attribute gives a view with null data, while one that is present but empty gives an
// empty view with real data. HasAttribute depends on that difference.
std::string_view XmlReaderNode::FindAttribute(std::string_view name) const {
    pugi::xml_attribute attribute = pugi::xml_node(m_node).first_attribute();
    while (attribute && attribute.name() != name)
        attribute = attribute.next_attribute();
    return attribute ? std::string_view(attribute.value()) : std::string_view();
}

bool XmlReaderNode::HasAttribute(std::string_view name) const {
    return FindAttribute(name).data();
}

std::string XmlReaderNode::GetAttributeString(std::string_view name, std::string_view otherwise) const {
    return std::string(HasAttribute(name) ? FindAttribute(name) : otherwise);
}
int32_t XmlReaderNode::GetAttributeInt(std::string_view name, int32_t otherwise) const {
    return ParseInt(FindAttribute(name)).value_or(otherwise);
}
int64_t XmlReaderNode::GetAttributeLong(std::string_view name, int64_t otherwise) const {
    return ParseLong(FindAttribute(name)).value_or(otherwise);
}
float XmlReaderNode::GetAttributeFloat(std::string_view name, float otherwise) const {
    return ParseFloat(FindAttribute(name)).value_or(otherwise);
}
bool XmlReaderNode::GetAttributeBool(std::string_view name, bool otherwise) const {
    return ParseBool(FindAttribute(name)).value_or(otherwise);
}

// The counterpart of XmlWriterNode::AddContainer: a list carries no keyType, the other shapes must
// say "string".
bool XmlReaderNode::IsContainer(std::string_view shape) const {
    return FindAttribute("type") == shape && (shape == "list" || FindAttribute("keyType") == "string");
}

// Each item wraps its number in an element of its own. An item whose element has another name or
// type adds 0, so the list keeps its length; an item without an element also marks the document.
bool XmlReaderNode::ReadIntList(std::vector<int32_t>& list, std::string_view elementName) const {
    return ReadList(list, [elementName](XmlReaderNode item, int32_t& value) {
        const XmlReaderNode element = item.FirstChild();
        if (!element.IsValid())
            item.MarkMalformed("a number of a list is missing");
        value = element.GetName() == elementName ? element.GetSaveDataValueInt() : 0;
        return true;
    });
}

// The first problem is kept and later ones are dropped. A cursor without a document has nowhere to
// report to and does nothing.
void XmlReaderNode::MarkMalformed(std::string_view problem) const {
    if (m_document && m_document->m_problem.empty())
        m_document->m_problem = fmt::format("{}: {}", GetName(), problem);
}

void XmlReaderNode::SetMembers(void* object, const engine::Type& type) const {
    for (const XmlReaderNode child : *this)
        child.SetMember(object, type);
    // Runs after the last child, so the object sees its loaded members together, and also runs
    // when there were no children.
    type.AfterLoad(object);
}

bool XmlReaderNode::SetMember(void* object, const engine::Type& type) const {
    const engine::Field* field = type.FindField(GetName());
    if (!field || Has(field->marks, engine::Marks::ExcludeFromSave))
        return false;
    if (field->address)
        return SetValue(field->address(object), *field->type);
    // A field without an address is changed in a temporary. It starts from the current value, so a
    // block that is filled in part keeps the rest, and the setter runs just when the value fitted.
    const engine::ValueMemory value(*field->type);
    field->get(object, value.Get());
    if (!SetValue(value.Get(), *field->type))
        return false;
    field->set(object, value.Get());
    return true;
}

bool XmlReaderNode::SetValue(void* value, const engine::ValueType& type) const {
    // A pointer is handled as a container of at most one element. Room for the target is made
    // before reading; if reading fails, the old count of 0 or 1 is restored, so a pointer that was
    // null ends up null again.
    if (type.kind == Kind::Pointer) {
        const bool wasThere = type.count(value);
        type.resize(value, 1);
        if (SetValue(type.at(value, 0), type.element()))
            return true;
        type.resize(value, wasThere);
        return false;
    }
    if (type.savedForm) {
        // A block without a leading child element is refused before its own reader can touch the
        // value.
        if (!FirstChild().IsValid())
            return false;
        static_cast<IXmlUtilSerialisable&>(*type.savedForm(value)).DeserialiseXml(*this);
        return true;
    }
    const std::string_view typeWord = GetTypeWord(type);
    // Empty text counts as no value, even for strings, so the member keeps what it had.
    // XmlWriterNode::AddMember leaves out such values in turn.
    return !typeWord.empty() && FindAttribute("type") == typeWord && !GetText().empty() &&
           ConvertTextToValue(GetText(), value, type);
}

XmlDocReader::XmlDocReader(std::string text, size_t longestText) : m_document(std::make_unique<Document>()) {
    if (text.size() > longestText) {
        m_problem = "longer than any file of the game";
        return;
    }
    // The parser works inside this buffer and the nodes point into it, so the text must be in its
    // final place before parsing and must not change afterwards.
    m_document->text = std::move(text);
    const pugi::xml_parse_result result = m_document->xml.load_buffer_inplace(m_document->text.data(), m_document->text.size());
    if (result)
        return;
    m_problem = fmt::format("{} at byte {}", result.description(), result.offset);
    // pugixml keeps the part of the tree it had built before the error. Dropping it makes GetRoot
    // return a cursor on nothing.
    m_document->xml.reset();
}
// Defaulted here because unique_ptr needs the complete Document to delete it.
XmlDocReader::~XmlDocReader() = default;

XmlReaderNode XmlDocReader::GetRoot() const {
    return {this, m_document->xml.document_element().internal_object()};
}

} // namespace game
