#include "drawing/GraphicsCard.h"

#include <GLES3/gl3.h>

#include <GLES2/gl2ext.h>
#include <malloc.h>

#include <cstring>
#include <glm/gtc/type_ptr.hpp>

#include "drawing/Shader.h"
#include "values/Error.h"
#include "world/Log.h"

namespace Ostra {

namespace {

constexpr int kKeptMemory = 64 << 20;
constexpr size_t kTrianglesPerFlush = 3000;  // without a graphics card, glFlush() is called after this many triangles
constexpr uint64_t kFramesUnused = 300;      // after this many frames without use, a mesh or texture is deleted
enum : GLuint { kPosition, kNormal, kUv, kColor, kRows, kTint = kRows + 3 };
enum : GLint { kMain, kShadows, kLightmap, kFirstNamed };  // texture units

constexpr const char* kVertexSource = R"(#version 300 es
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 uvOfVertex;
layout(location = 3) in vec4 color;
layout(location = 4) in vec4 rowX;
layout(location = 5) in vec4 rowY;
layout(location = 6) in vec4 rowZ;
layout(location = 7) in vec4 tint;
uniform mat4 viewProjection;
uniform vec3 sunDirection;
uniform mat4 shadowMatrix;
uniform vec4 sight;
uniform vec4 lightmapPlace;
uniform float time;
out vec3 place;
out vec2 uv;
out vec4 paint;
out vec2 lit;
out vec3 underSun;
out vec2 onLightmap;
flat out vec4 pattern;

// Approximates a sine. Without a graphics card, it is computed for all vertices, also for those that don't sway.
float wave(float turns) {
  float part = fract(turns) * 2.0 - 1.0;
  return 4.0 * part * (abs(part) - 1.0);
}

void main() {
  vec4 local = vec4(position, 1.0);
  place = vec3(dot(rowX, local), dot(rowY, local), dot(rowZ, local));
  underSun = (shadowMatrix * vec4(place, 1.0)).xyz;  // shadows don't sway
  float kind = max(floor(uvOfVertex.x / 1000.0), 0.0);
  if (kind == 5.0) {  // sways: gusts move over the land and reach one object after the other
    float later = uvOfVertex.x + dot(vec2(rowX.w, rowZ.w), vec2(0.05, 0.03));
    place.xz += uvOfVertex.y * (0.7 * wave(time * 0.2 - later) + 0.3 * wave(time * 0.6 - 5.0 * later)) * vec2(0.8, 0.6);
  }
  gl_Position = viewProjection * vec4(place, 1.0);
  pattern = vec4(equal(vec4(kind), vec4(1.0, 2.0, 3.0, 4.0)));
  uv = vec2(uvOfVertex.x - kind * 1000.0, uvOfVertex.y);
  paint = color * tint;
  // Normals are transformed by the cofactors, so that they stay perpendicular on stretched objects.
  vec3 x = cross(rowY.xyz, rowZ.xyz), y = cross(rowZ.xyz, rowX.xyz), z = cross(rowX.xyz, rowY.xyz);
  vec3 facing = normalize(vec3(dot(x, normal), dot(y, normal), dot(z, normal)) * sign(dot(x, rowX.xyz)));
  {turn}
  // Walls use the light of the ground in front of them.
  onLightmap = (position.xz + 1.6 * normal.xz) * lightmapPlace.xy + lightmapPlace.zw;
  lit = vec2(facing.y * 0.5 + 0.5, max(-dot(facing, sunDirection), 0.0));
}
)";

constexpr const char* kSurfaceSource = R"(#version 300 es
precision highp float;
precision highp sampler2DShadow;
in vec3 place;
in vec2 uv;
in vec4 paint;
in vec2 lit;
in vec3 underSun;
in vec2 onLightmap;
{pattern}
uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform vec3 sunLight;
uniform vec3 skyLight;
uniform vec3 groundLight;
uniform vec3 horizon;
uniform vec3 zenith;
uniform float lamps;
uniform float time;
uniform float shadowStrength;
uniform sampler2DShadow shadowPicture;
uniform sampler2D lightmap;
const bool baked = {isBaked};
{properties}
out vec4 result;

void main() {
  vec4 color = {texture}paint * _Color;
  vec3 glow = vec3(0.0);
  { {surface} }
  {light}
  result = color;
}
)";

