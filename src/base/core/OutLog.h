#pragma once

#include <memory>
#include <string>
#include <vector>

#include "objects/Component.h"
#include "world/Log.h"

namespace Ostra {

struct OutLogSettings {
  enum class LogLevel { Log, Warning, Exception, Assert, Error };

  LogLevel m_logLevel = LogLevel::Log;  // lines with a lower level are ignored
  bool m_enableHandleLog = true;        // false: the file only contains the lines that code writes with OutLog::Log()
  bool m_cleanWhenStartup = true;       // deletes the file of the previous run
  bool m_attachTime = true;
  bool m_logStackTrace = false;  // for exceptions, asserts and errors, the stack trace is always written
  bool m_logStackTraceOnScreen = false;
  bool m_logImmediately = false;  // true: writes each line of the log to the file at once; false: once per frame
  bool m_logOnScreen = false;
  bool m_enableDebugBtn = false;  // shows the button "Clear", which clears the lines on the screen
};

// Writes the log of all threads to "outLog.txt" and can show the last errors on the screen. It is a tool for
// developers: add it to a scene.
class OutLog : public Component, public OutLogSettings {
public:
  // Can be called from any thread. Has no effect if the scene doesn't contain this component.
  static void Log(const std::string& text);
  static void Log(const ValueList& objects) { Log(GetString(objects)); }
  static void LogWithStackTrace(const std::string& message);
  static void Show(const std::string& text);
  static void Show(const ValueList& objects) { Show(GetString(objects)); }
  static void LogAndShow(const ValueList& objects);
  static void ClearScreen();
  static std::vector<std::string> screenLines();

  static LogLevel LogType2Level(LogKind kind);
  static std::string GetString(const ValueList& objects);  // the objects as texts, joined with ","

  void onStart() override;
  void onFrame() override;
  void onDestroyed() override;

private:
  struct Sink;
  static const std::shared_ptr<Sink>& sink();
  void showScreen();

  std::shared_ptr<void> subscription_;
  Ref<Object> screen_;
};

}  // namespace Ostra
