#include "channels/SDKConfigManager.h"

#include "resources/Resources.h"
#include "values/Type.h"
#include "world/Log.h"

namespace Ostra {

void SDKConfigManager::ReadTxt() {
  const auto text = service<Resources>().read("SDKConfig.txt");
  if (!text)
    return Log::error(
        "SDK配置未初始化,请停止运行游戏,点击菜单项 游戏配置/切换渠道 "
        "选择渠道并且点击确定选择渠道按钮生成SDK配置");
  channelType_ = text->substr(0, text->find_last_not_of("\r\n") + 1);  // editors end the last line
}

const DescribedEnum<ChannelType> kChannelType = {
    {"none_android", ChannelType::none_android},
    {"none_ios", ChannelType::none_ios},
    {"ioszj", ChannelType::ioszj},
    {"aoszj", ChannelType::aoszj},
    {"aosvenn", ChannelType::aosvenn},
    {"aoslnt", ChannelType::aoslnt},
    {"ioslnt", ChannelType::ioslnt},
    {"aosykpla", ChannelType::aosykpla},
    {"aostev", ChannelType::aostev},
    {"iostev", ChannelType::iostev},
};

}  // namespace Ostra