// Lights the visible side of a double-sided surface, by turning its normal towards the camera.
constexpr const char* kTurnSource = R"(
  if (dot(facing, place * sight.w + sight.xyz) > 0.0) facing = -facing;
)";

constexpr const char* kLightSource = R"(
  float sun = lit.y{shadow};
  color.rgb = color.rgb{baked} * (mix(groundLight, skyLight, lit.x) + sunLight * sun) + glow;
)";

constexpr const char* kShadowed = " * (1.0 - shadowStrength + shadowStrength * texture(shadowPicture, underSun))";

constexpr const char* kBaked = " * {white} * texture(lightmap, onLightmap).rgb";

constexpr const char* kShadowVertexSource = R"(#version 300 es
layout(location = 0) in vec3 position;
layout(location = 4) in vec4 rowX;
layout(location = 5) in vec4 rowY;
layout(location = 6) in vec4 rowZ;
uniform mat4 viewProjection;
void main() {
  vec4 local = vec4(position, 1.0);
  gl_Position = viewProjection * vec4(dot(rowX, local), dot(rowY, local), dot(rowZ, local), 1.0);
}
)";

constexpr const char* kShadowSource = R"(#version 300 es
void main() {}
)";

std::string filled(std::string text, std::string_view mark, const std::string& with) {
  return text.replace(text.find(mark), mark.size(), with);
}

GLuint compile(GLenum stage, const std::string& source) {
  const GLuint shader = glCreateShader(stage);
  const char* text = source.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  GLint fine = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
  if (fine) return shader;
  char why[1024] = "";
  glGetShaderInfoLog(shader, sizeof why, nullptr, why);
  glDeleteShader(shader);
  throw Error("{}", why);
}

// Returns whether the vertex belongs to a face with a pattern. Below 1000, uv.x means a plain face; from 5000 on, a
// swaying one. Must match the shaders.
bool isPatterned(const Vertex& vertex) { return vertex.uv.x >= 1000 && vertex.uv.x < 5000; }

struct MipLevel {
  int width, height;
  std::vector<uint8_t> bytes;
};

// Returns the picture at half the size. OpenGL can make mipmaps itself, but without a graphics card that takes longer
// than reading the picture.
MipLevel halved(const MipLevel& from) {
  MipLevel to{std::max(1, from.width / 2), std::max(1, from.height / 2), {}};
  to.bytes.resize(static_cast<size_t>(4) * to.width * to.height);
  const size_t right = from.width > 1 ? 4 : 0, below = from.height > 1 ? static_cast<size_t>(4) * from.width : 0;
  uint8_t* pixel = to.bytes.data();
  for (int y = 0; y < to.height; ++y) {
    const uint8_t* source = from.bytes.data() + 2 * y * below;
    for (int x = 0; x < to.width; ++x, source += 2 * right)
      for (int i = 0; i < 4; ++i)
        *pixel++ = static_cast<uint8_t>(
            (source[i] + source[i + right] + source[i + below] + source[i + right + below] + 2) / 4);
  }
  return to;
}

std::shared_ptr<const Texture> white() {
  static const auto pixel = std::make_shared<const Texture>(1, 1, Color());
  return pixel;
}

// Returns a vector from which shaders compute the direction from the eye to a point p: p * w + xyz.
vec4 sightOf(const mat4& viewProjection) {
  // Position of the eye; for an orthographic camera, its direction.
  const vec4 eye = glm::inverse(viewProjection) * vec4(0, 0, 1, 0);
  return std::abs(eye.w) > 1e-9f ? vec4(-vec3(eye) / eye.w, 1) : eye;
}

vec3 rgb(const Color& color) { return {color.r, color.g, color.b}; }

}  // namespace

struct GraphicsCard::Program {
  Program(const Shader& shader, const ShaderVariant& form)
      : Program(filled(kVertexSource, "{turn}", shader.doubleSided ? kTurnSource : ""), surfaceSource(shader, form)) {
    doubleSided = shader.doubleSided;
    adds = shader.blend == Shader::Blend::Add;
    hidesItself = shader.hidesItself;
    isLamplight = shader.isLamplight;
    for (const auto& [name, value] : shader.properties) properties.push_back({name, at(name.c_str()), value});
    for (const auto& [name, value] : shader.textures) {
      glUniform1i(at(name.c_str()), kFirstNamed + static_cast<GLint>(textures.size()));
      textures.push_back({name, value});
    }
  }

