#include "canvas/Text.h"
#include "CanvasTest.h"
#include "canvas/LayoutGroup.h"
#include "canvas/Unicode.h"

namespace Ostra {
namespace {

using testing::ElementsAre;

class Texts : public CanvasTest {
protected:
  // Returns the text of each line after line breaking.
  static std::vector<std::string> lines(std::string_view text, float size, float width) {
    const StyledText styled(text, {.size = size}, true);
    std::vector<std::string> lines;
    for (const TextLayout::Line& line : TextLayout(styled, *Font::standard(), 1, width).lines) {
      std::u32string letters;
      for (size_t i = line.begin; i < line.end; ++i) letters.push_back(styled.letters[i].code);
      lines.push_back(toUtf8(letters));
    }
    return lines;
  }
  Ref<Text> text(const std::string& words, float size = 20) {
    const Ref<Text> text = makeObject("Text", canvas)->add<Text>();
    text->text = words;
    text->fontSize = size;
    return text;
  }
};

TEST_F(Texts, LinesBreakBetweenWordsAndChineseCharacters) {
  const struct {
    const char* text;
    float width;
    std::vector<std::string> lines;
  } cases[] = {
      {"城墙已经建成", 81, {"城墙已经", "建成"}},
      {"城墙建成了。兵", 100,
          {"城墙建成", "了。兵"}},  // a full stop can't start a line, so the character before it moves along
      {"build a wall", 70, {"build a", "wall"}},
      {"Constantinople", 60, {"Const", "antino", "ple"}},  // a word that is too long is split
      {"一\n\n二", 100, {"一", "", "二"}},
      {"共 100 名", 60, {"共 100", "名"}},
      {"", 50, {""}},
  };
  for (const auto& each : cases) EXPECT_EQ(lines(each.text, 20, each.width), each.lines) << each.text;
  EXPECT_EQ(lines("", 0, 50).size(), 1u) << "an empty text with font size 0 has one line";
}

TEST_F(Texts, PreferredSizeFitsTheText) {
  makeCanvas(2340, 1080);
  for (const char* words : {"伏兵已在北门待命", "Walls, gates and towers", "兵力 12,345 / 20,000"}) {
    const Ref<Text> label = text(words, 17);
    const vec2 size = label->preferredSize();
    EXPECT_EQ(label->preferredSize(size.x), size) << words;
    EXPECT_GT(label->preferredSize(size.x / 2).y, size.y) << words;
    EXPECT_GT(text(std::string("<size=34>") + words + "</size>", 17)->preferredSize().x, size.x * 1.9f);
  }
  EXPECT_FLOAT_EQ(text("四个汉字", 20)->preferredSize().x, 80);
}

TEST_F(Texts, TagsStyleTheirTextAndUnknownTagsAreShown) {
  const TextStyle plain{.size = 20};
  const StyledText styled(
      "a<b>b<color=#FF000080>c</color></b><SIZE=30>d</size><i>e</i> 1<2 </b> <color=what>", plain, true);
  std::u32string letters;
  for (const auto& letter : styled.letters) letters.push_back(letter.code);
  EXPECT_EQ(toUtf8(letters), "abcde 1<2 </b> <color=what>");
  const auto style = [&](size_t i) { return styled.styles[styled.letters[i].style]; };
  EXPECT_EQ(style(0), plain);
  EXPECT_TRUE(style(1).bold && !style(1).italic);
  EXPECT_TRUE(style(2).bold);
  EXPECT_EQ(Color32(*style(2).color), Color32(255, 0, 0, 128));
  EXPECT_EQ(style(3).size, 30);
  EXPECT_TRUE(style(4).italic && !style(4).bold);
  EXPECT_EQ(style(6), plain);
  EXPECT_EQ(StyledText("<b>x</b>", plain, false).letters.size(), 8u);

  const StyledText crossed("<color=red><b>x</color>y</b>z", plain, true);
  ASSERT_EQ(crossed.letters.size(), 3u);
  EXPECT_TRUE(crossed.styles[crossed.letters[1].style].bold);
  EXPECT_FALSE(crossed.styles[crossed.letters[1].style].color);
  EXPECT_EQ(crossed.styles[crossed.letters[2].style], plain);
}

TEST_F(Texts, MissingGlyphIsABoxAndLoggedOnce) {
  makeCanvas();
  const Ref<Text> label = text("\U0001F409 \U0001F409");
  frames();
  EXPECT_EQ(label->mesh().vertices.size(), 12u);
  EXPECT_EQ(label->mesh().vertices.size(), text("\U0001F409a")->mesh().vertices.size());
  EXPECT_TRUE(log.take("has no letter U+1F409"));
}

TEST_F(Texts, TextWithAMissingFontUsesBoxes) {
  makeCanvas();
  const Ref<Text> label = text("一二");
  label->font = std::make_shared<Font>("nowhere.ttf");
  EXPECT_EQ(label->preferredSize().x, 40);
  EXPECT_EQ(label->mesh().vertices.size(), 12u);
  EXPECT_TRUE(log.take("There is no font 'nowhere.ttf'"));
  EXPECT_THROW(Font("damaged", std::string(1000, 'x')), Error);
}

TEST_F(Texts, GlyphsAlignWithScreenPixels) {
  makeCanvas(1704, 960);  // 1.5 pixels per unit
  const Ref<Text> label = text("城 wall", 21);
  label->alignment = Alignment::MiddleCenter;
  RectTransform::of(label->object()).setAnchoredPosition({10.3f, 7.7f});
  frames();
  std::vector<DrawItem> items;
  label->collect(items);
  ASSERT_EQ(items.size(), 1u);
  ASSERT_EQ(items[0].mesh->vertices.size(), 5 * 6u);
  for (const Vertex& vertex : items[0].mesh->vertices) {
    const vec2 pixel = Camera::find("UICamera")->worldToScreen(items[0].matrix * vec4(vertex.position, 1));
    EXPECT_NEAR(pixel.x, std::round(pixel.x), 0.02f);
    EXPECT_NEAR(pixel.y, std::round(pixel.y), 0.02f);
  }
}

TEST_F(Texts, FullFontAtlasIsReplacedByALargerOne) {
  makeCanvas();
  const Ref<Text> first = text("城", 40);
  first->mesh();
  const std::shared_ptr<Texture> atlas = Font::standard()->atlas();
  std::u32string many;
  for (char32_t letter = 0x4E00; letter < 0x4E00 + 300; ++letter) many.push_back(letter);
  text(toUtf8(many), 40)->mesh();
  EXPECT_GT(Font::standard()->atlas()->width(), atlas->width());

  // In the next frame, the text `first` uses the new atlas, too. Its character is drawn there again.
  frames();
  std::vector<DrawItem> items;
  first->collect(items);
  ASSERT_EQ(items[0].texture, Font::standard()->atlas());
  const Vertex &low = items[0].mesh->vertices[0], &high = items[0].mesh->vertices[2];
  float ink = 0;  // sum of the alpha of the character's pixels
  for (float y = low.uv.y; y < high.uv.y; y += 1.0f / static_cast<float>(items[0].texture->width()))
    for (float x = low.uv.x; x < high.uv.x; x += 1.0f / static_cast<float>(items[0].texture->width()))
      ink += items[0]
                 .texture
                 ->pixel(static_cast<int>(x * static_cast<float>(items[0].texture->width())),
                     static_cast<int>(y * static_cast<float>(items[0].texture->height())))
                 .a;
  EXPECT_GT(ink, 200);
}

TEST_F(Texts, LayoutGroupsPlaceActiveChildrenInOrder) {
  const Ref<Object> row = put(R"({"name": "Row", "components": [
      {"type": "RectTransform", "sizeDelta": [500, 40]},
      {"type": "HorizontalLayout", "spacing": 10, "fitWidth": true, "childAlignment": "MiddleLeft", "padding": [5, 0, 5, 0]}],
      "children": [
        {"name": "Icon", "components": [{"type": "RectTransform", "sizeDelta": [30, 30]}]},
        {"name": "Off", "active": false, "components": [{"type": "RectTransform"}]},
        {"name": "Words", "components": [{"type": "RectTransform"},
            {"type": "Text", "text": "五个字宽。", "fontSize": 20, "fitWidth": true, "fitHeight": true}]}]})");
  frames();
  const RectTransform& rect = RectTransform::of(*row);
  EXPECT_FLOAT_EQ(rect.size().x, 5 + 30 + 10 + 100 + 5);
  const auto left = [&](const char* name) {
    const RectTransform& child = RectTransform::of(*row->child(name));
    return child.transform().localPosition().x + child.rect().x - rect.rect().x;
  };
  EXPECT_FLOAT_EQ(left("Icon"), 5);
  EXPECT_FLOAT_EQ(left("Words"), 45);
  row->child("Words")->setPlaceAmongSiblings(0);
  frames();
  EXPECT_FLOAT_EQ(left("Words"), 5);
  EXPECT_FLOAT_EQ(left("Icon"), 115);
  EXPECT_FLOAT_EQ(row->child("Icon")->transform.localPosition().y, 0);
  row->child("Words")->component<Text>()->minHeight = 90;
  frames();
  EXPECT_FLOAT_EQ(RectTransform::of(*row->child("Words")).size().y, 90);
}

