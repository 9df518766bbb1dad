#include "WorldTest.h"
#include "match/BattleState.h"
#include "record/Recorder.h"

namespace Ostra {
namespace {

class RecordTest : public WorldTest {
protected:
  static constexpr int64_t kHero = 1711;

  RecordTest() {
    battleState().isRecorded = true;
    Recorder::Instance().isOnField = [](int64_t id) { return id == kHero; };
  }
  static std::string textOf(const std::shared_ptr<Record>& record) {
    std::string text;
    record->ToJson(text);
    return text;
  }
  static std::vector<double> draw(int count) {
    std::vector<double> drawn;
    for (int i = 0; i < count; ++i) drawn.push_back(recorder().GetRandomValue(kHero, ""));
    return drawn;
  }
  static Recorder& recorder() { return Recorder::Instance(); }
};

TEST_F(RecordTest, EachKindOfRecordIsReadAsItWasWritten) {
  battleState().Frame = 88;
  const vec3 place(3.25f, 0.5f, -7.5f);
  const std::pair<std::shared_ptr<Record>, const char*> records[] = {
      {RecordFactory::CreateDoDamageRecord(1530, 2411, place, false, 12500), "1530,4,88,2411,3250,-7500,12500,0,"},
      {RecordFactory::CreateFindTargetRecord(6012954214403100711, -1, true), "6012954214403100711,0,88,-1,1,"},
      {RecordFactory::CreateSkillRecord(1, 2147483648, place, {0, 0, 1}, 3),
          "1,3,88,2147483648,3250,500,-7500,0,0,1000,3,"},
      {RecordFactory::CreateBirthRecord(7, "Her_yunque", place), "7,6,88,Her_yunque,3250,-7500,"},
      {RecordFactory::CreateJumpRecord(7, place, {1, 2, 3}, 0, 3, 4, 0.4f), "7,15,88,4,3250,-7500,1000,3000,0,3,400,"},
      {RecordFactory::CreateHitBackRecord(7, place, {1, 2, 3}, true, 0.1f, 1.2349f, 0),
          "7,19,88,3250,-7500,1000,2000,3000,1,100,1234,0,"},
      {RecordFactory::CreateDoEffectDamageRecord(7, Recorder::TEST_SKILL, place, true, -40, 8, 2, 1),
          "7,18,88,9999999,3250,-7500,-40,1,8,2,1,"},
      {RecordFactory::CreateAutoRecord(7, RecordAction::SkillEnter, true), "7,17,88,1,"},
      {RecordFactory::CreateNormalRecord(7, RecordAction::SetTargetPos), "7,7,88,"},
  };
  std::string all;
  for (const auto& [record, text] : records) {
    EXPECT_EQ(textOf(record), text);
    all += text;
  }
  RecordFieldReader reader(all);
  for (const auto& [record, text] : records) EXPECT_EQ(textOf(Record::read(reader)), text);
  EXPECT_TRUE(reader.isAtEnd());
}

TEST_F(RecordTest, InvalidRecordIsRefused) {
  for (const std::string_view text : {"", "1,", "1,4,2,", "1,0,2,x,1,", "1,1000,0,2000000000,5,", "1,1000,0,-1,",
           "1,1000,0,1,1000,", "1,1000,0,1,-1,", "1,2,3"}) {
    RecordFieldReader reader(text);
    EXPECT_THROW(Record::read(reader), Error) << text;
  }
}

TEST_F(RecordTest, OnlyARaidIsRecorded) {
  for (const auto& [isRaid, isReplay] : {std::pair{false, false}, {false, true}, {true, true}}) {
    battleState().isRecorded = isRaid;
    battleState().isReplay = isReplay;
    EXPECT_FALSE(RecordFactory::CreateNormalRecord(1, RecordAction::Die)) << isRaid << isReplay;
  }
}

// If a shared random number were used only in the battle or only in the replay, all later numbers would differ.
TEST_F(RecordTest, ReplayUsesTheSameRandomNumbers) {
  recorder().InitRandomSeed(7);
  const auto first = draw(5);
  const std::string text = recorder().RandomRecordString();
  EXPECT_NE(first[0], first[1]);

  recorder().OnRecorderStart();
  EXPECT_EQ(draw(5), first);
  const auto next = draw(1);  // after the recorded numbers, the unit gets new random numbers

  recorder().Clear();
  RecordFieldReader reader(text);
  EXPECT_EQ(reader.whole(), kHero);
  recorder().castle.random[kHero] = std::dynamic_pointer_cast<RandomRecord>(Record::read(reader));
  recorder().InitRandomSeed(7);
  recorder().SetCurRandomList(false);
  EXPECT_EQ(draw(5), first);
  EXPECT_EQ(draw(1), next);
}

TEST_F(RecordTest, RoundedValueIsStoredExactly) {
  for (const float value : {0.251f, 0.019f, -1.2345f, 1234.567f, 0.0004f, 5.87f}) {
    const float kept = asRecorded(value);
    EXPECT_EQ(static_cast<float>(inThousandths(kept)) / 1000, kept) << value;
    EXPECT_NEAR(kept, value, 0.002) << value;
  }
}

TEST_F(RecordTest, EachRecordIsSentOnce) {
  const auto add = [](int32_t frame, int64_t recordId) {
    battleState().Frame = frame;
    recorder().Add(RecordFactory::CreateNormalRecord(recordId, RecordAction::Die));
  };
  add(4, 1), add(4, 2), add(6, 3);
  battleState().Frame = 7;
  EXPECT_EQ(recorder().RecordString(), "4,1,9,4,4,2,9,4,6,3,9,6,");
  EXPECT_EQ(recorder().RecordString(), "");
  add(6, 5);  // a late record, for a step that was already sent
  add(7, 6);
  battleState().Frame = 9;
  EXPECT_EQ(recorder().RecordString(), "6,5,9,6,7,6,9,7,");
  add(9, 8);
  EXPECT_EQ(recorder().RecordString(), "");  // nothing is sent yet, because this step can still get more records
  battleState().isBattleOver = true;
  EXPECT_EQ(recorder().RecordString(), "9,8,9,9,");
}

}  // namespace
}  // namespace Ostra