  Program(const std::string& form, const std::string& surface) {
    const GLuint vertex = compile(GL_VERTEX_SHADER, form), fragment = compile(GL_FRAGMENT_SHADER, surface);
    number = glCreateProgram();
    glAttachShader(number, vertex);
    glAttachShader(number, fragment);
    glLinkProgram(number);
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    GLint fine = 0;
    glGetProgramiv(number, GL_LINK_STATUS, &fine);
    if (!fine) {
      glDeleteProgram(number);
      throw Error("the vertex shader and the fragment shader can't be linked");
    }
    viewProjection = at("viewProjection");
    color = at("_Color");
    shadowStrength = at("shadowStrength");
    lightmapPlace = at("lightmapPlace");
    glUseProgram(number);
    glUniform1i(at("_MainTex"), kMain);
    glUniform1i(at("shadowPicture"), kShadows);
    glUniform1i(at("lightmap"), kLightmap);
  }
  ~Program() { glDeleteProgram(number); }
  Program(const Program&) = delete;

  static std::string surfaceSource(const Shader& shader, const ShaderVariant& form) {
    std::string properties;
    for (const auto& [name, value] : shader.properties) properties += fmt::format("uniform float {};\n", name);
    for (const auto& [name, value] : shader.textures) properties += fmt::format("uniform sampler2D {};\n", name);
    std::string source = filled(kSurfaceSource, "{properties}", properties);
    source =
        filled(source, "{pattern}", form.isPatterned ? "flat in vec4 pattern;" : "const vec4 pattern = vec4(0.0);");
    source = filled(source, "{texture}", form.isTextured ? "texture(_MainTex, uv) * " : "");
    source = filled(source, "{isBaked}", form.isBaked ? "true" : "false");
    std::string light = filled(kLightSource, "{shadow}", form.isShaded ? kShadowed : "");
    light = filled(light, "{baked}",
        form.isBaked ? filled(kBaked, "{white}", fmt::format("{:f}", GraphicsCard::kBakedWhite)) : "");
    source = filled(source, "{light}", shader.lit ? light : "");
    return filled(source, "{surface}", shader.surface);
  }

  GLint at(const char* name) const { return glGetUniformLocation(number, name); }

  void setView(const mat4& matrix, const Lighting& lighting) const {
    glUniformMatrix4fv(viewProjection, 1, GL_FALSE, glm::value_ptr(matrix));
    glUniform4fv(at("sight"), 1, glm::value_ptr(sightOf(matrix)));
    glUniform3fv(at("sunDirection"), 1, glm::value_ptr(lighting.direction));
    glUniform3fv(at("sunLight"), 1, glm::value_ptr(rgb(lighting.sun)));
    glUniform3fv(at("skyLight"), 1, glm::value_ptr(rgb(lighting.sky)));
    glUniform3fv(at("groundLight"), 1, glm::value_ptr(rgb(lighting.ground)));
    glUniform3fv(at("horizon"), 1, glm::value_ptr(rgb(lighting.horizon)));
    glUniform3fv(at("zenith"), 1, glm::value_ptr(rgb(lighting.zenith)));
    glUniform1f(at("lamps"), lighting.lamps);
    glUniform1f(at("time"), lighting.time);
    glUniformMatrix4fv(at("shadowMatrix"), 1, GL_FALSE, glm::value_ptr(lighting.shadowMatrix));
  }

  struct ShaderUniform {
    std::string name;
    GLint place;
    float fallback;
  };

  GLuint number = 0;
  GLint viewProjection = -1, color = -1, shadowStrength = -1, lightmapPlace = -1;
  std::vector<ShaderUniform> properties;
  std::vector<std::pair<std::string, std::shared_ptr<const Texture>>> textures;
  bool doubleSided = true, adds = false, hidesItself = false, isLamplight = false;
  uint64_t view = 0;  // the view for which the uniforms were set last
};

std::string GraphicsCard::name() {
  const auto* const renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  return renderer ? renderer : "";
}

