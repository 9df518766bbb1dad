#pragma once

#include <string>

#include "values/Event.h"
#include "values/Json.h"

namespace Ostra {

// Small settings of this device, kept over restarts in "preferences.json" of the data folder. What was set in a frame
// is written at its end, but at most once a second: a slider sets one in each frame.
class Preferences : public Bindable {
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
  bool changed_ = false;
  float nextWrite_ = 0;  // on the unscaled clock
};

// Tells this device from others, and nothing about it: drawn at its first start.
std::string ownDeviceId();

}  // namespace Ostra
