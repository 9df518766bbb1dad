#pragma once

#include <string>

#include "values/Json.h"
#include "world/Event.h"

namespace Ostra {

// Small settings of this device. They are stored in "preferences.json" in the data folder. Changes are written at the
// end of a frame, but at most once per second, because a slider changes its value every frame. If writing fails, it is
// repeated each second.
class Preferences : public CallbackReceiver {
public:
  Preferences();
  ~Preferences();

  int getInt(const std::string& key, int fallback = 0) const;
  float getFloat(const std::string& key, float fallback = 0) const;
  std::string getText(const std::string& key, const std::string& fallback = {}) const;
  bool has(const std::string& key) const { return values_.contains(key); }
  void setInt(const std::string& key, int value) { set(key, value); }
  void setFloat(const std::string& key, float value);
  void setText(const std::string& key, const std::string& value) { set(key, Json(value)); }
  void remove(const std::string& key);

  void save();

private:
  void endFrame();
  void set(const std::string& key, Json value);

  JsonObject values_;
  bool changed_ = false;    // not written yet
  bool hasFailed_ = false;  // the last write failed, which was logged
  float nextWrite_ = 0;  // earliest time of the next write, by the unscaled clock
};

// Returns a random id that distinguishes this device from others. It is created at the first start and contains no
// information about the device.
std::string ownDeviceId();

}  // namespace Ostra
