#pragma once

#include <string>

#include "world/Event.h"

namespace Ostra::GameData {

// Settings that are stored on this device.
class ClientData {
public:
  static ClientData& Instance();

  Event<> OnMusicMuteChange, OnSoundMuteChange, OnMusicVolumeChange, OnSoundVolumeChange;

  bool MusicIsMute() const;
  bool SoundIsMute() const;
  float MusicVolume() const;
  float SoundVolume() const;
  void SetMusicMute(bool isMute);
  void SetSoundMute(bool isMute);
  void SetMusicVolume(float volume);
  void SetSoundVolume(float volume);

  bool AutoBattleSettings() const;  // true (default): the player's first tap in a battle deploys all heroes
  void AutoBattleSettings(bool isAuto);
  int BattleSpeed() const;  // level of the speed that the player has chosen for battles: 1, 2 or 4; stored per user
  void BattleSpeed(int speed);

  // The next eight functions store the state of the interface. Neither the game nor its scripts use them so far.
  bool IsMainViewOpen() const;
  void SetIsMainViewOpen(int value);
  int IsLookClanChat() const;
  void SetIsLookClanChat(int value);
  int IsLookNotice() const;
  void SetIsLookNotice(int value);
  std::string EngClanChatString() const;  // the last line of the clan chat that the player has read
  void SetEngClanChatString(const std::string& text);

  bool Quality() const;  // true if the drawing quality is low
  std::string ClientVersion = "v0.8.0";
};

}  // namespace Ostra::GameData
