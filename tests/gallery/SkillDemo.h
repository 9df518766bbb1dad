#pragma once

#include "field/BattleScene.h"
#include "objects/Template.h"

namespace Ostra {

struct SkillBasicTableItem;

// Casts a skill every few seconds in a small test scene. Reads the scripts in content/ again before each cast, so that
// changes to them take effect. Prints all changes of the units' stats to the terminal.
class SkillDemo : public BattleScene {
public:
  explicit SkillDemo(const std::string& skill);  // skill: id of a row in SkillBasic
  ~SkillDemo() override;
  using BattleScene::onFixedUpdate;

  bool IsOutSide(vec3) const override { return false; }
  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::PlunderScene; }

protected:
  void onStep() override;

private:
  using Fighter = GameBattle::Fighter;
  using Stats = std::vector<std::pair<std::string_view, float>>;
  struct ShownFighter {
    Ref<Fighter> fighter;
    Stats stats;  // the fighter's stats when they were last printed
  };

  void begin();
  Ref<Fighter> put(const char* name, const Template& model, GameBattle::BaseObject::Camp camp, vec3 place);
  void printChanges(ShownFighter& shown, float seconds) const;

  const SkillBasicTableItem* skill_;
  Ref<Object> field_;
  std::shared_ptr<Template> look_;  // model of the caster
  int step_ = 0;
  std::vector<ShownFighter> all_;
  std::shared_ptr<GameLib::KvUnit::Ability> cast_, reaction_;
  std::vector<std::shared_ptr<GameLib::KvUnit::Ability>> others_;  // other skills of the caster
};

}  // namespace Ostra
