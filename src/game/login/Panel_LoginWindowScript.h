#pragma once

#include "assets/GameVersionManager.h"
#include "canvas/Text.h"
#include "canvas/Toggle.h"
#include "canvas/Track.h"
#include "ui/BaseWidget.h"
#include "ui/UTweener.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

// What the player sees from the first picture to the begin of the game: progress of updates and loading, the chosen
// server, the list of servers. What happens is Panel_LoginWindowCtrl's.
class Panel_LoginWindowScript : public KvLib::BaseWidget {
public:
  Ref<Object> LoginBG, denglu, denglu1;  // the channel shows one of the last two
  Ref<Object> Frame_1136;                // not there while a role gets its name

  Ref<Slider> Slider_Loading;
  Ref<Text> Text_TiShi;  // the tip below it
  Ref<Text> Text_Progress;
  Ref<Text> VersionNum;
  int32_t fileCount = 596;  // what Text_Progress counts to

  Ref<Object> BeginGameObj;
  Ref<Text> BeginText_ServerState, BeginText_ServerID, BeginText_ServerName;
  Ref<Object> PlayerNameObj;
  Ref<Text> Text_PlayerName;
  Ref<Toggle> Toggle_PrivacyAgreement;
  Ref<GameButton> Button_BeginGame, Button_Account, Button_Notice, Button_Repair, Button_SDKLogin,
      Button_PrivacyAgreement;

  Ref<Object> ServerListObj;
  Ref<Object> LastServerContent;   // holds the rows
  Ref<Object> LastTimeServerInfo;  // one row, to be copied
  Ref<Object> NoServers;           // says that there are none to show
  std::vector<Ref<Toggle>> ToggleList;
  Color SelectColor, UnSelectColor;  // of their texts

  Ref<UTweener> prologueTweener, LogoTweener;  // of the prologue: its page and the game's name
  Ref<UTweenPosition> prologueTweenerT;        // carries the page away
  Ref<Object> PrologueTextObj;
  Ref<Text> Text_Prologue;

  Event<> OnOpen;
  Event<> OnStartGame;  // everything is loaded: the player may log in
  Event<> OnBeginGame, OnChangeServerID, OnChangeAccount;
  Event<int32_t> OnGetNoticeInfo;  // 1: the player asked for it

  void Open() override;
  void onFrame() override;

  void SetLoadingActive(bool tip, bool bar, bool progress);
  void SetTiShi(const std::string& text) { Text_TiShi->text = text; }
  void SetText_Progress(const std::string& text) { Text_Progress->text = text; }
  void SetSlider_LoadingValue(float value) { Slider_Loading->setValue(value); }

  void AskForRepair();    // what was downloaded comes anew
  void CheckHotUpdate();  // goes on with the next
  void loadInitGameAsset();

  // Bound in the template.
  void OnUIEvent_OnChangeServerID();
  void OnUIEvent_OnCloseServerList();

  // For the script module, which may tell a story here before the player enters. Each calls back at its end.
  void PrologueAnimation(Callback<> end);
  void ShowText(Callback<> end);
  void PrologueTextMoveAnimation(Callback<> end);
  void FadeGraphic();  // all that is seen of this window

protected:
  void init() override;

private:
  using FileList = std::vector<GameVersion::AssetVersionData>;

  void handleUpdates();
  void handleOnCopyAppAssetsSize(int64_t copied, int64_t total);
  void handleOnDecompressSize(int64_t unpacked, int64_t total);
  void handleOnDecompressFinish();
  void handleOnNeedAssetUpdate(int64_t size, const FileList& files);
  void handleOnUpdateAssetsSize(int64_t received, int64_t total);
  void handleOnCannotCheckAssetUpdate(const std::string& message);
  void handleOnCoerceUpdate(const std::string& address);
  void handleOnError(const std::string& message);
  void handleOnFinish(GameVersion::UpdateFinishState state);
  void showProgress(float part, const std::string& tip);
  void showDownload(int64_t received, int64_t total);
  void nextTick(std::function<void()> step);

  void handleOnLoadProgress(float part);
  void handleOnLoaded();
  Routine showReviewTips();
  void showVersion();

  Routine writeStory(Callback<> end);

  void handleOnClickBegin();
  void handleOnClickSDKLogin();
  void handleOnClickPrivacyAgreement();
};

}  // namespace Ostra
