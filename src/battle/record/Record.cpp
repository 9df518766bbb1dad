#include "record/Record.h"

#include <algorithm>
#include <charconv>

#include "values/Error.h"

namespace Ostra {

std::string_view RecordFieldReader::next() {
  const size_t end = text_.find(',');
  if (end == std::string_view::npos) throw Error("The record ends too early, at \"{}\"", text_.substr(0, 40));
  const std::string_view field = text_.substr(0, end);
  text_.remove_prefix(end + 1);
  --left_;
  return field;
}

int64_t RecordFieldReader::whole() {
  const std::string_view field = next();
  int64_t value = 0;
  const auto [end, error] = std::from_chars(field.data(), field.data() + field.size(), value);
  if (error != std::errc() || end != field.data() + field.size() || field.empty())
    throw Error("The record has \"{}\" instead of a number", field.substr(0, 40));
  return value;
}

int32_t RecordFieldReader::count() {
  const int64_t wanted = whole();
  if (wanted < 0 || wanted > left_) throw Error("The record has an invalid number of entries: {}", wanted);
  return static_cast<int32_t>(wanted);
}

void Record::ToJson(std::string& text) const { text += fmt::format("{},{},{},", recordId, int32_t(action), frame); }

namespace {

template <class T>
std::shared_ptr<Record> make() {
  return std::make_shared<T>();
}

// Creates an empty record for this action. Actions without fields of their own use the base class.
std::shared_ptr<Record> recordOf(RecordAction action) {
  static constexpr std::pair<RecordAction, std::shared_ptr<Record> (*)()> kKinds[] = {
      {RecordAction::FindTarget, &make<FindTargetRecord>},
      {RecordAction::Attack, &make<AttackRecord>},
      {RecordAction::Skill, &make<SkillRecord>},
      {RecordAction::DoDamage, &make<DoDamageRecord>},
      {RecordAction::MoveTo, &make<MoveToRecord>},
      {RecordAction::Birth, &make<BirthRecord>},
      {RecordAction::MoverOver, &make<MoverOverRecord>},
      {RecordAction::Jump, &make<JumpRecord>},
      {RecordAction::SkillEnter, &make<AutoRecord>},
      {RecordAction::DoEffectDamage, &make<DoEffectDamageRecord>},
      {RecordAction::HitBack, &make<HitBackRecord>},
      {RecordAction::PaoTaRotate, &make<PaoTaRotateRecord>},
      {RecordAction::Random, &make<RandomRecord>},
  };
  const auto* const kind = std::ranges::find(kKinds, action, [](const auto& each) { return each.first; });
  return kind == std::end(kKinds) ? make<Record>() : kind->second();
}

}  // namespace

std::shared_ptr<Record> Record::read(RecordFieldReader& from) {
  const int64_t id = from.whole();
  const auto action = static_cast<RecordAction>(from.whole());
  const auto frame = static_cast<int32_t>(from.whole());
  std::shared_ptr<Record> record = recordOf(action);
  record->recordId = id;
  record->action = action;
  record->frame = frame;
  record->Read(from);
  return record;
}

void RandomRecord::ToJson(std::string& text) const {
  Record::ToJson(text);
  text += fmt::format("{},", randomList.size());
  // Own numbers are whole thousandths. The small addition compensates for their rounding errors.
  constexpr double kError = 1e-4;
  for (const double value : randomList) text += fmt::format("{},", static_cast<int32_t>(value * 1000 + kError));
}

void RandomRecord::Read(RecordFieldReader& from) {
  const int32_t count = from.count();
  for (int32_t i = 0; i < count; ++i) {
    const int64_t thousandths = from.whole();
    if (thousandths < 0 || thousandths > 999) throw Error("The record has an invalid random number: {}", thousandths);
    randomList.push_back(static_cast<double>(static_cast<float>(thousandths) / 1000));
  }
}

}  // namespace Ostra
