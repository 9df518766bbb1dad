#pragma once

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

enum class Hot_State : int32_t { Hot_None, Hot_Recommend, Hot_NewSever };

struct ServerListItemInfo {
  // The account centre's number for the state of the server: see Panel_LoginWindowCtrl::getHotState. The fields hotSate
  // and fluencyState are derived from it.
  int32_t state = 0;
  int32_t id = 0;
  std::string name;
  std::string userName;  // name of the player's role on the server; empty: none
  Hot_State hotSate = Hot_State::Hot_None;
  int32_t fluencyState = 0;  // 1: the server is full
};

// A row in the list of servers.
class LoginServerListInfoScript : public Component {
public:
  Ref<Text> Text_GameName;  // name of the server, if the player has no role there
  Ref<Object> MyServer;  // contains Text_ServerName and Text_PlayerName; hidden if the player has no role on the server
  Ref<Text> Text_ServerName, Text_PlayerName;
  Ref<Text> Text_ServerState;
  Ref<GameButton> Button_Select;
  Ref<Image> Image_FluencyStateBG, Image_FullHouseStateBG, Image_RecommendStateIMG, Image_NewStateIMG;

  ServerListItemInfo itemInfo;

  // Called with the id of the server that the player has selected. The second argument is always false; true would mean
  // that the client itself has selected the server.
  using OnSelect = Callback<int32_t, bool>;
  void SetServerInfo(const ServerListItemInfo& info, OnSelect onSelect);
  void OnClick_SelectServerID();

private:
  OnSelect onSelect_;
};

}  // namespace Ostra
