#include "modes/editor/Dialog_PveEditorScript.h"

#include <charconv>

#include "camera/CameraMove.h"
#include "camera/CameraTemplates.h"
#include "canvas/InputField.h"
#include "heroes/HeroData.h"
#include "modes/editor/StagePalette.h"
#include "objects/Template.h"
#include "resources/Resources.h"
#include "town/BuildingBuilder.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

// Returns the appearance time of the selected building, or of the hero on the selected altar; null: nothing is
// selected.
int32_t* appearTime() {
  const Ref<BuildingBuilder> builder = BuildingBuilder::Instance();
  const Ref<BuildingInfo> selected = builder ? builder->GetSelectBuilding() : nullptr;
  if (!selected) return nullptr;
  BuildingData& record = *selected->data;
  return record.AssocHeroData ? &record.AssocHeroData->AppearTime : &record.AppearTime;
}

}  // namespace

void Dialog_PveEditorScript::init() {
  Button_Close->onEnableClick += [this] { CloseThis(); };
  Button_ChangeMap->onEnableClick += [this] {
    CloseThis();
    screens().Show("Panel_PVESelectUnit");
  };
  Button_SaveScene->onEnableClick += [this] {
    takeTypedTime();
    StagePalette::save(StagePalette::name());
  };
  Button_ChangeCamera->onEnableClick += [this] {
    // The text on the screen can be cut off.
    const std::string name = Text_CameraName->object().componentAbove<InputField>(Search::All)->text();
    const auto limits = loadResource<Template>("CameraPrefab/" + name);
    if (!limits || !limits->root().component<CameraMoveLimitParam>())
      return screens().DriftAlertName("UI_StageEditor_NoCamera");
    CameraMove::Instance()->SwitchCamera(name);
  };
  initFinished();
}

void Dialog_PveEditorScript::Open() {
  Text_CurLoad->text = StagePalette::name();
  const int32_t* const time = appearTime();
  Text_CurModeScale->text = time ? textOf("UI_StageEditor_Time", {std::max(*time, 0)}) : "";
}

void Dialog_PveEditorScript::Close() { takeTypedTime(); }

void Dialog_PveEditorScript::takeTypedTime() const {
  const std::string& typed = Text_ModeScale->text;
  int32_t* const time = appearTime();
  int32_t seconds = 0;
  const auto [end, fault] = std::from_chars(typed.data(), typed.data() + typed.size(), seconds);
  if (time && !typed.empty() && fault == std::errc() && end == typed.data() + typed.size() && seconds >= 0)
    *time = seconds;
}

const MemberTable<Dialog_PveEditorScript, KvLib::BaseWidget> kDialog_PveEditorScript =
    Members<&Dialog_PveEditorScript::Button_Close, &Dialog_PveEditorScript::Button_ChangeMap,
        &Dialog_PveEditorScript::Button_SaveScene, &Dialog_PveEditorScript::Button_ChangeCamera,
        &Dialog_PveEditorScript::Text_CurLoad, &Dialog_PveEditorScript::Text_CameraName,
        &Dialog_PveEditorScript::Text_ModeScale, &Dialog_PveEditorScript::Text_CurModeScale>{};

}  // namespace Ostra
