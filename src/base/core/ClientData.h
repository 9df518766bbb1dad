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

  bool AutoBattleSettings() const;  // true by default
  void AutoBattleSettings(bool isAuto);
  int BattleSpeed() const;  // separate for each user
  void BattleSpeed(int speed);

  // State of the interface. Neither the game nor its scripts use it so far.
  bool IsMainViewOpen() const;
  void SetIsMainViewOpen(int value);
  int IsLookClanChat() const;
  void SetIsLookClanChat(int value);
  int IsLookNotice() const;
  void SetIsLookNotice(int value);
  std::string EngClanChatString() const;  // the last line of the clan chat that the player has read
  void SetEngClanChatString(const std::string& text);

  bool Quality() const;  // true: low quality
  std::string ClientVersion = "v0.8.0";
};

}  // namespace Ostra::GameData
