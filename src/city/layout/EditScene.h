#pragma once

#include "scenes/GameSceneBase.h"

namespace Ostra {

// The player's own city, in which he edits its layouts. Nothing lives in it. The way out leads home, where the server
// tells how the city stands now.
class EditScene : public KvLib::GameSceneBase {
public:
  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::EditScene; }
  std::string MusicName() const override { return "MUSIC_BASE"; }

protected:
  void init(const Value&) override;
  void load() override;
  void exit() override;
};

}  // namespace Ostra