TEST_F(Texts, GridConstraintSetsTheNumberOfColumnsOrRows) {
  const struct {
    const char* settings;
    std::vector<vec2> cells;  // cells of the five children, counted from the upper left corner
  } cases[] = {
      {R"("constraint": "Flexible")", {{0, 0}, {1, 0}, {2, 0}, {0, 1}, {1, 1}}},
      {R"("constraint": "FixedColumnCount", "constraintCount": 2)", {{0, 0}, {1, 0}, {0, 1}, {1, 1}, {0, 2}}},
      {R"("constraint": "FixedColumnCount", "constraintCount": 2147483647)", {{0, 0}, {1, 0}, {2, 0}, {3, 0}, {4, 0}}},
      {R"("constraint": "FixedRowCount", "constraintCount": 2, "startAxis": "Vertical")",
          {{0, 0}, {0, 1}, {1, 0}, {1, 1}, {2, 0}}},
      {R"("constraint": "FixedColumnCount", "constraintCount": 2, "childAlignment": "LowerRight")",
          {{1, 0}, {2, 0}, {1, 1}, {2, 1}, {1, 2}}},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.settings);
    const Ref<Object> grid = put(fmt::format(R"({{"name": "Grid", "components": [
        {{"type": "RectTransform", "sizeDelta": [320, 170], "pivot": [0, 1]}},
        {{"type": "GridLayout", "cellSize": [100, 50], "spacing": [10, 10], {}}}]}})",
        each.settings));
    for (int i = 0; i < 5; ++i) RectTransform::of(*makeObject({}, grid)).setPivot({0, 1});
    frames();
    std::vector<vec2> cells;
    for (const Ref<Object>& child : grid->children())
      cells.push_back(vec2(child->transform.localPosition()) / vec2(110, -60));
    for (size_t i = 0; i < 5; ++i) EXPECT_LT(glm::distance(cells[i], each.cells[i]), 1e-4f) << i;
    destroyNow(grid);
  }
}

}  // namespace
}  // namespace Ostra
