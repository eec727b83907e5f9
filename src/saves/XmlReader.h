// Saved data and level files on their way in: a parsed document, and cursors that walk over its elements.
//
//     const XmlDocReader document(std::move(text));
//     for (XmlReaderNode row : document.GetRoot().GetFirstChild("Rows"))
//         rows.push_back(row.GetValue());
#pragma once
#include "framework/ParseEnum.h"
#include "saves/IXmlUtilSerialisable.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace pugi {
struct xml_node_struct;
}

namespace game {

class XmlDocReader;

// A copyable cursor on one element, or on none: that reads as empty. It must not outlive its document.
class XmlReaderNode {
public:
    XmlReaderNode() = default;

    bool IsValid() const { return m_node; }
    std::string_view GetName() const;

    // The first child, when it is an element; then the ones after it. A range-for does the same.
    XmlReaderNode FirstChild() const;
    XmlReaderNode NextSibling() const;
    XmlReaderNode GetFirstChild(std::string_view name) const;

    // The text of an element that starts with text, else empty.
    std::string GetValue() const;

    // The content of a value element of that type, else empty or 0.
    std::string GetSaveDataValueString() const;
    int32_t GetSaveDataValueInt() const;
    int64_t GetSaveDataValueLong() const;

    // An attribute; the default when it is missing or does not parse.
    std::string GetAttributeString(std::string_view name, std::string_view otherwise = {}) const;
    int32_t GetAttributeInt(std::string_view name, int32_t otherwise) const;
    int64_t GetAttributeLong(std::string_view name, int64_t otherwise) const;
    float GetAttributeFloat(std::string_view name, float otherwise) const;
    bool GetAttributeBool(std::string_view name, bool otherwise) const;
    template <class E>
    E GetAttributeEnum(std::string_view name, E otherwise) const {
        return HasAttribute(name) ? ParseEnumWithDefault(GetAttributeString(name), otherwise) : otherwise;
    }
    bool HasAttribute(std::string_view name) const;

    // Fills the described members that the element's children name; the others keep their values, and blocks are filled in place.
    template <class T>
    void SetObjectMembersFromSaveData(T& object) const {
        SetMembers(&object, engine::TypeOf<T>());
    }
    // The same for one member, named by this element. False when the object has no such member or the value does not fit it.
    template <class T>
    bool SetObjectMemberFromSaveData(T& object) const {
        return SetMember(&object, engine::TypeOf<T>());
    }

    // The containers below add to what is there already. False, and nothing read, for an element of another shape.
    bool ReadIntList(std::vector<int32_t>& list, std::string_view elementName) const;

    // bool read(XmlReaderNode, T&) fills a new item; false leaves it out.
    template <class T, class Read>
    bool ReadList(std::vector<T>& list, Read&& read) const {
        return ReadItems("list", [&](XmlReaderNode node) {
            if (T item{}; read(node, item))
                list.push_back(std::move(item));
        });
    }
    template <class T>
    bool ReadSimpleList(std::vector<T>& list) const {
        return ReadList(list, [](XmlReaderNode node, T& item) {
            node.SetObjectMembersFromSaveData(item);
            return true;
        });
    }

    // For any map with text as keys. A key that comes twice makes the document malformed.
    template <class Map, class Read>
    bool ReadDictionaryStringKey(Map& map, Read&& read) const {
        return ReadItems("dictionary", [&](XmlReaderNode node) {
            const std::string key = node.GetAttributeString("id");
            typename Map::mapped_type value{};
            if (!key.empty() && read(node, value) && !map.emplace(key, std::move(value)).second)
                node.MarkMalformed("the key \"" + key + "\" comes twice");
        });
    }
    template <class Map>
    bool ReadSimpleDictionaryStringKey(Map& map) const {
        return ReadDictionaryStringKey(map, [](XmlReaderNode node, auto& value) {
            node.SetObjectMembersFromSaveData(value);
            return true;
        });
    }

    template <class Set>
    bool ReadUnorderedSetStringKey(Set& set) const {
        return ReadItems("set", [&](XmlReaderNode node) {
            if (std::string member = node.GetValue(); !member.empty())
                set.insert(std::move(member));
        });
    }

    // For what no version of the game writes: the whole document then counts as unreadable.
    void MarkMalformed(std::string_view problem) const;

    class Iterator;
    Iterator begin() const;
    Iterator end() const;

private:
    friend class XmlDocReader;
    XmlReaderNode(const XmlDocReader* document, pugi::xml_node_struct* node) : m_document(document), m_node(node) {}

    bool IsContainer(std::string_view shape) const;
    template <class Visit>
    bool ReadItems(std::string_view shape, Visit&& visit) const;
    std::string_view FindAttribute(std::string_view name) const;
    std::string_view GetText() const;
    void SetMembers(void* object, const engine::Type& type) const;
    bool SetMember(void* object, const engine::Type& type) const;
    bool SetValue(void* value, const engine::ValueType& type) const;

    const XmlDocReader* m_document = nullptr;
    pugi::xml_node_struct* m_node = nullptr;
};

class XmlReaderNode::Iterator {
public:
    explicit Iterator(XmlReaderNode node) : m_node(node) {}
    XmlReaderNode operator*() const { return m_node; }
    Iterator& operator++() {
        m_node = m_node.NextSibling();
        return *this;
    }
    bool operator==(const Iterator& other) const { return m_node.m_node == other.m_node.m_node; }

private:
    XmlReaderNode m_node;
};
inline XmlReaderNode::Iterator XmlReaderNode::begin() const {
    return Iterator(FirstChild());
}
inline XmlReaderNode::Iterator XmlReaderNode::end() const {
    return Iterator(XmlReaderNode());
}

template <class Visit>
bool XmlReaderNode::ReadItems(std::string_view shape, Visit&& visit) const {
    if (!IsContainer(shape))
        return false;
    const std::string itemName = shape == "set" ? "item" : GetAttributeString("valueType");
    for (const XmlReaderNode child : *this)
        if (child.GetName() == itemName)
            visit(child);
    return true;
}

class XmlDocReader {
public:
    static constexpr size_t kLongestText = 64 << 20; // unless the caller knows better

    // Comments, processing instructions, document types and text of white space only are dropped; entities of a document's own
    // are not known, and nothing is fetched.
    explicit XmlDocReader(std::string text, size_t longestText = kLongestText);
    ~XmlDocReader();
    XmlDocReader(const XmlDocReader&) = delete;
    XmlDocReader& operator=(const XmlDocReader&) = delete;

    // False for text that is no XML or too long, and once reading found something malformed.
    bool IsValid() const { return m_problem.empty(); }
    const std::string& GetProblem() const { return m_problem; }
    // The first element, whatever its name.
    XmlReaderNode GetRoot() const;

private:
    friend class XmlReaderNode;
    struct Document;
    std::unique_ptr<Document> m_document;
    mutable std::string m_problem; // a cursor may find it later
};

} // namespace game
