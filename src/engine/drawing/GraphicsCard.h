#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "drawing/BakedLight.h"
#include "drawing/Material.h"
#include "drawing/Mesh.h"
#include "drawing/Texture.h"

namespace Ostra {

class Shader;

// One copy of a mesh: the upper three rows of its matrix, and its tint.
struct Instance {
  vec4 rows[3];
  Color tint;
};

// What one drawing call takes from its items: items that agree in it are drawn at once.
struct Look {
  const Material* material = nullptr;  // none: plain
  const Texture* texture = nullptr;    // none: that of the material, else white
  std::optional<Rect> clip;
  bool mirrored = false;  // front and back are exchanged
  bool receivesShadow = true;
  BakedLight light;
  friend bool operator==(const Look&, const Look&) = default;
};

struct Lighting {
  vec3 direction{0, -1, 0};  // in which the sun shines
  Color sun, sky, ground, horizon, zenith;
  float lamps = 0;
  float time = 0;  // seconds, for what moves in the wind
  float shadows = 0;
  mat4 shadowMatrix{1};  // from the world into the picture of the shadows
};

// All that is said to OpenGL: programs made from shaders, and the copies that the card keeps of meshes and textures.
// Needs the context to be current from its making to its end.
class GraphicsCard {
public:
  GraphicsCard();
  ~GraphicsCard();
  GraphicsCard(const GraphicsCard&) = delete;

  static std::string name();
  bool isSoftware() const { return software_; }  // the processor does it all, so each pixel counts

  void beginFrame(int width, int height, int samples);  // samples for each pixel: more than 1 smooth the edges
  void endFrame();
  void show() const;    // copies the picture into the window
  void finish() const;  // waits until the picture is whole

  static constexpr float kBakedWhite = 1.06f;  // how much light white means in its pictures: more than falls on most
  static constexpr int kShadowSize = 1024;     // of the picture of the shadows, in pixels
  // Between these, only depth is drawn, as the sun sees it.
  void beginShadows(const mat4& sunMatrix);
  void endShadows();

  void beginView(const mat4& viewProjection, const Lighting& lighting);
  void clear(std::optional<Color> color);  // and depth; only depth when none is given

  enum class Depth { Off, Test, TestAndWrite };
  void draw(const Mesh& mesh, const Look& look, std::span<const Instance> instances);  // solid things
  void draw(std::span<const Vertex> vertices, std::span<const uint32_t> indices, const Look& look, Depth depth);

  std::shared_ptr<Texture> picture() const;  // what the last frame drew; none before the first

  // What is drawn so far is kept, and shown again in place of drawing it, as long as it fits. Not for smooth edges.
  enum class Kept { World, Interface };
  void keep(Kept what);
  bool canShow(Kept what) const { return fits(kept_[static_cast<int>(what)], 0); }
  void show(Kept what) const { copy(kept_[static_cast<int>(what)], *shown_); }

private:
  struct Program;
  struct HeldMesh {
    unsigned vertexArray = 0, vertices = 0, indices = 0;
    int count = 0;
    bool isPatterned = false;
    uint32_t version = 0;
    uint64_t used = 0;  // the last frame that did
  };
  struct HeldTexture {
    unsigned name = 0;
    uint32_t version = 0;
    uint64_t used = 0;
  };
  struct Target {  // what is drawn on
    unsigned frame = 0, color = 0, depth = 0;
    ivec2 size{0};
    int samples = 0;
  };

  // What a program can leave out costs nothing: without a graphics card, each look at a texture counts.
  struct Form {
    std::string shader;
    bool isTextured, isPatterned, isShaded, isBaked;
    friend auto operator<=>(const Form&, const Form&) = default;
  };

  Program& program(const Form& form);
  bool use(const Look& look, Depth depth, bool isPatterned);  // false: there is nothing to see of it now
  void bind(const Texture& texture, int place, unsigned sampler);
  unsigned textureFor(const Texture& texture);
  const HeldMesh& meshFor(const Mesh& mesh);
  HeldMesh makeMesh(bool withInstances) const;
  bool fits(const Target& target, int samples) const;
  void fit(Target& target, int samples, bool hasDepth) const;  // what is only copied to needs none
  void copy(const Target& from, const Target& to) const;
  void freeUnused();

  std::map<Form, std::unique_ptr<Program>> programs_;
  std::unique_ptr<Program> shadowProgram_;
  std::unordered_map<uint64_t, HeldMesh> meshes_;
  std::unordered_map<uint64_t, HeldTexture> textures_;
  HeldMesh passing_;  // for what is drawn once and differs each frame
  unsigned instances_ = 0;
  unsigned tiling_ = 0, clamping_ = 0;  // how textures go on beyond their edges
  unsigned soft_ = 0;                   // as clamping_, and without smaller copies
  Target smooth_, picture_, kept_[2];
  const Target* shown_ = &picture_;
  Target shadows_;
  mat4 viewProjection_{1};
  Lighting lighting_;
  uint64_t view_ = 0;  // counts up, so that each program hears of a new one
  uint64_t frame_ = 0;
  int width_ = 0, height_ = 0;
  size_t waiting_ = 0;  // triangles that nobody has begun to fill
  bool inShadows_ = false;
  bool software_ = false;
};

}  // namespace Ostra
