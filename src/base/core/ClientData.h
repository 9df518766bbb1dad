#pragma once

#include <string>

#include "values/Event.h"

namespace Ostra::GameData {

// Settings that stay on this device.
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

  bool AutoBattleSettings() const;  // true on a fresh device
  void AutoBattleSettings(bool isAuto);
  int BattleSpeed() const;  // of the user who is logged in
  void BattleSpeed(int speed);

  // Marks of the interface.
  bool IsMainViewOpen() const;
  void SetIsMainViewOpen(int value);
  int IsLookClanChat() const;
  void SetIsLookClanChat(int value);
  int IsLookNotice() const;
  void SetIsLookNotice(int value);
  std::string EngClanChatString() const;  // the last line that was read
  void SetEngClanChatString(const std::string& text);

  bool Quality() const;  // the lower one
  std::string ClientVersion = "v0.8.0";
};

}  // namespace Ostra::GameData
