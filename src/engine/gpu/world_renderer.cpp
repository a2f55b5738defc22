#include "engine/gpu/world_renderer.hpp"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstddef>
#include <optional>
#include <ranges>
#include <string>
#include <unordered_map>
#include <vector>

#include <epoxy/gl.h>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/gpu/buffer.hpp"
#include "engine/gpu/shader.hpp"
#include "engine/gpu/texture.hpp"
#include "engine/gpu/world_frame.hpp"
#include "engine/gpu/world_shaders.hpp"
#include "engine/mesh/mesh.hpp"
#include "kernel/console.hpp"

namespace ladle {
namespace {

using glm::vec2;
using glm::vec3;

constexpr int shadowMapSize = 2048;
constexpr float shadowPixel = 0.036f;                 // units; the soft edge is six of them wide
constexpr float lowestFloor = -0.5f, tallest = 5;     // between these heights the shadow is complete
constexpr float depthBehind = 100, depthAhead = 300;  // of the camera's place, which means nothing without perspective
constexpr float mostPixelsAstray = 1.5f;  // by which an outline may be off where a mesh is drawn as from afar
constexpr std::size_t mostSprites = 65536 / 4;

/// Turns places in the world into those on a picture, -1 to 1. `low` and `high` are its corners as seen by somebody
/// turned this way.
glm::mat4 viewOf(const glm::mat3& axes, const vec3& low, const vec3& high) {
  vec3 scale = 2.f / (high - low), centre = (low + high) / 2.f;
  glm::mat4 view(glm::transpose(axes));
  for (int column : {0, 1, 2})
    for (int row : {0, 1, 2}) view[column][row] *= scale[row];
  view[3] = glm::vec4(-centre * scale, 1);
  return view;
}

/// The sun's view of what the camera sees.
glm::mat4 sunViewOf(const WorldCamera& camera, const vec3& towardsSun) {
  glm::mat3 seen = glm::mat3_cast(camera.rotation);
  glm::mat3 axes;
  axes[2] = -towardsSun;
  axes[0] = glm::normalize(glm::cross(std::abs(towardsSun.y) > 0.99f ? vec3(0, 0, 1) : vec3(0, 1, 0), axes[2]));
  axes[1] = glm::cross(axes[2], axes[0]);

  vec3 low(1e9f), high(-1e9f);
  float fall = std::min(seen[2].y, -0.2f);
  for (vec2 corner : {vec2(-1, -1), vec2(1, -1), vec2(-1, 1), vec2(1, 1)})
    for (float height : {lowestFloor, tallest}) {
      vec3 start = camera.position + seen[0] * corner.x * camera.reach.x + seen[1] * corner.y * camera.reach.y;
      vec3 place = (start + seen[2] * ((height - start.y) / fall)) * axes;
      low = glm::min(low, place);
      high = glm::max(high, place);
    }
  // Its pixels are as large as its soft edge needs them, and stay where they are, or the edges would crawl when the
  // camera moves.
  float pixel = std::max({shadowPixel, (high.x - low.x) / (shadowMapSize - 1), (high.y - low.y) / (shadowMapSize - 1)});
  vec2 corner = glm::floor(vec2(low) / pixel) * pixel;
  return viewOf(axes, {corner, low.z - 20}, {corner + pixel * shadowMapSize, high.z + 5});
}

struct MeshShader {
  explicit MeshShader(std::string_view name, const std::string& pixels) : shader(name, shaders::mesh, pixels) {}
  Shader shader;
  int view = shader.uniform("view"), sunView = shader.uniform("sunView"), shadowMap = shader.uniform("shadowMap"),
      towardsSun = shader.uniform("towardsSun"), ambient = shader.uniform("ambient"), sun = shader.uniform("sun"),
      day = shader.uniform("day"), lamplight = shader.uniform("lamplight"), lampCount = shader.uniform("lampCount"),
      lamps = shader.uniform("lamps");
};

/// Draw calls begin with the instance `first`.
void attachInstances(VertexArray& array, const Buffer& instances, std::size_t first) {
  using enum VertexField::Type;
  auto axis = [](unsigned i) { return VertexField{4 + i, Float3, offsetof(MeshInstance, matrix) + i * sizeof(vec3)}; };
  auto tint = [](unsigned i) { return VertexField{8 + i, Byte4, offsetof(MeshInstance, tints) + i * 4}; };
  array.attach(instances, sizeof(MeshInstance),
               {axis(0),
                axis(1),
                axis(2),
                axis(3),
                tint(0),
                tint(1),
                tint(2),
                tint(3),
                {12, Float4, offsetof(MeshInstance, colour)},
                {13, Float4, offsetof(MeshInstance, flash)},
                {14, Float4, offsetof(MeshInstance, values)}},
               VertexArray::Step::PerInstance, first * sizeof(MeshInstance));
}

/// A mesh on the device, with all that is solid of it in this frame.
struct Batch {
  Batch(const Mesh& mesh, const MeshShader& shader, const Buffer& fadedInstance)
      : shader(&shader),
        count(int(mesh.indices.size())),
        centre((mesh.low + mesh.high) / 2.f),
        radius(glm::distance(mesh.low, mesh.high) / 2) {
    vertices.fill(mesh.vertices);
    indices.fill(mesh.indices);
    using enum VertexField::Type;
    using Vertex = Mesh::Vertex;
    for (VertexArray* array : {&solid, &faded}) {
      array->attach(vertices, sizeof(Vertex),
                    {{0, Float3, offsetof(Vertex, position)},
                     {1, SignedByte4, offsetof(Vertex, normal)},
                     {2, Float3, offsetof(Vertex, colour)},
                     {3, Index4, offsetof(Vertex, tint)}});
      array->attachIndices(indices);
    }
    attachInstances(faded, fadedInstance, 0);
  }

