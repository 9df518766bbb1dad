#include "widgets/IconScripts.h"

#include "canvas/Image.h"
#include "core/LogConsole.h"
#include "ui/Screens.h"

namespace Ostra {

void SetImageIconScript::onCreated() {
  if (const Ref<Image> image = component<Image>())
    image->sprite = iconOf(IconType, IconName);
  else
    EditorLog::Log("需要设置Image,<color=#FF0000FF>但是未找到脚本!!!</color>");
}

void LoadIconScript::onStart() {
  if (const Ref<Image> image = component<Image>()) image->sprite = iconOf(IconType, IconName);
}

const MemberTable<SetImageIconScript> kSetImageIconScript =
    Members<&SetImageIconScript::IconType, &SetImageIconScript::IconName>{};
const MemberTable<LoadIconScript> kLoadIconScript = Members<&LoadIconScript::IconType, &LoadIconScript::IconName>{};

}  // namespace Ostra
