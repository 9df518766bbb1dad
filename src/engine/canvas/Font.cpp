#include "canvas/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include "app/Platform.h"
#include "canvas/Unicode.h"
#include "values/Json.h"
#include "world/Global.h"
#include "world/Log.h"

namespace Ostra {

namespace {

constexpr int kFirstAtlas = 512, kLargestAtlas = 2048;

std::filesystem::path findFontFile(const std::string& file) {
  const std::filesystem::path folders[] = {
      service<Platform>().packageFolder / "fonts", "/usr/share/fonts", "/usr/local/share/fonts"};
  std::error_code ignored;
  for (const auto& folder : folders)
    if (std::filesystem::is_regular_file(folder / file, ignored)) return folder / file;
  return {};
}

}  // namespace

struct Font::Face {
  ~Face() {
    if (face) FT_Done_Face(face);
    if (library) FT_Done_FreeType(library);
  }
  FT_Library library = nullptr;
  FT_Face face = nullptr;
  std::string bytes;
};

Font::Font(const std::string& file) {
  name = file;
  const std::filesystem::path found = findFontFile(file);
  if (found.empty())
    Log::errorOnce("There is no font '{}': its letters are shown as boxes", file);
  else
    open([&](Face& face) { return FT_New_Face(face.library, found.c_str(), 0, &face.face); });
}

Font::Font(std::string fontName, std::string bytes) {
  name = std::move(fontName);
  open([&](Face& face) {
    face.bytes = std::move(bytes);
    return FT_New_Memory_Face(face.library, reinterpret_cast<const FT_Byte*>(face.bytes.data()),
        static_cast<FT_Long>(face.bytes.size()), 0, &face.face);
  });
}

Font::~Font() = default;

void Font::open(const std::function<int(Face&)>& open) {
  auto face = std::make_unique<Face>();
  if (FT_Init_FreeType(&face->library) != 0 || open(*face) != 0 || !FT_IS_SCALABLE(face->face))
    throw Error("Reading the font '{}': it is damaged or of an unknown kind", name);
  face_ = std::move(face);
  const auto em = static_cast<float>(face_->face->units_per_EM);
  ascent_ = static_cast<float>(face_->face->ascender) / em;
  descent_ = static_cast<float>(-face_->face->descender) / em;
}

std::shared_ptr<Font> Font::standard() {
  static Global<std::shared_ptr<Font>> standard;
  if (!*standard) *standard = std::make_shared<Font>("truetype/wqy/wqy-microhei.ttc");
  return *standard;
}

bool Font::has(char32_t letter) const { return face_ && FT_Get_Char_Index(face_->face, letter) != 0; }

bool Font::lacks(char32_t letter) const { return face_ && !has(letter); }

float Font::advance(char32_t letter) {
  const auto [known, isNew] = advances_.try_emplace(letter, 0.0f);
  if (!isNew) return known->second;
  if (isInvisible(letter)) return known->second;
  if (has(letter) && FT_Load_Char(face_->face, letter, FT_LOAD_NO_SCALE) == 0)
    return known->second = static_cast<float>(face_->face->glyph->metrics.horiAdvance) /
                           static_cast<float>(face_->face->units_per_EM);
  if (face_)
    Log::writeOnce(LogKind::Warning,
        fmt::format("The font '{}' has no letter U+{:04X}: it is shown as a box", name, static_cast<uint32_t>(letter)));
  return known->second = isWide(letter) ? 1.0f : 0.6f;
}

const Font::Glyph& Font::glyph(char32_t letter, GlyphStyle style) {
  style.pixels = std::clamp(style.pixels, 1, kLargestAtlas / 4);
  const uint64_t key =
      uint64_t{letter} << 32 | static_cast<uint32_t>(style.pixels) << 2 | style.bold << 1 | style.italic;
  if (const auto known = glyphs_.find(key); known != glyphs_.end()) return known->second;

  const GlyphPicture picture = draw(letter, style);
  Glyph glyph;
  if (picture.width > 0 && picture.height > 0) {
    const ivec2 at = takePlace(picture.width, picture.height);  // may clear all glyphs
    const auto size = static_cast<float>(atlas_->width());
    std::vector<uint8_t>& pixels = atlas_->edit();
    for (int y = 0; y < picture.height; ++y)
      for (int x = 0; x < picture.width; ++x) {
        const int row = at.y + picture.height - 1 - y;
        pixels[static_cast<size_t>(row * atlas_->width() + at.x + x)] =
            picture.coverage[static_cast<size_t>(y * picture.width + x)];
      }
    const vec2 extent(picture.width, picture.height);
    glyph.place = {
        static_cast<float>(picture.left), static_cast<float>(picture.top - picture.height), extent.x, extent.y};
    glyph.uv = {static_cast<float>(at.x) / size, static_cast<float>(at.y) / size, extent.x / size, extent.y / size};
  }
  return glyphs_[key] = glyph;
}

Font::GlyphPicture Font::draw(char32_t letter, GlyphStyle style) const {
  if (isInvisible(letter)) return {};
  if (!has(letter)) return box(isWide(letter) ? 1.0f : 0.6f, style.pixels);
  FT_Face face = face_->face;
  FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(style.pixels));
  if (FT_Load_Char(face, letter, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) return {};
  if (style.bold) {
    const FT_Pos strength = style.pixels * 64 / 24;
    FT_Outline_Embolden(&face->glyph->outline, strength);
    FT_Outline_Translate(&face->glyph->outline, -strength / 2, -strength / 2);
  }
  if (style.italic) {
    const FT_Matrix shear = {0x10000, 0x3800, 0, 0x10000};
    FT_Outline_Transform(&face->glyph->outline, &shear);
  }
  if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) != 0) return {};

  const FT_Bitmap& bitmap = face->glyph->bitmap;
  GlyphPicture picture{static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows), face->glyph->bitmap_left,
      face->glyph->bitmap_top, {}};
  picture.coverage.reserve(size_t{bitmap.width} * bitmap.rows);
  for (int y = 0; y < picture.height; ++y) {
    const uint8_t* row = bitmap.buffer + y * bitmap.pitch;
    picture.coverage.insert(picture.coverage.end(), row, row + bitmap.width);
  }
  return picture;
}

