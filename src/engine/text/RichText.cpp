/*
 * Turns a text with tags into a list of characters, each with an index into a list of looks, and
 * collects the links and sprites that looks refer to. The Parser goes through the text once: tags
 * change m_look, and a character gets the look of that moment. Opening tags remember the look
 * before them, so that closing ones can bring back their part of it. What can't be read as a tag
 * or an escape is shown as it was written. The language, one for the whole program, decides on
 * capital letters and on how an ellipsis is shown.
 */
#include "engine/text/RichText.h"

#include "engine/core/ReadNumber.h"
#include "engine/data/JsonFields.h"
#include "engine/display/Sprite.h"
#include "engine/text/TextStyle.h"

#include <charconv>
#include <optional>
#include <unicode/locid.h>
#include <unicode/unistr.h>
#include <utility>

namespace engine {

namespace {

std::string& Language() {
    static auto* language = new std::string("en");
    return *language;
}

enum class Tag { Bold, Italic, Underline, Strike, Colour, Alpha, Size, Raise, Link, Sprite, Literal, NewLine };

std::optional<Tag> FindTag(std::string_view name) {
    static constexpr std::pair<std::string_view, Tag> kTags[] = {
        {"b", Tag::Bold},       {"i", Tag::Italic},      {"u", Tag::Underline},     {"s", Tag::Strike},
        {"color", Tag::Colour}, {"alpha", Tag::Alpha},   {"size", Tag::Size},       {"voffset", Tag::Raise},
        {"link", Tag::Link},    {"sprite", Tag::Sprite}, {"noparse", Tag::Literal}, {"br", Tag::NewLine},
    };
    // Names have to match exactly, so "<B>" is plain text.
    for (const auto& [each, tag] : kTags)
        if (each == name)
            return tag;
    return std::nullopt;
}

std::optional<uint32_t> ReadHex(std::string_view digits) {
    uint32_t value = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
    // All of it must be digits: "8g" would stop at the "g" and is refused, as is an empty text.
    if (error != std::errc() || end != digits.data() + digits.size())
        return std::nullopt;
    return value;
}

struct Length {
    float value;
    std::string_view unit; // "", "px", "em" or "%"
    bool isRelative;       // written with a sign
};
std::optional<Length> ReadLength(std::string_view text) {
    // The plus is taken off here, while a minus stays with the number. "+20px" gives 20, "px" and
    // true; what is left behind the number must be a known unit.
    const bool hasSign = text.starts_with('+') || text.starts_with('-');
    if (text.starts_with('+'))
        text.remove_prefix(1);
    const std::optional<float> value = TakeNumber<float>(text);
    if (!value || !std::isfinite(*value) || !(text.empty() || text == "px" || text == "em" || text == "%"))
        return std::nullopt;
    return Length{*value, text, hasSign};
}

class Parser {
public:
    Parser(RichText& result, const RichText::Options& options) : m_result(result), m_options(options), m_look(options.look) {}

    void Run(std::string_view text) {
        while (!text.empty()) {
            // Both readers return how much they used, and 0 for something that is only text.
            size_t length = text[0] == '<' ? ReadTag(text) : text[0] == '\\' ? ReadEscape(text) : 0;
            if (length == 0) {
                // The search starts behind the first character, so a "<" that begins no tag goes
                // out as text and the loop always moves on. "<3 you<b>" gives the text "<3 you"
                // and then the tag.
                length = std::min(text.find_first_of("<\\", 1), text.size());
                AddText(text.substr(0, length));
            }
            text.remove_prefix(length);
        }
    }

private:
    struct OpenTag {
        Tag tag;
        CharacterLook before;
    };

    // The length of the tag at the start of the text, 0 when there is none.
    size_t ReadTag(std::string_view text) {
        // Another "<" before the ">" means that this one began no tag.
        const size_t end = text.find_first_of("<>", 1);
        if (!m_options.readsTags || end == std::string_view::npos || text[end] != '>')
            return 0;
        std::string_view inside = text.substr(1, end - 1);
        const bool closes = inside.starts_with('/');
        if (closes)
            inside.remove_prefix(1);
        // In "<size=50%>" the name ends at 4, Open gets "=50%", and the tag is 10 bytes long.
        const size_t nameEnd = std::min(inside.find_first_of("= "), inside.size());
        const std::optional<Tag> tag = FindTag(inside.substr(0, nameEnd));
        // Inside a literal part only its own closing tag counts; all others are shown.
        if (!tag || (m_isLiteral && !(closes && tag == Tag::Literal)))
            return 0;
        const bool isGood = closes ? Close(*tag) : Open(*tag, inside.substr(nameEnd));
        return isGood ? end + 1 : 0;
    }

