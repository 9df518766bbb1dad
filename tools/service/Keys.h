#pragma once

#include <string_view>

#include "values/Json.h"

namespace Ostra {

// The key of a member of a JSON object. Use these constants instead of texts: a misspelt text would read nothing, or
// create a new member, but a misspelt constant doesn't compile.
struct JsonKey {
  // Call it only for constants, and for names that come from data, such as tables and requests.
  constexpr explicit JsonKey(std::string_view name) : name(name) {}
  operator boost::json::string_view() const { return {name.data(), name.size()}; }

  std::string_view name;
};

// The keys of the records in a city, such as buildings and heroes, and of requests and messages. The keys of the city
// itself are in StoredCity.h. Times are in ms since 1970; 0: none.
namespace key {

// --- Many records have these members. CityJson.h has functions that read them, such as nameOf().
constexpr JsonKey kId{"instanceId"};
// Buildings, decorations, tasks, buffs, activities and points have kCodename. Heroes, soldiers and most other records
// have kCodeName.
constexpr JsonKey kCodename{"codename"}, kCodeName{"codeName"};
constexpr JsonKey kLevel{"level"}, kNum{"num"}, kType{"type"}, kValue{"value"};
// The level of a building, a soldier or a tactic before an update of the tables removed its row: see RemovedRows.h.
constexpr JsonKey kReachedLevel{"reachedLevel"};
constexpr JsonKey kStartTime{"startTime"}, kEndTime{"endTime"};
constexpr JsonKey kEntryId{"id"};  // of reports, prizes, specialities and activities, which have no kId

// --- Buildings and decorations.
constexpr JsonKey kPosition{"pos"}, kX{"x"}, kY{"y"};
constexpr JsonKey kTasks{"taskList"};           // constructions, production, and jobs of the workshop
constexpr JsonKey kBuffs{"buffs"};              // speed-ups
constexpr JsonKey kHarvest{"tmpStorageValue"};  // resources that the building already held when its production began
constexpr JsonKey kAttributes{"att"};           // see attribute()
constexpr JsonKey kHeroes{"heros"};             // all heroes of the player, in the tavern; or the heroes in a battle
constexpr JsonKey kArtefact{"shenqiId"};
constexpr JsonKey kDraftEnd{"endDraftTime"};
constexpr JsonKey kTactics{"techLabLevels"};          // the tactics that the player has studied
constexpr JsonKey kStudiedTactic{"levelUpCodeName"};  // the tactic that is being studied; empty: none
constexpr JsonKey kStudyEnd{"lasttime"};

// --- Tasks and buffs of buildings.
constexpr JsonKey kTaskType{"taskType"};
constexpr JsonKey kTargetLevel{"targetLevel"};  // the building's level after the construction
constexpr JsonKey kFinishTime{"finishTime"};    // end of a job
constexpr JsonKey kIsShortened{"buffUsed"};     // whether a speed-up has shortened the job
constexpr JsonKey kBuffId{"buffId"}, kScope{"scope"};

// --- Heroes, soldiers and equipment.
constexpr JsonKey kStars{"advanceCount"}, kBreakthroughs{"tupoCount"}, kAwakenings{"awakenCount"};
constexpr JsonKey kFosterStair{"fosterStair"}, kFosterSlots{"fosterSlot"};
constexpr JsonKey kMasteries{"masteryMap"}, kMasteryExp{"masteryExp"};
constexpr JsonKey kPotential{"potentialMap"}, kPotentialDraws{"refreshPotentialCount"};
constexpr JsonKey kDrawnPotential{"drawnPotential"};  // drawn points, until the player accepts or declines them
constexpr JsonKey kSoldierSlots{"supportUnitIds"}, kGearSlots{"equipmentIds"};  // ids; 0: the slot is free
constexpr JsonKey kIsAttacker{"attackStatus"}, kIsDefender{"defense1Status"}, kIsInArena{"arenaStatus"};
constexpr JsonKey kIsLocked{"isLock"}, kLegionGrade{"legionGrade"};
constexpr JsonKey kSpecialities{"speciality"}, kStatus{"status"};

// --- The player's armour.
constexpr JsonKey kPlaces{"places"}, kPieces{"pieces"};  // the slots, and all armour that the player owns
constexpr JsonKey kPiece{"piece"};                       // id of the armour in a slot; 0: none
constexpr JsonKey kArmourStars{"stars"};

// --- Lineups.
constexpr JsonKey kLineupHeroes{"lineupHeros"}, kHeroId{"heroId"}, kAttackIndex{"attackIndex"};
constexpr JsonKey kUsedTactics{"spells"};

// --- Results of battles.
// Stars: the most that the player has won, or those by which raids are counted. Times: today's attempts.
constexpr JsonKey kWonStars{"star"}, kTimes{"times"};
constexpr JsonKey kLevelId{"pveLevelId"}, kBattleTime{"battleTime"};
constexpr JsonKey kPassedStages{"passStage"}, kRewardedStages{"rewarded"};  // of the town hall's military affairs
constexpr JsonKey kUuid{"uuid"}, kEvent{"event"};                           // of today's found levels
constexpr JsonKey kSeason{"season"}, kPoints{"points"}, kStreak{"streak"}, kOpponent{"opponent"};  // of the drill
constexpr JsonKey kBoughtTries{"buyCount"}, kTriesInDrill{"attackTimes"};

// --- The player.
constexpr JsonKey kHead{"head"}, kTitle{"title"}, kClanName{"name"};
constexpr JsonKey kRank{"featLevel"}, kRankRewards{"feat"};  // the official rank, and the chosen reward of each rank
constexpr JsonKey kTalents{"featTalent"}, kLawsToday{"lawDailyTimes"}, kPrivilege{"privilege"};
constexpr JsonKey kFirstAnswer{"answer1Req"},
    kSecondAnswer{"answer2Req"};  // rewards for answering the people's question
constexpr JsonKey kVipLevel{"vipLevel"}, kVipExp{"vipExp"}, kPaidMoney{"charge"};
constexpr JsonKey kGoods{"goods"};
constexpr JsonKey kCurrentPoints{"curPoint"}, kMaximumPoints{"maxPoint"}, kLastRefill{"lastRecoverMs"};
constexpr JsonKey kAllRecruits{"allTimes"}, kRecruitsToday{"dailyTimes"};

// --- Counters and values of the player that have a name.
constexpr JsonKey kHonour{"Honor"}, kBestArenaRank{"ArenaRank"}, kHallLevel{"ResetTownHallLevel"};
constexpr JsonKey kRaidsToday{"DailyPvpTimes"}, kDuelsToday{"DailyBattleCityPvpTimes"};
constexpr JsonKey kNewestThing{"Max_Instance_ID"};  // the highest id that a building or decoration has had
constexpr JsonKey kLoginTime{"LoginTime"}, kCreateTime{"CreateTime"};
constexpr JsonKey kTutorialStep{"NowGuide"}, kUsedLayout{"NowBuildingLineUpKey"};

// --- The board of bounty tasks.
constexpr JsonKey kBountyTasks{"randomTasks"}, kTaskId{"tempId"}, kAction{"action"};
constexpr JsonKey kState{"state"};  // of a task, such as BountyAccepted, or of a prize
constexpr JsonKey kRenewals{"renewals"}, kTasksToday{"randomFinishNum"};
constexpr JsonKey kWeek{"lastRefreshActiveTimes"}, kPointsOfWeek{"randomTaskActiveNum"}, kPrizes{"randomActives"};

// --- Activities.
constexpr JsonKey kBeginTime{"beginTime"};
constexpr JsonKey kDisplayBeginTime{"displayBeginTime"}, kDisplayEndTime{"displayEndTime"};
constexpr JsonKey kRewards{"rewards"};  // the goals with a collected reward

// --- The record of all raids, and reports of raids on the city.
constexpr JsonKey kFights{"fightCount"}, kAttacks{"attackCount"}, kDefences{"defenseCount"};
constexpr JsonKey kAttacksByStars{"attacks"}, kDefencesByStars{"defenses"}, kCount{"count"};
constexpr JsonKey kVictoriesInARow{"tmpWinCount"}, kMostVictoriesInARow{"maxWinCount"};
constexpr JsonKey kDestroyedBuildings{"destroyBuildCount"}, kKilledHeroes{"killHero"}, kKilledSoldiers{"killEnemy"};
constexpr JsonKey kAllGold{"goldGainsTotal"}, kAllFood{"oilGainsTotal"};
constexpr JsonKey kMostGold{"maxGoldGains"}, kMostFood{"maxOilGains"};
constexpr JsonKey kAttackerId{"attackerId"}, kRevenge{"revenge"};

// --- Data that the service makes for the client: heroes, buildings and sides of a battle, and the city after a login.
constexpr JsonKey kAdvance{"advance"}, kCombatPower{"might"}, kIndex{"index"};
constexpr JsonKey kLedSoldiers{"supportUnits"}, kWornGear{"equipments"};
constexpr JsonKey kBattleCodename{"c"}, kBattleLevel{"l"}, kLoot{"sg"};
constexpr JsonKey kOpponentsCity{"oppCity"}, kOwnSide{"selfArena"}, kWinTimes{"winTimes"};
constexpr JsonKey kAttackersHonour{"honor"}, kAttackersClan{"clanName"}, kActivityTitle{"activityTitle"};
constexpr JsonKey kCity{"city"}, kReviewersLineup{"majiaLineup"};

// --- Rows of rankings, and messages that are stored until the player returns.
constexpr JsonKey kPlaceInRanking{"rank"}, kPlaceOnLadder{"ranking"}, kScore{"score"}, kUserId{"userId"};
constexpr JsonKey kArenaHeroes{"arena"};
constexpr JsonKey kMessageType{"messageType"}, kError{"error"}, kData{"data"};
constexpr JsonKey kLostGold{"gold"}, kLostFood{"oil"}, kReport{"raid"};

// --- Requests: see RequestParser.h. A game message has kMessage, a web request has kPath.
constexpr JsonKey kMessage{"message"}, kPath{"path"}, kMethod{"method"}, kBody{"body"}, kHeaders{"headers"};
constexpr JsonKey kUser{"user"}, kServer{"server"}, kBuilding{"building"}, kTime{"time"};
// Only the service sets these: a text with a password, the hash of the password, and whether there were too many
// guesses.
constexpr JsonKey kProven{"proven"}, kProof{"proof"}, kTooManyGuesses{"tooManyGuesses"};

// --- Values that the rows of answers can use, and the key of rows with constants: see README.md.
constexpr JsonKey kAccounts{"accounts"}, kPasswords{"passwords"}, kLast{"last"}, kAlways{"always"};
constexpr JsonKey kWeb{"web"}, kHost{"host"}, kGamePort{"game_port"}, kFiles{"files"};

}  // namespace key
}  // namespace Ostra
