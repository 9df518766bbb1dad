#include "ui/effects/TypeWriter.h"

#include <span>
#include <vector>

#include "canvas/Unicode.h"
#include "core/RunTimer.h"

namespace Ostra {

namespace {

constexpr const char* kTags[] = {"color", "size", "i", "b"};
constexpr size_t kColourAndSize = 2;

// Returns the closing tags for all open tags, innermost first. Leaves out tags that aren't in `kinds`.
std::string closing(const std::vector<std::string>& open, std::span<const char* const> kinds = kTags) {
  std::string marks;
  for (auto mark = open.rbegin(); mark != open.rend(); ++mark)
    for (const char* kind : kinds)
      if (mark->find(std::string("<") + kind) != std::string::npos) {
        marks += std::string("</") + kind + ">";
        break;
      }
  return marks;
}

}  // namespace

Routine TypeWriter::TypeWriterString(std::string content, float typerSpaceTime, Callback<std::string> showContent) {
  return type(state_, std::move(content), typerSpaceTime, std::move(showContent), false);
}

Routine TypeWriter::TypeTaggedLetters(std::string content, float typerSpaceTime, Callback<std::string> showContent) {
  return type(state_, std::move(content), typerSpaceTime, std::move(showContent), true);
}

void TypeWriter::Write(Ref<Text> text, std::string content, float typerSpaceTime) {
  const auto show = [text](const std::string& shown) {
    if (text) text->text = shown;
  };
  text->start(TypeWriterString(std::move(content), typerSpaceTime, show));
}

Routine TypeWriter::type(
    std::shared_ptr<State> state, std::string content, float wait, Callback<std::string> show, bool hasTaggedLetters) {
  state->isTyping = true;
  state->isFast = false;
  const std::u32string letters = toCodePoints(content);
  std::string shown;
  std::vector<std::string> open;
  for (size_t i = 0; i < letters.size(); ++i) {
    const size_t end = letters[i] == U'<' ? letters.find(U'>', i) : std::u32string::npos;
    if (end != std::u32string::npos) {
      const std::string mark = toUtf8(std::u32string_view(letters).substr(i, end - i + 1));
      if (!mark.starts_with("</"))
        open.push_back(mark);
      else if (!open.empty())
        open.pop_back();
      if (!hasTaggedLetters) shown += mark;
      i = end;
      continue;
    }
    const std::string letter = toUtf8({&letters[i], 1});
    if (hasTaggedLetters)
      shown +=
          fmt::format("{}{}{}", fmt::join(open, ""), letter, closing(open, std::span(kTags).first(kColourAndSize)));
    else
      shown += letter;
    if (show) show(hasTaggedLetters ? shown : shown + closing(open));
    if (!state->isFast) co_await seconds(wait);
  }
  state->isTyping = false;
}

const MemberTable<TypeWriter> kTypeWriter = {
    Members<&TypeWriter::Write, &TypeWriter::IsTyping, &TypeWriter::IsFastTyper, &TypeWriter::SetIsFastTyper>{},
    {"TypeWriterString",
        +[](TypeWriter& writer, std::string content, float typerSpaceTime, Callback<std::string> show) {
          RunTimer::Instance().start(writer.TypeWriterString(std::move(content), typerSpaceTime, std::move(show)));
        }},
};

}  // namespace Ostra
