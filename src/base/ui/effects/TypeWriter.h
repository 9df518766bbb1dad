#pragma once

#include <memory>
#include <string>

#include "canvas/Text.h"

namespace Ostra {

// Writes a text letter by letter, with its marks for colour and the like:
//
//   panel->start(writer.TypeWriterString(story, 0.05f, [text](const std::string& shown) { text->text = shown; }));
class TypeWriter {
public:
  Routine TypeWriterString(std::string content, float typerSpaceTime, Callback<std::string> showContentAction);
  void Write(Ref<Text> text, std::string content, float typerSpaceTime);  // into a text, which runs it
  bool IsTyping() const { return state_->isTyping; }
  bool IsFastTyper() const { return state_->isFast; }
  void SetIsFastTyper(bool isFast) { state_->isFast = isFast; }  // all the rest at once

private:
  struct State {
    bool isTyping = false, isFast = false;
  };
  static Routine type(std::shared_ptr<State> state, std::string content, float wait, Callback<std::string> show);

  std::shared_ptr<State> state_ = std::make_shared<State>();  // the routine may outlive its writer
};

}  // namespace Ostra
