#include "SiegeTest.h"
#include "fighters/States.h"
#include "ground/Footways.h"

namespace Ostra::GameBattle {
namespace {

// Looks on while others fight, and writes down whoever does what nobody would do.
class Watcher {
public:
  std::map<std::string, int> faults;  // how often
  std::string first;

  void look(const std::vector<Ref<GameLib::KvUnit::Unit>>& units) {
    ++step_;
    std::vector<Ref<Fighter>> all;
    for (const auto& unit : units)
      if (const Ref<Fighter> he = Fighter::of(unit)) all.push_back(he);
    for (const Ref<Fighter>& he : all)
      if (he && he->legs->isCanMove && !he->IsDie()) look(*he);
    if (step_ % 15 == 0) lookAtCrowds(all);
  }

private:
  struct Seen {
    vec2 place{0}, way{0};
    float angle = 0;
    int lastWalk = 0, lastStrike = 0, lastFree = 0, turnedBack = 0, turned = 0, lastAlone = 0;
    float turns = 0;
  };

  void fault(const Fighter& he, const std::string& what) {
    ++faults[what];
    if (first.empty())
      first =
          fmt::format("step {}: {} {} at {:.2f} {:.2f}, target {}", step_, he.object().name, what, he.legs->place().x,
              he.legs->place().y, he.targets->target() ? he.targets->target()->object().path() : "none");
  }

  static bool isInWall(vec2 place) {
    const GridInfo* const cell = GameSceneHelper::GameCoordinateToGridInfo(place);
    if (!cell || cell->gridType == PassGridType::NOTPASS || cell->gridType == PassGridType::HIGHWALL) return true;
    if (!cell->buildInfo || !cell->buildInfo->data) return false;
    const Footprint::Body body = Footprint::bodyOf(*cell->buildInfo);
    const vec2 inside = 2.0f * place - vec2(body.corner), size = body.size;
    return inside.x > 0.1f && inside.y > 0.1f && inside.x < size.x - 0.1f && inside.y < size.y - 0.1f;
  }

  void look(Fighter& he) {
    Seen& seen = seen_.try_emplace(he.id(), Seen{.place = he.legs->place(), .lastFree = step_}).first->second;
    const vec2 place = he.legs->place(), way = place - seen.place;
    const float length = glm::length(way), angle = he.transform().localAngles().y;
    if (he.legs->isHitBack || he.states->IsFreeze() || he.arms->IsCasting()) {
      seen.lastFree = step_;
    } else {
      if (isInWall(place)) fault(he, "stands in a wall");
      if (length > he.GetSrcProperty_float("MoveSpeed") / 100 / 30 * 1.6f && step_ - seen.lastFree > 40)
        fault(he, "leaps");
      if (length > 0.001f && !he.legs->isMove && he.arms->IsAttacking()) fault(he, "slides");
    }
    if (seen.lastFree == step_) {
      seen.turnedBack = 0;
    } else if (length > 0.001f) {
      seen.lastWalk = step_;
      if (glm::dot(way, seen.way) < 0 && step_ - seen.turned < 20 && ++seen.turnedBack > 3) fault(he, "jitters");
      if (glm::dot(way, seen.way) < 0) seen.turned = step_;
      if (step_ - seen.turned > 40) seen.turnedBack = 0;
      seen.way = way;
      seen.turns = 0;
    } else if ((seen.turns = 0.97f * seen.turns + std::abs(std::remainder(angle - seen.angle, 360.0f))) > 400) {
      fault(he, "turns on the spot");
      seen.turns = 0;
    }
    if (he.arms->IsSkilling() || he.arms->attackTime > 0) seen.lastStrike = step_;
    const int rest = step_ - std::max({seen.lastWalk, seen.lastStrike, seen.lastFree});
    if (rest > 60 && rest % 30 == 0 && hasEnemyInReach(he)) fault(he, "is idle");
    if (rest > 90 && rest % 30 == 0 && he.groupType == BaseObject::Camp::Self && !he.targets->isHealer)
      fault(he, "loiters");
    seen.place = place;
    seen.angle = angle;
  }

  static bool hasEnemyInReach(const Fighter& he) {
    if (he.targets->isHealer) return false;
    for (const Ref<Fighter>& enemy : rosters().GetEnemys(he.groupType, true))
      if (enemy && !enemy->IsDie() && !enemy->states->isStealth && he.targets->IsInAttackRange(*enemy)) return true;
    return false;
  }

  void lookAtCrowds(const std::vector<Ref<Fighter>>& all) {
    for (size_t i = 0; i < all.size(); ++i)
      for (size_t j = i + 1; j < all.size(); ++j) {
        const Ref<Fighter>&a = all[i], &b = all[j];
        if (!a || !b || a->IsDie() || b->IsDie() || !a->legs->isCanMove || !b->legs->isCanMove) continue;
        const int rest = step_ - std::max({seen_[a->id()].lastWalk, seen_[b->id()].lastWalk, seen_[a->id()].lastFree,
                                     seen_[b->id()].lastFree});
        if (rest > 45 && glm::distance(a->legs->place(), b->legs->place()) < 0.6f * (a->BlockSize + b->BlockSize))
          fault(*a, "stands inside " + std::string("another"));
      }
  }

