#include "../OfferTest.h"
#include "tables/ContentTables.h"
#include "world/Files.h"

namespace Ostra {
namespace {

// An update may add members to the city of a new player, and rows to the tables. The login must still work with cities
// that were stored before.
class OlderCity : public OfferTest {
protected:
  void logIn() {
    cities_.set(kPlayer, city_.as_object());
    const JsonArray replies = cities_.answer(kPlayer, {.message = "C2S_Return_Home", .time = wallTime});
    PlayerInfo& player = PlayerInfo::Instance();
    player.Login(ServerJsonPackage(writeJson(replies.back())));
    framesUntil([] { return PlayerInfo::Pd().IsLogin(); });
    EXPECT_THAT(log.faults(), testing::IsEmpty());
    log.clear();
    player.Logout();
  }
  // Logs in once without each member of `part`, an object in `city_`.
  void logInWithoutEachMember(Json& part, const std::string& path) {
    const JsonObject whole = part.as_object();
    for (const auto& [key, value] : whole) {
      const std::string member = fmt::format("{}/{}", path, std::string_view(key));
      // The service can't store a city without these members.
      if (member != "/instances" && member != "/propertyIntValue") {
        SCOPED_TRACE(member);
        part.as_object().erase(key);
        logIn();
        part.as_object()[key] = value;
      }
      if (value.is_object()) logInWithoutEachMember(part.as_object()[key], member);
    }
  }

  Json city_ = newCity_;
};

TEST_F(OlderCity, LacksAnyMemberOfANewCity) { logInWithoutEachMember(city_, ""); }

TEST_F(OlderCity, LacksTheCounterOfANewKindOfDraft) {
  const std::string rows = readFile("content/tables/Unit_draft.tsv").value();
  const size_t last = rows.rfind('\n', rows.size() - 2) + 1;
  loadTable("Unit_draft", rows + "99" + rows.substr(rows.find('\t', last)));
  logIn();
  EXPECT_EQ(PlayerInfo::Instance().GetRecruitUnitNum("99"), 0);
}

}  // namespace
}  // namespace Ostra
