#include "drawing/Shapes.h"

#include "WorldTest.h"
#include "resources/Archive.h"

namespace Ostra {
namespace {

const Archive::Files kFiles = {
    {"Colors.json", R"({"Jade": [0, 1, 0]})"},
    {"Post.shapes.json", R"([{"size": [1, 2, 1], "position": [0, 1, 0], "color": "Jade"}])"},
    {"Gate.shapes.json", R"([{"part": "Post", "position": [3, 0, 0], "mirror": "X"},
                             {"levels": [2, 3], "position": [0, 5, 0], "size": [8, 1, 1]}])"},
    {"Column.shapes.json", R"([{"form": "Lathe", "outline": [[0.2, 0], [0.2, 9]], "sides": 32}])"},
    {"Knot.shapes.json", R"([{"part": "Knot"}])"},
    {"Plaid.shapes.json", R"([{"pattern": 9}])"},
};

class ShapesTest : public WorldTest {
protected:
  std::shared_ptr<Archive> archive = Archive::of(Archive::write(kFiles), "shapes");

  static vec3 size(const Mesh& mesh) {
    vec3 least = mesh.vertices.at(0).position, most = least;
    for (const Vertex& vertex : mesh.vertices) {
      least = glm::min(least, vertex.position);
      most = glm::max(most, vertex.position);
    }
    return most - least;
  }

  // Each triangle must face the same way as the normals of its corners. Otherwise it would be dark or invisible.
  static void expectNoneInsideOut(const Mesh& mesh) {
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
      const Vertex &a = mesh.vertices[mesh.indices[i]], &b = mesh.vertices[mesh.indices[i + 1]],
                   &c = mesh.vertices[mesh.indices[i + 2]];
      EXPECT_GT(glm::dot(glm::cross(b.position - a.position, c.position - a.position), a.normal), -1e-6f);
      EXPECT_NEAR(glm::length(a.normal), 1, 1e-3f);
    }
  }
};

TEST_F(ShapesTest, ShapesFileHasAMeshForEachLevelOfABuilding) {
  const auto gate = loadResource<Mesh>("Gate"), higher = loadResource<Mesh>("Gate#2");
  EXPECT_EQ(size(*gate), vec3(7, 2, 1));
  EXPECT_EQ(size(*higher), vec3(8, 5, 1));
  EXPECT_EQ(size(*loadResource<Mesh>("Gate#4")), vec3(7, 2, 1));
  EXPECT_EQ(loadResource<Mesh>("Gate#2"), higher);
  EXPECT_EQ(loadResource<Mesh>("Gate#1"), gate);
  EXPECT_EQ(gate->vertices[0].color.r, 0);
  EXPECT_GT(gate->vertices[0].color.g, 0.5f);
  expectNoneInsideOut(*higher);
}

TEST_F(ShapesTest, FaultsInShapesFilesAreReported) {
  EXPECT_FALSE(loadResource<Mesh>("Gate#tall"));
  EXPECT_TRUE(log.take("No Mesh 'Gate#tall'"));
  loadResource<Mesh>("Knot");
  EXPECT_TRUE(log.take("Knot.shapes.json refers to itself"));
  EXPECT_FALSE(loadResource<Mesh>("Plaid"));
  EXPECT_TRUE(log.take("Unknown surface pattern 9 of a shape"));
}

TEST_F(ShapesTest, RoofsHaveTheirSizeAndFaceOutwards) {
  for (const vec2 top : {vec2(0), vec2(0.5f, 0), vec2(1, 0), vec2(0.6f, 0.4f)})
    for (const float gable : {0.0f, 0.5f, 1.0f}) {
      const auto roof =
          makeMesh(Shape{.form = Shape::Form::Roof, .size = {4, 2, 3}, .top = top, .lift = 0, .gable = gable});
      EXPECT_NEAR(size(*roof).x, 4, 0.2f);
      EXPECT_NEAR(size(*roof).y, 2, 0.2f);
      expectNoneInsideOut(*roof);
    }
}

TEST_F(ShapesTest, PathFadesToASecondColourAtItsEdges) {
  const auto path = makeMesh(Shape{.form = Shape::Form::Path,
      .size = {2, 1, 1},
      .color = {1, 0, 0, 1},
      .trim = {0, 1, 0, 1},
      .outline = {{0, 0}, {6, 0}, {6, 8}}});
  EXPECT_NEAR(size(*path).x, 7, 0.5f);  // the path is 6 long up to its bend, plus half of its width
  EXPECT_NEAR(size(*path).z, 9, 0.5f);
  EXPECT_GT(path->indices.size(), 0);
  expectNoneInsideOut(*path);
  for (const Vertex& vertex : path->vertices)
    if (vertex.color.r > 0) EXPECT_GT(vertex.position.x, 0.5f);
}

