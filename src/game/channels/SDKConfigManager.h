#pragma once

#include <string>

#include "core/Singletons.h"

namespace Ostra {

enum class ChannelType : int32_t {
  none_android,
  none_ios,
  ioszj,
  aoszj,
  aosvenn,
  aoslnt,
  ioslnt,
  aosykpla,
  aostev,
  iostev,
};

// The edition of this build. The resource "SDKConfig" contains the name of its ChannelType.
class SDKConfigManager : public Singleton<SDKConfigManager> {
public:
  SDKConfigManager() { ReadTxt(); }

  const std::string& ChannelType() const { return channelType_; }
  void ReadTxt();

private:
  std::string channelType_;
};

}  // namespace Ostra
