#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "values/Json.h"

namespace Ostra::GameData {

// Which kinds of something the player has ever had, by their ListIDs, in the order in which they came.
class HaveMarkData {
public:
  void LoadMark(const Json& marks);  // an object: its values are the ids
  void AddMark(const std::string& listID);
  bool HaveMark(const std::string& listID) const;
  const std::string& GetMarkByIndex(int32_t index) const { return markList_.at(static_cast<size_t>(index)); }
  const std::vector<std::string>& GetAll() const { return markList_; }
  int32_t MarkCount() const { return static_cast<int32_t>(markList_.size()); }

private:
  std::vector<std::string> markList_;
};

}  // namespace Ostra::GameData
