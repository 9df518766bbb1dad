#pragma once

#include <functional>
#include <vector>

#include "account/PlayerInfo.h"
#include "core/Stopwatch.h"
#include "objects/Routine.h"

namespace Ostra {

// Whose city it is: the player's own, with all that belongs to him; another's: then nothing that is the player's
// changes; or the one that is held, told anew.
enum class CityAnswer : int32_t { Home, Visit, Held };

// Reads what the server says of a player into all stores, a little each frame. A store that is read is replaced.
// Whatever is missing, or of another kind than expected, throws and says what it is.
class LoginAnswer {
public:
  LoginAnswer(const ServerJsonPackage& package, CityAnswer kind);

  Routine read();

private:
  using Building = PlayerInfo::Building;

  Routine rest();  // until the next frame, when this one's share is used up
  Routine readEach(const Json& list, std::function<void(const Json& entry)> readEntry);
  bool isHome() const { return kind_ == CityAnswer::Home || (kind_ == CityAnswer::Held && info_.IsMyCity()); }

  // LoginAnswer.cpp: the player
  void begin();
  void readProperties();
  Routine readPlayer();
  void readFeats(const Json& more);
  void readLocalData();
  Routine readEquipment();
  void readItems();
  Routine readSoldiers();
  void readLineups();
  Routine readFragments();
  void readSoldierPractice();
  void readBuffs();
  void readMarks();
  void readLayouts();
  Routine readModule();
  void readGuides();

  // LoginAnswer_City.cpp: what stands in the city, and runs there
  const Json* instance(std::string_view codename) const;  // the first of that name
  Routine readHeroes();
  void readWorkshop();
  void readRecruiting();
  void readDraft();
  Routine readBuildings();
  Building readBuilding(const Json& instance);
  void readTactics();

  const ServerJsonPackage package_;  // it holds the texts that the others refer to
  const CityAnswer kind_;
  const Json& data_;
  const Json& city_;
  PlayerInfo& info_ = PlayerInfo::Instance();
  StopwatchItem budget_{StopwatchUseType::HalfTheFrame, false};
};

}  // namespace Ostra
