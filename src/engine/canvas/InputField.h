#pragma once

#include "canvas/Image.h"
#include "canvas/PointerEvent.h"
#include "canvas/TemplateBoundEvent.h"
#include "canvas/Text.h"

namespace Ostra {

// A line of text that the player can edit. A press selects the field, and it receives the keys until the player presses
// elsewhere or uses the return key. Letters are selected by dragging or with Shift; copy, cut and paste work as usual.
// Tab selects the next field.
class InputField : public Component,
                   public PointerDownHandler,
                   public PointerClickHandler,
                   public DragHandler,
                   public DeselectHandler {
public:
  Ref<Text> textComponent;     // shows the text
  Ref<Graphic> placeholder;    // shown while the field is empty
  int32_t characterLimit = 0;  // maximum number of letters; 0: unlimited
  bool digitsOnly = false;
  bool hidden = false;  // true: each letter is shown as a dot, for passwords
  TemplateBoundEvent<std::string> onValueChanged;
  // Raised when the field is no longer selected, e.g. after the return key or a press elsewhere.
  TemplateBoundEvent<std::string> onEndEdit;
  // Raised when the player presses the return key, after onEndEdit.
  TemplateBoundEvent<std::string> onSubmit;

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
  static const MemberTable<InputField> kMembers;

  void edit();
  void moveCursor(const std::u32string& letters);
  void useClipboard(std::u32string& letters);
  void goToNext();
  void insert(std::u32string& letters, std::u32string typed);
  bool eraseMarked(std::u32string& letters);
  // Returns the index of the first selected letter, and that of the letter behind the selection.
  std::pair<size_t, size_t> marked() const { return std::minmax(cursor_, anchor_); }
  size_t letterAt(vec2 pixel) const;
  std::u32string allowed(std::u32string letters) const;
  void change(std::u32string letters);
  void show();
  void reportTextArea() const;  // tells the input method where the field is
  void showMark(Ref<Image>& mark, const char* name, size_t from, size_t to, float alpha);

  std::string text_;
  size_t cursor_ = 0;         // number of letters before the cursor
  size_t anchor_ = 0;         // where the selection started; equals cursor_ without a selection
  size_t first_ = 0;          // index of the first visible letter; above 0 while the text is scrolled
  std::u32string composing_;  // text at the cursor that an input method hasn't committed yet
  Ref<Image> cursorImage_, markImage_;
};

}  // namespace Ostra
