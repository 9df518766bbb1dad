#include "net/XqProtocol.h"

#include "values/Error.h"

namespace Ostra::XqProtocol {

namespace {

// Returns a field as text: numbers in decimal, texts unchanged.
std::string fieldText(const Type& type, const void* message, const Member& field) {
  return jsonText(field.type().write(type.find(message, field)));
}

}  // namespace

void StrictReading::fault(std::string_view what) { throw Error("Reading {}: {}", place(), what); }

std::string withoutSeparator(std::string_view text) {
  std::string clean(text);
  // Removing a separator can create a new one: "!!##" becomes "!#".
  for (size_t at; (at = clean.find(FenGeFu)) != std::string::npos;) clean.erase(at, FenGeFu.size());
  return clean;
}

std::string encodePercent(std::string_view text) {
  std::string encoded;
  for (const char c : text) {
    if ((c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ||
        std::string_view("-_.~").find(c) != std::string_view::npos)
      encoded += c;
    else
      fmt::format_to(std::back_inserter(encoded), "%{:02X}", static_cast<unsigned char>(c));
  }
  return encoded;
}

std::string writeClient(const Type& type, const void* message) {
  std::string text;
  for (const Member* field : type.fields()) {
    text += FenGeFu;
    text += withoutSeparator(fieldText(type, message, *field));
  }
  return text;
}

std::string writeForm(const Type& type, const void* message) {
  std::string text;
  int number = 0;
  for (const Member* field : type.fields()) {
    fmt::format_to(std::back_inserter(text), "{}param{}=", number ? "&" : "", number);
    text += encodePercent(fieldText(type, message, *field));
    ++number;
  }
  return text;
}

// Writes JSON with a space before the closing brace of each object that isn't empty, because the servers expect it.
std::string writeObject(const Json& message) {
  if (const auto* object = message.if_object()) {
    if (object->empty()) return "{}";
    std::string text;
    for (const auto& entry : *object)
      text += fmt::format(
          "{}\"{}\":{}", text.empty() ? '{' : ',', std::string_view(entry.key()), writeObject(entry.value()));
    return text + " }";
  }
  if (const auto* array = message.if_array()) {
    std::string text = "[";
    for (const Json& entry : *array) text += (text.size() > 1 ? "," : "") + writeObject(entry);
    return text + "]";
  }
  return message.is_string() ? writeJson(message) : jsonText(message);
}

void readStrictly(const Type& type, void* message, const Json& json) {
  StrictReading reading(type.name());
  for (const Member* field : type.fields()) {
    const Json* value = member(json, field->name);
    if (!value) throw Error("Reading {}: there is no '{}'", type.name(), field->name);
    const ReadContext::KeyScope step(reading, field->name);
    field->type().read(*value, type.find(message, *field), reading);
  }
}

const MemberTable<C2S_LOGIN> kC2S_LOGIN = Members<&C2S_LOGIN::MachineModel>{};

const MemberTable<regUserNewJSON> kRegUserNewJSON =
    Members<&regUserNewJSON::channelType, &regUserNewJSON::channelId, &regUserNewJSON::channelSign,
        &regUserNewJSON::appId, &regUserNewJSON::exinfo, &regUserNewJSON::gameVersion, &regUserNewJSON::adUdid,
        &regUserNewJSON::jmlVersion, &regUserNewJSON::gameVersion2, &regUserNewJSON::channelVerifyVersion,
        &regUserNewJSON::userId, &regUserNewJSON::deviceType, &regUserNewJSON::phoneIMEI, &regUserNewJSON::channel,
        &regUserNewJSON::desktopType, &regUserNewJSON::mac, &regUserNewJSON::appUdid, &regUserNewJSON::appToken>{};

const MemberTable<RequestServerAddr> kRequestServerAddr = Members<&RequestServerAddr::UserId, &RequestServerAddr::Name,
    &RequestServerAddr::Sign, &RequestServerAddr::isReg>{};

}  // namespace Ostra::XqProtocol
