/*
 * Tests how described structures are filled from JSON and written back. A Basket starts with
 * defaults that differ from the data, a JsonReader lays the parsed text over it, and the tests
 * compare the members the text names as well as those it leaves out. Mistakes go to the log with
 * file and line while the rest is still read. The last test is about text that can't be parsed at
 * all, where no reader is involved.
 */
#include "engine/data/JsonFields.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using engine::Json;
using testing::ElementsAre;

namespace {

enum class Fruit { None, Apple, Pear };

struct Basket {
    int m_count = 3;
    float m_weight = 1.5f;
    int64_t m_code = 0;
    std::string m_name = "basket";
    Fruit m_fruit = Fruit::None;
    std::vector<int> m_sizes{1, 2};
    std::map<std::string, int> m_prices;
    engine::Colour m_colour;
    engine::Vector3 m_place{0, 0, 0};
    std::vector<Basket> m_inner;
    std::optional<int> m_limit;
    // Not described as a field, so the data can't set it. A value other than 0 shows that Sum ran
    // after loading.
    int m_total = 0;
    void Sum() { m_total = int(m_sizes.size()); }
    static void Describe(engine::Describer<Basket>& type) {
        type.Field<&Basket::m_count>("m_count")
            .Field<&Basket::m_weight>("m_weight")
            .Field<&Basket::m_code>("m_code")
            .Field<&Basket::m_name>("m_name")
            .Field<&Basket::m_fruit>("m_fruit")
            .Field<&Basket::m_sizes>("m_sizes")
            .Field<&Basket::m_prices>("m_prices")
            .Field<&Basket::m_colour>("m_colour")
            .Field<&Basket::m_place>("m_place")
            .Field<&Basket::m_inner>("m_inner")
            .Field<&Basket::m_limit>("m_limit")
            .AfterLoad<&Basket::Sum>();
    }
};

} // namespace

// A specialization has to stand in a namespace that encloses its template, so the unnamed one is
// closed for it.
template <>
struct engine::EnumerationNames<Fruit> {
    static constexpr EnumerationValue values[] = {{"None", 0}, {"Apple", 1}, {"Pear", 2}};
};

namespace {

class JsonFields : public test::Game {
protected:
    Json Parse(std::string_view text) {
        Json json;
        std::string error;
        EXPECT_TRUE(Json::Parse(text, json, error)) << error;
        return json;
    }
};

TEST_F(JsonFields, OverwriteWhatTheDataNames) {
    Basket basket;
    engine::JsonReader reader("basket.json");
    // The code is 2^53 + 1, which a double can't hold, so it shows whether integers stay exact. A
    // Fruit comes once by name and once by number, a map once as a list of pairs and once as a
    // plain object. The unknown member is passed over, as this reader was not asked to report it.
    EXPECT_TRUE(reader.Read(Parse(R"({"m_weight": 2, "m_code": 9007199254740993, "m_fruit": "Pear", "m_sizes": [7], "unknown": {},
        "m_prices": {"m_kvps": [{"m_key": "a", "m_value": 5}]}, "m_colour": "#FF0000", "m_place": [1, 2, 3],
        "m_inner": [{"m_fruit": 1, "m_prices": {"b": 6}}], "m_limit": 4})"),
                            basket));
    EXPECT_EQ(basket.m_count, 3);
    EXPECT_EQ(basket.m_weight, 2);
    EXPECT_EQ(basket.m_code, 9007199254740993);
    EXPECT_EQ(basket.m_fruit, Fruit::Pear);
    EXPECT_THAT(basket.m_sizes, ElementsAre(7));
    EXPECT_EQ(basket.m_prices["a"], 5);
    EXPECT_EQ(basket.m_colour, (engine::Colour{1, 0, 0, 1}));
    EXPECT_EQ(basket.m_place, engine::Vector3(1, 2, 3));
    ASSERT_EQ(basket.m_inner.size(), 1u);
    EXPECT_EQ(basket.m_inner[0].m_fruit, Fruit::Apple);
    EXPECT_EQ(basket.m_inner[0].m_prices["b"], 6);
    // An element of a list starts with the defaults of its type and not blank.
    EXPECT_EQ(basket.m_inner[0].m_name, "basket");
    EXPECT_EQ(basket.m_limit, 4);
    EXPECT_EQ(basket.m_total, 1);

    Basket copy;
    // Basket has no comparison, so the round trip is judged by the text it gives.
    EXPECT_TRUE(reader.Read(Parse(engine::WriteJson(basket).Write(2)), copy));
    EXPECT_EQ(engine::WriteJson(copy).Write(), engine::WriteJson(basket).Write());
}

TEST_F(JsonFields, ReportWhatDoesNotFitAndGoOn) {
    Basket basket;
    basket.m_prices["a"] = 5;
    engine::JsonReader reader("basket.json", engine::JsonReader::Unknown::Reported);
    // Each member is on a line of its own, so the messages can be told apart by number. The prices
    // have one key and no value; the map then keeps its old entry.
    EXPECT_FALSE(reader.Read(Parse("{\"m_count\": \"many\",\n\"m_fruit\": \"Plum\",\n\"typo\": 1,\n\"m_code\": 5,\n"
                                   "\"m_prices\": {\"m_keys\": [\"b\"], \"m_values\": []}}"),
                             basket));
    EXPECT_EQ(basket.m_prices["a"], 5);
    EXPECT_EQ(basket.m_code, 5);
    EXPECT_EQ(basket.m_count, 3);
    EXPECT_THAT(TakeLog(),
                ElementsAre("error: basket.json:1: \"many\" is no Int32", "error: basket.json:2: \"Plum\" is no Fruit",
                            "error: basket.json:3: Basket has no member \"typo\"", testing::HasSubstr("basket.json:5")));
}

TEST_F(JsonFields, BadTextGivesTheLine) {
    Json json;
    std::string error;
    EXPECT_FALSE(Json::Parse("{\n\"a\": 1,\n\"b\": }", json, error));
    EXPECT_TRUE(error.starts_with("line 3:")) << error;
    EXPECT_FALSE(Json::Parse("", json, error));
    // Such depth has to be refused. A parser that calls itself for each bracket without a limit
    // could run out of stack.
    EXPECT_FALSE(Json::Parse(std::string(100000, '['), json, error));
}

} // namespace
