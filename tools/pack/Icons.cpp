// content/icons/ -> GameAssets/IconObjectDictionary/<Set>, GameAssets/HeroPic/<Name>.png and the like. See
// content/icons/README.md.

#include <SDL_image.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <memory>
#include <sstream>
#include <vector>

#include "ModelPicture.h"
#include "Packing.h"
#include "assets/AssetType.h"
#include "canvas/Font.h"
#include "canvas/Unicode.h"
#include "drawing/PictureFile.h"
#include "drawing/Renderer.h"
#include "values/Error.h"
#include "values/Json.h"
#include "world/Files.h"

using Ostra::Error, Ostra::Json, Ostra::JsonArray, Ostra::JsonObject, Ostra::Texture;

namespace {

constexpr int kGrades = 7;
constexpr int kDrawingSize = 64;

using Row = std::vector<std::string>;

std::vector<std::string> split(const std::string& text, char mark) {
  std::vector<std::string> parts;
  std::istringstream stream(text);
  for (std::string part; std::getline(stream, part, mark);) {
    if (part.ends_with('\r')) part.pop_back();  // the end of a line in a file from Windows
    parts.push_back(part);
  }
  return parts;
}

std::string replaced(std::string text, const std::string& from, const std::string& to) {
  for (size_t at = 0; (at = text.find(from, at)) != std::string::npos; at += to.size())
    text.replace(at, from.size(), to);
  return text;
}

// Returns red, green and blue of a colour such as "#ff8000".
std::array<unsigned, 3> partsOf(const std::string& colour) {
  std::array<unsigned, 3> parts{};
  if (std::sscanf(colour.c_str(), "#%2x%2x%2x", parts.data(), &parts[1], &parts[2]) != 3)
    throw Error("'{}' isn't a colour such as #ff8000", colour);
  return parts;
}

std::string darker(const std::string& colour) {
  const auto [red, green, blue] = partsOf(colour);
  return fmt::format("#{:02x}{:02x}{:02x}", red * 6 / 10, green * 6 / 10, blue * 6 / 10);
}

// Draws a picture over another one. With `isInside` it is only visible where the picture below isn't transparent.
void drawOver(Texture& below, const Texture& above, bool isInside = false) {
  uint8_t* to = below.edit().data();
  const uint8_t* from = above.bytes().data();
  for (size_t i = 0; i < above.bytes().size(); i += 4, to += 4, from += 4) {
    const int alpha = isInside ? from[3] * to[3] / 255 : from[3];
    const int kept = to[3] * (255 - alpha) / 255, whole = alpha + kept;
    for (int channel = 0; channel < 3; ++channel)
      to[channel] = static_cast<uint8_t>(whole == 0 ? 0 : (from[channel] * alpha + to[channel] * kept) / whole);
    to[3] = static_cast<uint8_t>(whole);
  }
}

// Returns a picture with only the middle `height` rows of another picture.
std::shared_ptr<Texture> middleRows(const Texture& picture, int height) {
  auto middle = std::make_shared<Texture>(picture.width(), height);
  const size_t row = static_cast<size_t>(picture.width()) * 4;
  const auto first = static_cast<size_t>((picture.height() - height) / 2);
  std::memcpy(middle->edit().data(), picture.bytes().data() + first * row, static_cast<size_t>(height) * row);
  return middle;
}

// Adds a dark edge of one pixel, so that white letters can be read on bright pictures.
std::shared_ptr<Texture> outlined(const Texture& picture) {
  constexpr float kInk = 0.12f, kStrength = 0.7f;
  auto made = std::make_shared<Texture>(picture.width(), picture.height());
  for (int y = 1; y < picture.height() - 1; ++y)
    for (int x = 1; x < picture.width() - 1; ++x) {
      float around = 0;
      for (int beside = 0; beside < 9; ++beside)
        around = std::max(around, picture.pixel(x + beside % 3 - 1, y + beside / 3 - 1).a * kStrength);
      const float own = picture.pixel(x, y).a, whole = own + around * (1 - own);
      const float tone = whole > 0 ? std::lerp(kInk, 1.0f, own / whole) : 0;
      made->setPixel(x, y, {tone, tone, tone, whole});
    }
  return made;
}

// Returns white letters in the middle of a square picture.
std::shared_ptr<Texture> drawText(const std::string& word, int size, float scale) {
  constexpr float kLetter = 0.16f;  // font size at scale 1, as a fraction of the picture's height
  constexpr int kLongest = 64;
  const std::u32string letters = Ostra::toCodePoints(word);
  if (letters.empty() || letters.size() > kLongest)
    throw Error("the icon text '{}' must have 1 to 64 characters", word);
  Ostra::Font& font = *Ostra::Font::standard();
  const Ostra::Font::GlyphStyle style{
      .pixels = static_cast<int>(std::lround(static_cast<float>(size) * kLetter * scale)), .bold = true};
  const auto pixels = static_cast<float>(style.pixels), middle = static_cast<float>(size) / 2;
  float width = 0;
  for (const char32_t letter : letters) width += font.advance(letter) * pixels;

  auto picture = std::make_shared<Texture>(size, size);
  Ostra::vec2 pen(middle - width / 2, middle - (font.ascent() - font.descent()) / 2 * pixels);
  for (const char32_t letter : letters) {
    const Ostra::Font::Glyph glyph = font.glyph(letter, style);
    const Texture& atlas = *font.atlas();
    const auto fromX = std::lround(glyph.uv.x * static_cast<float>(atlas.width())),
               fromY = std::lround(glyph.uv.y * static_cast<float>(atlas.height())),
               toX = std::lround(pen.x + glyph.place.x), toY = std::lround(pen.y + glyph.place.y);
    for (int y = 0; y < static_cast<int>(glyph.place.height); ++y)
      for (int x = 0; x < static_cast<int>(glyph.place.width); ++x)
        picture->setPixel(static_cast<int>(toX) + x, static_cast<int>(toY) + y,
            {1, 1, 1, atlas.pixel(static_cast<int>(fromX) + x, static_cast<int>(fromY) + y).a});
    pen.x += font.advance(letter) * pixels;
  }
  return outlined(*picture);
}

struct IconLayer {
  // For example, "sword:red@0.7" is the drawing "sword" in red, at 70 % of its size. `of` is the part behind the colon:
  // the colour of a drawing, the name of a model, or a word to write.
  std::string name, of;
  float scale = 1;

