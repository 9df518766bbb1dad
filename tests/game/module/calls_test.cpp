#include <SDL_mixer.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <limits>

#include "../PlayerTest.h"
#include "core/LocalDataManager.h"
#include "objects/Component.h"
#include "objects/ObjectSearch.h"
#include "world/CallStack.h"

namespace Ostra {
namespace {

// A call that a script can make, with arguments that may be wrong.
struct ScriptCall {
  std::string name;
  const Member* method;
  void* object;
  std::vector<Value> arguments;
};

// How wrong the arguments of a call are. Null: null, 0 or an empty text. Empty: like Null, but objects are new and have
// no data. Extreme: like Empty, but most numbers are out of range, and texts are invalid.
enum class WrongArgument { Null, Empty, Extreme };

bool isOneOf(const std::string& type, std::initializer_list<std::string_view> starts) {
  return std::ranges::any_of(starts, [&](std::string_view start) { return type.starts_with(start); });
}

// Returns an argument of this type, so that the function is really called. For "std::shared_ptr<HeroData>", this is
// null or a new hero without data.
Value argumentFor(const std::type_info& wanted, WrongArgument mistake) {
  const bool isExtreme = mistake == WrongArgument::Extreme;
  const std::string type = readableTypeName(wanted);
  if (const Type* known = Type::of(wanted); known && !known->enumMembers().empty()) return isExtreme ? 99 : 0;
  if (wanted == typeid(bool)) return isExtreme;
  if (wanted == typeid(float) || wanted == typeid(double)) return isExtreme ? -1e30 : 0.;
  if (wanted == typeid(vec3)) return vec3(isExtreme ? 1e30f : 0);
  if (wanted == typeid(std::string) || wanted == typeid(std::string_view)) return isExtreme ? "\xff{9}%s" : "";
  if (isOneOf(type, {"std::vector"})) return ValueList();
  if (isOneOf(type, {"OrderedMap"})) return ValueMap();
  if (isOneOf(type, {"long"})) return isExtreme ? std::numeric_limits<int64_t>::min() : int64_t{0};
  if (isOneOf(type, {"int", "std::chrono"})) return isExtreme ? -1 : 0;
  if (isOneOf(type, {"short", "unsigned", "signed", "char"})) return isExtreme ? 1 : 0;
  if (mistake == WrongArgument::Null) return {};

  const std::string_view start = "std::shared_ptr<";
  std::string record = type.starts_with(start) ? type.substr(start.size(), type.size() - start.size() - 1) : type;
  if (record.ends_with(" const")) record.resize(record.size() - std::string_view(" const").size());
  const Type* known = Type::named(record);
  const std::shared_ptr<void> made = known && known->copies() && !known->component() ? known->make() : nullptr;
  return made ? Value(AnySharedPointer{made, &known->info()}) : Value();
}

class ScriptCallsTest : public PlayerTest {
protected:
  // Returns an object of this class: the only instance of a service, a component of the scene, or a new record. null:
  // there is none.
  static std::shared_ptr<void> objectOf(const Type& type) {
    const auto borrowed = [](void* object) { return std::shared_ptr<void>(std::shared_ptr<void>(), object); };
    for (const Ref<Component>& each : type.component() ? findComponents<Component>() : std::vector<Ref<Component>>())
      if (&each->type() == &type) return borrowed(type.component()->whole(*each));
    const Member* const instance = type.method("Instance", 0);
    if (instance && instance->isStatic && !type.component()) {
      const Value service = instance->invoke(nullptr, instance->method, {});
      if (service.sharedObject()) return service.sharedObject()->object;
    }
    return type.copies() && !type.component() ? type.make() : nullptr;
  }

  static std::vector<ScriptCall> callsTo(const Type& type, void* object) {
    std::vector<ScriptCall> calls;
    for (const Member& member : type.ownMembers()) {
      if (!member.isMethod() || !(member.isStatic || object)) continue;
      for (const WrongArgument mistake : {WrongArgument::Null, WrongArgument::Empty, WrongArgument::Extreme}) {
        ScriptCall call{fmt::format("{}.{} ({})", type.name(), member.name, static_cast<int>(mistake)), &member,
            member.isStatic ? nullptr : object, {}};
        for (int i = 1; i <= member.arguments; ++i)
          call.arguments.push_back(argumentFor(*member.signature[i], mistake));
        calls.push_back(std::move(call));
        if (member.arguments == 0) break;
      }
    }
    return calls;
  }

  // Makes the calls in child processes, because a call may crash its process. Starting a process is slow, so each
  // process makes up to 500 calls. The index of the current call is in shared memory: if a process crashes, the next
  // one continues with the call after it.
  void runAll(const std::vector<ScriptCall>& calls) {
    constexpr size_t kTogether = 500;
    constexpr unsigned kLongest = 30;  // maximum seconds for a call
    void* const shared = mmap(nullptr, sizeof(size_t), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    ASSERT_NE(shared, MAP_FAILED);
    size_t& at = *static_cast<size_t*>(shared);
    while (at < calls.size()) {
      const size_t end = std::min(at + kTogether, calls.size());
      const pid_t child = fork();
      if (child == 0) {
        std::filesystem::current_path(dataFolder());  // the calls may save files in the current folder
        for (; at < end; ++at) {
          alarm(kLongest);
          try {
            const ScriptCall& call = calls[at];
            call.method->invoke(call.object, call.method->method, call.arguments);
          } catch (const std::exception&) {  // wrong arguments may cause an error, but no crash
          }
        }
        _exit(0);
      }
      int status = 0;
      waitpid(child, &status, 0);
      if (status == 0) continue;
      const bool hangs = WIFSIGNALED(status) && WTERMSIG(status) == SIGALRM;
      ADD_FAILURE() << calls.at(at++).name << (hangs ? " doesn't return" : " crashes the client");
    }
    munmap(shared, sizeof(size_t));
  }
};

// If a faulty script passes wrong arguments, it may get an error, but the client must neither crash nor hang.
TEST_F(ScriptCallsTest, ScriptCallsNeverCrashTheClient) {
  enterCity();
  step(30);
  // Ends the sound thread. If it held the lock of the sound device when a child process starts, the lock would never be
  // released in that process.
  Mix_AllocateChannels(0);
  Mix_CloseAudio();
  LocalData::LocalDataManager::Instance().SaveNow();  // ends the saving thread: a child process couldn't wait for it
  // Loads the function names; otherwise each child process would load them at its first error.
  CallStack::here().text();
  std::vector<std::shared_ptr<void>> objects;
  std::vector<ScriptCall> calls;
  for (const Type* type : Type::all())
    std::ranges::move(callsTo(*type, objects.emplace_back(objectOf(*type)).get()), std::back_inserter(calls));
  runAll(calls);
}

}  // namespace
}  // namespace Ostra