    // Arguments come as "=value" or " name=value", quoted or not.
    static std::string_view GetValue(std::string_view arguments) {
        const size_t equals = arguments.find('=');
        if (equals == std::string_view::npos)
            return {};
        arguments.remove_prefix(equals + 1);
        // From ="a b" this takes the three characters between the quotes. Without a second quote
        // the count becomes huge and substr cuts it to the rest.
        if (arguments.starts_with('"'))
            return arguments.substr(1, arguments.find('"', 1) - 1);
        return arguments.substr(0, arguments.find(' '));
    }

    bool Open(Tag tag, std::string_view arguments) {
        // Saved before Apply changes the look, but only kept for a tag that was good.
        const CharacterLook before = m_look;
        if (!Apply(tag, GetValue(arguments)))
            return false;
        // An alpha stays until a later tag sets the colour, or until a closing colour brings back
        // the old one with its alpha.
        if (tag != Tag::Alpha && tag != Tag::Sprite && tag != Tag::NewLine) // these stand alone
            m_open.push_back({tag, before});
        return true;
    }

    // False for a tag whose value makes no sense.
    bool Apply(Tag tag, std::string_view value) {
        switch (tag) {
        case Tag::Bold:
            m_look.bold = true;
            return true;
        case Tag::Italic:
            m_look.italic = true;
            return true;
        case Tag::Underline:
            m_look.underlined = true;
            return true;
        case Tag::Strike:
            m_look.struck = true;
            return true;
        case Tag::Literal:
            m_isLiteral = true;
            return true;
        case Tag::NewLine:
            AddCharacter('\n');
            return true;
        case Tag::Sprite:
            return AddSprite(value);
        case Tag::Link:
            m_look.link = int(m_result.links.size());
            m_result.links.emplace_back(value);
            return true;
        case Tag::Colour: {
            const bool isGood = ParseColour(value, m_look.colour);
            m_look.hasColour |= isGood;
            return isGood;
        }
        case Tag::Alpha: {
            // Takes just "#" and two digits: "#80" is 128 of 255, about half. Any other value
            // leaves the alpha as it is, and the tag is shown as text.
            const std::optional<uint32_t> alpha =
                value.starts_with('#') && value.size() == 3 ? ReadHex(value.substr(1)) : std::nullopt;
            m_look.colour.a = alpha ? float(*alpha) / 255 : m_look.colour.a;
            return alpha.has_value();
        }
        case Tag::Size: {
            const std::optional<Length> length = ReadLength(value);
            if (!length)
                return false;
            // The scale refers to the size in the options, not to a size tag around this one. At
            // size 40 both "50%" and "20" give 0.5, while "+20" adds to the full size and gives
            // 1.5.
            if (length->unit == "%" || length->unit == "em")
                m_look.scale = length->unit == "%" ? length->value / 100 : length->value;
            else
                m_look.scale = length->value / m_options.size + (length->isRelative ? 1 : 0);
            // A large minus would turn the letters over, so the scale ends at 0.
            m_look.scale = std::min(std::max(m_look.scale, 0.f), 100.f);
            return true;
        }
        case Tag::Raise: {
            const std::optional<Length> length = ReadLength(value);
            // Kept in ems of the size in the options: at size 40 "10" raises by 0.25, and "50%" by
            // 0.5. A minus lowers, so the sign needs no case of its own here.
            if (length)
                m_look.raise =
                    length->unit == "em" ? length->value : length->value / (length->unit == "%" ? 100 : m_options.size);
            return length.has_value();
        }
        }
        return false;
    }

