#pragma once

#include "canvas/BoundEvent.h"
#include "canvas/Image.h"
#include "canvas/PointerEvent.h"
#include "canvas/Text.h"

namespace Ostra {

// A line that the player types. A press selects it, and keys go to it until a press elsewhere. Letters are marked by
// dragging over them or with the shift key, and copied, cut and pasted as everywhere; Tab goes to the next field.
class InputField : public Component,
                   public PointerDownHandler,
                   public PointerClickHandler,
                   public DragHandler,
                   public DeselectHandler {
public:
  Ref<Text> textComponent;     // shows it
  Ref<Graphic> placeholder;    // shown while it is empty
  int32_t characterLimit = 0;  // letters; 0: as many as one likes
  bool digitsOnly = false;
  bool hidden = false;  // shown as dots: a password
  BoundEvent<std::string> onValueChanged;
  BoundEvent<std::string> onEndEdit;  // by the return key or a press elsewhere
  BoundEvent<std::string> onSubmit;   // by the return key, after that: for the button that belongs to it

  const std::string& text() const { return text_; }
  void setText(const std::string& text);
  bool isSelected() const;

  void onEnabled() override { show(); }
  void onFieldSet() override { show(); }
  void onDisabled() override;
  void onFrame() override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent&) override {}
  void OnDrag(const PointerEvent& event) override;
  void OnDeselect() override;

private:
  static const Described<InputField> kMembers;

  void edit();
  void moveCursor(const std::u32string& letters);
  void useClipboard(std::u32string& letters);
  void goToNext();
  void insert(std::u32string& letters, std::u32string typed);
  bool eraseMarked(std::u32string& letters);
  std::pair<size_t, size_t> marked() const {
    return std::minmax(cursor_, anchor_);
  }  // from one letter to before another
  size_t letterAt(vec2 pixel) const;
  std::u32string allowed(std::u32string letters) const;
  void change(std::u32string letters);
  void show();
  void tellPlace() const;
  void showMark(Ref<Image>& mark, const char* name, size_t from, size_t to, float alpha);

  std::string text_;
  size_t cursor_ = 0;         // letters before it
  size_t anchor_ = 0;         // where marking began; at the cursor when nothing is marked
  size_t first_ = 0;          // the first letter shown, when not all fit
  std::u32string composing_;  // at the cursor, while an input method still offers words for it
  Ref<Image> cursorImage_, markImage_;
};

}  // namespace Ostra
