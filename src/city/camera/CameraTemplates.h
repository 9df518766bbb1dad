#pragma once

#include <string>
#include <vector>

#include "objects/Component.h"
#include "values/Geometry.h"

// Data of the templates CameraMoveLimitParam_NAME and CameraMoveParam in "CameraPrefab/".
namespace Ostra {

class CameraMove;

// A hexagonal area of the ground. In the names of the corners, B is the bottom (near the viewer), M the middle, and T
// the top.
struct Hexagon {
  vec3 BL{0}, BR{0}, TL{0}, TR{0}, ML{0}, MR{0};

  static constexpr vec3 Hexagon::* kCorners[] = {
      &Hexagon::BL, &Hexagon::BR, &Hexagon::TL, &Hexagon::TR, &Hexagon::ML, &Hexagon::MR};
  template <class Change>
  Hexagon changed(const Change& change) const {
    Hexagon result;
    for (const auto corner : kCorners) result.*corner = change(this->*corner);
    return result;
  }
  static Hexagon between(const Hexagon& a, const Hexagon& b, float part);
  bool isQuad() const { return nearlyEqual(ML, TL) && nearlyEqual(MR, TR); }
  std::string ToString() const;
};

// The limits of the camera in a scene, and its start position.
class CameraMoveLimitParam : public Component {
public:
  bool LoadParam = true;  // false: keeps the position, the areas and the flags of the last template
  bool CanMove = true;
  bool LimitRange = false;                 // true: the limits of the distance and of the visible ground apply
  bool ZoomFocus = false;                  // has no effect
  float CameraNear = 30, CameraFar = 100;  // distances from the ground in the middle of the view
  bool RotateX = false;                    // true: the camera tilts by RotateX_Angle degrees when it comes near
  float RotateX_Angle = -5;
  // True: the camera turns a little when it moves sideways. RotateY_Limit is the largest turn in degrees. A larger
  // RotateY_Factor turns the camera more.
  bool RotateY = false;
  float RotateY_Limit = 5, RotateY_Factor = 0.3f;
  // True: the camera can zoom a little beyond the near and far distance, and then springs back.
  bool ZoomSpring = false;
  // ZoomSpringMin, ZoomSpringMax: how far a zoom can go beyond the limits. ZoomSpringDelta: speed of springing back,
  // per second.
  float ZoomSpringMin = 10, ZoomSpringMax = 10, ZoomSpringDelta = 100;
  vec3 CameraPos{0}, CameraRotation{0};  // start position
  vec3 CameraFocus{0};
  vec3 CameraFarFocus{0}, CameraFarRotation{0};  // focus and rotation at the far distance
  Hexagon RangeMin, RangeMax;                    // areas that can be visible at the near and at the far distance
};

// The paths of camera flights, and settings for camera movements.
class CameraMoveParam : public Component {
public:
  struct BezierPath {
    float time = 0;
    std::vector<vec3> points;     // four control points of a Bézier curve
    std::vector<vec3> rotations;  // empty, one constant value, or a start and an end value
    std::vector<vec3> focus;      // where the camera looks; empty, one constant value, or a start and an end value
  };
  struct BezierPathData {
    bool draw = false;
    std::vector<BezierPath> paths;  // played one after another
  };
  struct StartAnimData {
    bool draw = false;
    std::vector<BezierPathData> bezierPath;  // parts of the opening shot; a tap skips one part
    // Index in `bezierPath`; -1: none. The defenders before the gate begin to fight openGateDelay + enterBattleDelay
    // seconds after this part has started.
    int32_t openGateIndex = -1;
    float openGateDelay = 0, enterBattleDelay = 0;
    int32_t rotateIndex = -1;  // index in `bezierPath`; before this part, the camera makes a turn of 360 degrees
    float rotateTime = 0;
  };
  struct CameraSetting {
    vec3 position{0}, rotation{0};
  };

  float startZoomDelay = 0.5f, startZoomTime = 0.5f, startZoomDistance = 0;
  float buildZoomDistance = 62;
  Curve startZoomCurve;

  StartAnimData startAnimBoth, startAnimPlunder, startAnimCity, startAnimGate, startAnimSearchToCastle,
      startAnimSearchToOut, startAnimMyCity_1, startAnimMyCity_2, startAnimMyCity_3, startAnimBattleCity_1,
      startAnimBattleCity_2, startAnimBattleCity_3, startAnimGateCity_1, startAnimGateCity_2, startAnimGateCity_3,
      startAnimPveCastle;
  BezierPathData pathOutToGate, pathGateToCatle, pathOut2ToOut, pathShowToCastle, pathShowToOut, pathPrologueOutTo1,
      pathPrologue1To2, pathPrologue2To2_1, pathPrologue2To3, pathPrologue3To4, pathPrologue4ToEnd, pathPrologue3To5,
      pathPrologue5To3, pathGateBreak;
  std::vector<CameraSetting> presetCameras;
  Ref<CameraMove> cameraMove;
};

}  // namespace Ostra
