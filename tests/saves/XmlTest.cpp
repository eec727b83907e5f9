/*
 * Checks the XML form of saved data in both directions: what the writer produces, character by
 * character, and what the reader accepts, refuses or replaces by a default. The sample types
 * describe their fields once, and that description drives both writing and reading. Containers go
 * through calls of their own, while a whole object goes through its described members. The reader
 * keeps going after a problem and remembers it, so a call may return true for a document that is
 * no longer valid.
 */
#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>
#include <map>
#include <set>

using game::XmlDocReader;
using game::XmlDocWriter;
using game::XmlReaderNode;
using game::XmlWriterNode;
using testing::ElementsAre;
using testing::Pair;

namespace {

enum class Flavour { Plain, Sweet };

// The described order is the order of the elements in the file: coins, then diamonds.
struct Price {
    int64_t coins = 0;
    int64_t diamonds = 0;
    static void Describe(engine::Describer<Price>& type) {
        type.Field<&Price::coins>("coins").Field<&Price::diamonds>("diamonds");
    }
};

// A block with a form of its own.
class Choices final : public game::IXmlUtilSerialisable {
public:
    // The map is sorted, so the children come out in the order of their ids, whatever order they
    // were added in.
    void SerialiseXml(XmlWriterNode node) const override {
        for (const auto& [id, value] : m_values) {
            const XmlWriterNode child = node.AddChild("choice");
            child.AddAttribute("id", id);
            child.AddAttribute("val", value);
        }
    }
    // Adds to the values that are there and replaces those with the same id; it doesn't clear the
    // map first. The name of a child isn't looked at, and a child without "val" gives an empty
    // string.
    void DeserialiseXml(XmlReaderNode node) override {
        for (const XmlReaderNode child : node)
            m_values[child.GetAttributeString("id")] = child.GetAttributeString("val");
    }
    std::map<std::string, std::string> m_values;
};

struct Recipe {
    std::string name;
    static void Describe(engine::Describer<Recipe>& type) { type.Field<&Recipe::name>("name"); }
};

// The defaults matter: the reading test tells a refused value from an accepted one by whether the
// default is still there. Change one and the expected texts below change with it.
struct Cake : Recipe {
    int32_t m_layers = 1;
    int64_t m_baked = 0;
    float m_weight = 0.5f;
    bool m_glazed = false;
    std::string m_note = "fresh";
    Flavour m_flavour = Flavour::Plain;
    engine::Vector3 m_size{0, 0, 0};
    Choices m_choices;
    // Null until somebody fills it; reading an "Extra" element has to create the object first.
    std::unique_ptr<Choices> m_extra;
    std::vector<int> m_list{1};
    int32_t m_secret = 0;
    int32_t m_local = 0;
    int32_t GetDouble() const { return m_layers * 2; }
    // Whole-number division: 6 gives 3 layers, and 7 would give 3 as well.
    void SetDouble(int32_t value) { m_layers = value / 2; }
    // The base comes first here, yet its "name" is written last, after the property. The two marks
    // keep a member out of saves: one out of both forms, the other just out of the cloud form.
    static void Describe(engine::Describer<Cake>& type) {
        type.Base<Recipe>()
            .Field<&Cake::m_layers>("m_layers")
            .Field<&Cake::m_baked>("m_baked")
            .Field<&Cake::m_weight>("m_weight")
            .Field<&Cake::m_glazed>("m_glazed")
            .Field<&Cake::m_note>("m_note")
            .Field<&Cake::m_flavour>("m_flavour")
            .Field<&Cake::m_size>("m_size")
            .Field<&Cake::m_choices>("Choices")
            .Field<&Cake::m_extra>("Extra")
            .Field<&Cake::m_list>("m_list")
            .Field<&Cake::m_secret>("m_secret", engine::Marks::ExcludeFromSave)
            .Field<&Cake::m_local>("m_local", engine::Marks::ExcludeFromCloudSave)
            .Property<&Cake::GetDouble, &Cake::SetDouble>("Double");
    }
};

} // namespace