TEST_F(ShapesTest, DistantMeshHasFewerTriangles) {
  const std::vector<Shape> hall = {{.size = {4, 1, 3}},
      {.form = Shape::Form::Roof, .position = {0, 1, 0}, .size = {5, 2, 4}, .top = {0.7f, 0}, .gable = 0.5f},
      {.size = {0.02f, 5, 0.02f}}, {.position = {0, 2, 0}, .size = {1, 2, 1}, .isDetail = true}};
  const auto near = makeMesh(hall), far = makeMesh(hall, 1, 0.1f);
  EXPECT_LT(far->indices.size() * 2, near->indices.size());
  // The distant mesh has neither flagpole nor chimney.
  EXPECT_LT(glm::distance(size(*far), vec3(size(*near).x, 3, size(*near).z)), 0.4f);
  expectNoneInsideOut(*far);
}

TEST_F(ShapesTest, WorldsShareMeshesThroughACommonCache) {
  const auto memory = std::make_shared<ModelShapeCache>();
  const auto postOf = [&](const SharedShapeCache& known, const char* post) {
    restart();
    service<SharedShapeCache>() = known;
    Archive::Files files = kFiles;
    files[1].second = post;
    archive = Archive::of(Archive::write(files), "shapes");
    return loadResource<Mesh>("Post");
  };
  const char *const low = R"([{"size": [1, 1, 1]}])", *const high = R"([{"size": [1, 2, 1]}])";
  const auto post = postOf(memory, low);
  EXPECT_EQ(postOf(memory, low), post);
  EXPECT_EQ(size(*postOf(memory, high)), vec3(1, 2, 1));
  EXPECT_NE(postOf(nullptr, low), post);
}

// The height of a column must not influence the number of its sides.
TEST_F(ShapesTest, LevelsOfDetailReduceTheSidesOfAColumn) {
  const auto column = loadResource<Mesh>("Column");
  EXPECT_EQ(column->shownAt(0.1f).indices.size(), 5 * 6);
  const Mesh* nearer = column.get();
  int meshes = 1;
  for (float pixel = 0.001f; pixel < 1; pixel *= 1.1f) {
    const Mesh& mesh = column->shownAt(pixel);
    if (&mesh == nearer) continue;
    EXPECT_LT(mesh.indices.size(), nearer->indices.size());
    EXPECT_EQ(std::set(mesh.indices.begin(), mesh.indices.end()).size(), mesh.vertices.size());
    nearer = &mesh;
    ++meshes;
  }
  EXPECT_GT(meshes, 2);
}

TEST_F(ShapesTest, SmoothLatheHasContinuousNormals) {
  const std::vector<vec2> outline = {{0, 0}, {1, 0.5f}, {1, 2}, {0, 3}};
  for (const bool isSmooth : {false, true}) {
    const auto body = makeMesh(Shape{.form = Shape::Form::Lathe, .sides = 6, .outline = outline, .isSmooth = isSmooth});
    expectNoneInsideOut(*body);
    EXPECT_EQ(size(*body).y, 3);
    std::map<std::pair<float, float>, std::set<float>> slopes;  // y of the normals at each position
    for (const Vertex& vertex : body->vertices)
      if (vertex.position.x > 0.1f) slopes[{vertex.position.y, vertex.position.z}].insert(vertex.normal.y);
    for (const auto& [place, found] : slopes) EXPECT_EQ(found.size(), isSmooth ? 1 : 2);
  }
}

TEST_F(ShapesTest, RocksHaveNoHolesBetweenFaces) {
  const auto rock = makeMesh(Shape{.form = Shape::Form::Ball, .size = vec3(2), .sides = 7, .jitter = 0.1f});
  // The face normals of a closed body, weighted by area, add up to 0.
  vec3 sum(0);
  float area = 0;
  for (size_t i = 0; i < rock->indices.size(); i += 3) {
    const auto at = [&](size_t k) { return rock->vertices[rock->indices[i + k]].position; };
    const vec3 face = glm::cross(at(1) - at(0), at(2) - at(0));
    sum += face;
    area += glm::length(face);
  }
  EXPECT_LT(glm::length(sum), area * 1e-4f);
}

}  // namespace
}  // namespace Ostra
