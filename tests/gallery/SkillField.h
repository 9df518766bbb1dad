#pragma once

#include "field/BattleScene.h"
#include "objects/Template.h"

namespace Ostra {

struct SkillBasicTableItem;

// Casts a skill on a field every few seconds. Reads the scripts in content/ again each time. Prints all effects on the
// units to the terminal.
class SkillField : public BattleScene {
public:
  explicit SkillField(const std::string& skill);  // skill: id of a row in SkillBasic
  ~SkillField() override;
  using BattleScene::onFixedUpdate;

  bool IsOutSide(vec3) const override { return false; }
  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::PlunderScene; }

protected:
  void onStep() override;

private:
  using Fighter = GameBattle::Fighter;
  using Figures = std::vector<std::pair<std::string_view, float>>;
  struct ShownFighter {
    Ref<Fighter> fighter;
    Figures figures;  // values at the last output
  };

  void begin();
  Ref<Fighter> put(const char* name, const Template& model, GameBattle::BaseObject::Camp camp, vec3 place);
  void tell(ShownFighter& shown, float seconds) const;

  const SkillBasicTableItem* skill_;
  Ref<Object> field_;
  std::shared_ptr<Template> look_;  // model of the caster
  int step_ = 0;
  std::vector<ShownFighter> all_;
  std::shared_ptr<GameLib::KvUnit::Ability> cast_, answer_;
  std::vector<std::shared_ptr<GameLib::KvUnit::Ability>> others_;  // other skills of the caster
};

}  // namespace Ostra