GraphicsCard::GraphicsCard() {
  for (const char* const software : {"llvmpipe", "softpipe", "SwiftShader"})
    if (name().find(software) != std::string::npos) software_ = true;
  // Without a graphics card, each draw call allocates and frees memory for its triangles. Keeping that memory in the
  // process saves a fifth of the frame time.
  if (software_) {
    mallopt(M_TRIM_THRESHOLD, kKeptMemory);
    mallopt(M_MMAP_THRESHOLD, kKeptMemory);
    mallopt(M_TOP_PAD, kKeptMemory / 4);
  }
  glGetIntegerv(GL_MAX_SAMPLES, &mostSamples_);
  // Some drivers give the window a framebuffer that would convert the colours to sRGB a second time.
  glDisable(GL_FRAMEBUFFER_SRGB_EXT);
  glGetError();  // other drivers don't know this setting
  glFrontFace(GL_CW);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  shadowProgram_ = std::make_unique<Program>(kShadowVertexSource, kShadowSource);
  glGenBuffers(1, &instances_);
  oneTimeMesh_ = makeMesh(false);
  // Defaults for draw calls without instances: an identity matrix and a white tint.
  for (GLuint row = 0; row < 3; ++row) glVertexAttrib4f(kRows + row, row == 0, row == 1, row == 2, 0);
  glVertexAttrib4f(kTint, 1, 1, 1, 1);

  for (GLuint* sampler : {&tiling_, &clamping_}) {
    glGenSamplers(1, sampler);
    const GLint wrap = sampler == &tiling_ ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glSamplerParameteri(*sampler, GL_TEXTURE_WRAP_S, wrap);
    glSamplerParameteri(*sampler, GL_TEXTURE_WRAP_T, wrap);
    glSamplerParameteri(*sampler, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
    glSamplerParameteri(*sampler, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  }

  glGenSamplers(1, &soft_);
  for (const GLenum side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glSamplerParameteri(soft_, side, GL_CLAMP_TO_EDGE);
  for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
    glSamplerParameteri(soft_, filter, GL_LINEAR);

  glGenTextures(1, &shadows_.depth);
  glActiveTexture(GL_TEXTURE0 + kShadows);
  glBindTexture(GL_TEXTURE_2D, shadows_.depth);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT16, kShadowSize, kShadowSize);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  glActiveTexture(GL_TEXTURE0);
  glGenFramebuffers(1, &shadows_.frame);
  glBindFramebuffer(GL_FRAMEBUFFER, shadows_.frame);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, shadows_.depth, 0);
}

// Deletes only the programs. The window destroys everything else together with its OpenGL context.
GraphicsCard::~GraphicsCard() = default;

bool GraphicsCard::fits(const Framebuffer& target, int samples) const {
  return target.frame && target.size == ivec2(width_, height_) && target.samples == samples;
}

void GraphicsCard::fit(Framebuffer& target, int samples, bool hasDepth) const {
  if (fits(target, samples) && (target.depth || !hasDepth)) return;
  if (target.frame) {
    glDeleteFramebuffers(1, &target.frame);
    glDeleteRenderbuffers(1, &target.color);
    glDeleteRenderbuffers(1, &target.depth);
    target = {};
  }
  target.size = {width_, height_};
  target.samples = samples;
  glGenFramebuffers(1, &target.frame);
  glBindFramebuffer(GL_FRAMEBUFFER, target.frame);
  const auto attach = [&](GLuint& buffer, GLenum attachment, GLenum format) {
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width_, height_);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
  };
  attach(target.color, GL_COLOR_ATTACHMENT0, GL_RGBA8);
  if (hasDepth) attach(target.depth, GL_DEPTH_ATTACHMENT, GL_DEPTH_COMPONENT24);
  if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
    throw Error("The graphics driver can't draw {} x {} pixels with {} samples per pixel", width_, height_, samples);
}

void GraphicsCard::beginFrame(int width, int height, int samples) {
  ++frame_;
  width_ = width;
  height_ = height;
  samples = std::min(samples, mostSamples_);
  const bool isSmooth = samples > 1;
  fit(picture_, 0, !isSmooth);
  if (isSmooth) fit(smooth_, samples, true);
  shown_ = isSmooth ? &smooth_ : &picture_;
  glBindFramebuffer(GL_FRAMEBUFFER, shown_->frame);
  glViewport(0, 0, width_, height_);
}

void GraphicsCard::endFrame() {
  if (shown_ == &smooth_) copy(smooth_, picture_);
  if (frame_ % 60 == 0) freeUnused();
}

void GraphicsCard::show() const { copy(picture_, {}); }

