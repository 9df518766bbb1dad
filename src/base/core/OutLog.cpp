#include "core/OutLog.h"

#include <fmt/ranges.h>

#include <atomic>
#include <fstream>
#include <mutex>

#include "app/Platform.h"
#include "canvas/Button.h"
#include "canvas/Text.h"
#include "core/LogTime.h"
#include "objects/Template.h"

namespace Ostra {

namespace {

constexpr size_t kShowLineNum = 30;

// The screen that shows the last errors. It is drawn above everything else. Only its button receives touches.
constexpr const char* kScreen = R"({
  "name": "OutLogScreen", "layer": 5,
  "components": [{"type": "RectTransform"}, {"type": "Canvas", "sortingOrder": 32767}],
  "children": [
    {"name": "Clear", "layer": 5, "components": [
      {"type": "RectTransform", "anchorMin": [0, 1], "anchorMax": [0, 1], "pivot": [0, 1], "sizeDelta": [50, 24]},
      {"type": "Image", "color": [0.2, 0.2, 0.2, 0.8]}, {"type": "Button"}],
      "children": [{"name": "Word", "layer": 5, "components": [
        {"type": "RectTransform", "anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": [0, 0]},
        {"type": "Text", "text": "Clear", "alignment": "MiddleCenter", "raycastTarget": false}]}]},
    {"name": "Lines", "layer": 5, "components": [
      {"type": "RectTransform", "anchorMin": [0, 0], "anchorMax": [1, 1], "anchoredPosition": [0, -14], "sizeDelta": [0, -28]},
      {"type": "Text", "color": [1, 0, 0], "richText": false, "raycastTarget": false}]}
  ]
})";

}  // namespace

// The data of an OutLog. Other threads also use it, even after the component or the world has ended.
struct OutLog::Sink {
  std::atomic<bool> isOpen = false;

  std::mutex fileMutex;
  bool attachTime = true;
  std::ofstream writer;
  std::vector<std::string> unwrittenLines;

  std::mutex linesMutex;
  std::vector<std::string> lines;

  void log(const std::string& text) {
    const std::scoped_lock lock(fileMutex);
    if (!isOpen) return;
    const auto now = date::floor<std::chrono::milliseconds>(localNow());
    unwrittenLines.push_back(attachTime ? date::format("%F %T ", now) + text : text);
  }

  // If writing fails, most of these lines are lost. The next call tries again with later lines.
  void writeOut() {
    const std::scoped_lock lock(fileMutex);
    if (unwrittenLines.empty()) return;
    writer.clear();
    for (const std::string& line : unwrittenLines) writer << line << '\n';
    writer.flush();
    unwrittenLines.clear();
  }

  void show(const std::string& text) {
    std::vector<std::string> parts;
    for (size_t start = 0; start <= text.size();) {
      const size_t end = std::min(text.find('\n', start), text.size());
      parts.push_back(text.substr(start, end - start));
      start = end + 1;
    }
    const std::scoped_lock lock(linesMutex);
    const size_t needed = lines.size() + parts.size() + (lines.empty() ? 0 : 1);
    if (needed > kShowLineNum)
      lines.erase(
          lines.begin(), lines.begin() + static_cast<std::ptrdiff_t>(std::min(lines.size(), needed - kShowLineNum)));
    if (!lines.empty() && !lines.back().empty()) lines.emplace_back();
    lines.insert(lines.end(), parts.begin(), parts.end());
  }

  void handle(const LogLine& line, const OutLogSettings& settings) {
    const LogLevel level = LogType2Level(line.kind);
    if (!settings.m_enableHandleLog || level < settings.m_logLevel) return;
    const bool isFault = level >= LogLevel::Exception;
    log(line.text);
    if (isFault || settings.m_logStackTrace) log(line.stack());
    if (settings.m_logImmediately) writeOut();
    if (!isFault || !settings.m_logOnScreen) return;
    show(line.text);
    if (settings.m_logStackTraceOnScreen) show(line.stack());
  }
};

const std::shared_ptr<OutLog::Sink>& OutLog::sink() {
  struct SinkHolder {
    std::shared_ptr<Sink> sink = std::make_shared<Sink>();
  };
  return service<SinkHolder>().sink;
}

