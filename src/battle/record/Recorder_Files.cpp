#include <algorithm>
#include <charconv>

#include "app/Platform.h"
#include "core/EventHelper.h"
#include "core/FileUtil.h"
#include "core/LzmaEncoder.h"
#include "core/Session.h"
#include "match/BattleState.h"
#include "record/LocalRecordModel.h"
#include "record/Recorder.h"
#include "reflection/Type.h"
#include "tables/Globals.h"

namespace Ostra {

using GenUtil::Util::FileUtil;

namespace {

std::string folder() {
  const std::filesystem::path place = service<Platform>().dataFolder / "Record" / std::to_string(session().userId());
  return place.string() + "/";
}

// --- The text of a battle. Writing and reading use the same list of fields.

// Calls `visit` for the fields of the results, in the order in which they are stored. Leaves out the achievements.
template <class Recorder, class Visit>
void eachResult(Recorder& all, const Visit& visit) {
  auto& gate = all.gateResult;
  auto& city = all.cityResult;
  visit(all.BattleState), visit(gate.OutBattleResult), visit(gate.isOutBattleWin), visit(city.CityBattleResult);
  visit(gate.OutBattleResultMenu), visit(gate.OutCityOverFrame), visit(city.CityOverFrame), visit(all.GateBreakType);
  visit(city.isCityBattleWin), visit(city.CityStars), visit(city.Honour), visit(city.IsHaveHonorBuff);
  visit(city.UserID), visit(city.PlunderGold), visit(city.PlunderFood), visit(gate.OutStars), visit(gate.OutHonour);
  visit(gate.OutKillHeroNumber), visit(gate.OutKillSoliderNumber), visit(city.BuildingDestoryPercent);
  visit(city.DestoryBuildNumber), visit(city.KillHeroNumber), visit(city.KillSoliderNumber);
}

std::string writeAll(const Recorder& all) {
  std::string text = fmt::format("{},", all.RandomSeed);
  for (const Recorder::PhaseRecords* const phase : {&all.castle, &all.gate}) {
    text += fmt::format("{},", phase->random.size());
    for (const auto& [id, stream] : phase->random) {
      text += fmt::format("{},", id);
      stream->ToJson(text);
    }
  }
  for (const Recorder::PhaseRecords* const phase : {&all.gate, &all.castle}) {
    text += fmt::format("{},", phase->records.size());
    for (const auto& [frame, records] : phase->records) {
      text += fmt::format("{},{},", frame, records.size());
      for (const std::shared_ptr<Record>& record : records) record->ToJson(text);
    }
  }
  eachResult(all, [&](const auto& value) {
    if constexpr (std::is_same_v<decltype(value), const bool&>)
      text += value ? "1," : "0,";
    else
      text += fmt::format("{},", value);
  });
  text += std::to_string(all.cityResult.PlunderArchievementList.size());
  for (const int32_t achievement : all.cityResult.PlunderArchievementList) text += fmt::format(",{}", achievement);
  return text;
}

std::shared_ptr<RandomRecord> readStream(RecordFieldReader& from) {
  auto stream = std::dynamic_pointer_cast<RandomRecord>(Record::read(from));
  if (!stream) throw Error("The record contains an action instead of random numbers");
  return stream;
}

int32_t currentVersion() { return Globals::number("BATTLE_REPLAY_DEF_VERSION"); }

// Reads the index of the stored battles: first the version of the format, then the id of each battle. Returns an empty
// list if the index is damaged or too old.
std::vector<int64_t> itemsIn(const std::string& index) {
  std::vector<int64_t> items;
  try {
    const std::string whole = index + ",";
    for (RecordFieldReader reader(whole); !index.empty() && !reader.isAtEnd();) items.push_back(reader.whole());
  } catch (const Error&) {
    items.clear();
  }
  if (!items.empty() && items.front() < currentVersion()) items.clear();
  return items;
}

std::string indexWith(const std::string& index, int64_t mark) {
  const size_t most = static_cast<size_t>(std::max(Globals::number("BATTLE_LOG_NUM"), 1));
  std::vector<int64_t> items = itemsIn(index);
  if (items.empty()) items = {currentVersion()};
  items.push_back(mark);
  if (items.size() - 1 > most) items.erase(items.begin() + 1);
  return fmt::format("{}", fmt::join(items, ","));
}

}  // namespace

// Leaves out a raid if the file with its description is missing or damaged. Doesn't check the file of the replay.
std::vector<LocalRecordModel> LocalRecordModel::all() {
  std::vector<LocalRecordModel> reports;
  const std::vector<int64_t> items = itemsIn(readFile(folder() + "record.json").value_or(""));
  for (size_t i = items.size(); i > 1; --i) {
    const std::string file = folder() + std::to_string(items[i - 1]) + ".json";
    EventHelper::Do([&] {
      ReadContext reading(file);
      LocalRecordModel report;
      TypeConverter<LocalRecordModel>::read(parseJson(readFile(file).value(), file), report, reading);
      reports.push_back(std::move(report));
    });
  }
  return reports;
}

std::string Recorder::MakeJson() {
  const Ostra::BattleState& battle = battleState();
  if (!battle.isRecorded && !battle.isReplay) return "";
  const int64_t mark = std::chrono::floor<std::chrono::milliseconds>(session().serverNow().time_since_epoch()).count();
  const std::string place = folder(), text = writeAll(*this);
  FileUtil::WriteFile(place + std::to_string(mark) + ".json",
      writeJson(TypeConverter<LocalRecordModel>::write(LocalRecordModel(mark))));
  FileUtil::WriteFile(place + std::to_string(mark) + "_ro.json", text);
  if (!matchJson.empty()) FileUtil::WriteFile(place + std::to_string(mark) + "_match.json", matchJson);
  const std::string index = readFile(place + "record.json").value_or("");
  FileUtil::WriteFile(place + "record.json", indexWith(index, mark));
  return text;
}

void Recorder::LoadLocal(const std::string& rootName) {
  Clear();
  const std::string place = folder() + rootName;
  const auto text = readFile(place + "_ro.json");
  if (!text) throw Error("The record {}_ro.json is missing", place);
  try {
    const std::string whole = *text + ",";
    RecordFieldReader reader(whole);
    readAll(reader);
    matchJson = readFile(place + "_match.json").value_or("");
  } catch (const Error& error) {
    Clear();
    throw Error("The record {}_ro.json can't be read: {}", place, error.what());
  }
}

void Recorder::readAll(RecordFieldReader& from) {
  RandomSeed = static_cast<int32_t>(from.whole());
  for (PhaseRecords* const phase : {&castle, &gate})
    for (int32_t left = from.count(); left > 0; --left) {
      const int64_t id = from.whole();
      phase->random[id] = readStream(from);
    }
  for (PhaseRecords* const phase : {&gate, &castle})
    for (int32_t left = from.count(); left > 0; --left) {
      PhaseRecords::Frame& frame = phase->records[from.whole()];
      for (int32_t records = from.count(); records > 0; --records) frame.push_back(Record::read(from));
    }
  eachResult(*this, [&](auto& value) {
    if constexpr (std::is_same_v<decltype(value), bool&>)
      value = from.next() == "1";
    else if constexpr (std::is_same_v<decltype(value), std::string&>)
      value = from.next();
    else
      value = static_cast<int32_t>(from.whole());
  });
  for (int32_t left = from.count(); left > 0; --left)
    cityResult.PlunderArchievementList.push_back(static_cast<int32_t>(from.whole()));
}

// --- The format of the service.

namespace {

// Returns the values of a line: "3,10," for "cityStars:3,cityHonor:10".
std::string valuesOf(std::string_view line) {
  std::string values;
  while (!line.empty()) {
    const std::string_view item = line.substr(0, line.find(','));
    line.remove_prefix(std::min(item.size() + 1, line.size()));
    values += item.substr(item.find(':') + 1);
    values += ',';
  }
  return values;
}

void readEnd(const std::string& line, GateFightResult& gate) {
  const std::string values = valuesOf(line);
  RecordFieldReader from(values);
  const auto next = [&] { return static_cast<int32_t>(from.whole()); };
  gate.OutBattleResult = next();
  gate.isOutBattleWin = next() == 1;
  for (int32_t* const value :
      {&gate.OutStars, &gate.OutHonour, &gate.OutCityOverFrame, &gate.OutKillHeroNumber, &gate.OutKillSoliderNumber})
    *value = next();
}

void readEnd(const std::string& line, CityFightResult& city) {
  const std::string values = valuesOf(line);
  RecordFieldReader from(values);
  const auto next = [&] { return static_cast<int32_t>(from.whole()); };
  for (int32_t* const value : {&city.CityBattleResult, &city.CityStars, &city.Honour, &city.CityOverFrame})
    *value = next();
  city.isCityBattleWin = next() == 1;
  for (int32_t* const value : {&city.PlunderGold, &city.PlunderFood, &city.BuildingDestoryPercent,
           &city.DestoryBuildNumber, &city.KillHeroNumber, &city.KillSoliderNumber})
    *value = next();
  const int32_t achievements = from.count();
  city.IsHaveHonorBuff = next();
  city.UserID = from.next();
  for (int32_t i = 0; i < achievements; ++i) city.PlunderArchievementList.push_back(next());
}

}  // namespace

void Recorder::LoadServer(const std::vector<std::string>& log, bool isOutCity) {
  try {
    readServer(log, isOutCity);
  } catch (const Error& error) {
    Clear();
    throw Error("The log of a battle can't be read: {}", error.what());
  }
}

void Recorder::readServer(const std::vector<std::string>& log, bool isOutCity) {
  if (log.empty()) return;
  if (isOutCity) {
    const std::string values = valuesOf(log.front());
    BattleState = static_cast<int32_t>(RecordFieldReader(values).whole());
  }
  const bool hasEnd = log.size() > 1 && log.back().find(':') != std::string::npos;
  if (hasEnd) {
    if (isOutCity)
      readEnd(log.back(), gateResult);
    else
      readEnd(log.back(), cityResult);
  }
  PhaseRecords& phase = isOutCity ? gate : castle;
  for (size_t i = 1; i + (hasEnd ? 1 : 0) < log.size(); ++i)
    for (RecordFieldReader from(log[i]); !from.isAtEnd();) {
      // For a list of random numbers: the id of the unit that uses the numbers. For all other records: the battle step.
      const int64_t key = from.whole();
      if (key == -1) continue;
      const std::shared_ptr<Record> record = Record::read(from);
      if (const auto stream = std::dynamic_pointer_cast<RandomRecord>(record)) {
        if (phase.random.contains(key)) throw Error("The unit {} has two lists of random numbers", key);
        phase.random[key] = stream;
        continue;
      }
      phase.records[record->frame].push_back(record);
      if (!isOutCity) cityResult.CityOverFrame = std::max(cityResult.CityOverFrame, record->frame);
    }
}

using GenUtil::Util::LzmaEncoder;
const MemberTable<Recorder> kRecorder = {
    Members<&Recorder::Instance, &Recorder::Clear, &Recorder::LoadServer, &Recorder::matchJson,
        &Recorder::GateEndString>{},
    {"CompressText", taking<std::string_view>(&LzmaEncoder::Encode)},  // compresses the text of a record
    {"Decompress", taking<std::string_view>(&LzmaEncoder::Decode)},    // none: the data is damaged
};

}  // namespace Ostra
