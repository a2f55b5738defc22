#include "engine/mesh/mesh.hpp"

#include <glm/glm.hpp>
#include <gmock/gmock.h>

#include "engine/assets/asset_folders.hpp"
#include "engine/content/content.hpp"
#include "engine/mesh/mesh_recipe.hpp"
#include "engine/mesh/meshes.hpp"
#include "kernel/console.hpp"
#include "kernel/json.hpp"

using namespace ladle;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// The recipe lists a single tint, so a part may ask for tint 1 and no higher. Without a finder,
// parts of the shape Mesh have nothing to look their address up with.
Mesh build(const char* parts, std::vector<std::string>& problems, const RecipeFinder& find = nullptr) {
  MeshRecipe recipe;
  EXPECT_THAT(fromJson(recipe, std::string("{\"tints\": [\"#FF0000\"], \"parts\": [") + parts + "]}"), IsEmpty());
  return buildMesh(recipe, find, problems);
}

Mesh build(const char* parts) {
  std::vector<std::string> problems;
  Mesh mesh = build(parts, problems);
  EXPECT_THAT(problems, IsEmpty()) << parts;
  return mesh;
}

// Normals are stored as whole numbers in which 127 stands for 1, hence the loose tolerance when
// their length is checked.
glm::vec3 normal(const Mesh::Vertex& vertex) {
  return glm::vec3(vertex.normal[0], vertex.normal[1], vertex.normal[2]) / 127.f;
}

/// Every triangle looks away from the inside, anticlockwise as we see it in left-handed space.
void expectClosedAround(const Mesh& mesh, const glm::vec3& inside, const char* what) {
  // The point must lie strictly behind each face, so this suits only shapes whose whole surface
  // can be seen from one point within. A failed ASSERT leaves this function, not the calling test.
  for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
    const auto *a = &mesh.vertices[mesh.indices[i]], *b = &mesh.vertices[mesh.indices[i + 1]],
               *c = &mesh.vertices[mesh.indices[i + 2]];
    glm::vec3 outside = -glm::cross(b->position - a->position, c->position - a->position);
    glm::vec3 middle = (a->position + b->position + c->position) / 3.f;
    ASSERT_GT(glm::dot(outside, middle - inside), 0) << what << ", triangle " << i / 3;
    for (auto* corner : {a, b, c}) {
      ASSERT_NEAR(glm::length(normal(*corner)), 1, 0.02) << what;
      ASSERT_GT(glm::dot(normal(*corner), middle - inside), -0.01) << what << ", triangle " << i / 3;
    }
  }
}

}  // namespace

TEST(Mesh, ShapesHaveTheirTrianglesAndLookOutwards) {
  struct Case {
    const char* part;
    std::size_t triangles;
    glm::vec3 low, high;
  };
  // The counts follow from the shapes. A bevelled box has 12 triangles on its faces, 24 along its
  // 12 edges and 8 at its corners, 44 in all. A ball of 8 sides and 4 rings has 8 at each pole and
  // 16 in each of the two bands between, 48 in all. The two slabs list their profiles in opposite
  // directions, and both must still look outwards.
  for (auto& [part, triangles, low, high] : {
           Case{R"({"size": [2, 1, 4]})", 12, {-1, 0, -2}, {1, 1, 2}},
           Case{R"({"size": [2, 1, 4], "bevel": 0.1})", 44, {-1, 0, -2}, {1, 1, 2}},
           Case{R"({"size": [2, 1, 4], "bevel": 0.2, "rings": 1})", 108, {-1, 0, -2}, {1, 1, 2}},
           Case{R"({"shape": "Ball", "size": [2, 4, 2], "sides": 8, "rings": 4})", 48, {-1, -2, -1}, {1, 2, 1}},
           Case{R"({"shape": "Lathe", "profile": [[0, 0], [1, 0], [1, 2], [0, 2]], "sides": 4})",
                16,
                {-1, 0, -1},
                {1, 2, 1}},
           Case{R"({"shape": "Tube", "path": [[0, 0, 0, 1], [0, 3, 0, 1]], "sides": 4})", 8, {-1, 0, -1}, {1, 3, 1}},
           Case{R"({"shape": "Slab", "profile": [[-1, -1], [1, -1], [1, 1], [-1, 1]], "size": [1, 2, 1]})",
                16,
                {-1, -2, -0.5f},
                {1, 2, 0.5f}},
           Case{R"({"shape": "Slab", "profile": [[-1, -1], [-1, 1], [1, -1]], "bevel": 0.1})",
                24,
                {-1, -1, -0.5f},
                {1, 1, 0.5f}},
       }) {
    Mesh mesh = build(part);
    EXPECT_EQ(mesh.indices.size() / 3, triangles) << part;
    EXPECT_LT(glm::distance(mesh.low, low) + glm::distance(mesh.high, high), 1e-4) << part;
    // The middle of the bounds is moved a little because the long side of the triangular slab runs
    // from (-1, 1) to (1, -1), straight through the origin. Seen from there, that face would have
    // no inside; from (-0.1, 0) it has.
    expectClosedAround(mesh, (low + high) / 2.f - glm::vec3(0.1f, 0, 0.1f), part);
  }
}

