#include "ground/RectBuilder.h"

#include "values/Error.h"

namespace Ostra {

namespace {

constexpr uint8_t kMarked = RectBuilder::Hold | RectBuilder::Ext;

}  // namespace

RectBuilder::RectBuilder(int32_t row, int32_t col, int32_t ext, bool mIsFree)
    : row_(row + 2 * ext), col_(col + 2 * ext), ext_(ext), isFree_(mIsFree), data_(row_, col_) {}

void RectBuilder::SetData(const ByteMatrix& data) {
  if (data.width() != row_ - 2 * ext_ || data.height() != col_ - 2 * ext_)
    throw Error("A mask of {} x {} cells has the wrong size for this RectBuilder", data.width(), data.height());
  data_.fill(Free);
  for (int32_t r = 0; r < data.width(); ++r)
    for (int32_t c = 0; c < data.height(); ++c) data_.set(r + ext_, c + ext_, data(r, c));
  if (extendBorder_) ExtendBorder();
}

void RectBuilder::ExtendBorder() {
  for (int32_t r = 0; r < row_; ++r) {
    for (int32_t c = 0; c < col_; ++c) {
      if (data_(r, c) != Hold) continue;
      for (int32_t near = std::max(r - ext_, 0); near <= std::min(r + ext_, row_ - 1); ++near)
        for (int32_t beside = std::max(c - ext_, 0); beside <= std::min(c + ext_, col_ - 1); ++beside)
          if (data_(near, beside) == Free) data_.set(near, beside, Ext);
    }
  }
}

// Returns whether a rectangle must cover the cell. If the cell has one of the flags in `covered`, returns false.
bool RectBuilder::isInside(int32_t r, int32_t c, uint8_t covered) const {
  if (!data_.contains(r, c)) return false;
  const uint8_t cell = data_(r, c);
  return isFree_ ? (cell & (kMarked | covered)) == 0 : (cell & kMarked) != 0 && (cell & covered) == 0;
}

bool RectBuilder::TestGridValue(int32_t px, int32_t py) const {
  return ground_.contains(px - ext_, py - ext_) && ground_(px - ext_, py - ext_) != 0;
}

bool RectBuilder::TestRowValue(int32_t r, int32_t c, int32_t length) const {
  for (int32_t i = 0; i < length; ++i)
    if (!isInside(r, c + i, Mask)) return false;
  return true;
}

bool RectBuilder::TestColValue(int32_t r, int32_t c, int32_t length) const {
  for (int32_t i = 0; i < length; ++i)
    if (!isInside(r + i, c, Mask)) return false;
  return true;
}

bool RectBuilder::canGrow(RectInfo square) const {
  const auto [r, c, n, _] = square;
  return TestRowValue(r + n, c, n) && TestColValue(r, c + n, n) && isInside(r + n, c + n, Mask);
}

RectBuilder::RectInfo RectBuilder::largestSquare(int32_t r, int32_t c) const {
  RectInfo square{r, c, 1, 1};
  while (canGrow(square)) square.h = ++square.w;
  return square;
}

// Returns the largest rectangle that begins at the cell (r, c) and contains only cells that must be covered.
RectBuilder::RectInfo RectBuilder::largestRect(int32_t r, int32_t c) const {
  RectInfo best{r, c, 1, 1};
  for (RectInfo square{r, c, 1, 1};; square.h = ++square.w) {
    const int32_t n = square.w;
    int32_t rows = n, columns = n;
    while (TestRowValue(r + rows, c, n)) ++rows;
    while (TestColValue(r, c + columns, n)) ++columns;
    const int32_t area = best.w * best.h;
    if (n * rows > area && rows >= columns)
      best = {r, c, rows, n};
    else if (n * columns > area)
      best = {r, c, n, columns};
    if (!canGrow(square)) return best;
  }
}

void RectBuilder::MaskRect(RectInfo rect) {
  for (int32_t r = rect.r; r < rect.r + rect.w; ++r)
    for (int32_t c = rect.c; c < rect.c + rect.h; ++c) data_.set(r, c, data_(r, c) | Mask);
}

vec3 RectBuilder::corner(int32_t r, int32_t c) const {
  constexpr float kAbove = 0.2f;
  const vec2 offset = (vec2(r - ext_, c - ext_) - 0.5f) * unit_;
  return basePoint_ + vec3(offset.x, static_cast<float>(nowHeight) + kAbove, offset.y);
}

int32_t RectBuilder::AddVertex(int32_t r, int32_t c, Triangles& into) {
  int32_t& vertex = vertexAt_[static_cast<size_t>(r * (col_ + 1) + c)];
  if (vertex < 0) {
    vertex = static_cast<int32_t>(into.vertices.size());
    into.vertices.push_back(corner(r, c));
  }
  return vertex;
}

void RectBuilder::AddRect(RectInfo rect, Triangles& into) {
  const int32_t endRow = rect.r + rect.w, endCol = rect.c + rect.h;
  const int32_t b = AddVertex(rect.r, endCol, into), c = AddVertex(rect.r, rect.c, into);
  const int32_t d = AddVertex(endRow, endCol, into), e = AddVertex(endRow, rect.c, into);
  into.triangles.insert(into.triangles.end(), {b, e, c, b, d, e});
}

RectBuilder::Triangles RectBuilder::BuildTriangles(SplitMode mode, int32_t height) {
  nowHeight = height;
  vertexAt_.assign(static_cast<size_t>((row_ + 1) * (col_ + 1)), -1);
  Triangles result;
  for (int32_t r = 0; r < row_; ++r) {
    for (int32_t c = 0; c < col_; ++c) {
      if (!isStart(r, c, mode)) continue;
      const RectInfo rect = mode == SplitMode::Square ? largestSquare(r, c) : largestRect(r, c);
      MaskRect(rect);
      AddRect(rect, result);
      c += rect.h - 1;
    }
  }
  return result;
}

bool RectBuilder::isStart(int32_t r, int32_t c, SplitMode mode) const {
  return isInside(r, c, Mask) && (!isFree_ || mode == SplitMode::Square || TestGridValue(r, c));
}

// Adds the lines of the outline on one side of the covered area. `neighbour` -1: the side with the lower coordinates;
// 1: the opposite side.
template <class Cell>
void RectBuilder::addBorders(
    int32_t lines, int32_t length, int32_t neighbour, const Cell& cell, std::vector<vec3>& into) const {
  const auto isBorder = [&](int32_t line, int32_t at) {
    const ivec2 here = cell(line, at), beside = cell(line + neighbour, at);
    return isInside(here.x, here.y, 0) && !isInside(beside.x, beside.y, 0) &&
           (!isFree_ || TestGridValue(here.x, here.y));
  };
  for (int32_t line = 0; line < lines; ++line) {
    for (int32_t at = 0; at < length; ++at) {
      if (!isBorder(line, at)) continue;
      const int32_t first = at;
      while (at < length && isBorder(line, at)) ++at;
      for (const int32_t end : {first, at}) {
        const ivec2 point = cell(neighbour > 0 ? line + 1 : line, end);
        into.push_back(corner(point.x, point.y));
      }
    }
  }
}

std::vector<vec3> RectBuilder::BuildBorders() const {
  const auto inRow = [](int32_t line, int32_t at) { return ivec2(line, at); };
  const auto inColumn = [](int32_t line, int32_t at) { return ivec2(at, line); };
  std::vector<vec3> lines;
  addBorders(row_, col_, -1, inRow, lines);
  addBorders(row_, col_, 1, inRow, lines);
  addBorders(col_, row_, -1, inColumn, lines);
  addBorders(col_, row_, 1, inColumn, lines);
  return lines;
}

}  // namespace Ostra
