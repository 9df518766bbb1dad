#include <thread>

#include "CanvasTest.h"
#include "canvas/Text.h"
#include "core/LogConsole.h"
#include "core/OutLog.h"
#include "world/Files.h"

namespace Ostra {

using testing::ElementsAre;
using testing::EndsWith;

class LogFilesTest : public CanvasTest {
protected:
  Ref<Object> makeOutLog(std::string_view settings = "") {
    return make(fmt::format(R"({{"name": "Log", "components": [{{"type": "OutLog"{}}}]}})", settings));
  }
  std::string outLog() { return readFile(folder / "outLog.txt").value_or("none"); }

  std::filesystem::path folder = dataFolder();
};

TEST_F(LogFilesTest, LogFileIsNamedAfterTheStartTime) {
  std::filesystem::remove(folder);  // the first run creates it
  LogConsole::Instance().Init();
  Log::info("first\nline");
  Log::write(LogKind::Warning, "second", "from here");
  std::thread([] { Log::info("another thread's"); }).join();
  EXPECT_EQ(readFile(folder / "2026-03-14-08-00-00_Log.txt"),
      "2026-03-14 08:00:00\nLog\nfirst\nline\n\n"
      "2026-03-14 08:00:00\nWarning\nsecond\nfrom here\n");
  EXPECT_TRUE(log.take("second"));

  std::filesystem::remove_all(folder);
  Log::info("nowhere to write to");
  EXPECT_THAT(log.faults(), ElementsAre());
}

TEST_F(LogFilesTest, OutLogWritesTheLinesOfAllThreads) {
  OutLog::Log("too early");
  replaceFile(folder / "outLog.txt", "the run before");
  const auto object = makeOutLog();
  frames();
  std::thread([] { Log::warning("odd"); }).join();
  OutLog::Log({1, "a"});
  frames();
  const std::string time = "2026-03-14 08:00:00.100 ";
  EXPECT_EQ(outLog(), "\xEF\xBB\xBF" + time + "log file inited.\n" + time + "odd\n" + time + "1,a\n");
  EXPECT_TRUE(log.take("odd"));

  makeOutLog();
  frames();
  EXPECT_TRUE(log.take("OutLog instance duplicated on Log"));
  destroy(object);
  frames();
  const std::string before = outLog();
  OutLog::Log("too late");
  frames();
  EXPECT_EQ(outLog(), before);
}

TEST_F(LogFilesTest, OutLogSkipsLowerLogLevels) {
  makeOutLog(R"(, "m_logLevel": "Assert", "m_attachTime": false, "m_logImmediately": true)");
  frames();
  Log::warning("a warning");
  Log::write(LogKind::Exception, "an exception");
  std::thread([] { Log::write(LogKind::Assert, "an assert", "its origin"); }).join();
  EXPECT_THAT(outLog(), testing::MatchesRegex("\xEF\xBB\xBF"
                                              "an assert\nits origin\n"
                                              "    .*TestBody\\(\\)::.* \\(at (log_test.cpp)?:[0-9]+\\)\n    (.|\n)+"));
  log.clear();
}

TEST_F(LogFilesTest, ScreenShowsTheLastThirtyLines) {
  makeOutLog(R"(, "m_logOnScreen": true)");
  frames();
  std::string text = "1";
  for (int i = 2; i <= 28; ++i) text += fmt::format("\n{}", i);
  OutLog::Show(text);
  Log::error("a\nb\nc\nd\ne");
  log.clear();
  const auto lines = OutLog::screenLines();
  ASSERT_EQ(lines.size(), 30u);
  EXPECT_EQ(lines[0], "5");
  EXPECT_THAT(std::vector(lines.begin() + 23, lines.end()), ElementsAre("28", "", "a", "b", "c", "d", "e"));
  OutLog::ClearScreen();
  OutLog::LogWithStackTrace("Here");
  ASSERT_GT(OutLog::screenLines().size(), 2u);
  EXPECT_EQ(OutLog::screenLines()[0], "Here");
  EXPECT_THAT(OutLog::screenLines()[1], testing::MatchesRegex("    .*TestBody\\(\\) \\(at (log_test.cpp)?:[0-9]+\\)"));
}

TEST_F(LogFilesTest, ScreenShowsErrorsUntilTheyAreCleared) {
  makeCanvas();
  const auto object = makeOutLog(R"(, "m_logOnScreen": true, "m_enableDebugBtn": true)");
  frames();
  Log::error("the gate is <b>stuck");
  EXPECT_TRUE(log.take("stuck"));
  frames();
  const auto lines = [] { return findObject("OutLogScreen")->child("Lines")->component<Text>()->text; };
  EXPECT_EQ(lines(), "the gate is <b>stuck");
  Finger().click("OutLogScreen/Clear");
  frames();
  EXPECT_EQ(lines(), "");
  destroy(object);
  frames(2);
  EXPECT_FALSE(findObject("OutLogScreen"));
}

}  // namespace Ostra
