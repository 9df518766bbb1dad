#include "guide/GuidePointer.h"

#include "app/Input.h"
#include "camera/CameraMove.h"
#include "canvas/EventSystem.h"
#include "canvas/Text.h"
#include "core/EventHelper.h"
#include "core/FormatText.h"
#include "core/OstraUtil.h"
#include "field/BattleScene.h"
#include "ground/CurrentScene.h"
#include "ground/GridQueries.h"
#include "guide/FindGameObject.h"
#include "overlays/Panel_FollowObjectBase.h"
#include "scenes/GameSceneManager.h"
#include "ui/Screens.h"
#include "ui/TouchEvent.h"
#include "ui/UICanvasScript.h"
#include "ui/UIRootScript.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

namespace {

constexpr float kMargin = 6;          // between the control and the frame around it
constexpr vec2 kAroundPoint(40, 30);  // half the size of the area that is framed around a point

vec2 middleOf(const Object& control) {
  const vec3 middle = control.transform.toWorld({RectTransform::of(const_cast<Object&>(control)).rect().center(), 0});
  const Ref<Camera> camera = Canvas::cameraOf(control);
  return vec2(camera ? camera->worldToScreen(middle) : middle);
}

Ref<Object> frontObjectAt(vec2 pixel) {
  const std::vector<Ref<Graphic>> met = service<EventSystem>().under(pixel);
  return met.empty() ? nullptr : Ref<Object>(met.front()->object());
}

// Returns true if a touch on the front object reaches the control. The front object may be a part of the control, or
// the control's parent may handle touches for both. A disabled button can't be touched.
bool isTouched(const Object& control, Ref<Object> front) {
  const Ref<GameButton> button = control.component<GameButton>();
  if (!front || (button && !button->IsButtonEnable)) return false;
  const Ref<Object> listener = handlerOf(front, PointerEventKind::Down);
  return front->isBelow(control) || (listener && control.isBelow(*listener));
}

// Returns the first active object with this path.
Ref<Object> findActive(const std::string& path) {
  Ref<Object> found;
  for (const std::string& name : splitText(path, '/')) {
    Ref<Object> next = found ? nullptr : findObject(name);
    if (found)
      found->walk([&](const Object& each) {
        if (!next && each.name == name && each.activeInTree()) next = const_cast<Object&>(each);
        return !next && each.activeInTree();
      });
    if (!next) return {};
    found = next;
  }
  return found;
}

// Returns the close button of the window that is in front at this pixel.
Ref<Object> closeButtonAt(vec2 pixel) {
  const Ref<Object> front = frontObjectAt(pixel);
  const Ref<UICanvasScript> canvas = front ? front->componentAbove<UICanvasScript>(Search::All) : nullptr;
  return canvas ? findActive(canvas->object().name + "/Button_Close") : nullptr;
}

}  // namespace

void GuidePointer::onCreated() { Image_Hand->sprite = iconOf(IconType::ReviewRes, "icon_Guide"); }

bool GuidePointer::IsInReach(const std::string& thing) {
  const Ref<Object> found = findActive(thing);
  return found && isTouched(*found, frontObjectAt(middleOf(*found)));
}

int32_t GuidePointer::Show(const std::vector<std::string>& things) {
  Ref<Object> covered;
  shown_ = nullptr;
  target_ = Target::Control;
  for (size_t i = things.size(); i-- > 0;) {
    const auto number = static_cast<int32_t>(i) + 1;
    if (things[i] == kFreePosition) {
      if (!findFreePosition()) continue;
      target_ = Target::FreePosition;
      return number;
    }
    const Ref<Object> control = findActive(things[i]);
    if (!control || !control->component<RectTransform>()) continue;
    if (isTouched(*control, frontObjectAt(middleOf(*control)))) {
      shown_ = control;
      return number;
    }
    if (!covered) covered = control;
  }
  if (covered) shown_ = closeButtonAt(middleOf(*covered));
  if (!shown_) return 0;
  target_ = Target::CloseButton;
  return kCloseButton;
}

void GuidePointer::onFrame() {
  // A dialog may open and stop the game's time. Then scripts can't choose another control, so each frame checks whether
  // the control can still be touched.
  const bool isShown = shown_ && shown_->activeInTree() &&
                       (target_ == Target::Thing || isTouched(*shown_, frontObjectAt(middleOf(*shown_))));
  const Corners place = target_ == Target::FreePosition ? findFreePosition()
                        : isShown                       ? cornersOf(*shown_)
                                                        : std::nullopt;
  for (const Ref<Object>& child : object().children()) child->setActive(place.has_value());
  if (Rect_Words) Rect_Words->object().setActive(place.has_value());
  if (!place) {
    if (Mask) Mask->object().setActive(false);
    return;
  }
  PointAt(place->first, place->second);
  const Input& input = service<Input>();
  const auto finger = RectTransform::of(object()).localPoint(input.pointer(), screens().UICamera().get());
  if (input.anyPressed() && finger && RectTransform::of(object()).rect().contains(*finger)) EventHelper::Do(OnTap);
}

