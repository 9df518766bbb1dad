#pragma once

#include "assets/GameVersionManager.h"
#include "canvas/SliderBase.h"
#include "canvas/Text.h"
#include "canvas/Toggle.h"
#include "ui/BaseWidget.h"
#include "ui/UTweener.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

// The login window, with the progress of updates and loading, the chosen server and the list of servers.
// Panel_LoginWindowCtrl reacts to its events.
class Panel_LoginWindowScript : public KvLib::BaseWidget {
public:
  // denglu, denglu1: two titles of the game. The edition shows one of them: see Channel::InitLoginBackage.
  Ref<Object> LoginBG, denglu, denglu1;
  Ref<Object> Frame_1136;  // contains the progress bar, the chosen server and the buttons

  Ref<Slider> Slider_Loading;
  Ref<Text> Text_TiShi;  // tip below the progress bar
  Ref<Text> Text_Progress;
  Ref<Text> VersionNum;
  int32_t fileCount = 596;  // total number of files that Text_Progress shows; the real number isn't known

  Ref<Object> BeginGameObj;
  Ref<Text> BeginText_ServerState, BeginText_ServerID, BeginText_ServerName;
  Ref<Object> PlayerNameObj;
  Ref<Text> Text_PlayerName;
  Ref<Toggle> Toggle_PrivacyAgreement;
  Ref<GameButton> Button_BeginGame, Button_Account, Button_Notice, Button_Repair, Button_SDKLogin,
      Button_PrivacyAgreement;

  Ref<Object> ServerListObj;
  Ref<Object> LastServerContent;   // parent of the rows in the list of servers
  Ref<Object> LastTimeServerInfo;  // template of a row in the list of servers
  std::vector<Ref<Toggle>> ToggleList;
  Color SelectColor, UnSelectColor;  // text colours of the toggles

  // Animations of the plate behind the prologue's text, and of the game's logo.
  Ref<UTweener> prologueTweener, LogoTweener;
  Ref<UTweenPosition> prologueTweenerT;  // moves the prologue's text out of the screen
  Ref<Object> PrologueTextObj;
  Ref<Text> Text_Prologue;

  Event<> OnOpen;
  Event<> OnStartGame;  // everything is loaded, and the player can log in
  Event<> OnBeginGame, OnChangeServerID, OnChangeAccount;
  Event<int32_t> OnGetNoticeInfo;  // raised when the player taps the button for notices; the value is always 1

  void Open() override;
  void onFrame() override;

  void SetLoadingActive(bool tip, bool bar, bool progress);
  void HideLoading();
  void SetTiShi(const std::string& text) { Text_TiShi->text = text; }
  void SetText_Progress(const std::string& text) { Text_Progress->text = text; }
  void SetSlider_LoadingValue(float value) { Slider_Loading->setValue(value); }

  // Asks whether to delete the downloaded files. If the player agrees, the client logs out and downloads them again.
  void AskForRepair();
  void CheckHotUpdate();  // checks for updates, and loads the game if there are none
  void loadInitGameAsset();

  // Buttons of the login window call these functions. The template connects them.
  void OnUIEvent_OnChangeServerID();
  void OnUIEvent_OnCloseServerList();

  // Animations of the prologue, which the script module may start. Each function calls `end` when its animation has
  // finished.
  void PrologueAnimation(Callback<> end);
  void ShowText(Callback<> end);
  static Routine TyperWritter(std::string content, Ref<Text> target);  // writes a text letter by letter
  void PrologueTextMoveAnimation(Callback<> end);
  void FadeGraphic();  // fades out all graphics in this window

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
  void nextTick(std::function<void()> step);

  void handleOnLoadProgress(float part);
  void handleOnLoaded();
  Routine showReviewTips();
  void showVersion();

  Routine writeStory(Callback<> end);

  void handleOnClickBegin();
  void handleOnClickSDKLogin();
  void handleOnClickPrivacyAgreement();

  bool isReturnHeld_ = false;
};

}  // namespace Ostra
