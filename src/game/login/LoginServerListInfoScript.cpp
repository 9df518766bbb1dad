#include "login/LoginServerListInfoScript.h"

#include "core/EventHelper.h"
#include "tables/LanguageManager.h"

namespace Ostra {

void LoginServerListInfoScript::SetServerInfo(const ServerListItemInfo& info, OnSelect onSelect) {
  itemInfo = info;
  onSelect_ = std::move(onSelect);

  const bool hasRole = !info.userName.empty();
  Text_GameName->object().setActive(!hasRole);
  MyServer->setActive(hasRole);
  Text_GameName->text = Text_ServerName->text = info.name;
  Text_PlayerName->text = info.userName;

  const bool isFull = info.fluencyState == 1;
  Text_ServerState->text =
      LanguageManager::GetLanguageText(isFull ? "UI_Dialog_Server_State_2" : "UI_Dialog_Server_State_0");
  Image_FluencyStateBG->object().setActive(!isFull);
  Image_FullHouseStateBG->object().setActive(isFull);
  Image_NewStateIMG->object().setActive(info.hotSate == Hot_State::Hot_NewSever);
  Image_RecommendStateIMG->object().setActive(info.hotSate == Hot_State::Hot_Recommend);
}

void LoginServerListInfoScript::OnClick_SelectServerID() { EventHelper::Do(onSelect_, itemInfo.id, false); }

const MemberTable<LoginServerListInfoScript> kLoginServerListInfoScript =
    Members<&LoginServerListInfoScript::Text_GameName, &LoginServerListInfoScript::MyServer,
        &LoginServerListInfoScript::Text_ServerName, &LoginServerListInfoScript::Text_PlayerName,
        &LoginServerListInfoScript::Text_ServerState, &LoginServerListInfoScript::Button_Select,
        &LoginServerListInfoScript::Image_FluencyStateBG, &LoginServerListInfoScript::Image_FullHouseStateBG,
        &LoginServerListInfoScript::Image_RecommendStateIMG, &LoginServerListInfoScript::Image_NewStateIMG,
        &LoginServerListInfoScript::OnClick_SelectServerID>{};

}  // namespace Ostra
