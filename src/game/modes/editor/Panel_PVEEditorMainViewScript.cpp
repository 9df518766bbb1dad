#include "modes/editor/Panel_PVEEditorMainViewScript.h"

#include "ui/Screens.h"

namespace Ostra {

void Panel_PVEEditorMainViewScript::init() {
  Button_Console->onEnableClick += [] { screens().Show(UIID::Dialog_PveEditor); };
  Button_Expand->onEnableClick += [] { screens().Show("Panel_PVESelectUnit"); };
  initFinished();
}

const MemberTable<Panel_PVEEditorMainViewScript, KvLib::BaseWidget> kPanel_PVEEditorMainViewScript =
    Members<&Panel_PVEEditorMainViewScript::Button_Console, &Panel_PVEEditorMainViewScript::Button_Expand>{};

}  // namespace Ostra
