#include "overlays/PaoPaoCell.h"

#include "core/EventHelper.h"
#include "overlays/Panel_BloodControllerScript.h"
#include "overlays/Panel_BuildTopInfo.h"

namespace Ostra {

void PaoPaoCell::Init(Callback<const std::string&> onClick) {
  onClick_ = std::move(onClick);
  const Ref<Panel_BloodControllerScript> overlays = Panel_BloodControllerScript::Instance();
  overlays->AddFollowObject(object(), GameLib::KvUnit::ObjType::Building, GameLib::KvUnit::UnitCamp::Self);
  bubble_ = static_cast<Panel_BuildingFollowObject&>(*overlays->GetFollowObjectByObj(object())).BuildTopInfo;
  Button_Unit = bubble_->Button_Unit;
}

void PaoPaoCell::SetSprite(const std::shared_ptr<Sprite>& sprite) {
  bubble_->ShowPicture(1, sprite, {this, &PaoPaoCell::OnClickFunButton});
}

void PaoPaoCell::OnClickFunButton() { EventHelper::Do(onClick_, object().name); }

const MemberTable<PaoPaoCell> kPaoPaoCell = Members<&PaoPaoCell::Button_Unit, &PaoPaoCell::OnClickFunButton>{};

}  // namespace Ostra
