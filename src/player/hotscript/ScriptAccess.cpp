#include "hotscript/ScriptAccess.h"

#include "core/CoolTimeManager.h"
#include "core/KvEventManager.h"
#include "core/LocalDataManager.h"
#include "core/Session.h"
#include "net/HttpMessage.h"
#include "net/SendJsonDataToServerHelper.h"
#include "net/ServerPath.h"
#include "net/messages/MessageTable.h"
#include "tables/ExcelData.h"
#include "tables/LoadedTable.h"

// Functions that the module's scripts call on the client's services, such as native.Tables.Get("hero", "Her_yunque").
// Classes with a MemberTable need no entry here, because scripts can use their members directly. Functions of the
// interface are in ScreenAccess.cpp.
namespace Ostra {

// Each of these empty structs stands for a group of functions that scripts find in `native`, such as native.Messages.
struct Tables {};
struct Timers {};
struct DeviceRecords {};
struct Messages {};
struct WebRequests {};
struct News {};
struct Login {};

// A named table that the module stores on this device for a user.
struct HotLocalDataItem : LocalData::LocalDataItem {
  Json Fields;
};
const MemberTable<HotLocalDataItem, LocalData::LocalDataItem> kHotLocalDataItem = Members<&HotLocalDataItem::Fields>{};

namespace {

using LocalData::LocalDataManager, LocalData::LocalDataType;

SendJsonDataToServerHelper& messages() { return SendJsonDataToServerHelper::Instance(); }

// Rows must not change, so scripts receive copies.
Value copyOf(const LoadedTable& table, const std::byte* row) {
  const std::shared_ptr<void> copy = table.rowType().make();
  table.rowType().assign(copy.get(), row);
  return AnySharedPointer{copy, &table.rowType().info()};
}

const LoadedTable& tableNamed(const std::string& name) {
  for (const TableGetter get : ExcelTables::all())
    if (name == get().name()) return get();
  throw Error("There is no table '{}'", name);
}

// `listId` is none if the script passed nil.
Value findRow(const std::string& name, const std::optional<std::string>& listId) {
  const LoadedTable& table = tableNamed(name);
  const std::byte* row = listId && table.rows() ? table.rows()->find(*listId) : nullptr;
  return row ? copyOf(table, row) : Value();
}

Value rowOf(const std::string& name, const std::optional<std::string>& listId) {
  const Value row = findRow(name, listId);
  if (!row) tableNamed(name).reportMissing(listId ? *listId : std::string_view());
  return row;
}

ValueList rowsOf(const std::string& name) {
  const LoadedTable& table = tableNamed(name);
  ValueList rows;
  for (size_t i = 0; table.rows() && i < table.rows()->size(); ++i) rows.push_back(copyOf(table, table.rows()->row(i)));
  return rows;
}

// Sends a message to the server. `fields` contains the fields by name, such as {x = 3, y = 4}. For messages that aren't
// in MessageTable, `fields` is a list of values.
void sendMessageAt(std::string type, std::string group, int64_t id, Value fields, WallTime time) {
  const NetworkMessageInfo* const row = findMessage(type);
  const bool isKnown = row && row->request;
  if (fields.is<ValueList>() && (!isKnown || !fields.as<ValueList>().empty()))
    messages().SendParam(time, type, group, id, fields.as<ValueList>());
  else
    messages().SendFields(type, group, id, fields, time);
}

void sendMessage(std::string type, std::string group, int64_t id, Value fields) {
  sendMessageAt(std::move(type), std::move(group), id, std::move(fields), messages().ServerNowTime());
}

using OnRefusal = Callback<const std::string&, const std::string&>;

// Calls a function with the data of a message.
struct MessageDataListener {
  Callback<const Json&> listener;
  void operator()(const ServerJsonPackage& package) const {
    const Json* const data = member(package.Json(), "data");
    listener(data ? *data : Json());
  }
  bool equals(const MessageDataListener& other) const { return listener == other.listener; }
};

using OnText = HttpMessage::OnText;

std::string addressOf(const WebServiceUrl& service, const ValueList& parameters) {
  const std::string address = service(parameters);
  if (address.empty()) throw Error("This web service belongs to a game server. Choose a server first.");
  return address;
}

// Passes the reason of the failure to `failed`. If `failed` is empty, the handler is empty, too. Then HttpMessage shows
// the error dialog, except for quiet requests.
HttpMessage::OnError failureHandler(OnText failed) {
  if (!failed) return {};
  return [failed = std::move(failed)](HttpMessage& message) { failed(message.RequestContext()->ErrorText()); };
}

void requestGet(const WebServiceUrl& service, ValueList parameters, OnText answered, OnText failed) {
  HttpMessage::RequestHttp(
      addressOf(service, parameters), HttpMethods::Get, "", std::move(answered), failureHandler(std::move(failed)));
}

void requestQuietly(const WebServiceUrl& service, ValueList parameters, OnText answered, OnText failed) {
  HttpMessage::RequestHttpThread(
      addressOf(service, parameters), HttpMethods::Get, "", std::move(answered), failureHandler(std::move(failed)));
}

void requestPost(const WebServiceUrl& service, ValueList parameters, OnText answered, OnText failed) {
  HttpMessage::RequestHttp(addressOf(service, {}), WebServiceUrl::kFormType, HttpMethods::Post,
      WebServiceUrl::form(parameters), std::move(answered), failureHandler(std::move(failed)));
}

template <void (*Request)(const WebServiceUrl&, ValueList, OnText, OnText)>
void withoutFailed(const WebServiceUrl& service, ValueList parameters, OnText answered) {
  Request(service, std::move(parameters), std::move(answered), {});
}

std::shared_ptr<CoolTimeInfo> startTimer(float seconds, Callback<> call, bool isLoop) {
  const auto timer = std::make_shared<CoolTimeInfo>();
  timer->CoolTime = seconds;
  timer->OnComplete = std::move(call);
  timer->IsLoop = isLoop;
  CoolTimeManager::Instance().AddCoolTimeEvent(timer);
  return timer;
}

}  // namespace

const MemberTable<Tables> kTables = {
    // Both functions return nil if the table has no such row. Get also reports this as an error.
    {"Get", &rowOf},
    {"Find", &findRow},
    // In the order of the file. Each call copies all rows, so keep the result if you need it again.
    {"All", &rowsOf},
};

// Timers keep running after a screen was closed. If a timer must stop with its screen, call `self.adaptor:start` in the
// script of the screen instead.
const MemberTable<Timers> kTimers = {
    {"After", +[](float seconds, Callback<> call) { return startTimer(seconds, std::move(call), false); }},
    {"Every", +[](float seconds, Callback<> call) { return startTimer(seconds, std::move(call), true); }},
    {"Start",  // receives a timer that was created with native.CoolTimeInfo{...}
        +[](std::shared_ptr<CoolTimeInfo> timer) { CoolTimeManager::Instance().AddCoolTimeEvent(timer); }},
    {"Stop", +[](std::shared_ptr<CoolTimeInfo> timer) { CoolTimeManager::Instance().RemoveCoolTimeEvent(timer); }},
};

// Tables that scripts store on this device, separately for each user.
const MemberTable<DeviceRecords> kDeviceRecords = {
    {"Load",  // returns nil if the device has stored no table with this name
        +[](LocalDataType type, std::string name) {
          const auto record =
              LocalDataManager::Instance().GetLocalData<HotLocalDataItem>({session().userId(), type, name});
          return record ? record->Fields : Json();
        }},
    {"Save",
        +[](LocalDataType type, std::string name, Json fields) {
          const auto record = std::make_shared<HotLocalDataItem>();
          record->Param = {session().userId(), type, name};
          record->Fields = std::move(fields);
          LocalDataManager::Instance().SetLocalData(record);
        }},
    // Also deletes the records of other users, and the client's own records in LocalDataManager.
    {"DeleteAll", +[] { LocalDataManager::Instance().DeleteAllLocalData(); }},
};

// Events between classes that don't know each other. The path is the event's name, see KvEventManager. Listeners
// receive the arguments as one list.
const MemberTable<News> kNews = {
    {"Listen",
        +[](std::string path, Callback<const ValueList&> listener) {
          KvEventManager::Inst().AddEventHandler(path, std::move(listener));
        }},
    {"StopListening",
        +[](std::string path, Callback<const ValueList&> listener) {
          KvEventManager::Inst().RemoveEventHandler(path, listener);
        }},
    {"Tell", +[](std::string path, ValueList news) { KvEventManager::Inst().CallEvent(path, news); }},
};

const MemberTable<Login> kLogin = {
    {"RegisterLogin", +[](std::string sign, Callback<> done) { loginForScripts().RegisterLogin(sign, done); }},
    {"UserFastReg", +[](Callback<> done) { loginForScripts().UserFastReg(done); }},
    {"KeptAccount", +[] { return Value(loginForScripts().KeptAccount()); }},
    {"SetName", +[](std::string nickName, std::string head) { loginForScripts().SetName(nickName, head); }},
};

const MemberTable<Messages> kMessages = {
    // Receives two lists of message types: requests that show the wait mask until their reply arrives, and messages
    // that come without a request.
    {"Expect",
        +[](std::vector<std::string> waited, std::vector<std::string> pushed) {
          messages().AddNeedWaitReponseMessageTypesAndNotifyMessageTypes(std::move(waited), std::move(pushed));
        }},
    {"Send", &sendMessage},
    {"Send", &sendMessageAt},  // with the time for which the request was computed
    // The callback is called once, with the next answer of this type that no earlier request awaits. It isn't called if
    // the server refuses the request, or if the connection closes.
    {"Ask",
        +[](std::string type, std::string group, int64_t id, Value fields, Callback<const Json&> answered) {
          sendMessage(type, std::move(group), id, std::move(fields));
          messages().AwaitReply(type, MessageDataListener{std::move(answered)});
        }},
    // The listener receives each message of this type, including messages that come without a request, but no refusals.
    {"Listen",
        +[](std::string type, Callback<const Json&> listener) {
          messages().AddCommandID2Event(type, MessageDataListener{std::move(listener)});
        }},
    {"StopListening",
        +[](std::string type, Callback<const Json&> listener) {
          messages().RemoveCommandID2Event(type, MessageDataListener{std::move(listener)});
        }},
    // The listener receives the type and the reason if the answer to a request contains a reason for a refusal. It
    // isn't called if nothing waits for the answer, or if the answer has an error code.
    {"ListenToRefusals", +[](OnRefusal listener) { messages().OnResponseExInfoType += std::move(listener); }},
    {"StopListeningToRefusals", +[](OnRefusal listener) { messages().OnResponseExInfoType -= listener; }},
};

// Requests to web services. native.ServerPath names the services. Parameters are a list, and the answer is a text. The
// last argument may be a function that gets the reason if the request fails.
const MemberTable<WebRequests> kWebRequests = {
    {"Get", &requestGet},
    {"Get", &withoutFailed<&requestGet>},
    {"GetQuietly", &requestQuietly},  // shows no wait mask and no error message
    {"GetQuietly", &withoutFailed<&requestQuietly>},
    {"Post", &requestPost},  // sends the parameters as a form
    {"Post", &withoutFailed<&requestPost>},
};

}  // namespace Ostra
