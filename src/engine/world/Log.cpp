#include "world/Log.h"

#include <atomic>
#include <cstdio>
#include <mutex>
#include <unordered_set>
#include <vector>

#include "values/Ref.h"
#include "world/Global.h"
#include "world/MainThread.h"

namespace Ostra {

namespace {

constexpr const char* kKindNames[] = {"error", "assert", "warning", "info", "exception"};

struct LogListener {
  Log::From from;
  Log::Listener listener;
};

// The log belongs to the process, because lines may be written before the first world and after the last.
struct LogState {
  std::mutex mutex;
  std::vector<std::weak_ptr<LogListener>> listeners;
  std::atomic<bool> printing = true;

  static LogState& get() {
    static LogState& state = *new LogState;
    return state;
  }

  std::vector<std::shared_ptr<LogListener>> present() {
    const std::scoped_lock lock(mutex);
    std::vector<std::shared_ptr<LogListener>> present;
    std::erase_if(listeners, [&](const std::weak_ptr<LogListener>& weak) {
      auto held = weak.lock();
      if (!held) return true;
      present.push_back(std::move(held));
      return false;
    });
    return present;
  }
};

struct LinesWrittenOnce {
  std::mutex mutex;
  std::unordered_set<std::string> texts;
};
Global<LinesWrittenOnce> writtenOnce;

}  // namespace

std::string LogLine::stack() const {
  const std::string frames = calls.text();
  return origin + (origin.empty() || frames.empty() ? "" : "\n") + frames;
}

void Log::write(LogKind kind, std::string text, std::string origin) {
  LogState& state = LogState::get();
  if (state.printing)
    std::fprintf(stderr, "%s: %s%s%s\n", kKindNames[static_cast<size_t>(kind)], text.c_str(),
        origin.empty() ? "" : "\n", origin.c_str());

  static thread_local bool delivering = false;
  if (delivering) return;
  delivering = true;
  const bool isFault = kind != LogKind::Log && kind != LogKind::Warning;
  const LogLine line{kind, std::move(text), std::move(origin), isFault ? CallStack::here() : CallStack()};
  for (const auto& each : state.present()) {
    if (each->from == From::MainThread && !onMainThread()) continue;
    try {
      each->listener(line);
    } catch (...) {
      std::fprintf(stderr, "error: a listener of the log failed at: %s\n", line.text.c_str());
    }
  }
  delivering = false;
}

void Log::writeOnce(LogKind kind, std::string text) {
  if (World::exists()) {
    const std::scoped_lock lock(writtenOnce->mutex);
    if (!writtenOnce->texts.insert(text).second) return;
  }
  write(kind, std::move(text));
}

void Log::exception(std::string_view doing, const std::exception& what) {
  write(LogKind::Exception, fmt::format("{}: {}", doing, what.what()), readableTypeName(typeid(what)));
}

void Log::currentException(std::string_view doing) {
  try {
    throw;
  } catch (const std::exception& error) {
    exception(doing, error);
  } catch (...) {
    write(LogKind::Exception, fmt::format("{}: something that is no exception was thrown", doing));
  }
}

std::shared_ptr<void> Log::listen(From from, Listener listener) {
  LogState& state = LogState::get();
  auto listening = std::make_shared<LogListener>(from, std::move(listener));
  const std::scoped_lock lock(state.mutex);
  state.listeners.push_back(listening);
  return listening;
}

void Log::setPrinting(bool printing) { LogState::get().printing = printing; }

}  // namespace Ostra