void GuidePointer::ShowThing(Ref<Object> thing) {
  shown_ = thing;
  target_ = Target::Thing;
}

GuidePointer::Corners GuidePointer::cornersOf(const Object& thing) const {
  if (const Ref<RectTransform> control = thing.component<RectTransform>()) {
    const RectTransform& screen = RectTransform::of(*object().parent());
    auto [low, high] = screen.boundsOf(*control);
    for (const Ref<Object>& child : thing.children()) {  // the name of a round button is below the button
      if (!child->active() || !child->component<Text>()) continue;
      const auto [lowOfText, highOfText] = screen.boundsOf(RectTransform::of(*child));
      low = glm::min(low, lowOfText);
      high = glm::max(high, highOfText);
    }
    return std::pair<vec2, vec2>(low, high);
  }
  const Ref<Object> camera = findObject(GameConstant::Camera3D);
  return camera ? cornersAround(vec2(camera->component<Camera>()->worldToScreen(thing.transform.position())))
                : std::nullopt;
}

GuidePointer::Corners GuidePointer::cornersAround(vec2 pixel) const {
  const auto place = RectTransform::of(*object().parent()).localPoint(pixel, screens().UICamera().get());
  if (!place) return {};
  return std::pair(*place - kAroundPoint, *place + kAroundPoint);
}

namespace {

bool isFree(const BattleScene& battle, vec2 pixel) {
  const Ref<Object> front = frontObjectAt(pixel);
  if (!front || !front->component<TouchEvent>() || !battle.DropInHot(pixel)) return false;
  if (CurrentScene::CurBattleStage() == BattleStage::OutCastle) return true;
  const auto place = CameraMove::Instance()->GetMapPosition(pixel, true);
  return place && GridQueries::CheckPutSoliderStatus(*place) == 0;
}

}  // namespace

// Finds a free position where a hero can be deployed. Keeps the last position as long as it is free. The enemies are in
// the middle of the screen, so the search starts beside them and takes the nearest position with a free frame:
// the player may tap anywhere in it.
GuidePointer::Corners GuidePointer::findFreePosition() {
  // The search for a free position begins at this point of the screen. The values are fractions of the width and
  // height.
  constexpr vec2 kBeside(0.78f, 0.44f);
  constexpr float kStep = 0.06f;
  constexpr int kSteps = 5;
  const auto battle = KvLib::GameSceneManager::Instance().Cur<BattleScene>();
  if (!battle || !battle->EnableEvent || !battle->CanDropUnit()) return {};
  const vec2 screen(service<ScreenSize>().width, service<ScreenSize>().height);
  const Rect canvas = RectTransform::of(*object().parent()).rect();
  const vec2 half = (kAroundPoint + kMargin) * screen / vec2(canvas.width, canvas.height);
  const auto isFrameFree = [&](vec2 pixel) {
    return std::ranges::all_of(
        std::initializer_list<vec2>{{0, 0}, {-1, -1}, {-1, 0}, {-1, 1}, {0, -1}, {0, 1}, {1, -1}, {1, 0}, {1, 1}},
        [&](vec2 point) { return isFree(*battle, pixel + point * half); });
  };
  if (freePosition_ && !isFrameFree(*freePosition_)) freePosition_ = {};
  for (int ring = 0; !freePosition_ && ring <= kSteps; ++ring)
    for (int x = -ring; !freePosition_ && x <= ring; ++x)
      for (int y = -ring; !freePosition_ && y <= ring; ++y) {
        const vec2 pixel = screen * (kBeside + kStep * vec2(x, y));
        if (std::max(std::abs(x), std::abs(y)) == ring && isFrameFree(pixel)) freePosition_ = pixel;
      }
  return freePosition_ ? cornersAround(*freePosition_) : std::nullopt;
}

void GuidePointer::PointAt(vec2 low, vec2 high) {
  RectTransform& own = RectTransform::of(object());
  RectTransform& hand = RectTransform::of(Image_Hand->object());
  own.setAnchoredPosition((low + high) * 0.5f);
  own.setSizeDelta(high - low + 2 * kMargin);
  if (Mask) Mask->SetTarget(vec3(low - kMargin, 0), vec3(high + kMargin, 0));

  // The fingertip is beside the centre of a control, so that the control's text stays visible. The hand extends to the
  // lower right of the fingertip. If there isn't enough room, it extends to the left or upwards.
  const vec2 fromMiddle = target_ == Target::FreePosition ? vec2(0) : (high - low) * vec2(0.3f, 0.2f);
  const Rect screen = RectTransform::of(*object().parent()).rect();
  const vec2 middle = (low + high) * 0.5f, size = hand.size(), reach = fromMiddle + size;
  const bool isLeft = middle.x + reach.x > screen.x + screen.width, isAbove = middle.y - reach.y < screen.y;
  const vec2 side(isLeft ? -1 : 1, isAbove ? 1 : -1), tip = middle + side * fromMiddle;
  Image_Hand->transform().setLocalScale({side.x, -side.y, 1});
  hand.setAnchoredPosition(side * fromMiddle);
  const vec2 wrist = tip + side * size;
  if (Rect_Words) layOutWords({low, high}, {glm::min(tip, wrist), glm::max(tip, wrist)});
}

