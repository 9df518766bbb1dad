#pragma once

#include <vector>

#include "drawing/Renderer.h"
#include "ground/Ground.h"
#include "ground/IBreach.h"

namespace Ostra {

// The wall of a city with an intact gate. Its front has five parts. Each part has the children "Wall" (intact), "Ruin"
// (destroyed) and "BreakWallAnimParent" (collapsing). GateBreakCutscene breaks the wall. Behind a breach, the child
// "PutHeroRect" marks where heroes can be placed.
class CityWallCompleteScript : public ICityGate, public IBreach {
public:
  // Stones of the wall. Their texture shows the title of the city's owner.
  std::vector<Ref<MeshRenderer>> WallMeshRenderer;
  Ref<Object> wall_group_1, wall_group_2, gate_group, wall_group_3, wall_group_4;
  Ref<Object> gate_point;
  bool is_skip = false, isGateBreak = false;
  // Called when the gate begins to collapse, and when it has collapsed. In between, its broken model is shown.
  Callback<> OnDoorBreak, OnDoorBreakFinished;

  void Init();  // makes the wall intact again
  void SetActive(bool value, const std::shared_ptr<Texture>& texture);

  // Type of an attack that breaks all parts of the wall. Troops can then be deployed anywhere on the lowest terrace.
  static constexpr int32_t ATTACK_GATE_TYPE_1_2_M_3_4 = 10;
  // Selects the parts that an attack of this type breaks. Replays store the type. An unknown type selects no parts.
  void selectBreaches(int32_t gate_break_type);
  const std::vector<Ref<Object>>& break_list() const { return breaches_; }
  void GroupBreak();     // the parts that selectBreaches has selected collapse
  void GateBreakOver();  // the parts that selectBreaches has selected become ruins

  std::optional<vec3> GetGatePos() const override;
  bool IsGateBreak() const override { return isGateBreak; }
  bool Is_skip() const override { return is_skip; }
  // Shows or hides the button with which the player skips the attack on the gate. Also sets `is_skip` to false.
  void SetShowSkipUI(bool show) override;

  // Returns whether the player can place heroes at this position behind a breach. Marks on the ground show these
  // places. The functions below show and hide the marks.
  bool CheckPutHeroInCity(vec3 worldPos) const override;
  void ShowPutHeroRect(bool is_show);
  void DisapperPutHeroRect();
  static void OutCityDisapperRect();  // fades out the marks for placing heroes before a city

private:
  enum class PartState { Whole, Falling, Ruined };
  static void showPart(Object& part, PartState state);
  std::vector<Ref<Object>> breaches_;
};

// Replaces the wall while the gate is a ruin.
class CityWallRuinScript : public Component {
public:
  void SetActive(bool value) { object().setActive(value); }
};

}  // namespace Ostra