// A specialisation has to stand in a namespace that encloses the template, hence the break in the
// unnamed namespace. The numbers have to match the enumerators, Plain 0 and Sweet 1.
template <>
struct engine::EnumerationNames<Flavour> {
    static constexpr EnumerationValue values[] = {{"Plain", 0}, {"Sweet", 1}};
};

namespace {

class Xml : public test::Game {};

// Written by Python's xml.etree with ET.indent.
constexpr std::string_view kDocument = R"(<Save>
  <Sizes type="list" valueType="Int32">
    <Int32>
      <S type="int">7</S>
    </Int32>
    <Int32>
      <S type="int">-2</S>
    </Int32>
  </Sizes>
  <Prices type="dictionary" keyType="string" valueType="Price">
    <Price id="a &quot;b&quot; &lt;&amp;">
      <coins type="long">9007199254740993</coins>
      <diamonds type="long">0</diamonds>
    </Price>
  </Prices>
  <Seen type="set" keyType="string">
    <item>é &lt;&amp;&gt; "q"</item>
    <item>b</item>
  </Seen>
  <Empty type="list" valueType="Price" />
  <Name type="string">  Zoë</Name>
</Save>)";

// Writes the containers and compares the result with the document above, then reads that document
// back into empty containers. The price 9007199254740993 is 2^53 + 1, which a double can't hold,
// so a detour through floating point would show up as ...992.
TEST_F(Xml, ContainersKeepTheirShapeBothWays) {
    const std::vector<int32_t> sizes{7, -2};
    const std::map<std::string, Price> prices{{"a \"b\" <&", {9007199254740993, 0}}};
    XmlDocWriter writer("Save");
    const XmlWriterNode root = writer.GetRoot();
    root.AddIntList("Sizes", sizes, "S");
    root.AddSimpleDictionaryStringKey("Prices", prices);
    root.AddUnorderedSetStringKey("Seen", std::vector<std::string>{"é <&> \"q\"", "b"});
    root.AddSimpleList("Empty", std::vector<Price>());
    root.AddSaveDataValueString("Name", "  Zoë", true);
    // An empty string leaves no element at all, which is why the document has no trace of it.
    root.AddSaveDataValueString("Left out", "", true);
    // The writer ends the text with a line break, and the raw string above has none.
    EXPECT_EQ(writer.Save(), std::string(kDocument) + "\n");

    const XmlDocReader reader{std::string(kDocument)};
    const XmlReaderNode read = reader.GetRoot();
    std::vector<int32_t> readSizes;
    std::map<std::string, Price> readPrices;
    std::set<std::string> seen;
    EXPECT_TRUE(read.GetFirstChild("Sizes").ReadIntList(readSizes, "S"));
    EXPECT_TRUE(read.GetFirstChild("Prices").ReadSimpleDictionaryStringKey(readPrices));
    EXPECT_TRUE(read.GetFirstChild("Seen").ReadUnorderedSetStringKey(seen));
    // A dictionary isn't a list, and a child that isn't there is nothing at all. Both calls return
    // false and must leave the numbers read earlier alone, which the comparison with sizes then
    // confirms.
    EXPECT_FALSE(read.GetFirstChild("Prices").ReadIntList(readSizes, "S"));
    EXPECT_FALSE(read.GetFirstChild("Unknown").ReadIntList(readSizes, "S"));
    EXPECT_EQ(readSizes, sizes);
    EXPECT_EQ(readPrices.at("a \"b\" <&").coins, 9007199254740993);
    // The set sorts by bytes: "b" comes before "é", whose first byte in UTF-8 is above the ASCII
    // range.
    EXPECT_THAT(seen, ElementsAre("b", "é <&> \"q\""));
    EXPECT_EQ(read.GetFirstChild("Name").GetSaveDataValueString(), "  Zoë");
    // Text that is no number reads as 0 here and doesn't make the document invalid.
    EXPECT_EQ(read.GetFirstChild("Name").GetSaveDataValueInt(), 0);
    EXPECT_TRUE(reader.IsValid());
}