void GraphicsCard::copy(const Framebuffer& from, const Framebuffer& to) const {
  glDisable(GL_SCISSOR_TEST);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, from.frame);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.frame);
  glBlitFramebuffer(0, 0, width_, height_, 0, 0, width_, height_, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void GraphicsCard::savePicture(SavedPicture what) {
  Framebuffer& saved = saved_[static_cast<int>(what)];
  fit(saved, 0, false);
  copy(*shown_, saved);
  glBindFramebuffer(GL_FRAMEBUFFER, shown_->frame);
}

void GraphicsCard::finish() const { glFinish(); }

std::shared_ptr<Texture> GraphicsCard::picture() const {
  if (!picture_.frame) return nullptr;
  auto picture = std::make_shared<Texture>(width_, height_);
  std::vector<uint8_t>& bytes = picture->edit();
  glBindFramebuffer(GL_READ_FRAMEBUFFER, picture_.frame);
  glReadPixels(0, 0, width_, height_, GL_RGBA, GL_UNSIGNED_BYTE, bytes.data());
  for (size_t alpha = 3; alpha < bytes.size(); alpha += 4) bytes[alpha] = 255;
  return picture;
}

void GraphicsCard::beginShadows(const mat4& sunMatrix) {
  inShadows_ = true;
  viewProjection_ = sunMatrix;
  ++view_;
  glBindFramebuffer(GL_FRAMEBUFFER, shadows_.frame);
  glViewport(0, 0, kShadowSize, kShadowSize);
  glDisable(GL_SCISSOR_TEST);
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT);
  glEnable(GL_POLYGON_OFFSET_FILL);
  glPolygonOffset(2, 4);
}

void GraphicsCard::endShadows() {
  inShadows_ = false;
  glDisable(GL_POLYGON_OFFSET_FILL);
  glBindFramebuffer(GL_FRAMEBUFFER, shown_->frame);
  glViewport(0, 0, width_, height_);
}

void GraphicsCard::beginView(const mat4& viewProjection, const Lighting& lighting) {
  viewProjection_ = viewProjection;
  lighting_ = lighting;
  ++view_;
}

void GraphicsCard::clear(std::optional<Color> color) {
  glDisable(GL_SCISSOR_TEST);
  glDepthMask(GL_TRUE);
  if (color) glClearColor(color->r, color->g, color->b, 1);
  glClear(GL_DEPTH_BUFFER_BIT | (color ? GL_COLOR_BUFFER_BIT : 0));
}

// If the shader doesn't compile, logs that and uses the shader "Default".
GraphicsCard::Program& GraphicsCard::program(const ShaderVariant& form) {
  std::unique_ptr<Program>& program = programs_[form];
  if (program) return *program;
  const std::shared_ptr<const Shader> shader = Shader::named(form.shader);
  try {
    program = std::make_unique<Program>(*shader, form);
  } catch (const std::exception& error) {
    Log::errorOnce("The shader '{}' can't be used: {}", form.shader, error.what());
    program = std::make_unique<Program>(*Shader::named("Default"), form);
  }
  return *program;
}