Font::GlyphPicture Font::box(float advance, int pixels) {
  const auto part = [&](float of) {
    return std::max(static_cast<int>(std::lround(static_cast<float>(pixels) * of)), 1);
  };
  const int line = part(0.06f);
  GlyphPicture picture{
      std::max(part(advance * 0.8f), 3 * line), std::max(part(0.75f), 3 * line), part(advance * 0.1f), part(0.75f), {}};
  for (int y = 0; y < picture.height; ++y)
    for (int x = 0; x < picture.width; ++x) {
      const bool inside = x >= line && y >= line && x < picture.width - line && y < picture.height - line;
      picture.coverage.push_back(inside ? 0 : 255);
    }
  return picture;
}

// Returns a free place in the atlas. If the atlas is full, replaces it by a new one and forgets all glyphs.
ivec2 Font::takePlace(int width, int height) {
  if (const auto place = places_.take(width, height)) return *place;
  glyphs_.clear();
  int size = atlas_ ? atlas_->width() : 0;
  do size = std::clamp(size * 2, kFirstAtlas, kLargestAtlas);
  while (size < kLargestAtlas && size <= std::max(width, height));
  atlas_ = Texture::stencil(size, size);
  atlas_->name = name + " atlas";
  places_ = RectanglePacker(size);
  return places_.take(width, height).value();
}

namespace {

// {"file": "truetype/wqy/wqy-microhei.ttc"} refers to an installed font.
std::shared_ptr<Asset> readFont(const std::string& path, const std::string& bytes) {
  if (!path.ends_with(".json")) return std::make_shared<Font>(path, bytes);
  const Json description = parseJson(bytes, path);
  const Json* file = member(description, "file");
  if (!file || !file->is_string()) throw Error("the key 'file' is missing. It must name a font file.");
  return std::make_shared<Font>(std::string(file->get_string()));
}

}  // namespace

const AssetKindInfo kFonts = AssetKindInfo::of<Font>({".font.json", ".ttf", ".otf", ".ttc"}, readFont);

}  // namespace Ostra
