#pragma once

#include "scenes/GameSceneBase.h"

namespace Ostra {

// The scene in which the player edits the layouts of their own city. It has no soldiers, bubbles or name tags. When the
// player leaves the scene, the client asks the server for the current city, because the layout in use may have changed.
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