  const MeshShader* shader;
  int count;
  vec3 centre;
  float radius;
  Buffer vertices, indices;
  VertexArray solid, faded;
  std::vector<MeshInstance> standing;
  std::size_t first = 0, room = 0;  // its part of the list of all that is solid
};

struct SpriteCorner {
  vec3 position;
  vec2 place;
  std::uint32_t colour;
};

/// Something that lets others shine through, so it waits for its turn.
struct Faded {
  float depth;
  const MeshInstance* mesh;
  const SpriteInstance* sprite;
};

Picture discPicture() {
  constexpr int side = 64;
  Picture disc({side, side});
  for (int y = 0; y < side; ++y)
    for (int x = 0; x < side; ++x) {
      float outside = glm::length(vec2(x, y) + 0.5f - side / 2.f) - (side / 2.f - 1);
      std::fill_n(disc.pixel(x, y), 3, std::uint8_t(255));
      disc.pixel(x, y)[3] = std::uint8_t(255 * std::clamp(0.5f - outside, 0.f, 1.f));
    }
  return disc;
}

}  // namespace

struct WorldRenderer::Inside {
  explicit Inside(Smoothing smoothing) : smoothing(smoothing) {
    std::vector<std::uint16_t> order;
    for (std::size_t sprite = 0; sprite < mostSprites; ++sprite)
      for (std::size_t corner : {0, 1, 2, 0, 2, 3}) order.push_back(std::uint16_t(sprite * 4 + corner));
    spriteIndices.fill(order);
    using enum VertexField::Type;
    spriteArray.attach(spriteCorners, sizeof(SpriteCorner),
                       {{0, Float3, offsetof(SpriteCorner, position)},
                        {1, Float2, offsetof(SpriteCorner, place)},
                        {2, Byte4, offsetof(SpriteCorner, colour)}});
    spriteArray.attachIndices(spriteIndices);
  }

