/*
 * Checks text from the written string to the pixels: parsing of tags, choice of fonts, line
 * breaking, shrinking, meshes and drawing. Most tests make a Text with a given rectangle and
 * style, then ask its layout or mesh for the outcome, while the parser tests use RichText
 * directly. Rectangles have their middle at 0, 0 and y points upwards, which the expected
 * positions rely on. The language and the localiser are shared by all texts, so the fixture sets
 * them back after each test.
 */
#include "engine/text/Text.h"

#include "engine/core/RectTransform.h"
#include "engine/data/JsonFields.h"
#include "engine/display/Batcher.h"
#include "engine/display/Sprite.h"
#include "engine/display/Window.h"
#include "engine/text/TextTypes.h"
#include "support/TestGame.h"

#include <filesystem>
#include <fstream>
#include <glm/ext/matrix_clip_space.hpp>
#include <gmock/gmock.h>

using engine::Asset;
using engine::CanvasMesh;
using engine::CharacterLook;
using engine::Colour;
using engine::Rect;
using engine::RichText;
using engine::Text;
using engine::TextAlign;
using engine::TextLayout;
using engine::TextStyle;
using engine::TextVerticalAlign;
using engine::TextWrap;
using engine::Vector2;
using testing::ElementsAre;

namespace {

// Pictures become a # so that expected results can be written as plain strings.
std::string ToUtf8(char32_t character) {
    if (character == RichText::kPicture)
        return "#";
    if (character < 0x80)
        return {char(character)};
    // The three-byte form, which fits U+0800 to U+FFFF. For example, U+4F60 gives E4 BD A0.
    // Expected strings that pass through here should keep to ASCII and that range.
    return {char(0xE0 | character >> 12), char(0x80 | (character >> 6 & 63)), char(0x80 | (character & 63))};
}

std::string Parse(std::string_view written) {
    RichText text;
    text.Parse(written, {});
    std::string result;
    for (const char32_t character : text.characters)
        result += ToUtf8(character);
    return result;
}

// Recovers the lines from the places of the characters: a new one starts where y drops by more
// than 1. An empty layout gives no lines.
std::vector<std::string> GetLines(const TextLayout& layout) {
    std::vector<std::string> lines;
    // Higher than any line in these tests, so the first character opens a line and back() below
    // has something to return.
    float y = 1e6f;
    for (size_t i = 0; i < layout.GetCharacterCount(); ++i) {
        const float next = layout.GetCharacterRect(i).y;
        if (next < y - 1)
            lines.emplace_back();
        y = next;
        lines.back() += ToUtf8(layout.GetText().characters[i]);
    }
    return lines;
}

class Texts : public test::Game {
protected:
    Texts() {
        engine::RegisterTextTypes();
        const auto picture = std::make_shared<engine::Sprite>();
        picture->size = {200, 100};
        picture->trim = {0, 0, 200, 100};
        coin = Asset<engine::Sprite>(picture, "coin");
    }
    // Both settings are static and would otherwise carry over into the next test; the localiser is
    // a function of the test that set it.
    ~Texts() override {
        Text::SetLocaliser(nullptr);
        engine::SetTextLanguage("en");
    }

    // Each call makes a scene object of its own, so texts from several calls can be compared side
    // by side. The object holds the Text, which is why a reference can be returned.
    static Text& Make(std::string_view written, Vector2 size = {600, 100}, std::string_view style = {}) {
        engine::SceneObject& object = engine::SceneObject::CreateWithRect("text");
        object.FindRect()->SetSizeDelta(size);
        Text& text = object.AddComponent<Text>();
        text.SetStyle(Asset<TextStyle>(style));
        text.SetText(written);
        return text;
    }
    // The limit is so wide that nothing wraps, which makes this the width of a single line.
    static float Width(std::string_view written) { return Make(written).GetPreferredSize(1e6f).x; }

