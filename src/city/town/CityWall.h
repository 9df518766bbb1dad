#pragma once

#include <vector>

#include "drawing/Renderer.h"
#include "ground/Ground.h"
#include "ground/IBreach.h"

namespace Ostra {

// The wall of a city with an intact gate. Its front has five parts. Each part has the children "Wall" (intact), "Ruin"
// (destroyed) and "BreakWallAnimParent" (collapsing). GateAttack breaks the wall. Behind a breach, the child
// "PutHeroRect" marks where heroes can be placed.
class CityWallCompleteScript : public ICityGate, public IBreach {
public:
  // Stones of the wall. Their texture shows the title of the city's owner.
  std::vector<Ref<MeshRenderer>> WallMeshRenderer;
  Ref<Object> wall_group_1, wall_group_2, gate_group, wall_group_3, wall_group_4;
  Ref<Object> gate_point;
  bool is_skip = false, isGateBreak = false;
  Callback<> OnDoorBreak, OnDoorBreakFinished;  // for the gate building, which shows its broken model

  void Init();  // makes the wall intact again
  void SetActive(bool value, const std::shared_ptr<Texture>& texture);

  // Type of an attack that breaks all parts. Troops can then be deployed anywhere on the lowest layer.
  static constexpr int32_t ATTACK_GATE_TYPE_1_2_M_3_4 = 10;
  // Selects the parts that an attack breaks. Records store this type. An unknown type selects no parts.
  void selectBreaches(int32_t gate_break_type);
  const std::vector<Ref<Object>>& break_list() const { return breaches_; }
  void GroupBreak();     // the selected parts collapse
  void GateBreakOver();  // the selected parts become ruins

  std::optional<vec3> GetGatePos() const override;
  bool IsGateBreak() const override { return isGateBreak; }
  bool Is_skip() const override { return is_skip; }
  void SetShowSkipUI(bool show) override;  // also forgets that the player skipped the attack

  // Marks on the ground show where heroes can be placed behind a breach. They are visible as long as the player has
  // heroes left.
  bool CheckPutHeroInCity(vec3 worldPos) const override;
  void ShowPutHeroRect(bool is_show);
  void DisapperPutHeroRect();
  static void OutCityDisapperRect();  // fades out the marks in the field before a city

private:
  static void showPart(Object& part, bool isWhole, bool isFalling);
  std::vector<Ref<Object>> breaches_;
};

// Replaces the wall while the gate is a ruin.
class CityWallRuinScript : public Component {
public:
  void SetActive(bool value) { object().setActive(value); }
};

}  // namespace Ostra