    // Takes back what the innermost open tag of that kind changed, and nothing else: tags may overlap.
    bool Close(Tag tag) {
        // Searches from the end, so of two open tags of one kind the later is closed first.
        auto open = std::find_if(m_open.rbegin(), m_open.rend(), [tag](const OpenTag& each) { return each.tag == tag; });
        // A closing tag with nothing to close is swallowed rather than shown.
        if (open == m_open.rend())
            return true;
        // In "<b><i>x</b>y</i>" the first closing tag brings back only the weight, so "y" stays
        // italic. The reference points into m_open, so the entry must not be erased before the
        // switch is done.
        const CharacterLook& before = open->before;
        switch (tag) {
        case Tag::Bold:
            m_look.bold = before.bold;
            break;
        case Tag::Italic:
            m_look.italic = before.italic;
            break;
        case Tag::Underline:
            m_look.underlined = before.underlined;
            break;
        case Tag::Strike:
            m_look.struck = before.struck;
            break;
        case Tag::Link:
            m_look.link = before.link;
            break;
        case Tag::Size:
            m_look.scale = before.scale;
            break;
        case Tag::Raise:
            m_look.raise = before.raise;
            break;
        case Tag::Literal:
            // Needs no saved value: inside a literal part a second opening tag is only text, so
            // these can't be nested.
            m_isLiteral = false;
            break;
        case Tag::Colour:
            m_look.colour = before.colour;
            m_look.hasColour = before.hasColour;
            break;
        // Open keeps no entry for these, so the search above finds none.
        case Tag::Alpha:
        case Tag::Sprite:
        case Tag::NewLine:
            break;
        }
        // The base of a reverse iterator is one element further on, so it takes the next one to
        // erase the entry that was found.
        m_open.erase(std::next(open).base());
        return true;
    }

    size_t ReadEscape(std::string_view text) {
        // Escapes depend on the option alone and so work inside a literal part too. An unknown one
        // is shown with its backslash.
        if (!m_options.readsTags || text.size() < 2)
            return 0;
        switch (text[1]) {
        case 'n':
            AddCharacter('\n');
            return 2;
        case 't':
            AddCharacter('\t');
            return 2;
        case '\\':
            AddCharacter('\\');
            return 2;
        default:
            return 0;
        }
    }

    bool AddSprite(std::string_view nameOrIndex) {
        const Asset<Sprite> sprite = FindTextSprite(nameOrIndex);
        if (!sprite)
            return true; // it is logged; a gap is better than the tag
        // The sprite's index is in the look of this one character only. Set back to -1, it leaves
        // the text behind it without a picture.
        m_look.sprite = int(m_result.sprites.size());
        m_result.sprites.push_back(sprite);
        AddCharacter(RichText::kPicture);
        m_look.sprite = -1;
        return true;
    }

    void AddText(std::string_view text) {
        // Converted as a whole run because capitals may need more room than the letters they
        // replace: "ß" becomes "SS". The locale matters too, as Turkish gives its "i" a dotted
        // capital.
        icu::UnicodeString converted = icu::UnicodeString::fromUTF8({text.data(), int32_t(text.size())});
        if (m_options.upperCase)
            converted.toUpper(icu::Locale(Language().c_str()));
        // Steps by code points, so an emoji of two UTF-16 units becomes one character.
        for (int32_t i = 0; i < converted.length(); i = converted.moveIndex32(i, 1))
            AddCharacter(char32_t(converted.char32At(i)));
    }

    void AddCharacter(char32_t character) {
        // A line end of "\r\n" thus makes one new line.
        if (character == '\r')
            return;
        if (character == U'…' && m_options.readsTags &&
            !IsTextEastAsian()) { // the font has it at half height, as Japanese wants it
            // Three calls, so one letter of the source becomes three characters with the same
            // look.
            for (int i = 0; i < 3; ++i)
                AddCharacter('.');
            return;
        }
        // Compares with the latest look only: characters in a row share one, while a look that
        // comes back after another is added again. The lists of characters and looks must grow
        // together, one entry for each character.
        if (m_result.looks.empty() || !(m_result.looks.back() == m_look))
            m_result.looks.push_back(m_look);
        m_result.characters.push_back(character == '\t' ? U' ' : character);
        m_result.lookOf.push_back(uint32_t(m_result.looks.size() - 1));
    }

    RichText& m_result;
    const RichText::Options& m_options;
    CharacterLook m_look;
    std::vector<OpenTag> m_open;
    bool m_isLiteral = false;
};

} // namespace

void RichText::Parse(std::string_view text, const Options& options) {
    characters.clear();
    lookOf.clear();
    looks.clear();
    links.clear();
    // Holds the old sprites until the new text is parsed, so that one used in both is not let go
    // in between.
    const std::vector<Asset<Sprite>> kept = std::exchange(sprites, {}); // most likely they are wanted again
    Parser(*this, options).Run(text);
}

const std::string& GetTextLanguage() {
    return Language();
}
void SetTextLanguage(std::string_view code) {
    // Works on texts parsed from now on; those parsed before keep their characters.
    Language() = code;
}
bool IsTextEastAsian() {
    // Compares the beginning only, so codes with a region or script, such as "zh-Hant", count too.
    return Language().starts_with("zh") || Language().starts_with("ja") || Language().starts_with("ko");
}

} // namespace engine