void OutLog::onStart() {
  const std::shared_ptr<Sink>& sink = OutLog::sink();
  if (sink->isOpen) return Ostra::Log::warning("OutLog instance duplicated on {}", object().name);
  const std::filesystem::path file = service<Platform>().dataFolder / "outLog.txt";
  std::error_code error;
  std::filesystem::create_directories(file.parent_path(), error);
  if (m_cleanWhenStartup) std::filesystem::remove(file, error);
  {
    const std::scoped_lock lock(sink->fileMutex);
    const bool isNew = !std::filesystem::exists(file, error);
    sink->writer.open(file, std::ios::app);
    if (isNew) sink->writer << "\xEF\xBB\xBF";
    sink->attachTime = m_attachTime;
    sink->isOpen = true;
  }
  subscription_ =
      Ostra::Log::listen(Ostra::Log::From::AnyThread, [sink, settings = static_cast<const OutLogSettings&>(*this)](
                                                          const LogLine& line) { sink->handle(line, settings); });
  Ostra::Log::info("log file inited.");
}

void OutLog::onFrame() {
  if (!subscription_) return;
  sink()->writeOut();
  if (m_logOnScreen || m_enableDebugBtn || screen_) showScreen();
}

void OutLog::showScreen() {
  if (!screen_) {
    screen_ = instantiate(*Template::read("OutLogScreen", parseJson(kScreen, "OutLogScreen")));
    screen_->child("Clear")->component<Button>()->onClick += [] { ClearScreen(); };
  }
  screen_->child("Clear")->setActive(m_enableDebugBtn);
  const Ref<Object> lines = screen_->child("Lines");
  lines->setActive(m_logOnScreen);
  lines->component<Text>()->text = fmt::format("{}", fmt::join(screenLines(), "\n"));
}

void OutLog::onDestroyed() {
  if (!subscription_) return;
  subscription_ = nullptr;
  if (screen_) destroy(screen_);
  Sink& sink = *OutLog::sink();
  sink.writeOut();
  const std::scoped_lock lock(sink.fileMutex);
  sink.isOpen = false;
  sink.writer.close();
}

void OutLog::Log(const std::string& text) { sink()->log(text); }

void OutLog::Show(const std::string& text) {
  if (sink()->isOpen && World::current().playing()) sink()->show(text);
}

void OutLog::LogAndShow(const ValueList& objects) {
  Log(objects);
  Show(objects);
}

void OutLog::LogWithStackTrace(const std::string& message) {
  const std::string text = message + "\n" + CallStack::here().text();
  Log(text);
  Show(text);
}

void OutLog::ClearScreen() {
  const std::scoped_lock lock(sink()->linesMutex);
  sink()->lines.clear();
}

std::vector<std::string> OutLog::screenLines() {
  const std::scoped_lock lock(sink()->linesMutex);
  return sink()->lines;
}

OutLog::LogLevel OutLog::LogType2Level(LogKind kind) {
  switch (kind) {
    case LogKind::Error: return LogLevel::Error;
    case LogKind::Assert: return LogLevel::Assert;
    case LogKind::Exception: return LogLevel::Exception;
    case LogKind::Warning: return LogLevel::Warning;
    default: return LogLevel::Log;
  }
}

std::string OutLog::GetString(const ValueList& objects) {
  std::string joined;
  for (const Value& object : objects) joined += (&object == objects.data() ? "" : ",") + object.text();
  return joined;
}

const EnumTable<OutLogSettings::LogLevel> kLogLevel =
    Members<OutLogSettings::LogLevel::Log, OutLogSettings::LogLevel::Warning, OutLogSettings::LogLevel::Exception,
        OutLogSettings::LogLevel::Assert, OutLogSettings::LogLevel::Error>{};

const MemberTable<OutLogSettings> kOutLogSettings =
    Members<&OutLogSettings::m_logLevel, &OutLogSettings::m_enableHandleLog, &OutLogSettings::m_cleanWhenStartup,
        &OutLogSettings::m_attachTime, &OutLogSettings::m_logStackTrace, &OutLogSettings::m_logStackTraceOnScreen,
        &OutLogSettings::m_logImmediately, &OutLogSettings::m_logOnScreen, &OutLogSettings::m_enableDebugBtn>{};

const MemberTable<OutLog, OutLogSettings> kOutLog = Members<taking<const std::string&>(&OutLog::Log),
    taking<const ValueList&>(&OutLog::Log), &OutLog::LogWithStackTrace, taking<const std::string&>(&OutLog::Show),
    taking<const ValueList&>(&OutLog::Show), &OutLog::LogAndShow, &OutLog::ClearScreen>{};

}  // namespace Ostra