TEST(Mesh, PartsArePlacedRepeatedAndMirrored) {
  // Yaw turns clockwise seen from above: what reached forward reaches right.
  Mesh turned = build(R"({"size": [0.2, 1, 4], "at": [5, 0, 0], "turn": [0, 90, 0]})");
  EXPECT_LT(glm::distance(turned.high, glm::vec3(7, 1, 0.1f)), 1e-4);

  // The unit box spans x from 0.5 to 1.5 and its copies stand at z 0, 2 and 4, which ends at 4.5.
  // Mirroring doubles them and brings x down to -1.5.
  Mesh row = build(R"({"at": [1, 0, 0], "copies": 3, "step": [0, 0, 2], "mirrored": true})");
  EXPECT_EQ(row.indices.size() / 3, 12 * 3 * 2);
  EXPECT_LT(glm::distance(row.low, glm::vec3(-1.5f, 0, -0.5f)) + glm::distance(row.high, glm::vec3(1.5f, 1, 4.5f)),
            1e-4);
  // Mirroring turns a triangle's winding round, so the mirrored half would look inwards if its
  // corners kept their order. Both balls contain the origin, which serves as the inner point for
  // the two together.
  expectClosedAround(build(R"({"shape": "Ball", "at": [0.1, 0, 0], "size": [1, 1, 1], "mirrored": true})"), {0, 0, 0},
                     "a mirrored ball");

  // Each copy is turned a further 90 degrees about the vertical axis, so the four stand 3 units
  // out on each side and reach 3.5.
  Mesh round = build(R"({"at": [0, 0, 3], "copies": 4, "spin": 90})");
  EXPECT_LT(glm::distance(round.low, glm::vec3(-3.5f, 0, -3.5f)) + glm::distance(round.high, glm::vec3(3.5f, 1, 3.5f)),
            1e-4);
}

TEST(Mesh, ColoursRunUpwardsAndTintsStayOpen) {
  Mesh mesh = build(R"({"colour": "#000000", "endColour": "#FFFFFF", "tint": 1, "size": [1, 2, 1]}, {"tint": 3})");
  // The first box has 24 vertices, four for each of its six faces. It is 2 high, so half the
  // height is the share of white: 0 at the foot, 1 at the top.
  for (std::size_t i = 0; i < 24; ++i) EXPECT_FLOAT_EQ(mesh.vertices[i].colour.r, mesh.vertices[i].position.y / 2);
  EXPECT_EQ(mesh.vertices.front().tint, 1);
  EXPECT_EQ(mesh.vertices.back().tint, 0) << "a tint that the recipe does not list";
  // Packed colours hold red in the lowest byte and alpha in the highest.
  EXPECT_EQ(mesh.tints[0], 0xFF0000FFu);
}

TEST(Mesh, TellsWhatCannotBeBuilt) {
  std::vector<std::string> problems;
  // Knows one recipe, which has itself as a part. The builder has to notice the circle, since
  // following it would never end.
  auto itself = [](const std::string& address) -> std::shared_ptr<const MeshRecipe> {
    if (address != "loop") return nullptr;
    auto recipe = std::make_shared<MeshRecipe>();
    recipe->parts.emplace_back().shape = MeshPart::Shape::Mesh;
    recipe->parts.back().mesh = "loop";
    return recipe;
  };
  Mesh mesh = build(R"({"shape": "Lathe"}, {"shape": "Ball", "sides": 2}, {}, {"size": [1, 0, 1]},
                       {"shape": "Mesh", "mesh": "nowhere"}, {"shape": "Mesh", "mesh": "loop"})",
                    problems, itself);
  EXPECT_EQ(mesh.indices.size() / 3, 12) << "the sound part is there";
  // The problems come in the order of the parts, and a bad part does not keep the others from
  // being built.
  EXPECT_THAT(problems, ElementsAre(HasSubstr("parts[0]: a Lathe needs"), HasSubstr("parts[1]"), HasSubstr("parts[3]"),
                                    HasSubstr("no mesh \"nowhere\""), HasSubstr("contains itself")));
}

TEST(Mesh, RefusesAbsurdNumbers) {
  // Finds an empty recipe for whatever address is asked, so the part of the shape Mesh is refused
  // for its number of copies and not for a missing mesh.
  auto empty = [](auto&) { return std::make_shared<MeshRecipe>(); };
  for (const char* part : {R"("shape": "Ball", "rings": -6)", R"("shape": "Ball", "rings": 2000000000)",
                           R"("shape": "Flat", "arc": 90, "sides": -1)", R"("shape": "Lathe", "sides": 2000000000)",
                           R"("shape": "Mesh", "copies": 2000000000)"}) {
    std::vector<std::string> problems;
    EXPECT_TRUE(build(("{" + std::string(part) + "}").c_str(), problems, empty).indices.empty()) << part;
    EXPECT_EQ(problems.size(), 1u) << part;
  }
}

TEST(Meshes, AllOfOursCanBeBuiltAndAreShared) {
  Content content(assetFolders());
  Meshes meshes(content);
  auto addresses = content.list("meshes");
  EXPECT_GT(addresses.size(), 40u);
  std::vector<std::string> complaints;
  auto log = console::listen([&](auto, std::string_view line) { complaints.emplace_back(line); });
  for (auto& address : addresses) {
    auto mesh = meshes.get(address);
    EXPECT_GT(mesh->indices.size(), 0u) << address;
    EXPECT_LT(mesh->indices.size() / 3, 2000u) << address;
    // The version for far away may not have more triangles than the near one, and its bounds must
    // nearly match.
    if (const Mesh* far = mesh->fromAfar.get()) {
      EXPECT_LE(far->indices.size(), mesh->indices.size()) << address;
      EXPECT_LT(glm::distance(far->low, mesh->low) + glm::distance(far->high, mesh->high), 0.25f) << address;
    }
    // Compares the pointers: asking again gives the same mesh, not an equal copy.
    EXPECT_EQ(mesh, meshes.get(address));
  }
  EXPECT_THAT(complaints, IsEmpty());
  // Asked for after the check of the complaints, so whatever is logged about this address does not
  // count there.
  EXPECT_EQ(meshes.get("meshes/nowhere.json")->indices.size() / 3, 12u) << "a box stands in";
}
