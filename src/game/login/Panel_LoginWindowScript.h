#pragma once

#include "canvas/Text.h"
#include "canvas/Toggle.h"
#include "canvas/Track.h"
#include "ui/BaseWidget.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

class UTweener;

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
  std::vector<Ref<Toggle>> ToggleList;
  vec4 SelectColor{1}, UnSelectColor{1};  // of their texts
};

}  // namespace Ostra
