#include "canvas/InputField.h"

#include <algorithm>
#include <numeric>

#include "app/Input.h"
#include "app/OperatingSystem.h"
#include "canvas/EventSystem.h"
#include "canvas/Image.h"
#include "canvas/Unicode.h"
#include "world/Global.h"

namespace Ostra {

bool InputField::isSelected() const { return service<EventSystem>().selected().get() == &object(); }

void InputField::setText(const std::string& text) {
  std::u32string letters = allowed(toCodePoints(text));
  cursor_ = anchor_ = letters.size();
  change(std::move(letters));
}

std::u32string InputField::allowed(std::u32string letters) const {
  std::erase_if(letters,
      [&](char32_t letter) { return isInvisible(letter) || (digitsOnly && (letter < U'0' || letter > U'9')); });
  if (characterLimit > 0 && letters.size() > static_cast<size_t>(characterLimit))
    letters.resize(static_cast<size_t>(characterLimit));
  return letters;
}

void InputField::change(std::u32string letters) {
  const std::string text = toUtf8(letters);
  const bool changed = text != text_;
  text_ = text;
  show();
  if (changed) onValueChanged(text_);
}

void InputField::OnPointerDown(const PointerEvent& event) {
  if (!isSelected()) service<EventSystem>().select(object());
  cursor_ = anchor_ = letterAt(event.position);
  show();
}

void InputField::OnDrag(const PointerEvent& event) {
  cursor_ = letterAt(event.position);
  show();
}

// Returns the index of the gap between letters that is nearest to the pixel.
size_t InputField::letterAt(vec2 pixel) const {
  if (!textComponent) return 0;
  const auto point = textComponent->rectTransform().localPoint(pixel, Canvas::cameraOf(object()).get());
  size_t nearest = 0;
  for (size_t i = 0; point && i <= textComponent->layout().advances.size(); ++i)
    if (std::abs(textComponent->letterPlace(i).x - point->x) <
        std::abs(textComponent->letterPlace(nearest).x - point->x))
      nearest = i;
  return first_ + nearest;
}

// The text that an input method is still composing stays, because the player sees it in the field.
void InputField::OnDeselect() {
  Input& input = service<Input>();
  input.composing.clear();
  input.forgetsComposing = true;
  input.writing = {};
  std::u32string letters = toCodePoints(text_);
  insert(letters, std::exchange(composing_, {}));
  change(std::move(letters));
  onEndEdit(text_);
}

void InputField::onDisabled() {
  if (isSelected()) service<EventSystem>().select({});
}

void InputField::onFrame() {
  if (!isSelected()) return;
  edit();
  if (isSelected()) reportTextArea();
}

void InputField::reportTextArea() const {
  if (hidden) return;
  const Ref<Camera> camera = Canvas::cameraOf(object());
  const Rect own = RectTransform::of(object()).rect();
  const auto pixel = [&](vec2 corner) {
    const vec3 place = transform().toWorld({corner, 0});
    return vec2(camera ? camera->worldToScreen(place) : place);
  };
  const vec2 low = pixel({own.x, own.y}), high = pixel({own.x + own.width, own.y + own.height});
  service<Input>().writing = {low.x, low.y, high.x - low.x, high.y - low.y};
}

void InputField::edit() {
  Input& input = service<Input>();
  const auto pressed = [&](Key key) { return input.pressed.contains(key); };
  if (pressed(Key::Tab)) return goToNext();
  std::u32string letters = toCodePoints(text_);
  const std::pair before(cursor_ = std::min(cursor_, letters.size()), anchor_ = std::min(anchor_, letters.size()));

  moveCursor(letters);
  if (input.held.contains(Key::LeftControl)) useClipboard(letters);
  for (size_t i = input.pressed.count(Key::Backspace); i > 0; --i)
    if (!eraseMarked(letters) && cursor_ > 0) letters.erase(anchor_ = --cursor_, 1);
  for (size_t i = input.pressed.count(Key::Delete); i > 0; --i)
    if (!eraseMarked(letters) && cursor_ < letters.size()) letters.erase(cursor_, 1);
  insert(letters, toCodePoints(input.typed));

  const std::u32string composing = toCodePoints(input.composing);
  const bool composes = std::exchange(composing_, composing) != composing;
  if (letters != toCodePoints(text_))
    change(std::move(letters));
  else if (composes || std::pair(cursor_, anchor_) != before)
    show();
  if (!pressed(Key::Return) && !pressed(Key::KeypadEnter)) return;
  input.pressed.erase(Key::Return);  // else it would also trigger a button
  input.pressed.erase(Key::KeypadEnter);
  service<EventSystem>().select({});
  onSubmit(text_);
}

void InputField::moveCursor(const std::u32string& letters) {
  const Input& input = service<Input>();
  const bool marks = input.held.contains(Key::LeftShift);
  const auto move = [&](Key key, const auto& next) {
    for (size_t i = input.pressed.count(key); i > 0; --i) {
      cursor_ = next();
      if (!marks) anchor_ = cursor_;
    }
  };
  const auto unmarks = [&] { return cursor_ != anchor_ && !marks; };
  move(Key::Left, [&] { return unmarks() ? marked().first : cursor_ - (cursor_ > 0); });
  move(Key::Right, [&] { return unmarks() ? marked().second : cursor_ + (cursor_ < letters.size()); });
  move(Key::Home, [] { return size_t{0}; });
  move(Key::End, [&] { return letters.size(); });
}

// Handles Ctrl with A, C, X and V. The text of a password field can't be copied.
void InputField::useClipboard(std::u32string& letters) {
  const auto pressed = [](char letter) { return service<Input>().pressed.contains(keyOf(letter)); };
  OperatingSystem& application = service<OperatingSystem>();
  if (pressed('a')) anchor_ = 0, cursor_ = letters.size();
  const auto [from, to] = marked();
  if ((pressed('c') || pressed('x')) && from < to && !hidden)
    application.setClipboard(toUtf8(std::u32string_view(letters).substr(from, to - from)));
  if (pressed('x') && !hidden) eraseMarked(letters);
  for (size_t i = service<Input>().pressed.count(keyOf('v')); i > 0; --i)
    insert(letters, toCodePoints(application.clipboard()));
}

bool InputField::eraseMarked(std::u32string& letters) {
  const auto [from, to] = marked();
  letters.erase(from, to - from);
  cursor_ = anchor_ = from;
  return from < to;
}

// Replaces the selected letters. Stops at the character limit. Ignores letters that would be shown as boxes, such as
// emoji.
void InputField::insert(std::u32string& letters, std::u32string typed) {
  typed = allowed(std::move(typed));
  if (textComponent && !hidden)
    std::erase_if(typed, [&](char32_t letter) { return textComponent->usedFont().lacks(letter); });
  if (typed.empty()) return;
  eraseMarked(letters);
  const size_t most = characterLimit > 0 ? static_cast<size_t>(characterLimit) : std::u32string::npos;
  typed.resize(std::min(typed.size(), most - std::min(letters.size(), most)));
  letters.insert(cursor_, typed);
  anchor_ = cursor_ += typed.size();
}

// Selects the next field of the same canvas in tree order, and its whole text. With Shift, selects the previous field.
// Several presses of Tab in a frame go further.
void InputField::goToNext() {
  const Ref<Canvas> canvas = object().componentAbove<Canvas>(Search::All);
  const size_t presses = service<Input>().pressed.erase(Key::Tab);  // else the next field would react to them, too
  if (!canvas) return;
  const std::vector<Ref<InputField>> fields = canvas->object().componentsBelow<InputField>(Search::Active);
  const auto own = std::ranges::find(fields, Ref<InputField>(this));
  const size_t step = presses * (service<Input>().held.contains(Key::LeftShift) ? fields.size() - 1 : 1);
  const Ref<InputField> next = fields[(static_cast<size_t>(own - fields.begin()) + step) % fields.size()];
  service<EventSystem>().select(next->object());
  next->anchor_ = 0;
  next->cursor_ = toCodePoints(next->text_).size();
  next->show();
  next->reportTextArea();  // its own turn may be over in this frame
}

void InputField::show() {
  if (placeholder) placeholder->setEnabled(text_.empty() && composing_.empty());
  if (!textComponent) return;
  std::u32string letters = toCodePoints(text_);
  cursor_ = std::min(cursor_, letters.size());
  anchor_ = std::min(anchor_, letters.size());
  letters.insert(cursor_, composing_);
  if (hidden) letters.assign(letters.size(), U'•');
  const size_t shownCursor = cursor_ + composing_.size();
  textComponent->richText = textComponent->wraps = false;

  // If the text is too long, scrolls it so that the cursor is visible.
  textComponent->text = toUtf8(letters);
  const std::vector<float> advances = textComponent->layout().advances;
  const float room = textComponent->rect().width;
  const size_t cursor = isSelected() ? shownCursor : 0;
  first_ = std::min(first_, cursor);
  double width = std::accumulate(advances.begin() + static_cast<std::ptrdiff_t>(first_),
      advances.begin() + static_cast<std::ptrdiff_t>(cursor), 0.0);
  while (first_ < cursor && width > room) width -= advances[first_++];
  size_t end = cursor;
  while (end < letters.size() && width + advances[end] <= room) width += advances[end++];
  // Scrolls back if the text has become shorter.
  while (end == letters.size() && first_ > 0 && width + advances[first_ - 1] <= room) width += advances[--first_];
  textComponent->text = toUtf8(std::u32string_view(letters).substr(first_, end - first_));
  const auto [from, to] = composing_.empty() ? marked() : std::pair(cursor_, shownCursor);
  showMark(markImage_, "Marked", std::clamp(from, first_, end) - first_, std::clamp(to, first_, end) - first_, 0.3f);
  showMark(cursorImage_, "Cursor", shownCursor - first_, shownCursor - first_, 1);
}

// Shows the selection as a stripe, or the cursor as a line.
void InputField::showMark(Ref<Image>& mark, const char* name, size_t from, size_t to, float alpha) {
  const bool isShown = isSelected() && (from < to || alpha == 1);
  if (!mark && isShown) {
    const Ref<Object> made = makeObject(name, textComponent->object());
    made->layer = textComponent->object().layer;
    mark = made->add<Image>();
    mark->raycastTarget = false;
  }
  if (mark) mark->object().setActive(isShown);
  if (!isShown) return;
  mark->color = textComponent->color;
  mark->color.a *= alpha;
  const vec2 begin = textComponent->letterPlace(from), end = textComponent->letterPlace(to);
  RectTransform& rect = RectTransform::of(mark->object());
  rect.setSizeDelta({std::max(end.x - begin.x, 2.0f), textComponent->fontSize * (from < to ? 1.3f : 1)});
  rect.transform().setLocalPosition({(begin + end) / 2.0f, 0});
}

const MemberTable<InputField> InputField::kMembers = {
    {"text", &InputField::text_},
    Members<&InputField::textComponent, &InputField::placeholder, &InputField::characterLimit, &InputField::digitsOnly,
        &InputField::hidden, &InputField::onValueChanged, &InputField::onEndEdit, &InputField::onSubmit>{},
    {"SetText", &InputField::setText},
};

}  // namespace Ostra