  void draw(const WorldFrame& frame, const DrawTarget& target) {
    figures = {};
    vec3 towardsSun = glm::normalize(frame.light.towardsSun);
    isFar = Mesh::toleranceFromAfar * float(target.size.y) / (2 * frame.camera.reach.y) < mostPixelsAstray;
    sort(frame, towardsSun);
    glm::mat4 sunView = sunViewOf(frame.camera, towardsSun);
    drawShadows(sunView);
    figures.instances = figures.triangles = 0;

    FrameBuffer& canvas = canvasFor(target.size);
    canvas.target().clear(frame.background);
    glEnable(GL_DEPTH_TEST);
    glm::mat4 view = viewOf(frame.camera);
    prepareShaders(frame.light, towardsSun, view, sunView);
    // A scene begins with its ground. Drawn last, that is only painted where nothing stands on it.
    glDepthFunc(GL_LEQUAL);
    for (Batch* batch : visible | std::views::reverse) drawSolid(*batch, batch->shader->shader);
    glDepthFunc(GL_LESS);
    drawTranslucent(view);
    glDisable(GL_DEPTH_TEST);
    canvas.copyTo(target);
    target.bind();
  }

  static glm::mat4 viewOf(const WorldCamera& camera) {
    glm::mat3 axes = glm::mat3_cast(camera.rotation);
    vec3 place = camera.position * axes, reach(camera.reach, 0);
    return ladle::viewOf(axes, place - reach - vec3(0, 0, depthBehind), place + reach + vec3(0, 0, depthAhead));
  }

  FrameBuffer& canvasFor(glm::ivec2 size) {
    bool isDouble = smoothing == Smoothing::DoubleSize;
    glm::ivec2 wanted = isDouble ? size * 2 : size;
    if (!canvas || canvas->size() != wanted) {
      canvas.reset();
      canvas.emplace(wanted, smoothing == Smoothing::Samples ? FrameBuffer::Kind::Smoothed : FrameBuffer::Kind::Scene);
    }
    return *canvas;
  }

  /// Puts what can be seen, or can throw its shadow there, with its like.
  void sort(const WorldFrame& frame, const vec3& towardsSun) {
    for (Batch* batch : visible) batch->standing.clear();
    visible.clear();
    faded.clear();
    glm::mat3 axes = glm::mat3_cast(frame.camera.rotation);
    vec3 eye = frame.camera.position * axes;
    // From what stands one unit high to its shadow on the ground, as the camera sees it
    const vec2 toShadow(-towardsSun / std::max(towardsSun.y, 0.1f) * axes);
    const Mesh* last = nullptr;
    Batch* batch = nullptr;
    for (const MeshInstance& instance : frame.meshes) {
      if (instance.mesh != last) batch = &batchOf(*(last = instance.mesh));
      const glm::mat4x3& matrix = instance.matrix;
      vec3 centre = matrix * glm::vec4(batch->centre, 1), seen = centre * axes - eye;
      float scale =
          std::max({glm::dot(matrix[0], matrix[0]), glm::dot(matrix[1], matrix[1]), glm::dot(matrix[2], matrix[2])});
      float radius = batch->radius * std::sqrt(scale);
      vec2 halfWay = toShadow * std::max(0.f, centre.y + radius) / 2.f;
      vec2 outside = glm::abs(vec2(seen) + halfWay) - glm::abs(halfWay) - frame.camera.reach;
      if (std::max(outside.x, outside.y) > radius) continue;
      if (instance.colour.a < 1) {
        if (instance.colour.a > 0) faded.push_back({seen.z, &instance, nullptr});
        continue;
      }
      if (batch->standing.empty()) visible.push_back(batch);
      batch->standing.push_back(instance);
    }
    if (solid.size() > 4 * frame.meshes.size()) {  // most of it is from a world that the player has left
      solid.clear();
      for (auto& [mesh, batch] : batches) batch->room = 0;
    }
    for (Batch* batch : visible) list(*batch);
    solidInstances.fill(solid);
    for (const SpriteInstance& sprite : frame.sprites)
      if (sprite.colour.a > 0) faded.push_back({(sprite.centre * axes).z - eye.z, nullptr, &sprite});
    std::ranges::stable_sort(faded, std::greater(), &Faded::depth);
  }

