/*
 * Converts layouts between XML and rows of text. LoadLevel tries the bundle's copies of a file in
 * turn and hands the text of each to Load, which collects the rows and lets FindProblem decide
 * whether they can be a board. Failure comes back as an empty optional, with the cause in the log.
 */
#include "match3/levels/BoardDatabase.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "framework/BundleFiles.h"
#include "framework/NumberText.h"
#include "match3/rules/Board.h"
#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"

#include <algorithm>
#include <fmt/format.h>

namespace game {

namespace {

// Rows that are too short begin further right.
std::vector<std::string> ReadRows(XmlReaderNode element) {
    std::vector<std::string> rows;
    for (const XmlReaderNode row : element) {
        rows.push_back(row.GetValue());
        // The first row sets the width: after one of 5 characters, "ab" becomes "   ab". A longer
        // row keeps its surplus.
        if (const size_t width = rows[0].size(); rows.back().size() < width)
            rows.back().insert(0, width - rows.back().size(), ' ');
    }
    return rows;
}

std::string FindProblem(const BoardDatabase::Layout& layout) {
    // Width() is 0 without rows as well, so one test covers both cases.
    if (layout.Width() == 0)
        return "there are no rows, or the first one is blank";
    if (layout.Width() > Board::kMaxSize || layout.Height() > Board::kMaxSize)
        return fmt::format("{} x {} cells are too many", layout.Width(), layout.Height());
    return {};
}

} // namespace

std::optional<BoardDatabase::Layout> BoardDatabase::LoadLevel(std::string_view name) {
    std::string file(name);
    // The length is tested first: with fewer than 4 characters the subtraction would wrap around.
    if (file.size() < 4 || !EqualsIgnoringCase(std::string_view(file).substr(file.size() - 4), ".xml"))
        file += ".XML";
    for (const std::filesystem::path& copy : GetBundleFileCopiesFromFilename("Match3", file)) {
        // A copy that can't be read or used doesn't end the search: the next one gets its turn.
        std::optional<std::string> text = engine::ReadFile(copy);
        if (std::optional<Layout> layout = text ? Load(std::move(*text), file) : std::nullopt)
            return layout;
    }
    engine::LogError(fmt::format("{}: there is no such layout", file));
    return std::nullopt;
}

std::optional<BoardDatabase::Layout> BoardDatabase::Load(std::string text, std::string_view name) {
    const XmlDocReader document(std::move(text));
    Layout layout;
    layout.BaseMoves = document.GetRoot().GetAttributeInt("BaseMoves", -1);
    for (const XmlReaderNode element : document.GetRoot()) {
        if (element.GetName() == "Rows")
            layout.Rows = ReadRows(element);
        else if (element.GetName() == "Entries")
            layout.Entries = ReadRows(element);
    }
    // An XML error goes before a complaint about the rows, since it may be why they are missing.
    const std::string problem = document.IsValid() ? FindProblem(layout) : document.GetProblem();
    if (problem.empty())
        return layout;
    engine::LogError(fmt::format("{}: {}", name, problem));
    return std::nullopt;
}

std::string BoardDatabase::LayoutToXML(const Layout& layout) {
    const XmlDocWriter document("Layout");
    const auto write = [&](std::string_view name, const std::vector<std::string>& rows) {
        const XmlWriterNode element = document.GetRoot().AddChild(name);
        for (const std::string& row : rows)
            element.AddChild("string", row);
    };
    write("Rows", layout.Rows);
    // Left out when absent, so that reading the text back gives no entries rather than an empty
    // list.
    if (layout.Entries)
        write("Entries", *layout.Entries);
    return document.Save();
}

} // namespace game
