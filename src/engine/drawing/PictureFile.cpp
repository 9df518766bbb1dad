#include "drawing/PictureFile.h"

#include <SDL_image.h>

#include <cstring>
#include <functional>

#include "reflection/Type.h"
#include "resources/Resources.h"
#include "values/Error.h"
#include "values/Json.h"

namespace Ostra {

namespace {

constexpr int kLargestSide = 8192;

struct Size {
  uint32_t width = 0, height = 0;
};

uint32_t number(std::string_view bytes, size_t at, size_t length) {
  uint32_t value = 0;
  for (size_t i = 0; i < length; ++i) value = value << 8 | static_cast<uint8_t>(bytes[at + i]);
  return value;
}

// Returns the size that the file states, so that it can be checked before decoding.
Size pngSize(std::string_view bytes) {
  if (bytes.size() < 24) throw Error("the file is incomplete");
  return {number(bytes, 16, 4), number(bytes, 20, 4)};
}

Size jpegSize(std::string_view bytes) {
  constexpr std::string_view kEnd = "\xFF\xD9";
  if (bytes.find(kEnd, bytes.size() - std::min<size_t>(bytes.size(), 64)) == std::string_view::npos)
    throw Error("the file is incomplete");  // the library would fill the missing rest with grey
  for (size_t at = 2; at + 9 < bytes.size();) {
    if (number(bytes, at, 1) != 0xFF) throw Error("the picture is damaged");
    const uint32_t kind = number(bytes, at + 1, 1);
    const bool isFrame = kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC;
    if (isFrame) return {number(bytes, at + 7, 2), number(bytes, at + 5, 2)};
    at += kind == 0xFF ? 1 : 2 + number(bytes, at + 2, 2);
  }
  throw Error("it contains no picture");
}

std::shared_ptr<Asset> readPictureAsset(const std::string& path, const std::string& bytes) {
  return readPicture(bytes, path);
}

std::shared_ptr<Texture> makeStandIn() { return std::make_shared<Texture>(16, 16, Color{0.6f, 0.6f, 0.6f, 1}); }

std::string withoutExtension(const std::string& path) { return path.substr(0, path.rfind('.')); }

// Reads a sprite. It is a whole picture, or a part of a picture that a JSON file describes:
//
//   { "texture": "Panels", "rect": [0, 0, 64, 64], "border": [12, 12, 12, 12],
//     "pivot": [0.5, 0], "pixelsPerUnit": 100 }
std::shared_ptr<Asset> readSprite(const std::string& path, const std::string& bytes) {
  const std::string whole = withoutExtension(path);
  if (!path.ends_with(".json")) {
    auto texture = loadResource<Texture>(whole);
    if (!texture) throw Error("the picture can't be loaded as a texture");
    return Sprite::of(texture);
  }
  ReadContext reading(path);
  auto sprite = std::make_shared<Sprite>();
  TypeConverter<Sprite>::read(parseJson(bytes, path), *sprite, reading);
  if (!sprite->texture) throw Error("the sprite's texture is missing");
  if (!(sprite->pixelsPerUnit > 0)) throw Error("pixelsPerUnit can't be {}", sprite->pixelsPerUnit);
  const Rect all = Sprite::of(sprite->texture)->rect;
  const Rect& rect = sprite->rect;
  if (rect.width == 0 && rect.height == 0) sprite->rect = all;
  if (!(rect.x >= 0 && rect.y >= 0 && rect.width > 0 && rect.height > 0 && rect.x + rect.width <= all.width &&
          rect.y + rect.height <= all.height))
    throw Error("the sprite's rectangle lies outside of the picture, which has {} x {} pixels", all.width, all.height);
  return sprite;
}

}  // namespace

std::shared_ptr<Texture> readPicture(std::string_view bytes, const std::string& what) {
  try {
    const bool png = bytes.starts_with("\x89PNG\r\n\x1A\n");
    if (!png && !bytes.starts_with("\xFF\xD8")) throw Error("it is neither PNG nor JPEG");
    const Size size = png ? pngSize(bytes) : jpegSize(bytes);
    if (size.width < 1 || size.height < 1 || size.width > kLargestSide || size.height > kLargestSide)
      throw Error("it has {} x {} pixels. Each side must have 1 to {}.", size.width, size.height, kLargestSide);

    // The library initialises itself at the first use, which isn't thread-safe.
    static const int ready = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG);
    if (ready == 0) throw Error("{}", IMG_GetError());
    SDL_RWops* source = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
    std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> surface(
        IMG_LoadTyped_RW(source, 1, png ? "PNG" : "JPG"), SDL_FreeSurface);
    if (!surface) throw Error("{}", IMG_GetError());
    if (surface->format->format != SDL_PIXELFORMAT_RGBA32)
      surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
    if (!surface) throw Error("{}", SDL_GetError());

    auto texture = std::make_shared<Texture>(surface->w, surface->h);
    const size_t row = static_cast<size_t>(surface->w) * 4;
    uint8_t* to = texture->edit().data();
    for (int y = surface->h - 1; y >= 0; --y, to += row)
      std::memcpy(to, static_cast<const uint8_t*>(surface->pixels) + static_cast<ptrdiff_t>(y) * surface->pitch, row);
    return texture;
  } catch (const std::exception& error) {
    throw Error("Reading the picture {}: {}", what, error.what());
  }
}

