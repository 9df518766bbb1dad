#pragma once

#include "scenes/GameSceneBase.h"

namespace Ostra {

// What the player sees first: the city at dusk, and in front of it the login window.
class LoginScene : public KvLib::GameSceneBase {
public:
  static void LoadLoginAsset(Callback<> onFinished);  // the window, and the dialog for what may go wrong

  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::LoginScene; }
  std::string MusicName() const override { return "MUSIC_LOGIN"; }

protected:
  void init(const Value& objParam) override;
  void exit() override;
};

}  // namespace Ostra
