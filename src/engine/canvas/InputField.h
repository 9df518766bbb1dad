#pragma once

#include "canvas/BoundEvent.h"
#include "canvas/Image.h"
#include "canvas/PointerEvent.h"
#include "canvas/Text.h"

namespace Ostra {

// A line that the player types. A press selects it, and keys go to it until a press elsewhere.
class InputField : public Component, public PointerDownHandler, public PointerClickHandler, public DeselectHandler {
public:
  Ref<Text> textComponent;     // shows it
  Ref<Graphic> placeholder;    // shown while it is empty
  int32_t characterLimit = 0;  // letters; 0: as many as one likes
  bool digitsOnly = false;
  bool hidden = false;  // shown as dots: a password
  BoundEvent<std::string> onValueChanged;
  BoundEvent<std::string> onEndEdit;  // by the return key or a press elsewhere

  const std::string& text() const { return text_; }
  void setText(const std::string& text);
  bool isSelected() const;

  void onEnabled() override { show(); }
  void onFieldSet() override { show(); }
  void onDisabled() override;
  void onFrame() override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent&) override {}
  void OnDeselect() override;

private:
  static const Described<InputField> kMembers;

  void edit();
  std::u32string allowed(std::u32string letters) const;
  void change(std::u32string letters);
  void show();
  void showCursor();

  std::string text_;
  size_t cursor_ = 0;  // letters before it
  size_t first_ = 0;   // the first letter shown, when not all fit
  Ref<Image> cursorImage_;
};

}  // namespace Ostra
