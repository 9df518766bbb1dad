#pragma once

#include <memory>
#include <string>

#include "canvas/Text.h"

namespace Ostra {

// Shows a text letter by letter and keeps its tags for colours etc. intact:
//
//   panel->start(writer.TypeWriterString(story, 0.05f, [text](const std::string& shown) { text->text = shown; }));
class TypeWriter {
public:
  Routine TypeWriterString(std::string content, float typerSpaceTime, Callback<std::string> showContentAction);
  // Like TypeWriterString, but each letter gets its own tags for colour and size:
  // "<color=red>a</color><color=red>b</color>".
  Routine TypeTaggedLetters(std::string content, float typerSpaceTime, Callback<std::string> showContentAction);
  void Write(Ref<Text> text, std::string content, float typerSpaceTime);  // shows the letters in `text`
  bool IsTyping() const { return state_->isTyping; }
  bool IsFastTyper() const { return state_->isFast; }
  void SetIsFastTyper(bool isFast) { state_->isFast = isFast; }  // true: shows the rest at once

private:
  struct State {
    bool isTyping = false, isFast = false;
  };
  static Routine type(
      std::shared_ptr<State> state, std::string content, float wait, Callback<std::string> show, bool hasTaggedLetters);

  std::shared_ptr<State> state_ = std::make_shared<State>();  // shared, because the routine may outlive this object
};

}  // namespace Ostra
