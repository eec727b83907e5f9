/*
 * Builds a pugixml tree through cursors and prints it as text at the end. For a described object,
 * AddMembers walks the fields of its type and then those of the base types, and AddMember chooses
 * the form: a value element with a type word, a block that writes itself, or nothing. The words
 * and container attributes are those that XmlReaderNode checks, so a change to either side needs
 * the same change on the other. Cursors hold bare node pointers into the tree, which the
 * XmlDocWriter owns.
 */
#include "saves/XmlWriter.h"

#include "framework/NumberText.h"
#include "saves/XmlConverters.h"

#include <pugixml.hpp>

namespace game {

using engine::Marks;

struct XmlDocWriter::Document {
    pugi::xml_document xml;
};

namespace {

pugi::xml_node AppendElement(pugi::xml_node parent, std::string_view name) {
    pugi::xml_node child = parent.append_child(pugi::node_element);
    // The name is copied into a string because pugixml wants it to end in a zero, which a
    // string_view does not promise.
    child.set_name(std::string(name).c_str());
    return child;
}

// pugixml hands over its output in pieces, so write has to append.
struct TextTarget final : pugi::xml_writer {
    std::string text;
    void write(const void* data, size_t size) override { text.append(static_cast<const char*>(data), size); }
};

} // namespace

XmlWriterNode XmlWriterNode::AddChild(std::string_view name) const {
    return {*m_document, AppendElement(pugi::xml_node(m_node), name).internal_object()};
}

XmlWriterNode XmlWriterNode::AddChild(std::string_view name, std::string_view text) const {
    const XmlWriterNode child = AddChild(name);
    // Empty text adds no text node; the reader sees an empty value either way.
    if (!text.empty())
        pugi::xml_node(child.m_node).append_child(pugi::node_pcdata).set_value(text.data(), text.size());
    return child;
}

// pugixml appends without looking for an attribute of that name, so add each name once per
// element.
void XmlWriterNode::AddAttribute(std::string_view name, std::string_view value) const {
    pugi::xml_node(m_node).append_attribute(std::string(name).c_str()).set_value(value.data(), value.size());
}

void XmlWriterNode::AddAttributeLong(std::string_view name, int64_t value) const {
    AddAttribute(name, std::to_string(value));
}
void XmlWriterNode::AddAttributeBool(std::string_view name, bool value) const {
    AddAttribute(name, FormatBool(value));
}

void XmlWriterNode::AddSaveDataValue(std::string_view name, std::string_view typeWord, std::string_view text) const {
    AddChild(name, text).AddAttribute("type", typeWord);
}

void XmlWriterNode::AddSaveDataValueString(std::string_view name, std::string_view value, bool excludeEmpty) const {
    // With excludeEmpty unset, an empty string still gets its element and type, just without text.
    if (!value.empty() || !excludeEmpty)
        AddSaveDataValue(name, "string", value);
}

void XmlWriterNode::AddSaveDataValueInt(std::string_view name, int32_t value) const {
    AddSaveDataValue(name, "int", std::to_string(value));
}
void XmlWriterNode::AddSaveDataValueLong(std::string_view name, int64_t value) const {
    AddSaveDataValue(name, "long", std::to_string(value));
}

// Each number sits in an element called elementName inside its item, so {3, 5} gives two items
// with one int element each. ReadIntList expects this nesting.
void XmlWriterNode::AddIntList(std::string_view name, const std::vector<int32_t>& list, std::string_view elementName) const {
    AddList(name, list, [elementName](XmlWriterNode node, int32_t value) { node.AddSaveDataValueInt(elementName, value); });
}

XmlWriterNode XmlWriterNode::AddContainer(std::string_view name, std::string_view shape, std::string_view valueType) const {
    const XmlWriterNode container = AddChild(name);
    container.AddAttribute("type", shape);
    // XmlReaderNode::IsContainer demands the key type for dictionaries and sets but not for lists.
    if (shape != "list")
        container.AddAttribute("keyType", "string");
    // Sets pass no value type; their members are always called "item".
    if (!valueType.empty())
        container.AddAttribute("valueType", valueType);
    return container;
}

void XmlWriterNode::AddMembers(const void* object, const engine::Type& type) const {
    auto* source = const_cast<void*>(object); // the table gives addresses for reading and writing alike
    // Comes before any field is read, so that what it changes in the object reaches the save.
    type.BeforeStore(source);
    for (const engine::Type* each = &type; each; each = each->GetBase()) {
        for (const engine::Field& field : each->GetOwnFields()) {
            // The reader checks ExcludeFromSave alone, so a member left out of cloud saves is
            // still loaded from a document that has it.
            if (Has(field.marks, Marks::ExcludeFromSave) ||
                (m_document->IsCloudSave() && Has(field.marks, Marks::ExcludeFromCloudSave)))
                continue;
            if (field.address) {
                AddMember(field.name, field.address(source), *field.type);
                continue;
            }
            // Without an address the getter fills a temporary. It need not outlive this step,
            // since AddMember turns it into elements at once.
            const engine::ValueMemory value(*field.type);
            field.get(object, value.Get());
            AddMember(field.name, value.Get(), *field.type);
        }
    }
}

void XmlWriterNode::AddMember(std::string_view name, const void* value, const engine::ValueType& type) const {
    auto* source = const_cast<void*>(value);
    // The target is written under the member's own name, so a pointer looks the same in the save
    // as a plain value. A null pointer writes nothing.
    if (type.kind == engine::Kind::Pointer) {
        if (type.count(value))
            AddMember(name, type.at(source, 0), type.element());
    } else if (type.savedForm) {
        static_cast<const IXmlUtilSerialisable&>(*type.savedForm(source)).SerialiseXml(AddChild(name));
    } else if (const std::string_view typeWord = GetTypeWord(type); !typeWord.empty()) {
        const std::string text = ConvertValueToText(value, type);
        // XmlReaderNode::SetValue refuses empty text, so an element for it would have no effect on
        // loading.
        if (!text.empty())
            AddSaveDataValue(name, typeWord, text);
    }
}

XmlDocWriter::XmlDocWriter(std::string_view rootName, bool isCloudSave) :
    m_document(std::make_unique<Document>()), m_isCloudSave(isCloudSave) {
    // GetRoot takes the first child of the document, so the root must exist from the start.
    AppendElement(m_document->xml, rootName);
}
XmlDocWriter::~XmlDocWriter() = default;

XmlWriterNode XmlDocWriter::GetRoot() const {
    return {*this, m_document->xml.first_child().internal_object()};
}

std::string XmlDocWriter::Save() const {
    TextTarget target;
    m_document->xml.save(target, "  ", pugi::format_indent | pugi::format_no_declaration, pugi::encoding_utf8);
    // A member of a local is not moved out by itself; without the move the whole text would be
    // copied.
    return std::move(target.text);
}

} // namespace game
