#include "canvas/InputField.h"

#include <numeric>

#include "app/Input.h"
#include "canvas/EventSystem.h"
#include "canvas/Image.h"
#include "canvas/Letters.h"
#include "world/Global.h"

namespace Ostra {

bool InputField::isSelected() const { return service<EventSystem>().selected().get() == &object(); }

void InputField::setText(const std::string& text) {
  std::u32string letters = allowed(toLetters(text));
  cursor_ = letters.size();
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

void InputField::OnPointerDown(const PointerEvent&) {
  if (isSelected()) return;
  service<EventSystem>().select(object());
  cursor_ = toLetters(text_).size();
  show();
}

void InputField::OnDeselect() {
  show();
  onEndEdit(text_);
}

void InputField::onDisabled() {
  if (isSelected()) service<EventSystem>().select({});
}

void InputField::onFrame() {
  if (isSelected()) edit();
}

void InputField::edit() {
  const Input& input = service<Input>();
  std::u32string letters = toLetters(text_);
  cursor_ = std::min(cursor_, letters.size());
  const auto pressed = [&](Key key) { return input.pressed.contains(key); };
  const size_t before = cursor_;
  if (pressed(Key::Left) && cursor_ > 0) --cursor_;
  if (pressed(Key::Right) && cursor_ < letters.size()) ++cursor_;
  if (pressed(Key::Home)) cursor_ = 0;
  if (pressed(Key::End)) cursor_ = letters.size();
  if (pressed(Key::Backspace) && cursor_ > 0) letters.erase(--cursor_, 1);
  if (pressed(Key::Delete) && cursor_ < letters.size()) letters.erase(cursor_, 1);

  const size_t most = characterLimit > 0 ? static_cast<size_t>(characterLimit) : std::u32string::npos;
  std::u32string typed = allowed(toLetters(input.typed));
  typed.resize(std::min(typed.size(), most - std::min(letters.size(), most)));
  letters.insert(cursor_, typed);
  cursor_ += typed.size();
  if (letters != toLetters(text_))
    change(std::move(letters));
  else if (cursor_ != before)
    show();
  if (pressed(Key::Return) || pressed(Key::KeypadEnter)) service<EventSystem>().select({});
}

void InputField::show() {
  if (placeholder) placeholder->setEnabled(text_.empty());
  if (!textComponent) return;
  std::u32string letters = hidden ? std::u32string(toLetters(text_).size(), U'•') : toLetters(text_);
  cursor_ = std::min(cursor_, letters.size());
  textComponent->richText = textComponent->wraps = false;

  // A text too long for its place begins where the cursor can still be seen.
  textComponent->text = toUtf8(letters);
  const std::vector<float> advances = textComponent->layout().advances;
  const float room = textComponent->rect().width;
  const size_t cursor = isSelected() ? cursor_ : 0;
  first_ = std::min(first_, cursor);
  double width = std::accumulate(advances.begin() + static_cast<std::ptrdiff_t>(first_),
      advances.begin() + static_cast<std::ptrdiff_t>(cursor), 0.0);
  while (first_ < cursor && width > room) width -= advances[first_++];
  size_t end = cursor;
  while (end < letters.size() && width + advances[end] <= room) width += advances[end++];
  textComponent->text = toUtf8(std::u32string_view(letters).substr(first_, end - first_));
  showCursor();
}

void InputField::showCursor() {
  if (!isSelected()) {
    if (cursorImage_) cursorImage_->object().setActive(false);
    return;
  }
  if (!cursorImage_) {
    const Ref<Object> made = makeObject("Cursor", textComponent->object());
    made->layer = textComponent->object().layer;
    cursorImage_ = made->add<Image>();
    cursorImage_->raycastTarget = false;
  }
  cursorImage_->object().setActive(true);
  cursorImage_->color = textComponent->color;
  const vec2 place = textComponent->letterPlace(cursor_ - first_);
  RectTransform& rect = RectTransform::of(cursorImage_->object());
  rect.setSizeDelta({2, textComponent->fontSize});
  rect.transform().setLocalPosition({place, 0});
}

const Described<InputField> InputField::kMembers = {
    {"text", &InputField::text_},
    {"textComponent", &InputField::textComponent},
    {"placeholder", &InputField::placeholder},
    {"characterLimit", &InputField::characterLimit},
    {"digitsOnly", &InputField::digitsOnly},
    {"hidden", &InputField::hidden},
    {"onValueChanged", &InputField::onValueChanged},
    {"onEndEdit", &InputField::onEndEdit},
    {"SetText", &InputField::setText},
};

}  // namespace Ostra
