#pragma once

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

enum class Hot_State : int32_t { Hot_None, Hot_Recommend, Hot_NewSever };

struct ServerListItemInfo {
  int32_t state = 0;  // as the account centre says it: the next two are read from it
  int32_t id = 0;
  std::string name;
  std::string userName;  // of the player's role there; empty when he has none
  Hot_State hotSate = Hot_State::Hot_None;
  int32_t fluencyState = 0;  // 1: full
};

// A row of the list of servers.
class LoginServerListInfoScript : public Component {
public:
  Ref<Text> Text_GameName;  // of a server without a role
  Ref<Object> MyServer;     // what is shown of one with a role:
  Ref<Text> Text_ServerName, Text_PlayerName;
  Ref<Text> Text_ServerState;
  Ref<GameButton> Button_Select;
  Ref<Image> Image_FluencyStateBG, Image_FullHouseStateBG, Image_RecommendStateIMG, Image_NewStateIMG;

  ServerListItemInfo itemInfo;

  using OnSelect = Callback<int32_t, bool>;  // the server's id, and false: the player chose it
  void SetServerInfo(const ServerListItemInfo& info, OnSelect onSelect);
  void OnClick_SelectServerID();

private:
  OnSelect onSelect_;
};

}  // namespace Ostra