namespace {

using Box = GuidePointer::Box;

bool doOverlap(const Box& one, const Box& other) {
  const vec2 common = glm::min(one.second, other.second) - glm::max(one.first, other.first);
  return common.x > 0 && common.y > 0;
}

// Returns how many of the buttons can be touched and are in this area of the guide's screen. The bubbles over buildings
// don't count: they disappear while the player moves the city, and the guide's text would jump.
ptrdiff_t countButtons(const std::vector<Ref<GameButton>>& buttons, Object& guide, const Box& area) {
  return std::ranges::count_if(buttons, [&](const Ref<GameButton>& button) {
    Object& control = button->object();
    const auto [low, high] = RectTransform::of(guide).boundsOf(RectTransform::of(control));
    if (!doOverlap(area, {low, high}) || control.componentAbove<Panel_FollowObjectBase>(Search::All)) return false;
    std::vector<Ref<Graphic>> met = service<EventSystem>().under(middleOf(control));
    std::erase_if(met, [&](const Ref<Graphic>& each) { return each->object().isBelow(guide); });
    return !met.empty() && isTouched(control, met.front()->object());
  });
}

// Returns how many of these texts are in this area of the guide's screen.
ptrdiff_t countTexts(const std::vector<Ref<Text>>& texts, Object& guide, const Box& area) {
  return std::ranges::count_if(texts, [&](const Ref<Text>& text) {
    const auto [low, high] = RectTransform::of(guide).boundsOf(RectTransform::of(text->object()));
    return !text->text.empty() && doOverlap(area, {low, high});
  });
}

}  // namespace

// Places the text where it covers the fewest buttons, and among these places, where it covers the fewest texts of the
// control's screen. If several places are equally good, takes the first of the list.
void GuidePointer::layOutWords(const Box& control, const Box& hand) const {
  constexpr float kGap = 12;
  constexpr ptrdiff_t kMany = 1000;
  Object& guide = *object().parent();
  const Rect screen = RectTransform::of(guide).rect();
  const vec2 half = Rect_Words->size() * 0.5f, reach = half + kGap;
  const vec2 middle = (control.first + control.second) * 0.5f;
  const vec2 low = glm::min(control.first, hand.first) - reach, high = glm::max(control.second, hand.second) + reach;
  const vec2 above(middle.x, high.y), higher(0, 2 * half.y);
  std::vector<vec2> places = {
      {middle.x, low.y},                            // below the control and the hand
      vec2(hand.first.x, control.first.y) - reach,  // below the control, on the left of the hand
      above,
      {low.x, middle.y},   // on the left
      {high.x, middle.y},  // on the right
      above + higher,
      above + 2.0f * higher,
  };
  if (AreWordsAbove) places = {above};
  // If the hand points at a free position in a battle, the text is never below it, because there are buttons at the
  // lower edge of the screen.
  if (target_ == Target::FreePosition) places = {above, {low.x, middle.y}};
  if (target_ == Target::CloseButton) places = {{control.first.x - reach.x, control.second.y - half.y}};
  for (vec2& place : places)
    place = glm::clamp(
        place, vec2(screen.x, screen.y) + reach, vec2(screen.x + screen.width, screen.y + screen.height) - reach);

  const auto buttons = screens().GetUIRootScript()->object().componentsBelow<GameButton>(Search::Active);
  const Ref<UICanvasScript> canvas = shown_ ? shown_->componentAbove<UICanvasScript>(Search::All) : nullptr;
  const auto texts = canvas ? canvas->object().componentsBelow<Text>(Search::Active) : std::vector<Ref<Text>>();
  const auto covered = [&](vec2 place) {
    const Box words(place - half, place + half);
    if (doOverlap(words, control) || doOverlap(words, hand)) return std::pair(kMany, kMany);
    return std::pair(countButtons(buttons, guide, words), countTexts(texts, guide, words));
  };
  Rect_Words->setAnchoredPosition(*std::ranges::min_element(places, {}, covered));
}

const MemberTable<GuidePointer> kGuidePointer =
    Members<&GuidePointer::Image_Hand, &GuidePointer::Rect_Words, &GuidePointer::AreWordsAbove, &GuidePointer::Mask,
        &GuidePointer::OnTap, &GuidePointer::Show, &GuidePointer::ShowThing, &GuidePointer::IsInReach>{};

}  // namespace Ostra
