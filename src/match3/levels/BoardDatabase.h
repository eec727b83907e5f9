// Layouts: the shape of a level, and the places of a threat, drawn as text. Files of the content bundle "Match3".
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

struct BoardDatabase {
    struct Layout {
        std::vector<std::string> Rows;                   // a cell a character, the top row first, all rows as long as the first
        std::optional<std::vector<std::string>> Entries; // spawners, portals and exits
        int BaseMoves = -1;                              // -1: not given

        int Width() const { return Rows.empty() ? 0 : int(Rows[0].size()); }
        int Height() const { return int(Rows.size()); }
    };

    // By the bare name of its file, with or without ".xml". None when the bundle has no such file, or one that can't be a board;
    // the log says which and why.
    static std::optional<Layout> LoadLevel(std::string_view name);
    // The same from text; the name is for the log.
    static std::optional<Layout> Load(std::string text, std::string_view name);
    static std::string LayoutToXML(const Layout& layout);
};

} // namespace game
