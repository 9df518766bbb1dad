#include "hotscript/HotScriptManager.h"

#include "assets/AssetItemManagers.h"
#include "core/EventHelper.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptServerMessageManager.h"
#include "hotscript/proxies/IHotScriptUICtrlManager.h"
#include "hotscript/proxies/IHotScriptUIManager.h"
#include "tables/ExcelDataHelper.h"

namespace Ostra {

namespace {

constexpr std::string_view kFileMark = "--@ ";

OrderedMap<std::string, std::string> filesOf(const std::string& text) {
  OrderedMap<std::string, std::string> files;
  std::string* file = &files["Module"];  // receives the text before the first line that starts with kFileMark
  for (size_t start = 0; start < text.size();) {
    const size_t end = std::min(text.find('\n', start), text.size() - 1) + 1;
    const std::string_view line(text.data() + start, end - start);
    if (line.starts_with(kFileMark))
      file = &files[std::string(line.substr(kFileMark.size(), line.find_last_not_of("\r\n") + 1 - kFileMark.size()))];
    else
      *file += line;
    start = end;
  }
  return files;
}

}  // namespace

void runModule(ScriptDomain& domain, const std::string& text) {
  const auto files = std::make_shared<const OrderedMap<std::string, std::string>>(filesOf(text));
  domain.setLoader([files](const std::string& name) {
    const std::string* file = files->find(name);
    return file ? std::optional(*file) : std::nullopt;
  });
  for (const auto& [name, content] : *files) domain.require(name);
}

// When the tables are cleared, the module must also clear what it has derived from them.
HotScriptManager::HotScriptManager() {
  *ExcelDataHelper::OnClear += &HotScriptClassMapping::HotScript_Helper_ConfigDictionaryHelper_Clear;
}

void HotScriptManager::Init(const Callback<>& onFinished, const Callback<std::string>& onFailed) {
  if (appdomain_) return;
  try {
    load();
  } catch (const std::exception& error) {
    if (appdomain_) appdomain_->close();
    appdomain_ = nullptr;
    HotScriptClassMapping::clear();
    EventHelper::DoException("The script module can't be started: {}", error.what());
    AssetItemManager_HotScript::Instance().FixedRelease();
    if (LoadAssetManager::Instance().GiveUpScript(AssetType::HotScript, DLLAssetName))
      return Init(onFinished, onFailed);
    return EventHelper::Do(onFailed, std::string(error.what()));
  }
  EventHelper::Do(onFinished);
}

void HotScriptManager::load() {
  const auto module = AssetItemManager_HotScript::Instance().GetAssetItem(DLLAssetName);
  if (!module) throw Error("The asset {} is missing", DLLAssetName);
  appdomain_ = ScriptDomain::make();
  runModule(*appdomain_, module->text());
  HotScriptClassMapping::Init(*appdomain_);
  HotScriptClassMapping::ServerMessageManager->Init();
  HotScriptClassMapping::UIManager->Init();
  HotScriptClassMapping::UICtrlManager->Init();
  AssetItemManager_HotScript::Instance().FixedRelease();
  // Closes the previous module, because timers, events and screens may still hold its functions.
  if (const auto last = previousDomain_.lock()) last->close();
}

void HotScriptManager::Dispose() {
  if (appdomain_) previousDomain_ = appdomain_;
  appdomain_ = nullptr;
}

void HotScriptManager::FreeUnused() {
  if (appdomain_) appdomain_->collect();
}

ScriptDomain& HotScriptManager::domain() const {
  if (!appdomain_) throw Error("No script module is loaded");
  return *appdomain_;
}

std::vector<HotObject> HotScriptManager::GetTypesByAttribute(const std::string& attribute) const {
  std::vector<HotObject> found;
  if (!appdomain_) return found;
  for (const HotObject& type : appdomain_->types()) {
    const Value attributes = type.get("Attributes");
    if (attributes.is<ValueList>() && std::ranges::count(attributes.as<ValueList>(), Value(attribute)) > 0)
      found.push_back(type);
  }
  return found;
}

HotObject HotScriptManager::GetHotScriptTypeByFullName(const std::string& typeName) const {
  return domain().type(typeName);
}

Value HotScriptManager::Invoke(
    const std::string& fullClassName, const std::string& methodName, const HotObject& instance, const ValueList& args) {
  return domain().invoke(fullClassName, methodName, instance, args);
}

// Scripts use these functions to find classes of the module, to call their methods and to create objects.
const MemberTable<HotScriptManager> kHotScriptManager = {
    Members<&HotScriptManager::Instance, &HotScriptManager::GetTypesByAttribute,
        &HotScriptManager::GetHotScriptTypeByFullName>{},
    {"Invoke",
        +[](std::string fullClassName, std::string methodName, HotObject instance, ValueList args) {
          return HotScriptManager::Instance().Invoke(fullClassName, methodName, instance, args);
        }},
    {"InstantiateObject",  // nil: there is no such class, or no module is loaded
        +[](std::string typeName, ValueList args) {
          const auto& module = HotScriptManager::Instance().appdomain();
          return module ? module->create(typeName, args) : HotObject();
        }},
};

}  // namespace Ostra