TEST_F(Xml, MembersKeepOrderFormAndMarks) {
    Cake cake;
    cake.name = "Opera";
    cake.m_baked = 1700000000;
    // An empty string member is left out, so the expected text has no m_note; m_list doesn't
    // appear there either.
    cake.m_note.clear();
    cake.m_flavour = Flavour::Sweet;
    // Covers the two exponent forms. Numbers keep seven significant digits, so 12345678 becomes
    // 1.234568E+07, and 0.00001 becomes 1E-05.
    cake.m_size = {1, 0.00001f, 12345678};
    cake.m_extra = std::make_unique<Choices>();
    cake.m_extra->m_values["x"] = "y";
    cake.m_secret = cake.m_local = 5;
    constexpr std::string_view members = R"(<Cake>
  <m_layers type="int">1</m_layers>
  <m_baked type="long">1700000000</m_baked>
  <m_weight type="float">0.5</m_weight>
  <m_glazed type="bool">False</m_glazed>
  <m_flavour type="Flavour">Sweet</m_flavour>
  <m_size type="vector">1,1E-05,1.234568E+07</m_size>
  <Choices />
  <Extra>
    <choice id="x" val="y" />
  </Extra>
)";
    constexpr std::string_view rest = R"(  <Double type="int">2</Double>
  <name type="string">Opera</name>
</Cake>
)";
    // The same object is written for the local save and for the cloud; the line for m_local is the
    // sole difference. It stands between Extra and Double because that is its place in the
    // description. m_secret, also 5, is in neither.
    for (const bool isCloudSave : {false, true}) {
        XmlDocWriter writer("Cake", isCloudSave);
        writer.GetRoot().AddSaveDataFromObjectMembers(cake);
        const std::string local = isCloudSave ? "" : "  <m_local type=\"int\">5</m_local>\n";
        EXPECT_EQ(writer.Save(), std::string(members) + local + std::string(rest));
    }
}

TEST_F(Xml, OnlyWhatFitsIsRead) {
    Cake cake;
    const Choices* choices = &cake.m_choices;
    // The elements follow no particular order and include one, Later, that the type doesn't have.
    // Neither that nor a refused value makes the document invalid.
    const XmlDocReader reader(R"(<Any>
        <name type="string">Opera</name> <m_baked type="int">5</m_baked> <m_weight type="float"> 1.5E-07 </m_weight>
        <m_glazed type="bool">TRUE</m_glazed> <m_note type="string"></m_note> <m_flavour type="Flavour">Sour</m_flavour>
        <m_size type="vector">1,2,3,4</m_size> <m_secret type="int">9</m_secret> <m_local type="int">+8</m_local> <Later><a/></Later>
        <Choices><choice id="a" val="b"/></Choices> <Extra><choice id="c"/></Extra> <Double type="int">6</Double>
        <m_list type="list"><Int32/></m_list></Any>)");
    reader.GetRoot().SetObjectMembersFromSaveData(cake);
    EXPECT_TRUE(reader.IsValid());
    EXPECT_EQ(cake.name, "Opera");
    // The member is a long and the element says int, so the 5 is refused and the default stays.
    EXPECT_EQ(cake.m_baked, 0);
    // Spaces around a number are ignored, and so is the case of TRUE in the next check.
    EXPECT_EQ(cake.m_weight, 1.5e-07f);
    EXPECT_TRUE(cake.m_glazed);
    // An empty element doesn't clear the string, which fits the writer: it leaves empty strings
    // out.
    EXPECT_EQ(cake.m_note, "fresh");
    EXPECT_EQ(cake.m_flavour, Flavour::Plain);
    // The fourth number is dropped; the first three still count.
    EXPECT_EQ(cake.m_size, engine::Vector3(1, 2, 3));
    EXPECT_EQ(cake.m_secret, 0);
    EXPECT_EQ(cake.m_local, 8);
    // No m_layers element is in the text. The 3 comes from Double, whose setter halves the 6.
    EXPECT_EQ(cake.m_layers, 3);
    EXPECT_EQ(choices, &cake.m_choices);
    EXPECT_THAT(cake.m_choices.m_values, ElementsAre(Pair("a", "b")));
    ASSERT_TRUE(cake.m_extra);
    EXPECT_THAT(cake.m_extra->m_values, ElementsAre(Pair("c", "")));
}

