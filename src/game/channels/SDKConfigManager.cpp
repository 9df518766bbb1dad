#include "channels/SDKConfigManager.h"

#include "reflection/Type.h"
#include "resources/Resources.h"
#include "world/Log.h"

namespace Ostra {

void SDKConfigManager::ReadTxt() {
  const auto text = service<Resources>().read("SDKConfig.txt");
  if (!text)
    return Log::error(
        "SDK配置未初始化,请停止运行游戏,点击菜单项 游戏配置/切换渠道 "
        "选择渠道并且点击确定选择渠道按钮生成SDK配置");
  channelType_ = text->substr(0, text->find_last_not_of("\r\n") + 1);  // removes the line break that editors add
}

const EnumTable<ChannelType> kChannelType = Members<ChannelType::none_android, ChannelType::none_ios,
    ChannelType::ioszj, ChannelType::aoszj, ChannelType::aosvenn, ChannelType::aoslnt, ChannelType::ioslnt,
    ChannelType::aosykpla, ChannelType::aostev, ChannelType::iostev>{};

}  // namespace Ostra
