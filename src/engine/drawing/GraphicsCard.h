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

// The position and tint of one copy of a mesh. `rows` are the upper three rows of its matrix.
struct MeshInstance {
  vec4 rows[3];
  Color tint;
};

// The state of a draw call. Items with the same state can be drawn together.
struct DrawState {
  const Material* material = nullptr;  // null: the shader "Plain"
  const Texture* texture = nullptr;    // null: the material's texture, or white
  std::optional<Rect> clip;
  bool mirrored = false;  // true: the matrix mirrors the mesh, which swaps front and back faces
  bool receivesShadow = true;
  BakedLight light;
  friend bool operator==(const DrawState&, const DrawState&) = default;
};

// The light for the view of one camera. See the class Sun for the colours, `lamps` and `shadows`.
struct Lighting {
  vec3 direction{0, -1, 0};  // direction of the sunlight
  Color sun, sky, ground, horizon, zenith;
  float lamps = 0;
  float time = 0;  // seconds of game time; shaders use it, e.g. for swaying in the wind
  float shadows = 0;
  mat4 shadowMatrix{1};  // from world space to the shadow map
};

// Makes all calls to OpenGL. Keeps the programs for shaders, and the copies of meshes and textures on the graphics
// card. The OpenGL context must be current during its whole lifetime.
class GraphicsCard {
public:
  GraphicsCard();
  ~GraphicsCard();
  GraphicsCard(const GraphicsCard&) = delete;

  static std::string name();
  bool isSoftware() const { return software_; }  // true: the processor draws, so that each pixel is expensive

  // `samples`: wanted samples per pixel, more than 1 for antialiasing. If the driver supports fewer, uses its maximum.
  void beginFrame(int width, int height, int samples);
  void endFrame();
  void show() const;    // copies the picture to the window
  void finish() const;  // waits until the picture is complete

  // The brightness of places that are white in a lightmap. It is slightly above 1, the usual maximum.
  static constexpr float kBakedWhite = 1.06f;
  static constexpr int kShadowSize = 1024;  // width and height of the shadow map in pixels
  // Between beginShadows() and endShadows(), only depth is drawn, from the direction of the sun.
  void beginShadows(const mat4& sunMatrix);
  void endShadows();

  void beginView(const mat4& viewProjection, const Lighting& lighting);
  void clear(std::optional<Color> color);  // clears colour and depth; none: only depth

  enum class Depth { Off, Test, TestAndWrite };
  void draw(const Mesh& mesh, const DrawState& state, std::span<const MeshInstance> instances);  // opaque items
  void draw(std::span<const Vertex> vertices, std::span<const uint32_t> indices, const DrawState& state, Depth depth);

  std::shared_ptr<Texture> picture() const;  // the picture of the last frame; null before the first

  // Saves a copy of the picture that was drawn so far. show() copies it back, which is faster than drawing everything
  // again. The copy is lost when the size of the picture changes. Doesn't work with antialiasing.
  enum class SavedPicture { World, Interface };
  void savePicture(SavedPicture what);
  bool canShow(SavedPicture what) const { return fits(saved_[static_cast<int>(what)], 0); }
  void show(SavedPicture what) const { copy(saved_[static_cast<int>(what)], *shown_); }

private:
  struct Program;
  struct GpuMesh {
    unsigned vertexArray = 0, vertices = 0, indices = 0;
    int count = 0;
    bool isPatterned = false;
    uint32_t version = 0;
    uint64_t used = 0;  // last frame in which it was used
  };
  struct GpuTexture {
    unsigned name = 0;
    uint32_t version = 0;
    uint64_t used = 0;
  };
  struct Framebuffer {
    unsigned frame = 0, color = 0, depth = 0;
    ivec2 size{0};
    int samples = 0;
  };

  // A variant of a shader with only the features that an item needs. Without a graphics card, each unnecessary texture
  // access is expensive.
  struct ShaderVariant {
    std::string shader;
    bool isTextured, isPatterned, isShaded, isBaked;
    friend auto operator<=>(const ShaderVariant&, const ShaderVariant&) = default;
  };

  Program& program(const ShaderVariant& form);
  // Prepares OpenGL for a draw call. Returns false if items with this draw state aren't visible now.
  bool use(const DrawState& state, Depth depth, bool isPatterned);
  void bind(const Texture& texture, int place, unsigned sampler);
  unsigned textureFor(const Texture& texture);
  const GpuMesh& meshFor(const Mesh& mesh);
  GpuMesh makeMesh(bool withInstances) const;
  bool fits(const Framebuffer& target, int samples) const;
  // Creates the framebuffer again if it has a wrong size or number of samples. A framebuffer that is only copied to
  // needs no depth.
  void fit(Framebuffer& target, int samples, bool hasDepth) const;
  void copy(const Framebuffer& from, const Framebuffer& to) const;
  void freeUnused();

  std::map<ShaderVariant, std::unique_ptr<Program>> programs_;
  std::unique_ptr<Program> shadowProgram_;
  std::unordered_map<uint64_t, GpuMesh> meshes_;
  std::unordered_map<uint64_t, GpuTexture> textures_;
  GpuMesh oneTimeMesh_;  // for data that is drawn once
  unsigned instances_ = 0;
  // OpenGL samplers: for textures that repeat, and for textures that end at their edges.
  unsigned tiling_ = 0, clamping_ = 0;
  unsigned soft_ = 0;  // an OpenGL sampler like clamping_, but without mipmaps
  // `smooth_` is used for drawing with antialiasing. `picture_` contains the finished frame, `saved_` the pictures that
  // savePicture() has saved.
  Framebuffer smooth_, picture_, saved_[2];
  const Framebuffer* shown_ = &picture_;
  Framebuffer shadows_;
  mat4 viewProjection_{1};
  Lighting lighting_;
  uint64_t view_ = 0;  // increases with each view, so that programs know when to update their uniforms
  uint64_t frame_ = 0;
  int width_ = 0, height_ = 0;
  size_t waiting_ = 0;  // number of triangles of opaque items that were drawn since the last glFlush()
  bool inShadows_ = false;
  bool software_ = false;
  int mostSamples_ = 0;  // samples per pixel that the driver supports; 0 in some virtual machines
};

}  // namespace Ostra