TEST_F(Xml, LevelFilesOfOtherTools) {
    // The document type and its entity have to be passed over without being resolved: "&file;"
    // comes out as plain text at the end. Comments must not turn up as rows either.
    const XmlDocReader reader(R"(<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE Layout [<!ENTITY file SYSTEM "file:///etc/passwd">]>
<!-- drawn by hand -->
<Layout BaseMoves="20" Seed="abc" Hard="FALSE" Odd="no" Scale=" 1.5 " Flavour="sweet" Wrong="sour">
  <Rows><string>  1 ?</string><!-- a wall --><string>&file;</string></Rows>
</Layout>)");
    const XmlReaderNode root = reader.GetRoot();
    EXPECT_EQ(root.GetName(), "Layout");
    EXPECT_EQ(root.GetAttributeInt("BaseMoves", -1), 20);
    // "abc" is no number and "no" is no truth value, so both calls give the default that the
    // caller passed. The case of a truth value or an enumerator name doesn't matter: "FALSE" and
    // "sweet" are understood.
    EXPECT_EQ(root.GetAttributeLong("Seed", -1), -1);
    EXPECT_FALSE(root.GetAttributeBool("Hard", true));
    EXPECT_TRUE(root.GetAttributeBool("Odd", true));
    EXPECT_EQ(root.GetAttributeFloat("Scale", 0), 1.5f);
    EXPECT_EQ(root.GetAttributeEnum("Flavour", Flavour::Plain), Flavour::Sweet);
    EXPECT_EQ(root.GetAttributeEnum("Missing", Flavour::Sweet), Flavour::Sweet);
    EXPECT_EQ(root.GetAttributeEnum("Wrong", Flavour::Sweet), Flavour::Sweet);
    // One message for the unknown name "sour", and none for the attribute that is missing, though
    // both fall back to the default.
    EXPECT_THAT(TakeLog(), ElementsAre("error: Failed to convert sour to enum Flavour returning default"));
    std::vector<std::string> rows;
    for (const XmlReaderNode row : root.GetFirstChild("Rows"))
        rows.push_back(row.GetValue());
    EXPECT_THAT(rows, ElementsAre("  1 ?", "&file;"));
}

TEST_F(Xml, BadDocuments) {
    for (const std::string_view text : {"", "no markup", "<a><b></a>", "<a", "\x1f\x8b\x08"}) {
        const XmlDocReader reader{std::string(text)};
        EXPECT_FALSE(reader.IsValid()) << text;
        // A caller may go on from the root of a document that couldn't be parsed; the nodes it
        // gets are invalid.
        EXPECT_FALSE(reader.GetRoot().FirstChild().IsValid()) << text;
    }
    // The value name P differs from the type's name Price, and the element is still read. The
    // problem names the second "x"; the empty key isn't what is reported.
    const XmlDocReader twice(R"(<a type="dictionary" keyType="string" valueType="P"><P id=""/><P id="x"/><P id="x"/></a>)");
    std::map<std::string, Price> prices;
    EXPECT_TRUE(twice.GetRoot().ReadSimpleDictionaryStringKey(prices));
    EXPECT_FALSE(twice.IsValid());
    EXPECT_EQ(twice.GetProblem(), "P: the key \"x\" comes twice");
    // The list itself has the right shape, so the call returns true. The item lacks its "n" child,
    // and that makes the document invalid.
    const XmlDocReader noNumber(R"(<a type="list" valueType="Int32"><Int32/></a>)");
    std::vector<int32_t> numbers;
    EXPECT_TRUE(noNumber.GetRoot().ReadIntList(numbers, "n"));
    EXPECT_FALSE(noNumber.IsValid());
}

} // namespace
