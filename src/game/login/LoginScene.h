#pragma once

#include "scenes/GameSceneBase.h"

namespace Ostra {

// The scene of the login window. Behind the window it shows a city in the light of the current time of day.
class LoginScene : public KvLib::GameSceneBase {
public:
  static void LoadLoginAsset(Callback<> onFinished);  // loads the login window, and the dialog for errors

  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::LoginScene; }
  std::string MusicName() const override { return "MUSIC_LOGIN"; }

protected:
  void init(const Value& objParam) override;
  void exit() override;
};

}  // namespace Ostra
