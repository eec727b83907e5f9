// Saved data on its way out: a document, and cursors that write to its elements.
//
//     XmlDocWriter document("PlayerProfile");
//     document.GetRoot().AddSaveDataFromObjectMembers(profile);
//     const std::string text = document.Save();
#pragma once
#include "engine/core/Describe.h"
#include "saves/IXmlUtilSerialisable.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace pugi {
struct xml_node_struct;
}

namespace game {

class XmlDocWriter;

// A copyable cursor on one element. It must not outlive its document.
class XmlWriterNode {
public:
    XmlWriterNode AddChild(std::string_view name) const;
    XmlWriterNode AddChild(std::string_view name, std::string_view text) const;

    void AddAttribute(std::string_view name, std::string_view value) const;
    void AddAttributeLong(std::string_view name, int64_t value) const;
    void AddAttributeBool(std::string_view name, bool value) const;

    // A value element: <Stars type="int">3</Stars>.
    void AddSaveDataValue(std::string_view name, std::string_view typeWord, std::string_view text) const;
    void AddSaveDataValueString(std::string_view name, std::string_view value, bool excludeEmpty) const;
    void AddSaveDataValueInt(std::string_view name, int32_t value) const;
    void AddSaveDataValueLong(std::string_view name, int64_t value) const;

    // The described members of an object, in their order: values as value elements, blocks in their own form. Lists, maps and
    // what is marked as excluded are left out.
    template <class T>
    void AddSaveDataFromObjectMembers(const T& object) const {
        AddMembers(&object, engine::TypeOf<T>());
    }

    void AddIntList(std::string_view name, const std::vector<int32_t>& list, std::string_view elementName) const;

    // write(XmlWriterNode, const T&) fills the element of each item. A list of pointers is written as the list of what they point
    // to.
    template <class T, class Write>
    void AddList(std::string_view name, const std::vector<T>& list, Write&& write) const {
        const XmlWriterNode container = AddContainer(name, "list", ItemName<T>());
        for (const T& item : list)
            write(container.AddChild(ItemName<T>()), item);
    }
    // Its items are objects, written member by member.
    template <class T>
    void AddSimpleList(std::string_view name, const std::vector<T>& list) const {
        AddList(name, list, [](XmlWriterNode node, const T& item) { node.AddSaveDataFromObjectMembers(item); });
    }

    // For any map with text as keys; write(XmlWriterNode, const Value&) fills the element of each entry.
    template <class Map, class Write>
    void AddDictionaryStringKey(std::string_view name, const Map& map, Write&& write) const {
        constexpr std::string_view itemName = ItemName<typename Map::mapped_type>();
        const XmlWriterNode container = AddContainer(name, "dictionary", itemName);
        for (const auto& [key, value] : map) {
            const XmlWriterNode entry = container.AddChild(itemName);
            entry.AddAttribute("id", key);
            write(entry, value);
        }
    }
    template <class Map>
    void AddSimpleDictionaryStringKey(std::string_view name, const Map& map) const {
        AddDictionaryStringKey(name, map,
                               [](XmlWriterNode node, const auto& value) { node.AddSaveDataFromObjectMembers(value); });
    }

    template <class Set>
    void AddUnorderedSetStringKey(std::string_view name, const Set& set) const {
        const XmlWriterNode container = AddContainer(name, "set", {});
        for (const auto& member : set)
            container.AddChild("item", member);
    }

private:
    friend class XmlDocWriter;
    XmlWriterNode(const XmlDocWriter& document, pugi::xml_node_struct* node) : m_document(&document), m_node(node) {}

    template <class T>
    static constexpr std::string_view ItemName() {
        if constexpr (requires { typename T::element_type; })
            return engine::NameOf<std::remove_const_t<typename T::element_type>>();
        else
            return engine::NameOf<T>();
    }
    XmlWriterNode AddContainer(std::string_view name, std::string_view shape, std::string_view valueType) const;
    void AddMembers(const void* object, const engine::Type& type) const;
    void AddMember(std::string_view name, const void* value, const engine::ValueType& type) const;

    const XmlDocWriter* m_document;
    pugi::xml_node_struct* m_node;
};

class XmlDocWriter {
public:
    // A cloud save lacks the members marked ExcludeFromCloudSave.
    explicit XmlDocWriter(std::string_view rootName, bool isCloudSave = false);
    ~XmlDocWriter();
    XmlDocWriter(const XmlDocWriter&) = delete;
    XmlDocWriter& operator=(const XmlDocWriter&) = delete;

    XmlWriterNode GetRoot() const;
    bool IsCloudSave() const { return m_isCloudSave; }
    // The document as UTF-8 text.
    std::string Save() const;

private:
    struct Document;
    std::unique_ptr<Document> m_document;
    bool m_isCloudSave;
};

} // namespace game
