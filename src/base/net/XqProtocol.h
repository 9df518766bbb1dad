#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "reflection/Type.h"

namespace Ostra::XqProtocol {

constexpr std::string_view FenGeFu = "!#";  // separates the fields of a text message

// Removes the separator from a text argument. A separator in a name or chat line would shift all following fields.
std::string withoutSeparator(std::string_view text);

std::string encodePercent(std::string_view text);  // encodes UTF-8 text for queries and forms

// Reads JSON, and throws at the first field with a wrong value.
class StrictReading : public ReadContext {
public:
  using ReadContext::ReadContext;
  void fault(std::string_view what) override;
};

// A message that can be written in the formats of the services.
class IJsonProtocol {
public:
  virtual ~IJsonProtocol() = default;
  // Text for the game server: the values 5 and "name" become "!#5!#name".
  virtual std::string Serialize2Client() const = 0;
  virtual void DeserializeFromJson(const Json& json) = 0;
  virtual std::string Serialize2Json() const = 0;
  virtual std::string MessageType() const = 0;
  virtual int32_t ParamsNumber() const = 0;
  // Text for web services: the values 5 and "name" become "param0=5&param1=name".
  virtual std::string Serialize2HttpClient() const = 0;
};

std::string writeClient(const Type& type, const void* message);
std::string writeForm(const Type& type, const void* message);
std::string writeObject(const Json& message);
void readStrictly(const Type& type, void* message, const Json& json);

// Writes and reads the fields in the table of T (see MemberTable), in the order of that table:
//
//   class C2S_Reward_Code : public Message<C2S_Reward_Code> { public: std::string code; };
//   const MemberTable<C2S_Reward_Code> kC2S_Reward_Code = {{"code", &C2S_Reward_Code::code}};
template <class T>
class Message : public IJsonProtocol {
public:
  std::string Serialize2Client() const override { return writeClient(typeOf<T>(), self()); }
  std::string Serialize2HttpClient() const override { return writeForm(typeOf<T>(), self()); }
  std::string Serialize2Json() const override { return writeObject(TypeConverter<T>::write(*self())); }
  void DeserializeFromJson(const Json& json) override { readStrictly(typeOf<T>(), static_cast<T*>(this), json); }
  std::string MessageType() const override {
    const std::string& name = typeOf<T>().name();
    return name.substr(name.rfind(':') + 1);
  }
  int32_t ParamsNumber() const override { return static_cast<int32_t>(typeOf<T>().fields().size()); }

private:
  const T* self() const { return static_cast<const T*>(this); }
};

// The first message on a new connection, after the verification text.
class C2S_LOGIN : public Message<C2S_LOGIN> {
public:
  std::string MachineModel;

  std::string MessageType() const override { return "1"; }
  void DeserializeFromJson(const Json&) override {}
  std::string Serialize2Json() const override { return {}; }  // the login is never sent as JSON
};

// Registration and login at the account centre.
class regUserNewJSON : public Message<regUserNewJSON> {
public:
  std::string channelType, channelId, channelSign, appId, exinfo, gameVersion, adUdid;
  int32_t jmlVersion = 0;
  std::string gameVersion2;
  int32_t channelVerifyVersion = 0;
  int64_t userId = 0;
  std::string deviceType, phoneIMEI, channel, desktopType, mac, appUdid, appToken;
};

// Asks a server's user centre for the address of the game connection. Only tests use this record; the client sends the
// request with ServerPath::GetGameServerPath.
class RequestServerAddr : public Message<RequestServerAddr> {
public:
  int64_t UserId = 0;  // the id that includes the server: see Session::userLongId
  std::string Name, Sign;
  int32_t isReg = 0;
};

}  // namespace Ostra::XqProtocol
