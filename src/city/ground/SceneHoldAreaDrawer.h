#pragma once

#include "core/SceneComponents.h"
#include "ground/ByteMatrix.h"
#include "ground/Lines.h"
#include "ground/RectBuilder.h"
#include "ui/UTweener.h"

namespace Ostra {

// Highlights the occupied cells of a terrace. The drawer of the lowest terrace also controls the drawers of the two
// upper terraces.
//
//   SceneHoldAreaDrawer::CityHoldDrawer()->ShowCityArea(1, 0.5f, true);  // a second, and half a second to fade out
class SceneHoldAreaDrawer : public Component {
public:
  // None: the highlight has no time limit, or nothing was highlighted yet.
  enum class State : int32_t { None, Show, Fadeout, Flash, Hide };

  // Drawers of the upper terraces; only the drawer of the lowest terrace has them.
  Ref<SceneHoldAreaDrawer> layer2, layer3;
  int32_t height = 0;  // height of the terrace that this drawer highlights: 0, 3 or 6
  Color RectColor{1, 0, 0, 0.2f}, LineColor{1, 1, 0, 1};
  RectBuilder::SplitMode m_splitMode = RectBuilder::SplitMode::Rect;
  // Called when the second terrace is highlighted. The drawer of the lowest terrace passes it on at each highlight.
  Callback<> ShowDropArea;

  // The highlights of the loaded map: one for occupied cells, and one for placing heroes, which stays hidden. Null: no
  // map is loaded.
  static Ref<SceneHoldAreaDrawer> CityHoldDrawer();
  static Ref<SceneHoldAreaDrawer> CityHoldDrawerPutHero();

  void InitCityArea(bool isFree);  // `isFree` true: highlights the free cells instead of the occupied cells
  void SetColor(Color rectColor, Color lineColor);
  void ShowCityArea(float showTime, float fadeOutTime, bool isExtendBorder);  // seconds; showTime 0: until it is hidden
  void Show(float showTime, float fadeOutTime, const ByteMatrix& data, int32_t height);
  void ShowOutCityArea(float showTime, float fadeOutTime);
  void ShowPutHeroArea(float showTime, float fadeOutTime) {}  // does nothing
  void Hide();
  void FadeOut(float time);
  void Flash();
  State state() const { return state_; }

  // For debugging.
  void DrawMapGrid();
  void DrawObstacleArea();

  void onFrame() override;

private:
  // Collects the outlines of all terraces, so that they are shown together. `missing` is the number of outlines that
  // aren't computed yet.
  struct Outline {
    int32_t missing = 0;
    std::vector<vec3> vertices;
  };

  Routine showLayers(float showTime, float fadeOutTime, bool isExtendBorder);
  void showLayer(
      const ByteMatrix& data, int32_t ofHeight, float showTime, float fadeOutTime, std::shared_ptr<Outline> outline);
  const ByteMatrix& occupiedCells() const;
  void build(const ByteMatrix& data, int32_t height, std::shared_ptr<Outline> outline);
  void showBuild(
      uint32_t number, int32_t ofHeight, RectBuilder::Triangles area, const std::vector<vec3>& lines, Outline& outline);
  void setState(State state);
  void setAlpha(float alpha);
  Ref<LineDrawer> lineDrawer() const;  // all drawers share the LineDrawer of the main camera

  Ref<TriangleDrawer> rectDrawer_;
  Ref<UTweenAlpha> flash_;
  bool extendBorder_ = true, isFree_ = false;
  Color rectColor_{1, 0, 0, 0.6f}, lineColor_{1, 0.921568632f, 0.0156862754f, 1};
  State state_ = State::None;
  float showTime_ = 0, fadeOutTime_ = 0, time_ = 0;
  uint32_t buildNumber_ = 0;  // number of the last computation; results of earlier computations are discarded
  RoutineHandle showing_;
};

}  // namespace Ostra
