/*
 * Checks that materials asked for by name are one shared object while a copy can be changed alone,
 * and that a material read from JSON has the values, blend and keywords written there.
 */
#include "engine/display/Material.h"

#include "engine/data/JsonFields.h"
#include "support/TestGame.h"

namespace {

using engine::Asset;
using engine::Colour;
using engine::Material;

class MaterialTest : public test::Game {
protected:
    MaterialTest() { engine::RegisterMaterials(); }
};

TEST_F(MaterialTest, IsSharedByNameAndCopiesStandAlone) {
    const Asset<Material> grey("Greyscale");
    ASSERT_TRUE(grey);
    EXPECT_EQ(grey, Asset<Material>("Greyscale"));
    // An Asset made from a pointer has no name to share, so changing this copy must leave the
    // named one alone.
    const Asset<Material> own(std::make_shared<Material>(*grey));
    EXPECT_FALSE(own == grey);
    own->SetColour("_BaseColor", {1, 0, 0});
    EXPECT_EQ(grey->GetColour("_BaseColor"), Colour());
    // The colour was given without alpha, which then counts as 1.
    EXPECT_EQ(own->GetVector("_BaseColor"), engine::Vector4(1, 0, 0, 1));
}

TEST_F(MaterialTest, ReadsItsFile) {
    engine::Json json;
    std::string error;
    ASSERT_TRUE(engine::Json::Parse(R"({"shader": "Scenery", "blend": "Light", "order": 3, "colours": {"_BaseColor": "#FF0000"},
                                        "floats": {"_Roughness": 0.5}, "keywords": ["_EMISSION"]})",
                                    json, error));
    Material material;
    EXPECT_TRUE(engine::JsonReader("test").Read(json, material));
    EXPECT_EQ(material.blend, Material::Blend::Light);
    EXPECT_EQ(material.GetColour("_BaseColor"), Colour(1, 0, 0));
    EXPECT_EQ(material.GetFloat("_Roughness", 1), 0.5f);
    // The file does not mention this value, so the caller's fallback of 1 comes back.
    EXPECT_EQ(material.GetFloat("_Metallic", 1), 1);
    material.SetKeyword("_EMISSION", false);
    EXPECT_FALSE(material.HasKeyword("_EMISSION"));
}

} // namespace