  /// Each mesh keeps its part of one list: a frame sends that at once, and the device knows where to look.
  void list(Batch& batch) {
    if (batch.standing.size() > batch.room) {
      batch.first = solid.size();
      batch.room = std::bit_ceil(batch.standing.size());
      solid.resize(batch.first + batch.room);
      attachInstances(batch.solid, solidInstances, batch.first);
    }
    std::ranges::copy(batch.standing, solid.begin() + std::ptrdiff_t(batch.first));
  }

  Batch& batchOf(const Mesh& mesh) {
    if (isFar && mesh.fromAfar) return batchOf(*mesh.fromAfar);
    auto& batch = batches[&mesh];
    if (!batch) batch = std::make_unique<Batch>(mesh, shaderFor(mesh.surface), fadedInstance);
    return *batch;
  }

  const MeshShader& shaderFor(const std::string& surface) {
    auto& shader = shaders[surface];
    if (shader) return *shader;
    const bool hasSoftShadows = smoothing != Smoothing::Off;
    try {
      shader = std::make_unique<MeshShader>("surface of a mesh", shaders::meshPixels(surface, hasSoftShadows));
    } catch (const std::runtime_error& error) {
      if (surface.empty()) throw;
      console::error(error.what());
      shader = std::make_unique<MeshShader>("mesh", shaders::meshPixels("", hasSoftShadows));
    }
    return *shader;
  }

  void drawSolid(const Batch& batch, const Shader& shader) {
    drawRow(batch, batch.solid, shader, int(batch.standing.size()));
  }

  void drawFaded(const MeshInstance& instance, const Shader& shader) {
    Batch& batch = batchOf(*instance.mesh);
    fadedInstance.fill(std::span(&instance, 1));
    drawRow(batch, batch.faded, shader, 1);
  }

  void drawRow(const Batch& batch, const VertexArray& array, const Shader& shader, int instances) {
    shader.use();
    array.draw(batch.count, instances);
    ++figures.drawCalls;
    figures.instances += instances;
    figures.triangles += batch.count / 3 * instances;
  }

  void drawShadows(const glm::mat4& sunView) {
    DrawTarget map = shadowMap.target();
    map.clear({});
    glEnable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    shadowShader.shader.use();
    Shader::set(shadowShader.view, sunView);
    for (Batch* batch : visible) drawSolid(*batch, shadowShader.shader);
    for (const Faded& item : faded)
      if (item.mesh) drawFaded(*item.mesh, shadowShader.shader);
  }

  void prepareShaders(const WorldLight& light, const vec3& towardsSun, const glm::mat4& view,
                      const glm::mat4& sunView) {
    shadowMap.texture()->bind(0);
    auto colour = [](const Colour& colour) { return vec3(colour.r, colour.g, colour.b); };
    lamps.clear();
    if (light.lamplight != light.day)  // else they shine for nobody
      for (const WorldLamp& lamp : light.lamps | std::views::take(WorldLight::mostLamps))
        lamps.emplace_back(lamp.centre, lamp.size / 2.f);
    for (auto& [surface, shader] : shaders) {
      shader->shader.use();
      Shader::set(shader->view, view);
      Shader::set(shader->sunView, sunView);
      Shader::set(shader->shadowMap, 0);
      Shader::set(shader->towardsSun, towardsSun);
      Shader::set(shader->ambient, colour(light.ambient));
      Shader::set(shader->sun, colour(light.sun));
      Shader::set(shader->day, colour(light.day));
      Shader::set(shader->lamplight, colour(light.lamplight));
      Shader::set(shader->lampCount, int(lamps.size()));
      Shader::set(shader->lamps, lamps);
    }
  }

