// The examples of src/base/tables/README.md.

#include "ReadmeExamples.h"
#include "WorldTest.h"
#include "tables/ContentTables.h"
#include "tables/LanguageManager.h"
#include "tables/heroTableItem.h"

namespace Ostra {
namespace {

std::string nameOfHero(std::string_view id) {
  const heroTableItem* hero = ExcelData::GetheroTableItem(id);  // if there is none: reports that and returns null
  return hero ? LanguageManager::GetLanguageText(hero->NameTextID) : "";
}

std::vector<const heroTableItem*> heroesOfQuality(int32_t quality) {
  std::vector<const heroTableItem*> found;
  for (const heroTableItem& hero : ExcelData::GetheroDic())  // in the order of the file
    if (hero.Quality == quality) found.push_back(&hero);
  return found;
}

heroTableItem strongerHero(const heroTableItem& hero) {
  heroTableItem copy = hero;  // a row can't be changed, but a copy can
  copy.MaxHP *= 2;
  return copy;
}

class TablesReadme : public WorldTest {};

TEST_F(TablesReadme, ExamplesFindAndCopyRows) {
  for (const ReadmeExample& example : examplesOf("src/base/tables/README.md"))
    expectShown(example, {"tests/base/tables/examples_test.cpp"});

  LanguageManager::SetLanguageType(LanguageType::CN);
  loadTable("Language", "ListID CN\nname 云雀");
  loadTable("hero", "ListID NameTextID Quality MaxHP\na name 5 100\nb name 4 100\nc name 5 100");
  EXPECT_EQ(nameOfHero("a"), "云雀");
  EXPECT_EQ(nameOfHero("nobody"), "");
  EXPECT_TRUE(log.take("hero表未找到ListID:nobody"));
  const std::vector<const heroTableItem*> best = heroesOfQuality(5);
  ASSERT_EQ(best.size(), 2u);
  EXPECT_EQ(best[1]->ListID, "c");
  EXPECT_EQ(strongerHero(*best[1]).MaxHP, 200);
  EXPECT_EQ(best[1]->MaxHP, 100);
}

}  // namespace
}  // namespace Ostra
