#pragma once

#include <string>
#include <vector>

#include "objects/Component.h"
#include "values/Geometry.h"

// What the templates below "CameraPrefab/" hold.
namespace Ostra {

class CameraMove;

// An area of the ground. "Bottom" is the side nearest to the viewer; one whose middle corners are its top ones has
// four.
struct Hexagon {
  vec3 BL{0}, BR{0}, TL{0}, TR{0}, ML{0}, MR{0};

  static constexpr vec3 Hexagon::*kCorners[] = {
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

// How far the camera may go in a scene, and where it begins there.
class CameraMoveLimitParam : public Component {
public:
  bool LoadParam = true;  // else the limits and the place of the one before stay
  bool CanMove = true;
  bool LimitRange = false;  // what lies outside the ranges is never seen
  bool ZoomFocus = false;
  float CameraNear = 30, CameraFar = 100;  // distances from the ground in the middle of the view
  bool RotateX = false;                    // tilts when it comes near, by RotateX_Angle
  float RotateX_Angle = -5;
  bool RotateY = false;  // turns as it goes aside, by so much of the angle to what lies ahead
  float RotateY_Limit = 5, RotateY_Factor = 0.3f;
  bool ZoomSpring = false;  // goes beyond near and far while a finger holds it there
  float ZoomSpringMin = 10, ZoomSpringMax = 10, ZoomSpringDelta = 100;  // and back at this speed
  vec3 CameraPos{0}, CameraRotation{0};                                 // where it begins
  vec3 CameraFocus{0};
  vec3 CameraFarFocus{0}, CameraFarRotation{0};  // how all is seen from afar
  Hexagon RangeMin, RangeMax;                    // what may be seen from near and from afar
};

// The ways that the camera flies by itself.
class CameraMoveParam : public Component {
public:
  struct BezierPath {
    float time = 0;
    std::vector<vec3> points;     // four: where it begins, is drawn to, and ends
    std::vector<vec3> rotations;  // none, one for all the way, or from one to another
    std::vector<vec3> focus;      // the same for what it looks at
  };
  struct BezierPathData {
    bool draw = false;
    std::vector<BezierPath> paths;  // one after another
  };
  struct StartAnimData {
    bool draw = false;
    std::vector<BezierPathData> bezierPath;  // a tap skips one
    int32_t openGateIndex = -1;              // when this one begins
    float openGateDelay = 0, enterBattleDelay = 0;
    int32_t rotateIndex = -1;  // before this one the camera goes around once
    float rotateTime = 0;
  };
  struct CameraSetting {
    vec3 position{0}, rotation{0};
  };

  float startZoomDelay = 0.5f, startZoomTime = 0.5f, startZoomDistance = 0;
  float buildZoomDistance = 62;
  Curve startZoomCurve;
  float glideTime = 0;  // how long the ground goes on after a finger threw it; 0: it stops at once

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
