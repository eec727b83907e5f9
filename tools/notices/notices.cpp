// Gathers the notices of everything that the game is built of into one file, which the settings show.
//     notices OUTPUT FILE...       a FILE holds the notice of one work: "NAME=FILE", or FILE alone if it names the work itself
// Debian's files tell what holds for each source file. What players read is who made the work and on what terms.
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "framework/NumberText.h"
#include "saves/DataCompressor.h"

#include <algorithm>
#include <fmt/format.h>
#include <map>
#include <set>
#include <vector>

namespace {

namespace fs = std::filesystem;

constexpr std::string_view kCommonLicences = "/usr/share/common-licenses/";

std::vector<std::string> SplitLines(std::string_view text) {
    std::vector<std::string> lines;
    for (std::string_view line : game::Split(text, '\n'))
        lines.emplace_back(line.substr(0, line.find_last_not_of(" \t\r") + 1));
    return lines;
}

// Of a file in Debian's form: "Name: value", and what is indented below belongs to it.
using Stanza = std::map<std::string, std::string, std::less<>>;

std::vector<Stanza> ReadStanzas(const std::vector<std::string>& lines) {
    std::vector<Stanza> stanzas(1);
    std::string* value = nullptr;
    for (const std::string& line : lines) {
        const size_t colon = line.find(':');
        if (line.empty()) {
            stanzas.emplace_back();
            value = nullptr;
        } else if (line[0] == ' ' || line[0] == '\t') {
            if (value)
                *value += "\n" + (game::Trim(line) == "." ? std::string() : line.substr(1));
        } else if (colon != std::string::npos) {
            value = &(stanzas.back()[line.substr(0, colon)] = std::string(game::Trim(line.substr(colon + 1))));
        }
    }
    return stanzas;
}

std::string_view Get(const Stanza& stanza, std::string_view name) {
    const auto found = stanza.find(name);
    return found == stanza.end() ? std::string_view() : found->second;
}

std::string_view GetFirstLine(std::string_view text) {
    return text.substr(0, text.find('\n'));
}

// Who made the work, then each licence once, and which of those that many works have. The packaging isn't part of the game.
std::string WriteNotice(const std::vector<Stanza>& stanzas, std::set<std::string>& common) {
    std::string text = fmt::format("{}\n\n", Get(stanzas.front(), "Source"));
    std::string names;
    std::set<std::string, std::less<>> known;
    const auto isOfPackaging = [](const Stanza& stanza) { return Get(stanza, "Files").starts_with("debian/"); };
    for (const Stanza& stanza : stanzas) {
        if (isOfPackaging(stanza))
            continue;
        for (const std::string& line : SplitLines(Get(stanza, "Copyright")))
            if (const std::string holder(game::Trim(line)); !holder.empty() && holder != "none" && known.insert(holder).second)
                text += (holder.starts_with("Copyright") || holder.starts_with("©") ? "" : "© ") + holder + "\n";
        if (stanza.contains("Files"))
            names += std::string(GetFirstLine(Get(stanza, "License"))) + " ";
    }
    for (const Stanza& stanza : stanzas) {
        const std::string_view licence = Get(stanza, "License"), name = GetFirstLine(licence);
        if (isOfPackaging(stanza) || licence.size() == name.size() || names.find(name) == std::string::npos ||
            !known.insert(std::string(licence)).second)
            continue;
        text += fmt::format("\n{}\n{}\n", name, licence.substr(name.size()));
        const std::string version(name.substr(0, name.find('+'))); // "or later"
        if (fs::is_regular_file(std::string(kCommonLicences) + version))
            common.insert(version);
    }
    return text;
}

// Names the licences that stand in this file too instead of the place where Debian keeps them.
std::string TakeOutPlaces(std::string text, std::set<std::string>& common) {
    for (size_t at; (at = text.find(kCommonLicences)) != std::string::npos;) {
        const size_t name = at + kCommonLicences.size();
        size_t end = std::min(text.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789.-", name),
                              text.size());
        while (text[end - 1] == '.')
            --end;
        common.insert(text.substr(name, end - name));
        text.erase(at, kCommonLicences.size());
    }
    return text;
}

// Lines become paragraphs, which screens of all widths wrap by themselves.
std::string JoinLines(std::string_view text) {
    constexpr size_t kFullLine = 50;
    std::string joined;
    size_t length = 0; // of the line before
    for (const std::string& line : SplitLines(text)) {
        std::string_view words = game::Trim(line);
        if (words.find_first_not_of("-=*_") == std::string_view::npos) // a rule
            words = {};
        const bool goesOn = length >= kFullLine && !words.empty() && std::isalpha(static_cast<unsigned char>(words.front())) &&
                            !words.starts_with("Copyright");
        joined += goesOn ? " " : joined.empty() || joined.ends_with("\n\n") ? "" : "\n";
        joined += words;
        length = words.size();
        if (words.empty() && !joined.empty() && !joined.ends_with("\n\n"))
            joined += "\n";
    }
    return std::string(game::Trim(joined));
}

struct Notice {
    std::string name;
    std::string text;
};

std::optional<Notice> Read(std::string_view source, std::set<std::string>& common) {
    const size_t equals = source.find('=');
    const fs::path file = source.substr(equals == std::string_view::npos ? 0 : equals + 1);
    const auto bytes = engine::ReadFile(file);
    if (!bytes)
        return std::nullopt;
    Notice notice{std::string(equals == std::string_view::npos ? "" : source.substr(0, equals)), *bytes};
    const std::vector<Stanza> stanzas = ReadStanzas(SplitLines(*bytes));
    if (stanzas.front().contains("Format")) {
        notice.text = WriteNotice(stanzas, common);
        if (notice.name.empty())
            notice.name = Get(stanzas.front(), "Upstream-Name");
    }
    if (notice.name.empty()) { // of the package, without "-dev"
        notice.name = file.parent_path().filename();
        notice.name.resize(std::min(notice.name.find("-dev"), notice.name.size()));
    }
    notice.text = JoinLines(TakeOutPlaces(std::move(notice.text), common));
    return notice;
}

} // namespace

int main(int argc, char** argv) {
    if (argc < 3) {
        engine::Log("Usage: notices OUTPUT [NAME=]FILE...");
        return 2;
    }
    std::vector<Notice> notices;
    std::set<std::string> common, known;
    for (int i = 2; i < argc; ++i) {
        auto notice = Read(argv[i], common);
        if (!notice || notice->name.empty() || notice->text.empty()) {
            engine::LogError(fmt::format("\"{}\" is no notice, or doesn't say of what", argv[i]));
            return 1;
        }
        if (known.insert(notice->text).second)
            notices.push_back(std::move(*notice));
    }
    const std::set<std::string> wanted = common;
    for (const std::string& licence : wanted)
        if (auto notice = Read(licence + "=" + std::string(kCommonLicences) + licence, common))
            notices.push_back(std::move(*notice));
    std::string packed;
    for (const Notice& notice : notices)
        packed += (packed.empty() ? "" : "\f") + notice.name + "\n" + notice.text;
    return engine::WriteFile(argv[1], game::Compress(packed)) ? 0 : 1;
}