  int step_ = 0;
  std::map<uint64_t, Seen> seen_;
};

class CrowdTest : public SiegeTest {
protected:
  static std::vector<std::string> map(int32_t kind) {
    if (kind == 0) return std::vector<std::string>(30, std::string(30, '.'));
    if (kind == 1) {  // a wall with a gate
      std::vector<std::string> rows(32, std::string(32, '.'));
      rows[12] = rows[13] = std::string(14, '#') + "..." + std::string(15, '#');
      return rows;
    }
    std::istringstream text(readFile("content/maps/map_grid_01.txt").value());
    std::vector<std::string> rows;
    for (std::string row; std::getline(text, row);) rows.push_back(row);
    return rows;
  }
};

TEST_F(CrowdTest, NobodyDoesWhatNobodyWouldDo) {
  constexpr const char* kHeroes[] = {"Her_yunque", "Her_shizhu", "Her_liehuo", "Her_baizhi", "Her_zhuifeng",
      "Her_tiechui", "Her_hanshuang", "Her_xiaoman", "Her_moyan", "Her_feihu"};
  constexpr const char* kSoldiers[] = {"Uni_daodun1", "Uni_gongshou1", "Uni_qibing1", "Uni_changqiang1", "Uni_yiguan1",
      "Uni_chongche1", "Uni_shibing1", "Uni_kulou1"};
  constexpr const char* kBuildings[] = {BuildTID::OilWell, BuildTID::GoldMine, BuildTID::OilTank, "TID_BUILDING_JIANTA",
      "TID_BUILDING_PAOTA", "TID_BUILDING_HANBINGTA", "TID_BUILDING_TOWNHALL", "TID_BUILDING_LIANNU", "TID_BUILDING_BARRACK"};
  std::map<std::string, int> all;
  const char* const only = std::getenv("SEED") && *std::getenv("SEED") ? std::getenv("SEED") : nullptr;
  for (uint64_t seed = only ? std::stoul(only) : 1; seed <= (only ? std::stoul(only) : 100); ++seed) {
    Random random(seed);
    Recorder::Instance().InitRandomSeed(static_cast<int32_t>(seed));
    const auto rows = map(random.whole(0, 3));
    draw(rows);
    const auto side = static_cast<int32_t>(rows.size());
    std::vector<Ref<Fighter>> everybody;
    const auto any = [&](const auto& list) { return list[random.whole(0, static_cast<int32_t>(std::size(list)))]; };
    for (int32_t i = 0; i < 14; ++i) {
      const ivec2 cell(random.whole(14, side - 5), random.whole(1, side - 5));
      bool isFree = true;
      for (int32_t x = 0; x < 4; ++x)
        for (int32_t y = 0; y < 4; ++y) {
          const GridInfo& at = ground().GridArray(cell.x + x, cell.y + y);
          isFree &= !at.isBuild && at.gridType == PassGridType::CANPASS &&
                    at.gridHeight == ground().GridArray(cell.x, cell.y).gridHeight;
        }
      if (isFree) everybody.push_back(building(any(kBuildings), random.whole(1, 5), cell));
    }
    const auto place = [&](int32_t from, int32_t to) {
      while (true) {
        const vec2 at(random.whole(2 * from, 2 * to), random.whole(12, 2 * side - 12));
        if (Footways::current().isOpen(at)) return at * 0.5f;
      }
    };
    for (int32_t i = random.whole(1, 4); i-- > 0;) everybody.push_back(hero(any(kHeroes), Camp::Self, place(6, 10), any(kSoldiers)));
    for (int32_t i = random.whole(6, 16); i-- > 0;)
      everybody.push_back(soldier(any(kSoldiers), Camp::Self, place(6, 10)));
    for (int32_t i = random.whole(0, 8); i-- > 0;)
      everybody.push_back(soldier(any(kSoldiers), Camp::Enemy, place(15, side - 3)));
    if (random.whole(0, 2)) everybody.push_back(hero(any(kHeroes), Camp::Enemy, place(15, side - 3)));

    Watcher watcher;
    const int kSteps = 900;
    int i = 0;
    for (; i < kSteps && !rosters().AllEnemys.empty() && !rosters().Players.empty(); ++i) {
      steps(1);
      watcher.look(scene.SceneUnits());
      if (const char* const who = std::getenv("WHO"))
        for (const auto& unit : scene.SceneUnits())
          if (const Ref<Fighter> he = Fighter::of(unit); he && he->object().name == who)
            std::printf("%d %.2f %.2f a%.0f move %d atk %d cast %d hp %.0f -> %s %d\n", i, he->legs->place().x,
                he->legs->place().y, he->transform().localAngles().y, he->legs->isMove, he->arms->IsAttacking(),
                he->arms->IsCasting(), he->HP(), he->targets->aim() ? he->targets->aim()->object().path().c_str() : "-",
                he->targets->IsInAttackRange());
    }
    for (const auto& [what, count] : watcher.faults) all[what] += count;
    if (!watcher.first.empty()) std::printf("seed %lu %s\n", seed, watcher.first.c_str());
    if (only)
      std::printf("steps %d players %zu enemies %zu\n", i, rosters().Players.size(), rosters().AllEnemys.size());
    for (const auto& unit : std::vector(scene.SceneUnits())) {
      const Ref<Fighter> he = Fighter::of(unit);
      if (he) destroyNow(he->buildInfo ? Handle(he->buildInfo->object()) : Handle(he->object()));
      scene.RemoveUnit(unit);
    }
    for (Rosters::List* list : {&rosters().Players, &rosters().AllEnemys}) list->clear();
  }
  for (const auto& [what, count] : all) std::printf("%s: %d\n", what.c_str(), count);
}

}  // namespace
}  // namespace Ostra::GameBattle
