/*
 * Reads sprite recipes from JSON and sorts them into pages. ReadRecipes parses the file and hands
 * its groups to a single RecipeReader, which gathers the pages, the names used so far and the
 * problems. A problem in a group doesn't stop the reading, so one run can report several, but a
 * single one is enough for no recipes to be returned.
 */
#include "Recipe.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/JsonFields.h"

#include <set>

using engine::Json;

void Layer::Describe(engine::Describer<Layer>& type) {
    type.Field<&Layer::emoji>("emoji")
        .Field<&Layer::drawing>("drawing")
        .Field<&Layer::picture>("picture")
        .Field<&Layer::fit>("fit")
        .Field<&Layer::at>("at")
        .Field<&Layer::turn>("turn")
        .Field<&Layer::alpha>("alpha")
        .Field<&Layer::modulate>("modulate")
        .Field<&Layer::tint>("tint")
        .Field<&Layer::rim>("rim")
        .Field<&Layer::shadow>("shadow");
}

// Through Base a sprite can hold the members of a layer itself; they describe its own picture.
void SpriteRecipe::Describe(engine::Describer<SpriteRecipe>& type) {
    type.Base<Layer>()
        .Field<&SpriteRecipe::size>("size")
        .Field<&SpriteRecipe::detail>("detail")
        .Field<&SpriteRecipe::slices>("slices")
        .Field<&SpriteRecipe::tiles>("tiles")
        .Field<&SpriteRecipe::hollow>("hollow")
        .Field<&SpriteRecipe::photo>("photo")
        .Field<&SpriteRecipe::joins>("joins")
        .Field<&SpriteRecipe::layers>("layers");
}

namespace {

class RecipeReader {
public:
    explicit RecipeReader(const std::string& file) : m_reader(file, engine::JsonReader::Unknown::Reported) {}

    void ReadGroup(const Json& group) {
        const std::string& page = group["page"].GetText();
        const std::string& prefix = group["prefix"].GetText();
        for (const auto& [name, json] : group["sprites"].GetMembers()) {
            SpriteRecipe sprite;
            // Shared values are read first, so that the sprite's own, read into the same object,
            // have the last word.
            if (const Json* each = group.Find("each"))
                m_reader.Read(*each, sprite);
            m_reader.Read(json, sprite);
            // Must wait for both reads. The drawing is named without the prefix.
            if (sprite.emoji.empty() && sprite.drawing.empty() && sprite.picture.empty() && sprite.layers.empty())
                sprite.drawing = name;
            Add(json, page, prefix + name, sprite);
            // Each mark gives one more sprite, a copy with the mark as its top layer. With the
            // prefix "icon/" and a mark under "new/", "sword" becomes "icon/sword" and
            // "new/sword".
            for (const auto& [otherPrefix, mark] : group["marked"].GetMembers()) {
                SpriteRecipe marked = sprite;
                m_reader.Read(mark, marked.layers.emplace_back());
                Add(json, page, otherPrefix + name, marked);
            }
        }
    }

    std::map<std::string, PageRecipe> pages;
    bool IsGood() const { return m_reader.GetProblems().empty(); }

private:
    // Names must be unique across pages, hence one set for all groups; of two equal names the
    // first is kept and the second reported. Without a page name, the sprite gets a page of its
    // own that is called like the sprite.
    void Add(const Json& where, const std::string& page, const std::string& name, const SpriteRecipe& sprite) {
        if (!m_names.insert(name).second)
            return m_reader.Report(where, "there are two sprites named \"" + name + "\"");
        PageRecipe& recipe = pages[page.empty() ? name : page];
        recipe.isAlone = page.empty();
        recipe.sprites[name] = sprite;
    }

    engine::JsonReader m_reader;
    std::set<std::string> m_names;
};

} // namespace

std::optional<std::map<std::string, PageRecipe>> ReadRecipes(const std::filesystem::path& file) {
    const auto text = engine::ReadFile(file);
    Json json;
    // Stays as it is when there is no text, since Parse isn't called then.
    std::string error = "can't be read";
    if (!text || !Json::Parse(*text, json, error)) {
        engine::LogError(file.string() + ": " + error);
        return std::nullopt;
    }
    RecipeReader reader(file.string());
    for (const Json& group : json.GetItems())
        reader.ReadGroup(group);
    if (!reader.IsGood())
        return std::nullopt;
    return std::move(reader.pages);
}
