#include "app/Preferences.h"

#include <random>

#include "app/Platform.h"
#include "reflection/Type.h"
#include "world/Files.h"
#include "world/Global.h"
#include "world/Log.h"

namespace Ostra {

namespace {

std::filesystem::path file() { return service<Platform>().dataFolder / "preferences.json"; }

}  // namespace

Preferences::Preferences() {
  World::current().at(Stage::End) += Callback<>(this, &Preferences::endFrame);
  if (service<Platform>().dataFolder.empty()) return;
  try {
    if (const auto text = readFile(file())) values_ = parseJson(*text, file().string()).as_object();
  } catch (const std::exception& error) {
    Log::exception("The preferences can't be read and start empty", error);
  }
}

Preferences::~Preferences() { save(); }

int Preferences::getInt(const std::string& key, int fallback) const {
  const Json* value = values_.if_contains(key);
  return value && value->is_int64() ? toInt(static_cast<double>(value->get_int64())) : fallback;
}

float Preferences::getFloat(const std::string& key, float fallback) const {
  const Json* value = values_.if_contains(key);
  const auto number = value ? jsonNumber(*value) : std::nullopt;
  return number ? static_cast<float>(*number) : fallback;
}

std::string Preferences::getText(const std::string& key, const std::string& fallback) const {
  const Json* value = values_.if_contains(key);
  return value && value->is_string() ? std::string(value->get_string()) : fallback;
}

void Preferences::setFloat(const std::string& key, float value) { set(key, TypeConverter<float>::write(value)); }

void Preferences::set(const std::string& key, Json value) {
  Json& held = values_[key];
  if (held == value) return;
  held = std::move(value);
  changed_ = true;
}

void Preferences::remove(const std::string& key) {
  const auto found = values_.find(key);
  if (found == values_.end()) return;
  values_.stable_erase(found);
  changed_ = true;
}

void Preferences::endFrame() {
  const float now = World::current().clock.unscaledTime();
  if (!changed_ || now < nextWrite_) return;
  nextWrite_ = now + 1;
  save();
}

void Preferences::save() {
  if (!changed_ || service<Platform>().dataFolder.empty()) return;
  try {
    replaceFile(file(), writeJson(values_, {.indent = true}));
    changed_ = hasFailed_ = false;
  } catch (const std::exception& error) {
    if (!std::exchange(hasFailed_, true)) Log::exception("The preferences can't be saved", error);
  }
}

std::string ownDeviceId() {
  constexpr const char* kKey = "DeviceId";
  Preferences& preferences = service<Preferences>();
  if (preferences.getText(kKey).empty()) {
    std::random_device random;
    preferences.setText(kKey, fmt::format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random()));
  }
  return preferences.getText(kKey);
}

}  // namespace Ostra
