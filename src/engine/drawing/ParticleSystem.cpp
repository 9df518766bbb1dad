#include "drawing/ParticleSystem.h"

#include <glm/gtc/constants.hpp>

#include "world/Global.h"

namespace Ostra {

namespace {

constexpr float kGravity = 9.81f;
constexpr size_t kMostParticles = 1000;

// A round spot with soft edges. It is the texture of particles without a material.
std::shared_ptr<const Texture> spot() {
  static const std::shared_ptr<const Texture> made = [] {
    constexpr int kSize = 32;
    auto texture = std::make_shared<Texture>(kSize, kSize);
    for (int y = 0; y < kSize; ++y)
      for (int x = 0; x < kSize; ++x) {
        const float out = glm::length((vec2(x, y) + 0.5f) / (kSize / 2.0f) - 1.0f);
        texture->setPixel(x, y, {1, 1, 1, 1 - glm::smoothstep(0.3f, 1.0f, out)});
      }
    return texture;
  }();
  return made;
}

}  // namespace

void ParticleSystem::play() {
  if (playing_) return;
  playing_ = true;
  time_ = 0;
  dueParticles_ = 0;
}

void ParticleSystem::stop() { playing_ = false; }

void ParticleSystem::clear() { particles_.clear(); }

void ParticleSystem::onEnabled() {
  if (playsWhenEnabled) play();
}

void ParticleSystem::onDisabled() {
  stop();
  clear();
}

void ParticleSystem::onAnimation() {
  if (!playing_ && particles_.empty()) return;
  const float passed = World::current().clock.delta();
  for (Particle& particle : particles_) {
    particle.age += passed;
    particle.velocity.y -= kGravity * gravityModifier * passed;
    particle.position += particle.velocity * passed;
  }
  std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.lifetime; });
  if (!playing_) return;
  emitFor(time_ - startDelay, time_ + passed - startDelay);
  time_ += passed;
  if (!looping && time_ - startDelay >= duration) playing_ = false;
}

void ParticleSystem::emitFor(float from, float to) {
  if (!emission || to < 0) return;
  const float cycle = std::max(duration, 0.01f);
  const float end = looping ? to : std::min(to, cycle);
  // Emits a burst of particles for each cycle that has started since the last frame.
  const float firstCycle = from < 0 || time_ == 0 ? 0 : std::floor(from / cycle) + 1;
  for (float at = firstCycle * cycle; at <= to && (looping || at == 0) && particles_.size() < kMostParticles;
      at += cycle)
    for (int i = 0; i < std::min<int>(burst, kMostParticles); ++i) emit(to - at);
  dueParticles_ = std::min<double>(dueParticles_ + std::max(0.0f, end - std::max(from, 0.0f)) * rate, kMostParticles);
  for (; dueParticles_ >= 1; dueParticles_ -= 1) emit(0);
}

void ParticleSystem::emit(float age) {
  if (particles_.size() >= kMostParticles) return;
  const auto varied = [&](float value) { return value * (1 + variety * (random_.fraction() * 2 - 1)); };
  const float lifetime = varied(startLifetime);
  if (age >= lifetime) return;

  // Directions are evenly distributed over a spherical cap around the axis.
  const float least = std::cos(glm::radians(std::clamp(spread, 0.0f, 180.0f)));
  const float along = glm::mix(least, 1.0f, random_.fraction());
  const float angle = random_.fraction() * 2 * glm::pi<float>();
  const vec3 direction(vec2(std::cos(angle), std::sin(angle)) * std::sqrt(std::max(0.0f, 1 - along * along)), along);
  const vec3 off = vec3(random_.fraction(), random_.fraction(), random_.fraction()) * 2.0f - 1.0f;
  vec3 position = off / std::max(glm::length(off), 1.0f) * radius;
  vec3 velocity = direction * varied(startSpeed);
  if (inWorld) {
    position = transform().toWorld(position);
    velocity = transform().rotation() * velocity;
  }
  particles_.push_back({position + velocity * age, velocity, age, lifetime, varied(startSize)});
}

void ParticleSystem::collect(std::vector<DrawItem>& items) {
  if (particles_.empty()) return;
  const CameraPose& view = service<CameraPose>();
  const float scale = transform().scale().x;
  const std::shared_ptr<Mesh> mesh = frameMesh_.begin();
  mesh->vertices.reserve(particles_.size() * 4);
  mesh->indices.reserve(particles_.size() * 6);
  for (const Particle& particle : particles_) {
    const float way = particle.age / particle.lifetime;
    vec3 at = inWorld ? particle.position : transform().toWorld(particle.position);
    float half = particle.size * scale * glm::mix(1.0f, endSize, way) / 2;
    // Moves the particle towards the camera and shrinks it, so that it looks equally large. Otherwise the ground would
    // hide its lower half.
    if (!flat && stretch == 0 && !view.orthographic) {
      const vec3 fromEye = at - view.position;
      const float nearer = 0.8f * half / std::max(glm::length(fromEye), half);
      at -= fromEye * nearer;
      half *= 1 - nearer;
    }
    const Color color{startColor.r * glm::mix(1.0f, endColor.r, way), startColor.g * glm::mix(1.0f, endColor.g, way),
        startColor.b * glm::mix(1.0f, endColor.b, way), startColor.a * glm::mix(1.0f, endColor.a, way)};
    vec3 right = (flat ? vec3(1, 0, 0) : view.right) * half, up = (flat ? vec3(0, 0, 1) : view.up) * half;
    const vec3 flight = (inWorld ? particle.velocity : transform().rotation() * particle.velocity) * stretch;
    if (const vec3 across = glm::cross(flight, view.forward); glm::dot(across, across) > 0) {
      right = glm::normalize(across) * half;
      up = flight / 2.0f;
    }
    const auto first = static_cast<uint32_t>(mesh->vertices.size());
    for (const vec2 corner : {vec2(0, 0), vec2(0, 1), vec2(1, 1), vec2(1, 0)}) {
      const vec2 off = corner * 2.0f - 1.0f;
      mesh->vertices.push_back({at + right * off.x + up * off.y, -view.forward, corner, color});
    }
    for (const uint32_t index : {0, 1, 2, 0, 2, 3}) mesh->indices.push_back(first + index);
  }
  const bool plain = sharedMaterials.empty();
  items.push_back({.mesh = mesh, .material = plain ? nullptr : shownMaterial(), .texture = plain ? spot() : nullptr});
}

const MemberTable<ParticleSystem, Renderer> kParticleSystem = {
    Members<&ParticleSystem::duration, &ParticleSystem::looping, &ParticleSystem::startDelay, &ParticleSystem::emission,
        &ParticleSystem::rate, &ParticleSystem::burst, &ParticleSystem::startLifetime, &ParticleSystem::startSpeed,
        &ParticleSystem::startSize, &ParticleSystem::startColor, &ParticleSystem::variety, &ParticleSystem::spread,
        &ParticleSystem::radius, &ParticleSystem::gravityModifier, &ParticleSystem::endSize, &ParticleSystem::endColor,
        &ParticleSystem::stretch, &ParticleSystem::flat, &ParticleSystem::playsWhenEnabled, &ParticleSystem::inWorld>{},
    {"Play", &ParticleSystem::play},
    {"Stop", &ParticleSystem::stop},
    {"SetRate", &ParticleSystem::setRate},
    {"SetLooping", &ParticleSystem::setLooping},
};

}  // namespace Ostra