  explicit IconLayer(const std::string& text) {
    const size_t colon = std::min(text.find(':'), text.size()), at = std::min(text.find('@'), text.size());
    name = text.substr(0, std::min(colon, at));
    if (colon < at) of = text.substr(colon + 1, at - colon - 1);
    if (at < text.size()) scale = static_cast<float>(std::atof(text.c_str() + at + 1));
    if (!(scale > 0.05f && scale < 10)) throw Error("the scale of '{}' must be between 0.05 and 10", text);
  }
};

class IconPainter {
public:
  explicit IconPainter(Packing& packing) : packing_(packing), folder_(packing.content / "icons") {
    for (const std::string& line : split(packing.read("icons/colours.tsv"), '\n'))
      if (const auto cells = split(line, '\t'); cells.size() == 2) colours_[cells[0]] = cells[1];
  }

  // `layers` is a text such as "disc:night sword:red@0.7".
  std::shared_ptr<Texture> draw(const std::string& layers, int size) const {
    auto picture = std::make_shared<Texture>(size, size);
    std::string drawing;  // SVG code of the layers that still have to be drawn
    for (const std::string& text : split(layers, ' ')) {
      const IconLayer layer(text);
      if (layer.name != "model" && layer.name != "head" && layer.name != "word") {
        drawing += drawn(layer);
        continue;
      }
      if (!drawing.empty()) drawOver(*picture, *rendered(std::exchange(drawing, ""), size));
      if (layer.name == "word")
        drawOver(*picture, *drawText(layer.of, size, layer.scale));
      else
        // A model with a scale above 1 is a portrait. It is cut off at the edge of the background that was drawn
        // before.
        drawOver(*picture, *model(layer, size), layer.name == "model" && layer.scale > 1);
    }
    if (!drawing.empty()) drawOver(*picture, *rendered(drawing, size));
    return picture;
  }

private:
  static std::shared_ptr<Texture> rendered(const std::string& inside, int size) {
    const std::string drawing = fmt::format(
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="{0}" height="{0}">{1}</svg>)", kDrawingSize, inside);
    SDL_RWops* source = SDL_RWFromConstMem(drawing.data(), static_cast<int>(drawing.size()));
    const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> drawn(
        IMG_LoadSizedSVG_RW(source, size, size), SDL_FreeSurface);
    SDL_RWclose(source);
    if (!drawn) throw Error("{}", IMG_GetError());
    const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> pixels(
        SDL_ConvertSurfaceFormat(drawn.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
    if (!pixels) throw Error("{}", SDL_GetError());

    auto picture = std::make_shared<Texture>(pixels->w, pixels->h);
    const size_t row = static_cast<size_t>(pixels->w) * 4;
    for (int y = 0; y < pixels->h; ++y)
      std::memcpy(picture->edit().data() + static_cast<size_t>(pixels->h - 1 - y) * row,
          static_cast<const uint8_t*>(pixels->pixels) + static_cast<ptrdiff_t>(y) * pixels->pitch, row);
    return picture;
  }

  std::string drawn(const IconLayer& layer) const {
    const auto file = Ostra::readFile(folder_ / (layer.name + ".svg"));
    if (!file) throw Error("the drawing '{}' doesn't exist", layer.name);
    const auto colour = colours_.find(layer.of);
    if (colour == colours_.end())
      throw Error("{} has the unknown colour '{}'. colours.tsv lists the colours.", layer.name, layer.of);

    const size_t begin = file->find('>', file->find("<svg")) + 1;
    const std::string inside =
        replaced(replaced(file->substr(begin, file->rfind("</svg>") - begin), "#ff00ff", colour->second), "#800080",
            darker(colour->second));
    return fmt::format(R"svg(<g transform="translate({0} {0}) scale({1})">{2}</g>)svg",
        kDrawingSize * (1 - layer.scale) / 2, layer.scale, inside);
  }

  // Returns a picture of a model, such as "BuildModel/build_Tower_3": a template from content/ or one that an earlier
  // step generated. "Units/Official:red" is a template from the resources with a red child "Cloth".
  std::shared_ptr<Texture> model(const IconLayer& layer, int size) const {
    const std::string name = layer.of.substr(0, layer.of.find(':'));
    std::string file = "GameAssets/" + name + ".template.json";
    const auto made = packing_.files.find(file);
    auto text = made != packing_.files.end() ? made->second : Ostra::readFile(packing_.content / file);
    if (!text) text = Ostra::readFile(packing_.content / (file = "resources/" + name + ".template.json"));
    if (!text) throw Error("the model '{}' doesn't exist", name);
    const auto listening = packing_.listen(file);
    // With the same name as in its archive, its faults are logged only once: packAssets reads the template again.
    const auto model = Ostra::Template::read(file.substr(file.rfind('/') + 1), Ostra::parseJson(*text, file));
    if (name != layer.of) dye(*model, layer.of.substr(name.size() + 1));
    const bool isPerson = !name.starts_with("BuildModel/");  // people and buildings face in different directions
    const CameraAngles view = isPerson ? CameraAngles{10, 205} : CameraAngles{30, 128};
    return (layer.name == "head" ? drawHead : drawModel)(*model, view, size, layer.scale);
  }

  void dye(const Ostra::Template& model, const std::string& colour) const {
    const Ostra::Ref<Ostra::Object> cloth = model.root().child("Cloth");
    const auto found = colours_.find(colour);
    if (!cloth || found == colours_.end())
      throw Error("the model has no child Cloth, or the colour '{}' is unknown", colour);
    const auto [red, green, blue] = partsOf(found->second);
    const auto part = [](unsigned byte) { return static_cast<float>(byte) / 255; };
    cloth->component<Ostra::MeshRenderer>()->color = {part(red), part(green), part(blue), 1};
  }

  Packing& packing_;
  std::filesystem::path folder_;
  std::map<std::string, std::string> colours_;
};

// Returns true for types of pictures that the game loads one by one, such as HeroPic. All other types are icon sets.
bool isSingle(const std::string& set) {
  for (int kind = 0; kind < static_cast<int>(Ostra::AssetType::Count); ++kind)
    if (const auto& info = Ostra::assetTypeInfo(static_cast<Ostra::AssetType>(kind)); info.name == set)
      return std::string_view(info.Extension) == ".png";
  return false;
}

struct Icon {
  std::string name;
  std::shared_ptr<Texture> picture;
  int border = 0;
  int x = 0, y = 0;
};

// All icons of a set in one texture, so that they can be drawn together.
class IconSet {
public:
  void add(Icon icon) {
    constexpr int kWidth = 1024, kGap = 1;
    if (x_ + icon.picture->width() > kWidth) x_ = 0, y_ += std::exchange(rowHeight_, 0) + kGap;
    icon.x = x_, icon.y = y_;
    x_ += icon.picture->width() + kGap;
    width_ = std::max(width_, x_);
    rowHeight_ = std::max(rowHeight_, icon.picture->height());
    icons_.push_back(std::move(icon));
  }

  void write(const std::string& set, std::map<std::filesystem::path, std::string>& files) const {
    const std::string folder = "GameAssets/IconObjectDictionary/" + set + ".archive/";
    Texture whole(width_, y_ + rowHeight_);
    JsonArray names;
    for (const Icon& icon : icons_) {
      const int width = icon.picture->width(), height = icon.picture->height();
      for (int y = 0; y < height; ++y)
        std::memcpy(
            whole.edit().data() +
                (static_cast<size_t>(icon.y + y) * static_cast<size_t>(width_) + static_cast<size_t>(icon.x)) * 4,
            icon.picture->bytes().data() + static_cast<size_t>(y) * static_cast<size_t>(width) * 4,
            static_cast<size_t>(width) * 4);
      files[folder + icon.name + ".sprite.json"] =
          Ostra::writeJson(JsonObject{{"texture", set}, {"rect", JsonArray{icon.x, icon.y, width, height}},
              {"border", JsonArray{icon.border, icon.border, icon.border, icon.border}}});
      names.push_back(Json(icon.name));
    }
    files[folder + set + ".png"] = Ostra::writePng(whole);
    files[folder + set + ".template.json"] = Ostra::writeJson(JsonObject{
        {"name", set}, {"components", JsonArray{JsonObject{{"type", "ObjectDictionary"}, {"Objects", names}}}}});
  }

private:
  std::vector<Icon> icons_;
  int x_ = 0, y_ = 0, width_ = 0, rowHeight_ = 0;
};

}  // namespace

void packIcons(Packing& packing) {
  const IconPainter drawings(packing);
  std::map<std::string, IconSet> sets;
  int number = 0;
  for (const std::string& line : split(packing.read("icons/icons.tsv"), '\n')) {
    if (++number == 1) continue;  // the header
    const bool hasGrades = line.find('*') != std::string::npos;
    for (int grade = 0; grade < (hasGrades ? kGrades : 1); ++grade) {
      try {
        const Row cells = split(replaced(line, "*", std::to_string(grade)), '\t');
        if (cells.size() != 5) throw Error("a row of icons.tsv has {} columns instead of 5", cells.size());
        int size = 0, height = 0;  // "108x26": the middle 26 rows of a picture of 108x108 pixels
        if (std::sscanf(cells[2].c_str(), "%dx%d", &size, &height) < 2) height = size;
        if (size < 1 || size > 512 || height < 1 || height > size)
          throw Error("'{}' isn't a size from 1 to 512 pixels", cells[2]);
        std::shared_ptr<Texture> picture = drawings.draw(cells[4], size);
        if (height < size) picture = middleRows(*picture, height);
        if (cells[0] == "resources")
          packing.files["resources/" + cells[1] + ".png"] = Ostra::writePng(*picture);
        else if (isSingle(cells[0]))
          packing.files["GameAssets/" + cells[0] + "/" + cells[1] + ".png"] = Ostra::writePng(*picture);
        else
          sets[cells[0]].add({cells[1], std::move(picture), std::atoi(cells[3].c_str())});
      } catch (const std::exception& error) {
        packing.fault(fmt::format("icons/icons.tsv, line {}: {}", number, error.what()));
        break;
      }
    }
  }
  for (const auto& [set, icons] : sets) icons.write(set, packing.files);
}