bool GraphicsCard::use(const DrawState& state, Depth depth, bool isPatterned) {
  static const std::string kPlain = "Plain";
  std::shared_ptr<Texture> ownTexture;
  const Texture* texture = state.texture;
  if (!texture && state.material && !inShadows_) {
    ownTexture = state.material->get<std::shared_ptr<Texture>>("_MainTex");
    texture = ownTexture.get();
  }
  const bool isShaded = inShadows_ || (state.receivesShadow && lighting_.shadows > 0);
  const bool isBaked = state.light.picture && !inShadows_;
  const Program& surface = this->program(
      {state.material ? state.material->shader : kPlain, texture != nullptr, isPatterned, isShaded, isBaked});
  if (surface.isLamplight && lighting_.lamps <= 0) return false;
  Program& program = inShadows_ ? *shadowProgram_ : const_cast<Program&>(surface);
  glUseProgram(program.number);
  if (std::exchange(program.view, view_) != view_) program.setView(viewProjection_, lighting_);
  if (isShaded) glUniform1f(program.shadowStrength, lighting_.shadows);

  if (surface.doubleSided) {
    glDisable(GL_CULL_FACE);
  } else {
    glEnable(GL_CULL_FACE);
    glFrontFace(state.mirrored ? GL_CCW : GL_CW);
  }
  if (depth == Depth::Off)
    glDisable(GL_DEPTH_TEST);
  else
    glEnable(GL_DEPTH_TEST);
  glDepthMask(depth == Depth::TestAndWrite || (depth == Depth::Test && surface.hidesItself));
  // Draws nothing on the border of the shadow map. Points outside of the map use the value of the border, which means
  // no shadow.
  if (inShadows_) {
    glEnable(GL_SCISSOR_TEST);
    glScissor(1, 1, kShadowSize - 2, kShadowSize - 2);
  } else if (state.clip) {
    const ivec2 from(std::lround(state.clip->x), std::lround(state.clip->y));
    const ivec2 to(std::lround(state.clip->x + state.clip->width), std::lround(state.clip->y + state.clip->height));
    glEnable(GL_SCISSOR_TEST);
    glScissor(from.x, from.y, std::max(0, to.x - from.x), std::max(0, to.y - from.y));
  } else {
    glDisable(GL_SCISSOR_TEST);
  }
  if (inShadows_) {
    glDisable(GL_BLEND);
    return true;
  }

  if (depth == Depth::TestAndWrite) {
    glDisable(GL_BLEND);
  } else {
    glEnable(GL_BLEND);
    glBlendFunc(GL_SRC_ALPHA, program.adds ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
  }
  const Color color = state.material ? state.material->get<Color>("_Color") : Color();
  glUniform4f(program.color, color.r, color.g, color.b, color.a);
  for (const Program::ShaderUniform& property : program.properties)
    glUniform1f(property.place, state.material ? state.material->get<float>(property.name, property.fallback) : 0);
  for (size_t i = 0; i < program.textures.size(); ++i) {
    const auto& [name, fallback] = program.textures[i];
    const auto own = state.material ? state.material->get<std::shared_ptr<Texture>>(name) : nullptr;
    bind(own ? *own : fallback ? *fallback : *white(), kFirstNamed + static_cast<int>(i), tiling_);
  }
  if (texture) bind(*texture, kMain, state.material ? tiling_ : clamping_);
  if (isBaked) {
    glUniform4fv(program.lightmapPlace, 1, state.light.place.data());
    bind(*state.light.picture, kLightmap, soft_);
  }
  return true;
}

void GraphicsCard::bind(const Texture& texture, int place, unsigned sampler) {
  if (place != kMain) glActiveTexture(GL_TEXTURE0 + place);
  glBindTexture(GL_TEXTURE_2D, textureFor(texture));
  glBindSampler(place, sampler);
  if (place != kMain) glActiveTexture(GL_TEXTURE0);
}

void GraphicsCard::draw(const Mesh& mesh, const DrawState& state, std::span<const MeshInstance> instances) {
  if (mesh.indices.empty() || instances.empty()) return;
  const GpuMesh& held = meshFor(mesh);
  if (!use(state, Depth::TestAndWrite, held.isPatterned)) return;
  glBindVertexArray(held.vertexArray);
  glBindBuffer(GL_ARRAY_BUFFER, instances_);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(instances.size_bytes()), instances.data(), GL_STREAM_DRAW);
  glDrawElementsInstanced(GL_TRIANGLES, held.count, GL_UNSIGNED_INT, nullptr, static_cast<GLsizei>(instances.size()));
  // Without a graphics card, worker threads draw the triangles. glFlush() lets them start before the frame is complete.
  waiting_ += mesh.indices.size() / 3 * instances.size();
  if (!software_ || waiting_ < kTrianglesPerFlush) return;
  glFlush();
  waiting_ = 0;
}

void GraphicsCard::draw(
    std::span<const Vertex> vertices, std::span<const uint32_t> indices, const DrawState& state, Depth depth) {
  if (indices.empty() || !use(state, depth, true)) return;
  glBindVertexArray(oneTimeMesh_.vertexArray);
  glBindBuffer(GL_ARRAY_BUFFER, oneTimeMesh_.vertices);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size_bytes()), vertices.data(), GL_STREAM_DRAW);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size_bytes()), indices.data(), GL_STREAM_DRAW);
  glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(indices.size()), GL_UNSIGNED_INT, nullptr);
}

