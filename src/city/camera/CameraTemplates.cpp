#include "camera/CameraTemplates.h"

#include "camera/CameraMove.h"

namespace Ostra {

Hexagon Hexagon::between(const Hexagon& a, const Hexagon& b, float part) {
  Hexagon result;
  for (const auto corner : kCorners) result.*corner = a.*corner + (b.*corner - a.*corner) * part;
  return result;
}

std::string Hexagon::ToString() const {
  const auto text = [](vec3 v) { return fmt::format("({:.1f}, {:.1f}, {:.1f})", v.x, v.y, v.z); };
  return fmt::format("BL:{} BR:{} TL:{} TR:{} ML:{} MR:{}", text(BL), text(BR), text(TL), text(TR), text(ML), text(MR));
}

const Described<Hexagon> kHexagon = {
    {"BL", &Hexagon::BL},
    {"BR", &Hexagon::BR},
    {"TL", &Hexagon::TL},
    {"TR", &Hexagon::TR},
    {"ML", &Hexagon::ML},
    {"MR", &Hexagon::MR},
};

const Described<CameraMoveLimitParam> kCameraMoveLimitParam = {
    {"LoadParam", &CameraMoveLimitParam::LoadParam},
    {"CanMove", &CameraMoveLimitParam::CanMove},
    {"LimitRange", &CameraMoveLimitParam::LimitRange},
    {"ZoomFocus", &CameraMoveLimitParam::ZoomFocus},
    {"CameraNear", &CameraMoveLimitParam::CameraNear},
    {"CameraFar", &CameraMoveLimitParam::CameraFar},
    {"RotateX", &CameraMoveLimitParam::RotateX},
    {"RotateX_Angle", &CameraMoveLimitParam::RotateX_Angle},
    {"RotateY", &CameraMoveLimitParam::RotateY},
    {"RotateY_Limit", &CameraMoveLimitParam::RotateY_Limit},
    {"RotateY_Factor", &CameraMoveLimitParam::RotateY_Factor},
    {"ZoomSpring", &CameraMoveLimitParam::ZoomSpring},
    {"ZoomSpringMin", &CameraMoveLimitParam::ZoomSpringMin},
    {"ZoomSpringMax", &CameraMoveLimitParam::ZoomSpringMax},
    {"ZoomSpringDelta", &CameraMoveLimitParam::ZoomSpringDelta},
    {"CameraPos", &CameraMoveLimitParam::CameraPos},
    {"CameraRotation", &CameraMoveLimitParam::CameraRotation},
    {"CameraFocus", &CameraMoveLimitParam::CameraFocus},
    {"CameraFarFocus", &CameraMoveLimitParam::CameraFarFocus},
    {"CameraFarRotation", &CameraMoveLimitParam::CameraFarRotation},
    {"RangeMin", &CameraMoveLimitParam::RangeMin},
    {"RangeMax", &CameraMoveLimitParam::RangeMax},
};

const Described<CameraMoveParam::BezierPath> kBezierPath = {
    {"time", &CameraMoveParam::BezierPath::time},
    {"points", &CameraMoveParam::BezierPath::points},
    {"rotations", &CameraMoveParam::BezierPath::rotations},
    {"focus", &CameraMoveParam::BezierPath::focus},
};
const Described<CameraMoveParam::BezierPathData> kBezierPathData = {
    {"draw", &CameraMoveParam::BezierPathData::draw},
    {"paths", &CameraMoveParam::BezierPathData::paths},
};
const Described<CameraMoveParam::StartAnimData> kStartAnimData = {
    {"draw", &CameraMoveParam::StartAnimData::draw},
    {"bezierPath", &CameraMoveParam::StartAnimData::bezierPath},
    {"openGateIndex", &CameraMoveParam::StartAnimData::openGateIndex},
    {"openGateDelay", &CameraMoveParam::StartAnimData::openGateDelay},
    {"enterBattleDelay", &CameraMoveParam::StartAnimData::enterBattleDelay},
    {"rotateIndex", &CameraMoveParam::StartAnimData::rotateIndex},
    {"rotateTime", &CameraMoveParam::StartAnimData::rotateTime},
};
const Described<CameraMoveParam::CameraSetting> kCameraSetting = {
    {"position", &CameraMoveParam::CameraSetting::position},
    {"rotation", &CameraMoveParam::CameraSetting::rotation},
};

const Described<CameraMoveParam> kCameraMoveParam = {
    {"startZoomDelay", &CameraMoveParam::startZoomDelay},
    {"startZoomTime", &CameraMoveParam::startZoomTime},
    {"startZoomDistance", &CameraMoveParam::startZoomDistance},
    {"buildZoomDistance", &CameraMoveParam::buildZoomDistance},
    {"startZoomCurve", &CameraMoveParam::startZoomCurve},
    {"glideTime", &CameraMoveParam::glideTime},
    {"startAnimBoth", &CameraMoveParam::startAnimBoth},
    {"startAnimPlunder", &CameraMoveParam::startAnimPlunder},
    {"startAnimCity", &CameraMoveParam::startAnimCity},
    {"startAnimGate", &CameraMoveParam::startAnimGate},
    {"startAnimSearchToCastle", &CameraMoveParam::startAnimSearchToCastle},
    {"startAnimSearchToOut", &CameraMoveParam::startAnimSearchToOut},
    {"startAnimMyCity_1", &CameraMoveParam::startAnimMyCity_1},
    {"startAnimMyCity_2", &CameraMoveParam::startAnimMyCity_2},
    {"startAnimMyCity_3", &CameraMoveParam::startAnimMyCity_3},
    {"startAnimBattleCity_1", &CameraMoveParam::startAnimBattleCity_1},
    {"startAnimBattleCity_2", &CameraMoveParam::startAnimBattleCity_2},
    {"startAnimBattleCity_3", &CameraMoveParam::startAnimBattleCity_3},
    {"startAnimGateCity_1", &CameraMoveParam::startAnimGateCity_1},
    {"startAnimGateCity_2", &CameraMoveParam::startAnimGateCity_2},
    {"startAnimGateCity_3", &CameraMoveParam::startAnimGateCity_3},
    {"startAnimPveCastle", &CameraMoveParam::startAnimPveCastle},
    {"pathOutToGate", &CameraMoveParam::pathOutToGate},
    {"pathGateToCatle", &CameraMoveParam::pathGateToCatle},
    {"pathOut2ToOut", &CameraMoveParam::pathOut2ToOut},
    {"pathShowToCastle", &CameraMoveParam::pathShowToCastle},
    {"pathShowToOut", &CameraMoveParam::pathShowToOut},
    {"pathPrologueOutTo1", &CameraMoveParam::pathPrologueOutTo1},
    {"pathPrologue1To2", &CameraMoveParam::pathPrologue1To2},
    {"pathPrologue2To2_1", &CameraMoveParam::pathPrologue2To2_1},
    {"pathPrologue2To3", &CameraMoveParam::pathPrologue2To3},
    {"pathPrologue3To4", &CameraMoveParam::pathPrologue3To4},
    {"pathPrologue4ToEnd", &CameraMoveParam::pathPrologue4ToEnd},
    {"pathPrologue3To5", &CameraMoveParam::pathPrologue3To5},
    {"pathPrologue5To3", &CameraMoveParam::pathPrologue5To3},
    {"pathGateBreak", &CameraMoveParam::pathGateBreak},
    {"presetCameras", &CameraMoveParam::presetCameras},
};

}  // namespace Ostra
