#include "hotscript/PlainMessage.h"

#include "canvas/Text.h"
#include "core/EventHelper.h"
#include "tables/LanguageManager.h"
#include "ui/UIParams.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

using HotScript::UI::Param::Dialog_MessageUIParam;

namespace {

void setText(const Object& box, const char* path, const std::string& text) {
  box.child(path)->component<Text>()->text = text;
}

// Closes the box first, because the callback may open the next message.
void closeAndAnswer(KvLib::BaseWidget& box, const Dialog_MessageUIParam& message, bool yes) {
  box.CloseThis();
  if (message.DialogType == Dialog_MessageUIParam::DialogTypeEnum::Confirm)
    EventHelper::Do(message.OnClickConfirm, yes);
  else
    EventHelper::Do(message.OnClickOK);
}

}  // namespace

bool showPlainMessage(KvLib::BaseWidget& box, const Value& message) {
  if (!message.is<std::shared_ptr<Dialog_MessageUIParam>>()) return false;
  const auto param = message.as<std::shared_ptr<Dialog_MessageUIParam>>();
  const bool asks = param->DialogType == Dialog_MessageUIParam::DialogTypeEnum::Confirm;
  const auto textOr = [](const std::string& text, const char* id) {
    return text.empty() ? LanguageManager::GetLanguageFirstText(id) : text;
  };
  setText(box.object(), "Box/Title/Text_Title", textOr(param->Title, "game_close_tips_02"));
  setText(box.object(), "Box/View/Text_Context", param->Context);
  for (const bool yes : {true, false}) {
    const Ref<Object> button = box.object().child(yes ? "Box/Buttons/Button_OK" : "Box/Buttons/Button_Cancel");
    setText(*button, "Text",
        yes ? textOr(param->ButtonTextOK, "UI_MessageUI_02") : textOr(param->ButtonTextCancel, "UI_MessageUI_01"));
    button->setActive(yes || asks);
    Event<>& clicked = button->component<GameButton>()->onEnableClick;
    clicked.clear();
    clicked += [box = Ref(box), param, yes] {
      if (box) closeAndAnswer(*box, *param, yes);
    };
  }
  return true;
}

}  // namespace Ostra
