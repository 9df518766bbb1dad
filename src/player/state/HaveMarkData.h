#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "values/Json.h"

namespace Ostra::GameData {

// The kinds of heroes, soldiers or equipment that the player has ever had. Heroes and equipment are stored by ListID,
// soldiers by the ClientName of their row.
class HaveMarkData {
public:
  void LoadMark(const Json& marks);  // the values of the JSON object `marks` are ids of things that the player has had
  void AddMark(const std::string& listID);
  bool HaveMark(const std::string& listID) const;
  const std::string& GetMarkByIndex(int32_t index) const { return markList_.at(static_cast<size_t>(index)); }
  const std::vector<std::string>& GetAll() const { return markList_; }
  int32_t MarkCount() const { return static_cast<int32_t>(markList_.size()); }

private:
  std::vector<std::string> markList_;
};

}  // namespace Ostra::GameData