  void drawTranslucent(const glm::mat4& view) {
    if (faded.empty()) return;
    fillSprites();
    glEnable(GL_BLEND);
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    int spritesDrawn = 0;
    for (std::size_t i = 0; i < faded.size();) {
      if (faded[i].mesh) {
        drawFadedMesh(*faded[i++].mesh);
        continue;
      }
      const Texture* texture = faded[i].sprite->texture;
      int count = 0;
      while (i < faded.size() && faded[i].sprite && faded[i].sprite->texture == texture) ++i, ++count;
      drawSprites(texture, spritesDrawn, count, view);
      spritesDrawn += count;
    }
    glDisable(GL_BLEND);
    glDepthMask(GL_TRUE);
  }

  /// Its depth first, so that nothing within it shines through.
  void drawFadedMesh(const MeshInstance& instance) {
    shadowMap.texture()->bind(0);
    glDepthMask(GL_TRUE);
    const Batch& batch = batchOf(*instance.mesh);
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    drawFaded(instance, batch.shader->shader);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glDepthFunc(GL_EQUAL);
    drawRow(batch, batch.faded, batch.shader->shader, 1);
    glDepthFunc(GL_LESS);
  }

  void fillSprites() {
    corners.clear();
    for (const Faded& item : faded) {
      if (!item.sprite || corners.size() == mostSprites * 4) continue;
      const SpriteInstance& sprite = *item.sprite;
      std::uint32_t colour = sprite.colour.packed();
      for (vec2 share : {vec2(0, 0), vec2(1, 0), vec2(1, 1), vec2(0, 1)})
        corners.push_back({sprite.centre + sprite.right * (share.x - 0.5f) + sprite.up * (share.y - 0.5f),
                           glm::mix(sprite.low, sprite.high, share), colour});
    }
    if (!corners.empty()) spriteCorners.fill(corners);
  }

  void drawSprites(const Texture* texture, int first, int count, const glm::mat4& view) {
    count = std::min(count, int(mostSprites) - first);
    if (count <= 0) return;
    (texture ? *texture : disc).bind(0);
    spriteShader.use();
    Shader::set(spriteView, view);
    Shader::set(spritePicture, 0);
    glDepthMask(GL_FALSE);
    spriteArray.draw(count * 6, 1, first * 6);
    ++figures.drawCalls;
    figures.instances += count;
    figures.triangles += count * 2;
  }

  Smoothing smoothing;
  Figures figures;
  bool isFar = false;  // so meshes are drawn as they look from afar
  std::optional<FrameBuffer> canvas;
  FrameBuffer shadowMap{glm::ivec2(shadowMapSize), FrameBuffer::Kind::Depth};
  MeshShader shadowShader{"shadow", std::string(shaders::shadowPixels)};
  std::unordered_map<std::string, std::unique_ptr<MeshShader>> shaders;
  Buffer solidInstances{Buffer::Use::EachFrame}, fadedInstance{Buffer::Use::EachFrame};
  std::unordered_map<const Mesh*, std::unique_ptr<Batch>> batches;

  std::vector<MeshInstance> solid;  // what solidInstances has

  // This frame's, kept for their memory
  std::vector<Batch*> visible;
  std::vector<Faded> faded;
  std::vector<SpriteCorner> corners;
  std::vector<glm::vec4> lamps;

  Shader spriteShader{"sprite", shaders::sprite, shaders::spritePixels};
  int spriteView = spriteShader.uniform("view"), spritePicture = spriteShader.uniform("picture");
  Buffer spriteCorners{Buffer::Use::EachFrame}, spriteIndices;
  VertexArray spriteArray;
  Texture disc{discPicture(), Texture::Filter::SmoothWithMipmaps};
};

WorldRenderer::WorldRenderer(Smoothing smoothing) : inside_(std::make_unique<Inside>(smoothing)) {}
WorldRenderer::~WorldRenderer() = default;
void WorldRenderer::draw(const WorldFrame& frame, const DrawTarget& target) {
  inside_->draw(frame, target);
}
const WorldRenderer::Figures& WorldRenderer::figures() const {
  return inside_->figures;
}

}  // namespace ladle
