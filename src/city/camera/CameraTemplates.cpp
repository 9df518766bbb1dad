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

const MemberTable<Hexagon> kHexagon =
    Members<&Hexagon::BL, &Hexagon::BR, &Hexagon::TL, &Hexagon::TR, &Hexagon::ML, &Hexagon::MR, &Hexagon::ToString>{};

const MemberTable<CameraMoveLimitParam> kCameraMoveLimitParam = Members<&CameraMoveLimitParam::LoadParam,
    &CameraMoveLimitParam::CanMove, &CameraMoveLimitParam::LimitRange, &CameraMoveLimitParam::ZoomFocus,
    &CameraMoveLimitParam::CameraNear, &CameraMoveLimitParam::CameraFar, &CameraMoveLimitParam::RotateX,
    &CameraMoveLimitParam::RotateX_Angle, &CameraMoveLimitParam::RotateY, &CameraMoveLimitParam::RotateY_Limit,
    &CameraMoveLimitParam::RotateY_Factor, &CameraMoveLimitParam::ZoomSpring, &CameraMoveLimitParam::ZoomSpringMin,
    &CameraMoveLimitParam::ZoomSpringMax, &CameraMoveLimitParam::ZoomSpringDelta, &CameraMoveLimitParam::CameraPos,
    &CameraMoveLimitParam::CameraRotation, &CameraMoveLimitParam::CameraFocus, &CameraMoveLimitParam::CameraFarFocus,
    &CameraMoveLimitParam::CameraFarRotation, &CameraMoveLimitParam::RangeMin, &CameraMoveLimitParam::RangeMax>{};

const MemberTable<CameraMoveParam::BezierPath> kBezierPath =
    Members<&CameraMoveParam::BezierPath::time, &CameraMoveParam::BezierPath::points,
        &CameraMoveParam::BezierPath::rotations, &CameraMoveParam::BezierPath::focus>{};
const MemberTable<CameraMoveParam::BezierPathData> kBezierPathData =
    Members<&CameraMoveParam::BezierPathData::draw, &CameraMoveParam::BezierPathData::paths>{};
const MemberTable<CameraMoveParam::StartAnimData> kStartAnimData = Members<&CameraMoveParam::StartAnimData::draw,
    &CameraMoveParam::StartAnimData::bezierPath, &CameraMoveParam::StartAnimData::openGateIndex,
    &CameraMoveParam::StartAnimData::openGateDelay, &CameraMoveParam::StartAnimData::enterBattleDelay,
    &CameraMoveParam::StartAnimData::rotateIndex, &CameraMoveParam::StartAnimData::rotateTime>{};
const MemberTable<CameraMoveParam::CameraSetting> kCameraSetting =
    Members<&CameraMoveParam::CameraSetting::position, &CameraMoveParam::CameraSetting::rotation>{};

const MemberTable<CameraMoveParam> kCameraMoveParam = Members<&CameraMoveParam::startZoomDelay,
    &CameraMoveParam::startZoomTime, &CameraMoveParam::startZoomDistance, &CameraMoveParam::buildZoomDistance,
    &CameraMoveParam::startZoomCurve, &CameraMoveParam::startAnimBoth, &CameraMoveParam::startAnimPlunder,
    &CameraMoveParam::startAnimCity, &CameraMoveParam::startAnimGate, &CameraMoveParam::startAnimSearchToCastle,
    &CameraMoveParam::startAnimSearchToOut, &CameraMoveParam::startAnimMyCity_1, &CameraMoveParam::startAnimMyCity_2,
    &CameraMoveParam::startAnimMyCity_3, &CameraMoveParam::startAnimBattleCity_1,
    &CameraMoveParam::startAnimBattleCity_2, &CameraMoveParam::startAnimBattleCity_3,
    &CameraMoveParam::startAnimGateCity_1, &CameraMoveParam::startAnimGateCity_2, &CameraMoveParam::startAnimGateCity_3,
    &CameraMoveParam::startAnimPveCastle, &CameraMoveParam::pathOutToGate, &CameraMoveParam::pathGateToCatle,
    &CameraMoveParam::pathOut2ToOut, &CameraMoveParam::pathShowToCastle, &CameraMoveParam::pathShowToOut,
    &CameraMoveParam::pathPrologueOutTo1, &CameraMoveParam::pathPrologue1To2, &CameraMoveParam::pathPrologue2To2_1,
    &CameraMoveParam::pathPrologue2To3, &CameraMoveParam::pathPrologue3To4, &CameraMoveParam::pathPrologue4ToEnd,
    &CameraMoveParam::pathPrologue3To5, &CameraMoveParam::pathPrologue5To3, &CameraMoveParam::pathGateBreak,
    &CameraMoveParam::presetCameras>{};

}  // namespace Ostra
