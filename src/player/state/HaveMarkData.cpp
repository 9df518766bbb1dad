#include "state/HaveMarkData.h"

#include <algorithm>

namespace Ostra::GameData {

void HaveMarkData::LoadMark(const Json& marks) {
  markList_.clear();
  if (const JsonObject* const byKey = marks.if_object())
    for (const auto& mark : *byKey) markList_.push_back(jsonText(mark.value()));
  else if (!marks.is_null())
    throw Error("The list of things that the player has ever had must be a JSON object");
}

void HaveMarkData::AddMark(const std::string& listID) {
  if (!HaveMark(listID)) markList_.push_back(listID);
}

bool HaveMarkData::HaveMark(const std::string& listID) const {
  return std::ranges::find(markList_, listID) != markList_.end();
}

const MemberTable<HaveMarkData> kHaveMarkData = Members<&HaveMarkData::LoadMark, &HaveMarkData::AddMark,
    &HaveMarkData::HaveMark, &HaveMarkData::GetMarkByIndex, &HaveMarkData::GetAll, &HaveMarkData::MarkCount>{};

}  // namespace Ostra::GameData
