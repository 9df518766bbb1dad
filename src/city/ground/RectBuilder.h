#pragma once

#include <vector>

#include "ground/ByteMatrix.h"
#include "values/Geometry.h"

namespace Ostra {

// Covers the marked cells of a mask with few rectangles, and computes the outline around them. It holds only plain
// data, so it can run on a worker thread:
//
//   RectBuilder builder(mask.width(), mask.height(), 1);
//   builder.SetBasePoint(middleOfFirstCell);
//   builder.SetData(mask);
//   const RectBuilder::Triangles area = builder.BuildTriangles(RectBuilder::SplitMode::Rect, 0);
//   const std::vector<vec3> lines = builder.BuildBorders();
class RectBuilder {
public:
  enum class SplitMode : int32_t { Rect, Square };  // shape of the areas into which the cells are divided
  // Flags of a cell. Hold: marked in the input. Mask: already covered by a rectangle. Ext: not marked, but within `ext`
  // cells of a marked cell.
  enum Data : uint8_t { Free = 0, Hold = 1, Mask = 2, Ext = 4 };

  // `row` and `col` are the size of the mask. `ext` is the width of the border for SetExtendBorder, in cells. If
  // `mIsFree` is true, the rectangles cover the cells without the flags Hold and Ext, instead of the cells with these
  // flags.
  RectBuilder(int32_t row, int32_t col, int32_t ext, bool mIsFree = false);

  void SetBasePoint(vec3 point) { basePoint_ = point; }  // centre of the first cell
  void SetUnitSize(float w, float h) { unit_ = {w, h}; }
  void SetExtendBorder(bool extend) { extendBorder_ = extend; }
  // Only if the constructor got `mIsFree` true: rectangles begin only at cells with the value 1 in `allowed`, and only
  // these cells have an outline. With SplitMode::Square, rectangles begin anywhere.
  void SetGround(ByteMatrix allowed) { ground_ = std::move(allowed); }

  void SetData(const ByteMatrix& data);  // call it before each build

  struct Triangles {
    std::vector<vec3> vertices;
    std::vector<int32_t> triangles;  // indices in `vertices`, three for each triangle
  };
  Triangles BuildTriangles(SplitMode mode, int32_t height);
  // Returns the outline as lines, with two points for each line. Call BuildTriangles first: it sets the height of the
  // lines.
  std::vector<vec3> BuildBorders() const;

private:
  struct RectInfo {
    int32_t r, c, w, h;  // first row and column, number of rows and of columns
  };

  void ExtendBorder();
  bool isInside(int32_t r, int32_t c, uint8_t covered) const;
  bool isStart(int32_t r, int32_t c, SplitMode mode) const;
  bool TestGridValue(int32_t px, int32_t py) const;
  bool TestRowValue(int32_t r, int32_t c, int32_t length) const;
  bool TestColValue(int32_t r, int32_t c, int32_t length) const;
  bool canGrow(RectInfo square) const;
  RectInfo largestSquare(int32_t r, int32_t c) const;
  RectInfo largestRect(int32_t r, int32_t c) const;
  void MaskRect(RectInfo rect);
  void AddRect(RectInfo rect, Triangles& into);
  int32_t AddVertex(int32_t r, int32_t c, Triangles& into);
  vec3 corner(int32_t r, int32_t c) const;  // returns the corner of the cell (r, c) that has the lowest coordinates
  template <class Cell>
  void addBorders(int32_t lines, int32_t length, int32_t neighbour, const Cell& cell, std::vector<vec3>& into) const;

  int32_t row_, col_, ext_;  // numbers of rows and columns with the border on both sides; width of this border
  bool isFree_, extendBorder_ = true;
  ByteMatrix data_, ground_;
  vec3 basePoint_{0};
  vec2 unit_{1};
  int32_t nowHeight = 0;
  std::vector<int32_t> vertexAt_;  // index of the vertex at each corner of a cell; -1: no vertex yet
};

}  // namespace Ostra
