#pragma once

#include <vector>

#include "drawing/Renderer.h"
#include "ground/Ground.h"
#include "ground/IBreach.h"

namespace Ostra {

// The wall of a city whose gate stands. Its front is made of five parts: what stands is their child "Wall", what is
// left of it "Ruin", and "BreakWallAnimParent" is how it falls. Who attacks it, breaks it: see GateAttack. Behind the
// breach lies "PutHeroRect", where heroes may come.
class CityWallCompleteScript : public ICityGate, public IBreach {
public:
  std::vector<Ref<MeshRenderer>> WallMeshRenderer;  // its stones, which tell the rank of who lives behind them
  Ref<Object> wall_group_1, wall_group_2, gate_group, wall_group_3, wall_group_4;
  Ref<Object> gate_point;
  bool is_skip = false, isGateBreak = false;
  Callback<> OnDoorBreak, OnDoorBreakFinished;  // for who stands in the gate

  void Init();  // whole again
  void SetActive(bool value, const std::shared_ptr<Texture>& texture);

  // Which parts an attack breaks, as records keep it. Beyond the last type: none.
  static constexpr int32_t ATTACK_GATE_TYPE_1_2_M_3_4 =
      10;  // all of them: troops may then come anywhere before the terraces
  void choose(int32_t gate_break_type);
  const std::vector<Ref<Object>>& break_list() const { return breaches_; }
  void GroupBreak();     // they fall
  void GateBreakOver();  // they lie in ruins

  std::optional<vec3> GetGatePos() const override;
  bool IsGateBreak() const override { return isGateBreak; }
  bool Is_skip() const override { return is_skip; }
  void SetShowSkipUI(bool show) override;

  // Where it has fallen, marks on the ground show that heroes may come, as long as there are more.
  bool CheckPutHeroInCity(vec3 worldPos) const override;
  void ShowPutHeroRect(bool is_show);
  void DisapperPutHeroRect();
  static void OutCityDisapperRect();  // the same of the field before a city

private:
  static void show(Object& part, bool isWhole, bool isFalling);
  std::vector<Ref<Object>> breaches_;
};

// What stands in its place as long as the gate is a ruin.
class CityWallRuinScript : public Component {
public:
  void SetActive(bool value) { object().setActive(value); }
};

}  // namespace Ostra
