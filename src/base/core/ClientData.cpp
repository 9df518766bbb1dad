#include "core/ClientData.h"

#include "app/Preferences.h"
#include "core/EventHelper.h"
#include "core/GameQualitySetting.h"
#include "core/Session.h"
#include "core/Singletons.h"

namespace Ostra::GameData {

namespace {

// The keys in the stored preferences.
constexpr const char* kMusicIsMute = "MusicIsMute";
constexpr const char* kSoundIsMute = "SoundIsMute";
constexpr const char* kMusicVolume = "MusicVolume";
constexpr const char* kSoundVolume = "SoundVolume";
constexpr const char* kNoAutoBattle = "AtuoBattleSettings";  // 1: the first tap in a battle deploys only one hero
constexpr const char* kIsMainViewOpen = "IsMainViewOpen";
constexpr const char* kIsLookClanChat = "IsLookClanChat";
constexpr const char* kIsLookNotice = "IsLookNotice";
constexpr const char* kClanChatEnd = "ClanChatEndString";

Preferences& stored() { return service<Preferences>(); }
std::string battleSpeedKey() { return fmt::format("BattleSpeed{}", session().userId()); }

}  // namespace

ClientData& ClientData::Instance() { return service<ClientData>(); }

bool ClientData::MusicIsMute() const { return stored().getInt(kMusicIsMute) > 0; }
bool ClientData::SoundIsMute() const { return stored().getInt(kSoundIsMute) > 0; }
float ClientData::MusicVolume() const { return stored().getFloat(kMusicVolume, 1); }
float ClientData::SoundVolume() const { return stored().getFloat(kSoundVolume, 1); }

void ClientData::SetMusicMute(bool isMute) {
  stored().setInt(kMusicIsMute, isMute);
  EventHelper::Do(OnMusicMuteChange);
}
void ClientData::SetSoundMute(bool isMute) {
  stored().setInt(kSoundIsMute, isMute);
  EventHelper::Do(OnSoundMuteChange);
}
void ClientData::SetMusicVolume(float volume) {
  stored().setFloat(kMusicVolume, volume);
  EventHelper::Do(OnMusicVolumeChange);
}
void ClientData::SetSoundVolume(float volume) {
  stored().setFloat(kSoundVolume, volume);
  EventHelper::Do(OnSoundVolumeChange);
}

bool ClientData::AutoBattleSettings() const { return stored().getInt(kNoAutoBattle) == 0; }
void ClientData::AutoBattleSettings(bool isAuto) { stored().setInt(kNoAutoBattle, !isAuto); }
int ClientData::BattleSpeed() const { return stored().getInt(battleSpeedKey(), 1); }
void ClientData::BattleSpeed(int speed) { stored().setInt(battleSpeedKey(), speed); }

bool ClientData::IsMainViewOpen() const { return stored().getInt(kIsMainViewOpen) > 0; }
void ClientData::SetIsMainViewOpen(int value) { stored().setInt(kIsMainViewOpen, value); }
int ClientData::IsLookClanChat() const { return stored().getInt(kIsLookClanChat); }
void ClientData::SetIsLookClanChat(int value) { stored().setInt(kIsLookClanChat, value); }
int ClientData::IsLookNotice() const { return stored().getInt(kIsLookNotice); }
void ClientData::SetIsLookNotice(int value) { stored().setInt(kIsLookNotice, value); }
std::string ClientData::EngClanChatString() const { return stored().getText(kClanChatEnd); }
void ClientData::SetEngClanChatString(const std::string& text) { stored().setText(kClanChatEnd, text); }

bool ClientData::Quality() const { return GameQualitySetting::Instance().QualityType() == GameQualityType::Low; }

const MemberTable<ClientData> kClientData = Members<&ClientData::Instance, &ClientData::OnMusicMuteChange,
    &ClientData::OnSoundMuteChange, &ClientData::OnMusicVolumeChange, &ClientData::OnSoundVolumeChange,
    &ClientData::MusicIsMute, &ClientData::SoundIsMute, &ClientData::MusicVolume, &ClientData::SoundVolume,
    &ClientData::SetMusicMute, &ClientData::SetSoundMute, &ClientData::SetMusicVolume, &ClientData::SetSoundVolume,
    taking<>(&ClientData::AutoBattleSettings), taking<bool>(&ClientData::AutoBattleSettings),
    taking<>(&ClientData::BattleSpeed), taking<int>(&ClientData::BattleSpeed), &ClientData::IsMainViewOpen,
    &ClientData::SetIsMainViewOpen, &ClientData::IsLookClanChat, &ClientData::SetIsLookClanChat,
    &ClientData::IsLookNotice, &ClientData::SetIsLookNotice, &ClientData::EngClanChatString,
    &ClientData::SetEngClanChatString, &ClientData::Quality, &ClientData::ClientVersion>{};

}  // namespace Ostra::GameData
