#include "drawing/Texture.h"

#include <algorithm>
#include <atomic>
#include <cmath>

#include "values/Error.h"

namespace Ostra {

namespace {

uint64_t nextId() {
  static std::atomic<uint64_t> last = 0;
  return ++last;
}

uint8_t toByte(float part) { return static_cast<uint8_t>(std::lround(std::clamp(part, 0.0f, 1.0f) * 255)); }

}  // namespace

Texture::Texture(int width, int height, int bytesPerPixel)
    : width_(width), height_(height), bytesPerPixel_(bytesPerPixel), id_(nextId()) {
  constexpr int kLargest = 8192;
  if (width < 1 || height < 1 || width > kLargest || height > kLargest)
    throw Error("A texture can't be {} x {} pixels large", width, height);
  bytes_.resize(static_cast<size_t>(width) * static_cast<size_t>(height) * static_cast<size_t>(bytesPerPixel));
}

Texture::Texture(int width, int height, Color fill) : Texture(width, height, 4) {
  if (fill == Color{0, 0, 0, 0}) return;
  const uint8_t pixel[4] = {toByte(fill.r), toByte(fill.g), toByte(fill.b), toByte(fill.a)};
  for (size_t i = 0; i < bytes_.size(); ++i) bytes_[i] = pixel[i % 4];
}

std::shared_ptr<Texture> Texture::stencil(int width, int height) {
  return std::shared_ptr<Texture>(new Texture(width, height, 1));
}

Color Texture::pixel(int x, int y) const {
  const size_t at = static_cast<size_t>(std::clamp(y, 0, height_ - 1)) * static_cast<size_t>(width_) +
                    static_cast<size_t>(std::clamp(x, 0, width_ - 1));
  const auto part = [&](size_t byte) { return static_cast<float>(bytes_[byte]) / 255; };
  if (bytesPerPixel_ == 1) return {1, 1, 1, part(at)};
  return {part(4 * at), part(4 * at + 1), part(4 * at + 2), part(4 * at + 3)};
}

void Texture::setPixel(int x, int y, Color color) {
  if (x < 0 || y < 0 || x >= width_ || y >= height_) throw Error("{} has no pixel ({}, {})", name, x, y);
  const size_t at = static_cast<size_t>(y) * static_cast<size_t>(width_) + static_cast<size_t>(x);
  const uint8_t pixel[4] = {toByte(color.r), toByte(color.g), toByte(color.b), toByte(color.a)};
  if (bytesPerPixel_ == 1)
    bytes_[at] = pixel[3];
  else
    std::copy_n(pixel, 4, &bytes_[4 * at]);
  ++version_;
}

std::vector<uint8_t>& Texture::edit() {
  ++version_;
  return bytes_;
}

std::shared_ptr<Sprite> Sprite::of(std::shared_ptr<Texture> texture) {
  auto sprite = std::make_shared<Sprite>();
  sprite->rect = {0, 0, static_cast<float>(texture->width()), static_cast<float>(texture->height())};
  sprite->name = texture->name;
  sprite->texture = std::move(texture);
  return sprite;
}

}  // namespace Ostra
