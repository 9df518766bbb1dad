#include <gmock/gmock.h>

#include "../../service/UntrustedClient.h"

namespace Ostra {
namespace {

// Without a folder of files, the service must not offer the files of its working directory.
TEST(WebRequests, OnlyFilesOfTheGivenFolderAreOffered) {
  const auto statusOf = [](const LocalService& service, const char* file) {
    return UntrustedClient(service.webPort()).get(file).status;
  };
  const LocalService without({.answers = "content/service"});
  EXPECT_EQ(statusOf(without, "/files/content/version.json"), 404);
  const LocalService with({.answers = "content/service", .files = "content"});
  EXPECT_EQ(statusOf(with, "/files/version.json"), 200);
  EXPECT_EQ(statusOf(with, "/files/../README.md"), 404);
}

// Opening a ranking updates the player's score, and this can be the request with which the player takes the first place.
TEST(WebRequests, NewFirstPlaceIsAnnouncedWhenARankingIsOpened) {
  LocalService service({.answers = "content/service"});
  service.player("ann");
  const auto account = service.remembered("accounts.ann");
  const auto id = account.at("id").to_number<int64_t>();
  const auto ask = [&](const char* call) {
    return UntrustedClient(service.webPort())
        .get(fmt::format("/server/1/jsonp/XqUserCenterDwr/{}?param0={}&param2={}", call, id * 10'000'000 + 1,
            jsonText(account.at("check"))));
  };
  ask("login");
  UntrustedClient player(service.gamePort());
  player.verify("");
  player.say("1", id, {"M1"});
  EXPECT_EQ(player.hear().at("error"), 1);
  service.player("ann", R"({"propertyIntValue": {"Honor": 6000}})");
  ask("getRankList");
  EXPECT_EQ(player.hear().at("data"), "ann夺得荣誉第一名！");
}

}  // namespace
}  // namespace Ostra