    Asset<engine::Sprite> coin;
};

TEST_F(Texts, TagsAreTakenOutAndWhatIsNoneStays) {
    struct Case {
        const char* written;
        const char* shown;
    };
    // A closing tag without an opening one vanishes, but unknown names, values that can't be read
    // and a tag without its end stay as written. In the second case a written backslash and n
    // become a line break, while a doubled backslash leaves one backslash and the n.
    for (const Case& each : {
             Case{"<b>a</b><i>b</i><u>c</u><s>d</s>", "abcd"},
             Case{"a<br>b\\nc\\\\n", "a\nb\nc\\n"},
             Case{"<color=#FF0000>a</color><alpha=#80>b<size=120%>c</size><voffset=0.5em>d</voffset>", "abcd"},
             Case{"<sprite name=\"coin\"> 5 <sprite=0><sprite index=0>", "# 5 ##"},
             Case{"<noparse><b>a</b></noparse>b", "<b>a</b>b"},
             Case{"1 < 2 > 0 <PLAY> <unknown> </b>", "1 < 2 > 0 <PLAY> <unknown> "},
             Case{"<color=red>a <alpha=80> <size=big> <b", "<color=red>a <alpha=80> <size=big> <b"},
             Case{"", ""},
         })
        EXPECT_EQ(Parse(each.written), each.shown);
}

TEST_F(Texts, OverlappingTagsEachTakeBackTheirOwn) {
    RichText text;
    text.Parse("<b>a<color=#FF000080>b</b>c</color>d", {});
    // Characters don't hold their look themselves: lookOf gives for each character the index of
    // its entry in looks.
    const auto look = [&](size_t i) { return text.looks[text.lookOf[i]]; };
    EXPECT_TRUE(look(1).bold && look(1).hasColour);
    // Closing bold takes back bold alone, although the colour was opened later and is still open.
    EXPECT_TRUE(!look(2).bold && look(2).hasColour);
    // The last two digits of the colour are its alpha: hex 80 is 128, and 128 / 255 is about
    // 0.502.
    EXPECT_NEAR(look(2).colour.a, 0.5f, 0.01f);
    EXPECT_EQ(look(3), CharacterLook());
}

TEST_F(Texts, CapitalsFollowTheLanguage) {
    RichText text;
    text.Parse("<b>ß</b>", {.upperCase = true});
    // One written letter becomes two here, so the number of characters can differ from what was
    // written even without tags.
    EXPECT_THAT(text.characters, ElementsAre(U'S', U'S'));
    engine::SetTextLanguage("el");
    // The language has to be set before parsing, since that is when capitals are made. Parsing
    // again replaces the earlier characters instead of adding to them.
    text.Parse("έξι", {.upperCase = true});
    EXPECT_THAT(text.characters, ElementsAre(U'Ε', U'Ξ', U'Ι')); // Greek capitals carry no accents
}

TEST_F(Texts, CountersDoNotJitterAndLettersAreKerned) {
    // Digits are equally wide, so a running clock keeps its width from 11:11 to 48:30.
    EXPECT_EQ(Width("11:11"), Width("48:30"));
    // Both sides have three A and three V, but only the left one has them next to each other,
    // where kerning pulls them together.
    EXPECT_LT(Width("AVAVAV"), Width("AAA") + Width("VVV"));
    EXPECT_GT(Width("<b>wide</b>"), Width("wide"));
    EXPECT_NEAR(Width("<size=200%>wide</size>"), 2 * Width("wide"), 0.01f);
    // A picture grows with the size of the text around it, just as letters do.
    EXPECT_NEAR(Width("<sprite name=coin>"), 2 * Width("<size=50%><sprite name=coin></size>"), 0.01f);
    // An empty text asks for no height either, not even that of one line.
    EXPECT_EQ(Make("").GetPreferredSize(1e6f), Vector2(0, 0));
}

TEST_F(Texts, LinesBreakWhereTheLanguageAllowsIt) {
    struct Case {
        const char* text;
        float width;
        std::vector<std::string> lines;
    };
    // A space or line break stays at the end of the line it closes, so the expected lines put
    // together give the whole text. A word wider than the rectangle is cut between letters, and
    // the Chinese full stop can't begin a line, so the character before it moves down too.
    for (const Case& each : {
             Case{"one two three", 170, {"one two ", "three"}}, Case{"one\ntwo", 1000, {"one\n", "two"}},
             Case{"well-known", 140, {"well-", "known"}}, Case{"overlongword", 130, {"overlo", "ngwor", "d"}},
             Case{"你好吗。", 121, {"你好", "吗。"}},
             Case{"a <sprite name=coin>5", 130, {"a ", "#5"}},            // a price stays with its coin
             Case{"one two three four", 300, {"one two ", "three four"}}, // no word stands alone
         })
        EXPECT_EQ(GetLines(Make(each.text, {each.width, 400}).GetLayout()), each.lines) << each.text;
}

TEST_F(Texts, TheRoomThatATextAsksForIsEnough) {
    for (const char* written : {"Keep dancing", "Only 3 presents to go", "Η πρόοδός σου είναι ασφαλής", "欢迎来到舞厅！继续跳舞"})
        for (const float limit : {1e6f, 300.f, 170.f}) {
            // The size that was asked for becomes the rectangle of a second text, which must then
            // fit without shrinking and come out equally high. The limits cover one unbroken line
            // as well as wrapping.
            const Vector2 size = Make(written).GetPreferredSize(limit);
            Text& text = Make(written, size);
            EXPECT_LE(size.x, limit);
            EXPECT_EQ(text.GetLayout().GetScale(), 1);
            EXPECT_NEAR(text.GetLayout().GetBounds().height, size.y, 0.1f);
        }
}

TEST_F(Texts, LongButtonsShrinkFirstAndThenWrap) {
    // The width on one line at full size is the measure for the cases: each gives its rectangle as
    // a share of it.
    const Vector2 size = Make("Noch einmal spielen", {}, "Button").GetPreferredSize(1e6f);
    struct Case {
        float width;
        size_t lines;
        float scale;
    };
    // At 0.8 the text shrinks to 0.8 and keeps its line. At 0.7 it wraps instead and gets its full
    // size back, and at 0.4 it takes three lines and shrinks to 0.75 as well.
    for (const Case& each : {Case{1, 1, 1}, Case{0.8f, 1, 0.8f}, Case{0.7f, 2, 1}, Case{0.4f, 3, 0.75f}}) {
        const TextLayout& layout = Make("Noch einmal spielen", {size.x * each.width, 130}, "Button").GetLayout();
        EXPECT_EQ(layout.GetLineCount(), each.lines) << each.width;
        EXPECT_NEAR(layout.GetScale(), each.scale, 0.01f) << each.width;
    }
}

TEST_F(Texts, CapitalsStandInTheMiddle) {
    Text& text = Make("H", {600, 300}, "Title");
    const CanvasMesh& mesh = text.GetMesh();
    // Starting from the wrong ends lets the first vertex set both values.
    float low = 1e6f, high = -1e6f;
    for (const engine::CanvasVertex& vertex : mesh.GetVertices()) {
        low = std::min(low, vertex.position.y);
        high = std::max(high, vertex.position.y);
    }
    // An H has nothing below the baseline, so its vertices show where a capital stands: as far
    // below 0 as above it.
    EXPECT_NEAR(low, -high, 1.5f);

    text.SetAlign(TextAlign::Right);
    text.SetVerticalAlign(TextVerticalAlign::Bottom);
    // A rectangle of 600 x 300 around 0, 0 has its right edge at 300 and its lower edge at -150.
    EXPECT_NEAR(text.GetLayout().GetBounds().Right(), 300, 0.1f);
    EXPECT_NEAR(text.GetLayout().GetBounds().y, -150, 0.1f);
}

TEST_F(Texts, LettersAndTheirOutlinesReachTheScreen) {
    constexpr int kSize = 200;
    // Clearing, drawing and taking the picture need an open window; it stays hidden, and the
    // picture is taken before it closes.
    ASSERT_TRUE(engine::Window::Open({.width = kSize, .height = kSize, .isHidden = true}));
    // 200 units fall on 200 pixels, so widths in the text can be counted in pixels.
    const engine::Matrix4 view = glm::ortho(-100.f, 100.f, -100.f, 100.f); // the text's rectangle has its middle at 0, 0
    constexpr Colour kRed{1, 0, 0};
    engine::GraphicsDevice::Clear(&kRed, true);
    engine::Batcher batcher;
    engine::BatchItem item;
    batcher.Begin(view, {-100, -100, kSize, kSize});
    batcher.Add(item, Make("I", {200, 200}, "MovesLeft").GetMesh(), engine::Matrix4(1), Colour(), nullptr);
    batcher.Draw();
    engine::Window::Show();
    const engine::Picture picture = engine::Window::TakePicture();
    engine::Window::Close();

    // From the middle to the right: the letter, 9 pixels of outline, and what lies behind.
    std::string row;
    // Walks right from the middle of the picture, which lies inside the I. White counts as the
    // letter, little red with some blue as the outline, and pure red is the cleared background;
    // mixed pixels at the smoothed edges become a slash.
    for (int x = 100; x < 180; ++x) {
        const uint8_t* pixel = picture.At(x, 100);
        row += pixel[0] > 250 && pixel[2] > 250 ? 'L'
               : pixel[0] < 10 && pixel[2] > 50 ? 'o'
               : pixel[0] > 250 && pixel[2] < 5 ? '.'
                                                : '/';
    }
    EXPECT_THAT(row, testing::MatchesRegex("L+/?/?o+/?/?\\.+"));
    // Between 7 and 10 full outline pixels pass, as the smoothed edges may take some of the 9.
    EXPECT_NEAR(double(std::count(row.begin(), row.end(), 'o')), 8.5, 1.5);
}

TEST_F(Texts, WhatDoesNotFitEndsWithDots) {
    Text& text = Make("A long line that does not fit in there at all", {300, 50});
    // Without dots the text runs on past its rectangle of 50, so the limits below show what the
    // setting changes.
    EXPECT_GT(text.GetLayout().GetBounds().height, 100);
    text.SetEndsWithDots(true);
    const Rect bounds = text.GetLayout().GetBounds();
    EXPECT_LE(bounds.width, 300);
    EXPECT_LT(bounds.height, 60);
}

TEST_F(Texts, LinksAreFoundUnderThePointer) {
    Text& text = Make("Read the <link=\"https://example.com/terms\">terms</link> please");
    // Tags don't count: "Read the " takes the places 0 to 8, so 9 is the t of the link and 11 its
    // r. Place 2, used further down, is the a of "Read".
    const Rect link = text.GetLayout().GetCharacterRect(11);
    ASSERT_TRUE(text.FindLink(link.Centre()));
    EXPECT_EQ(*text.FindLink(link.Centre()), "https://example.com/terms");
    EXPECT_FALSE(text.FindLink(text.GetLayout().GetCharacterRect(2).Centre()));
    EXPECT_FALSE(text.FindLink(link.Centre() + Vector2(0, 100)));
}

TEST_F(Texts, HiddenCharactersKeepTheirRoom) {
    Text& text = Make("<b>Hello</b> <sprite=0>!");
    // Five letters, a space, one picture and the exclamation mark; the bold tags add nothing.
    EXPECT_EQ(text.GetCharacterCount(), 8);
    const size_t all = text.GetMesh().GetVertices().size();
    const Rect bounds = text.GetLayout().GetBounds();
    text.SetVisibleCharacters(3);
    // Each visible character is a quad of four vertices. Hiding takes quads out of the mesh but
    // leaves the layout alone, so a text that appears letter by letter doesn't move.
    EXPECT_EQ(text.GetMesh().GetVertices().size(), 3u * 4);
    EXPECT_EQ(text.GetLayout().GetBounds(), bounds);
    // A number beyond the last character shows them all.
    text.SetVisibleCharacters(99999);
    EXPECT_EQ(text.GetMesh().GetVertices().size(), all);
}

TEST_F(Texts, StrangeTextsDoNoHarm) {
    // A tag that is never closed, and a word of 3000 letters without a place to break.
    const std::string long_ = "<b>" + std::string(3000, 'x');
    // Broken UTF-8, scripts that run from right to left, joined and combining characters, and tags
    // with extreme or missing counterparts. The text with a zero inside needs its length of 5, or
    // the string would end before it began.
    for (const std::string& written :
         {std::string("\xFF\xC3 \xE4\xBD broken"), std::string("\0zero", 5), std::string("שלום עולם, مرحبا"),
          std::string("👩‍🎤 e\u0301\u0302\u0303 \u200B\uFEFF"), std::string("\n\n \n"),
          std::string("<size=0>a</size><size=1e9>b"), std::string("</size></color><sprite=99>"), long_})
        for (const Vector2 size : {Vector2(0, 0), Vector2(50, 20), Vector2(-10, 300), Vector2(1e6f, 1e6f)}) {
            Text& text = Make(written, size, "Title");
            // Dots are on for the widths 50 and 1e6 and off for 0 and -10, so both ways of laying
            // out are run.
            text.SetEndsWithDots(size.x > 0);
            for (const engine::CanvasVertex& vertex : text.GetMesh().GetVertices())
                ASSERT_TRUE(std::isfinite(vertex.position.x) && std::isfinite(vertex.position.y)) << written;
            // The count itself is allowed as an index, so an empty text is still asked for place
            // 0. Steps of 97 make 31 calls for the 3000 letters.
            for (size_t i = 0; i <= text.GetLayout().GetCharacterCount(); i += 97)
                text.GetLayout().GetCharacterRect(i);
            text.FindLink({0, 0});
        }
}

// Puts all four corners of each quad on its pivot. Letters shrink to points, so the test can read
// the pivots straight from the vertices.
void PutOnTheBaseline(CanvasMesh& mesh, std::span<const engine::TextMesh::Quad> quads) {
    for (const engine::TextMesh::Quad& quad : quads)
        for (uint32_t i = 0; i < 4; ++i)
            mesh.EditVertices()[quad.firstVertex + i].position = engine::Vector3(quad.pivot, 0);
}

TEST_F(Texts, WhoBendsATextIsAskedWheneverItChanges) {
    Text& text = Make("", {400, 100}, "Title");
    text.SetMeshChange(engine::Bind<&PutOnTheBaseline>());
    // The change is set while the text is still empty. That it also shows on the second text
    // proves that it is applied anew after SetText, not just once.
    for (const char* written : {"H", "HH"}) {
        text.SetText(written);
        const float baseline = text.GetMesh().GetVertices().front().position.y;
        EXPECT_EQ(text.GetMesh().GetVertices().back().position.y, baseline);
        // Capitals are centred on 0, so the baseline lies half their height lower: at size 100
        // that would be 36.5 below.
        EXPECT_NEAR(baseline, -0.73f / 2 * text.GetSize(), 1);
        // The pivot lies under the middle of its letter. The length in bytes serves as a count of
        // characters because the texts are ASCII.
        EXPECT_EQ(text.GetMesh().GetVertices().back().position.x,
                  text.GetLayout().GetCharacterRect(text.GetText().size() - 1).Centre().x);
    }
}

TEST_F(Texts, TermsAreLocalisedAgainWithTheLanguage) {
    Text::SetLocaliser([](const Text&, std::string_view written) -> std::string {
        return written == "<PLAY>" ? engine::GetTextLanguage() == "el" ? "Παίξε" : "Play" : std::string(written);
    });
    Text& text = Make("<PLAY>");
    EXPECT_EQ(text.GetShownText(), "Play");
    EXPECT_EQ(text.GetText(), "<PLAY>");
    // A text that already exists takes up the new language without another SetText, since it keeps
    // the written term beside the shown one.
    Text::SetLanguage("el");
    EXPECT_EQ(text.GetShownText(), "Παίξε");
    text.SetRichText(false); // a player may call himself that
    text.SetText("<PLAY>\\n");
    // With rich text off, neither the localiser nor the escape for a line break applies: six
    // characters for the term, then a backslash and an n.
    EXPECT_EQ(text.GetShownText(), "<PLAY>\\n");
    EXPECT_EQ(text.GetCharacterCount(), 8);
}

TEST_F(Texts, DataMaySetSingleValuesApartFromTheStyle) {
    engine::Json json;
    std::string error;
    ASSERT_TRUE(engine::Json::Parse(R"({"size": 60, "colour": "#43213C", "style": "Title", "text": "Hello"})", json, error));
    Text& text = Make("");
    engine::JsonReader("scene.json").Read(json, text);
    // The style follows size and colour in the JSON and still doesn't override them. No outline is
    // given there, so the 12 comes from the style.
    EXPECT_EQ(text.GetSize(), 60);
    EXPECT_EQ(text.GetColour(), Colour::FromRgb(0x43213C));
    EXPECT_EQ(text.GetOutline(), 12);
}

TEST_F(Texts, EachScriptComesFromTheFirstFontThatHasIt) {
    const engine::Font& font = engine::Font::GetDefault();
    const engine::FontFace* latin = font.FindFace('a');
    ASSERT_TRUE(latin);
    // Faces are compared by address: another pointer means that another font file serves the
    // character.
    EXPECT_NE(font.FindFace(U'α'), latin);
    EXPECT_NE(font.FindFace(U'舞'), latin);
    EXPECT_EQ(font.FindFace(0x10FFFD), latin); // nobody has it: its sign for missing glyphs
}

TEST_F(Texts, AMissingOrBrokenFontFileLeavesItsPlaceToTheNext) {
    // The number makes new file names when the test is repeated in one process; with the old ones
    // the messages expected below would be missing.
    static int s_count = 0; // a font file is opened once, and told of once
    const std::string missing = "no-such-font" + std::to_string(++s_count) + ".ttf";
    const std::filesystem::path broken =
        std::filesystem::temp_directory_path() / ("broken-font" + std::to_string(s_count) + ".woff");
    // The stream is a temporary, so the file is written and closed at the end of this line, before
    // the font opens it.
    std::ofstream(broken) << "wOFF, but not for long";
    const engine::Font font({missing, broken.string(), "opentype/noto/NotoSansCJK-Bold.ttc"}, "");
    // The third file serves both letters. Two searches still leave a single message for each bad
    // file, in the order of the list.
    EXPECT_TRUE(font.FindFace('a'));
    EXPECT_TRUE(font.FindFace('b'));
    EXPECT_THAT(TakeLog(), ElementsAre("error: No font file \"" + missing + "\"",
                                       "error: The font file \"" + broken.string() + "\" is broken"));

    Text& text = Make("Hello");
    // A font without any usable file gives an empty mesh instead of failing.
    const auto none = std::make_shared<engine::Font>(std::vector<std::string>{missing}, "");
    text.SetFont(Asset<engine::Font>(none));
    EXPECT_TRUE(text.GetMesh().GetVertices().empty());
}

} // namespace
