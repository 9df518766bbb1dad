#pragma once

#include <functional>
#include <vector>

#include "account/PlayerInfo.h"
#include "core/Stopwatch.h"
#include "objects/Routine.h"

namespace Ostra {

// The kind of city that the server has sent. Home: the player's own city. Visit: the city of another player. Update:
// new data for the city that is already loaded.
enum class CityAnswer : int32_t { Home, Visit, Update };

// Reads the server's data about a player over several frames. If a required value is missing or a value has a wrong
// type, throws an error that names the value.
class LoginAnswerReader {
public:
  LoginAnswerReader(const ServerJsonPackage& package, CityAnswer kind);

  Routine read();

private:
  using Building = PlayerInfo::Building;

  Routine pauseIfNeeded();  // waits for the next frame if this frame's time budget is used up
  Routine readEach(const Json& list, std::function<void(const Json& entry)> readEntry);
  bool isHome() const { return kind_ == CityAnswer::Home || (kind_ == CityAnswer::Update && info_.IsMyCity()); }

  // These functions read the player's data. They are defined in LoginAnswerReader.cpp.
  void readEarlyValues();
  void readProperties();
  Routine readPlayer();
  void readFeats(const Json& userInfo);
  void readLocalData();
  Routine readEquipment();
  void readItems();
  Routine readSoldiers();
  void readLineups();
  Routine readFragments();
  void readSoldierPractice();
  void readBuffs();
  void readCollections();
  void readLayouts();
  Routine readModule();
  void readGuides();

  // These functions read the heroes, tactics, buildings and running tasks of the city. They are defined in
  // LoginAnswerReader_City.cpp.
  const Json* findBuilding(std::string_view codename) const;  // the first building with this code name; null: none
  Routine readHeroes();
  void readWorkshop();
  void readRecruiting();
  void readDraft();
  Routine readBuildings();
  Building readBuilding(const Json& instance);
  void readTactics();

  const ServerJsonPackage package_;  // owns the data that `data_` and `city_` refer to
  const CityAnswer kind_;
  const Json& data_;
  const Json& city_;
  PlayerInfo& info_ = PlayerInfo::Instance();
  StopwatchItem budget_{StopwatchUseType::HalfTheFrame, false};
};

}  // namespace Ostra
