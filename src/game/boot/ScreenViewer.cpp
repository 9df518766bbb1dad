#include "boot/ScreenViewer.h"

#include "core/GameConfigManager.h"
#include "login/LoginHelper.h"
#include "scenes/BeforInGameLoadManager.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

// The record that screens of this name are opened with: Dialog_NoticeParam, Panel_PreludeScriptParam.
const Type* recordFor(const std::string& id) {
  for (const Type* type : Type::all())
    for (const char* end : {"Param", "ScriptParam"})
      if (type->name().ends_with("::" + id + end)) return type;
  return nullptr;
}

// Each text says which one it is.
Value makeUp(const Type& record, const JsonObject& given) {
  const std::shared_ptr<void> made = record.make();
  for (const Member* field : record.fields())
    if (!field->classWide && &field->type() == &typeOf<std::string>())
      field->type().fromValue(field->name, record.find(made.get(), *field));
  Reading reading(record.name());
  record.readFields(given, made.get(), reading);
  return SharedObject{made, &record.info()};
}

Value parameterOf(const std::string& text) {
  try {
    Value value;
    Reading reading("a parameter");
    Ops<Value>::read(parseJson(text, reading.source()), value, reading);
    return value;
  } catch (const std::exception&) {
    return text;  // written as it is
  }
}

ValueList parametersFor(const std::string& id, const std::vector<std::string>& texts) {
  ValueList parameters;
  const Type* record = recordFor(id);
  const bool fillsRecord = !texts.empty() && texts[0].starts_with('{');
  if (record && (texts.empty() || fillsRecord))
    parameters.push_back(
        makeUp(*record, fillsRecord ? parseJson(texts[0], "the first parameter").as_object() : JsonObject()));
  for (size_t i = parameters.size(); i < texts.size(); ++i) parameters.push_back(parameterOf(texts[i]));
  return parameters;
}

void show(const std::string& id, const std::vector<std::string>& parameters) {
  if (!screens().Show(id, parametersFor(id, parameters)) && !screens().IsAsync(id))
    throw Error("There is no screen '{}'", id);
}

// Without the film and the question for a name that a new role begins with.
void beginGame() {
  LoginHelper& login = LoginHelper::Instance();
  RequestServerListData& account = *login.rServerListData;
  if (!account.GetUserServerInfo(login.ServerID)) account.userServerInfoArray.push_back({login.ServerID, "viewer"});
  login.BeginGame();
}

}  // namespace

void viewScreen(const std::string& id, const std::vector<std::string>& parameters) {
  BeforInGameLoadManager::Instance().Load({}, [=] { show(id, parameters); });
}

void viewScreenInGame(const std::string& id, const std::vector<std::string>& parameters) {
  BeforInGameLoadManager::Instance().Load({}, [=] {
    GameConfigManager::Instance().JumpOverGuide = true;
    LoginHelper::Instance().EnterCity = [=](const PlayerSceneParam&) { show(id, parameters); };
    LoginHelper::Instance().RegisterLogin(false, "viewer:viewer", &beginGame);
  });
}

}  // namespace Ostra