namespace {

std::string write(const Texture& texture, const std::function<int(SDL_Surface*, SDL_RWops*)>& save) {
  if (texture.bytesPerPixel() != 4) throw Error("Writing {} as a picture: it has only an alpha channel", texture.name);
  const size_t row = static_cast<size_t>(texture.width()) * 4;
  std::string flipped(texture.bytes().size(), '\0');
  for (size_t y = 0; y < static_cast<size_t>(texture.height()); ++y)
    std::memcpy(&flipped[(static_cast<size_t>(texture.height()) - 1 - y) * row], &texture.bytes()[y * row], row);
  const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> surface(
      SDL_CreateRGBSurfaceWithFormatFrom(
          flipped.data(), texture.width(), texture.height(), 32, static_cast<int>(row), SDL_PIXELFORMAT_RGBA32),
      SDL_FreeSurface);

  std::string file;
  SDL_RWops* target = SDL_AllocRW();
  if (!surface || !target) throw Error("Writing a picture: {}", SDL_GetError());
  target->hidden.unknown.data1 = &file;
  target->size = [](SDL_RWops*) -> Sint64 { return -1; };
  target->seek = [](SDL_RWops*, Sint64, int) -> Sint64 { return -1; };
  target->read = [](SDL_RWops*, void*, size_t, size_t) -> size_t { return 0; };
  target->write = [](SDL_RWops* self, const void* from, size_t size, size_t count) {
    static_cast<std::string*>(self->hidden.unknown.data1)->append(static_cast<const char*>(from), size * count);
    return count;
  };
  target->close = [](SDL_RWops* self) {
    SDL_FreeRW(self);
    return 0;
  };
  if (save(surface.get(), target) != 0) throw Error("Writing a picture: {}", IMG_GetError());
  return file;
}

}  // namespace

std::string writePng(const Texture& texture) {
  return write(texture, [](SDL_Surface* surface, SDL_RWops* target) { return IMG_SavePNG_RW(surface, target, 1); });
}

std::string writeJpeg(const Texture& texture, int quality) {
  return write(
      texture, [&](SDL_Surface* surface, SDL_RWops* target) { return IMG_SaveJPG_RW(surface, target, 1, quality); });
}

const AssetKindInfo kPictures =
    AssetKindInfo::of<Texture>({".png", ".jpg"}, readPictureAsset, makeStandIn, AssetKindInfo::Time::WithArchive);
const AssetKindInfo kSprites =
    AssetKindInfo::of<Sprite>({".sprite.json", ".png", ".jpg"}, readSprite, [] { return Sprite::of(makeStandIn()); });

const MemberTable<Sprite> kSprite = Members<&Sprite::texture, &Sprite::rect, &Sprite::pivot, &Sprite::border,
    &Sprite::isHollow, &Sprite::pixelsPerUnit>{};

}  // namespace Ostra
