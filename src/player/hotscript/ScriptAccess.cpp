#include "hotscript/ScriptAccess.h"

#include "core/KvEventManager.h"
#include "core/LocalDataManager.h"
#include "core/Session.h"
#include "hotscript/ManagerFaces.h"
#include "net/SendJsonDataToServerHelper.h"
#include "tables/LanguageManager.h"
#include "tables/TableHelper.h"
#include "ui/UIManager.h"

// What the module's scripts ask of the client's services: native.Screens.Show("Dialog_Bag", {heroId}). Records, objects
// and components need no row here: their own descriptions serve.
namespace Ostra {

struct Screens {};
struct Texts {};
struct Records {};
struct Messages {};
struct News {};
struct Login {};

// What the module keeps of a user on this device: a table under a name of its own.
struct HotLocalDataItem : LocalData::LocalDataItem {
  Json Fields;
};
const Described<HotLocalDataItem, LocalData::LocalDataItem> kHotLocalDataItem = {{"Fields", &HotLocalDataItem::Fields}};

namespace {

using LocalData::LocalDataManager, LocalData::LocalDataType;

KvLib::UIManager& screens() { return KvLib::UIManager::Instance(); }
SendJsonDataToServerHelper& messages() { return SendJsonDataToServerHelper::Instance(); }

void control(OrderedMap<std::string, HotObject> controllers) {
  UICtrlManager::Controllers faces;
  for (const auto& [id, controller] : controllers) faces[id] = std::make_shared<HotUICtrl>(controller);
  UICtrlManager::Instance().Fill(faces);
}

// While the client still updates itself, there are only the texts that it starts with.
std::string textFor(const std::string& id, const ValueList& arguments) {
  const std::string text = LanguageManager::GetLanguageText(id, arguments);
  return text.empty() ? LanguageManager::GetLanguageFirstText(id, arguments) : text;
}

}  // namespace

const Described<Screens> kScreens = {
    {"Show", +[](std::string id) { return screens().Show(id); }},
    {"Show", +[](std::string id, ValueList parameters) { return screens().Show(id, std::move(parameters)); }},
    {"Close", +[](Ref<KvLib::BaseWidget> screen) { screens().Close(screen); }},
    {"CloseByID", +[](std::string id) { screens().Close(id); }},
    {"IsShow", +[](std::string id) { return screens().IsShow(id); }},
    {"Alert", +[](std::string title, std::string text) { screens().Alert(title, text); }},
    {"Confirm", +[](std::string title, std::string text,
                     Callback<bool> answer) { screens().Confirm(title, text, std::move(answer)); }},
    {"DriftAlert", +[](std::string text) { screens().DriftAlert(text); }},
    {"Declare", +[](UIIDDeclarations declarations) { UIIDAttributeManager::Instance().Fill(declarations); }},
    {"Control", &control},  // controllers of screens, by their ids
};

const Described<Texts> kTexts = {
    {"Get", +[](std::string id) { return textFor(id, {}); }},
    {"Json", +[](std::string text) { return parseJson(text, "what a script was given"); }},  // as tables
    {"HasBanChar", +[](std::string text) { return TableHelper::HasBanChar(text); }},
    {"Get", +[](std::string id, ValueList arguments) { return textFor(id, arguments); }},
};

const Described<Records> kRecords = {
    {"Load",  // nil when there is none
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
};

// Between parts that don't know each other, by paths: see KvEventManager. Listeners get one list.
const Described<News> kNews = {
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

const Described<Login> kLogin = {
    {"RegisterLogin", +[](std::string sign, Callback<> done) { loginForScripts().RegisterLogin(sign, done); }},
    {"UserFastReg", +[](Callback<> done) { loginForScripts().UserFastReg(done); }},
    {"KeptAccount", +[] { return Value(loginForScripts().KeptAccount()); }},
    {"SetName", +[](std::string nickName, std::string head) { loginForScripts().SetName(nickName, head); }},
};

const Described<Messages> kMessages = {
    {"Expect",  // whose replies are waited for, and which come unasked
        +[](std::vector<std::string> waited, std::vector<std::string> pushed) {
          messages().AddNeedWaitReponseMessageTypesAndNotifyMessageTypes(std::move(waited), std::move(pushed));
        }},
    {"Send",  // a message of the client's table by its fields: {x = 3, y = 4}; any other by a list
        +[](std::string type, std::string group, int64_t id, Value fields) {
          if (fields.is<ValueList>() && !fields.as<ValueList>().empty())
            messages().SendParam(type, group, id, fields.as<ValueList>());
          else
            messages().SendFields(type, group, id, fields);
        }},
};

}  // namespace Ostra