GraphicsCard::GpuMesh GraphicsCard::makeMesh(bool withInstances) const {
  GpuMesh held;
  glGenVertexArrays(1, &held.vertexArray);
  glGenBuffers(1, &held.vertices);
  glGenBuffers(1, &held.indices);
  glBindVertexArray(held.vertexArray);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, held.indices);
  const auto point = [](GLuint place, GLint count, size_t size, size_t offset, GLuint perInstance) {
    glEnableVertexAttribArray(place);
    glVertexAttribPointer(
        place, count, GL_FLOAT, GL_FALSE, static_cast<GLsizei>(size), reinterpret_cast<const void*>(offset));
    glVertexAttribDivisor(place, perInstance);
  };
  glBindBuffer(GL_ARRAY_BUFFER, held.vertices);
  point(kPosition, 3, sizeof(Vertex), offsetof(Vertex, position), 0);
  point(kNormal, 3, sizeof(Vertex), offsetof(Vertex, normal), 0);
  point(kUv, 2, sizeof(Vertex), offsetof(Vertex, uv), 0);
  point(kColor, 4, sizeof(Vertex), offsetof(Vertex, color), 0);
  if (!withInstances) return held;
  glBindBuffer(GL_ARRAY_BUFFER, instances_);
  for (GLuint row = 0; row < 3; ++row)
    point(kRows + row, 4, sizeof(MeshInstance), offsetof(MeshInstance, rows) + row * sizeof(vec4), 1);
  point(kTint, 4, sizeof(MeshInstance), offsetof(MeshInstance, tint), 1);
  return held;
}

const GraphicsCard::GpuMesh& GraphicsCard::meshFor(const Mesh& mesh) {
  GpuMesh& held = meshes_[mesh.id()];
  const bool fresh = !held.vertexArray;
  if (fresh) held = makeMesh(true);
  held.used = frame_;
  if (!fresh && held.version == mesh.version()) return held;
  held.version = mesh.version();
  held.count = static_cast<int>(mesh.indices.size());
  held.isPatterned = std::ranges::any_of(mesh.vertices, isPatterned);
  glBindVertexArray(held.vertexArray);
  glBindBuffer(GL_ARRAY_BUFFER, held.vertices);
  const GLenum use = fresh ? GL_STATIC_DRAW : GL_STREAM_DRAW;
  glBufferData(
      GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.vertices.size() * sizeof(Vertex)), mesh.vertices.data(), use);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.indices.size() * sizeof(uint32_t)),
      mesh.indices.data(), use);
  return held;
}

unsigned GraphicsCard::textureFor(const Texture& texture) {
  GpuTexture& held = textures_[texture.id()];
  held.used = frame_;
  const bool fresh = !held.name;
  if (!fresh && held.version == texture.version()) return held.name;
  if (fresh) glGenTextures(1, &held.name);
  held.version = texture.version();
  glBindTexture(GL_TEXTURE_2D, held.name);
  const bool isStencil = texture.bytesPerPixel() == 1;
  const GLenum bytes = isStencil ? GL_RED : GL_RGBA;
  if (!fresh) {
    glTexSubImage2D(
        GL_TEXTURE_2D, 0, 0, 0, texture.width(), texture.height(), bytes, GL_UNSIGNED_BYTE, texture.bytes().data());
    // A texture that changes after its first upload no longer uses mipmaps.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
    return held.name;
  }
  glTexImage2D(GL_TEXTURE_2D, 0, isStencil ? GL_R8 : GL_RGBA8, texture.width(), texture.height(), 0, bytes,
      GL_UNSIGNED_BYTE, texture.bytes().data());
  if (isStencil) {
    for (const GLenum color : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B})
      glTexParameteri(GL_TEXTURE_2D, color, GL_ONE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
    return held.name;
  }
  MipLevel smaller{texture.width(), texture.height(), texture.bytes()};
  for (GLint level = 1; smaller.width > 1 || smaller.height > 1; ++level) {
    smaller = halved(smaller);
    glTexImage2D(GL_TEXTURE_2D, level, GL_RGBA8, smaller.width, smaller.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
        smaller.bytes.data());
  }
  return held.name;
}

void GraphicsCard::freeUnused() {
  const auto unused = [&](const auto& entry) { return entry.second.used + kFramesUnused < frame_; };
  for (const auto& entry : meshes_)
    if (unused(entry)) {
      glDeleteVertexArrays(1, &entry.second.vertexArray);
      glDeleteBuffers(1, &entry.second.vertices);
      glDeleteBuffers(1, &entry.second.indices);
    }
  for (const auto& entry : textures_)
    if (unused(entry)) glDeleteTextures(1, &entry.second.name);
  std::erase_if(meshes_, unused);
  std::erase_if(textures_, unused);
}

}  // namespace Ostra
