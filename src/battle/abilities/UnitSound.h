#pragma once

#include "abilities/Unit.h"

namespace Ostra {

struct SoundTableItem;

// What is heard when its unit casts a skill.
class UnitSound : public Component {
public:
  void Init(Ref<GameLib::KvUnit::Unit> unit, const SoundTableItem* sound);  // none: it is silent
  void Clear();
  void onDestroyed() override { Clear(); }

  // What many do at once is heard now and then, whoever does it.
  static void PlayBlow(const std::string& sound);

private:
  void OnSkillEnter(GameLib::KvUnit::Unit& unit, const ValueList& args);

  Ref<GameLib::KvUnit::Unit> unit_;
  const SoundTableItem* sound_ = nullptr;
};

}  // namespace Ostra
