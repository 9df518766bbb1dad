#include "core/Reflection.h"

#include "WorldTest.h"

namespace Ostra {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

enum class Tool { Hammer = 2, Saw = 1, None = -1 };
const EnumTable<Tool> kTool = Members<Tool::Hammer, Tool::None, Tool::Saw>{};

struct Price {
  int gold;
};
const ReflectionAttributes<Price> kPrices = {{Tool::Saw, {30}}};

struct Worker {
  virtual ~Worker() = default;
  std::string name = "Ann";
  int wage = 3;
  virtual std::string Title() { return "worker"; }
};
const MemberTable<Worker> kWorker = Members<&Worker::name, &Worker::wage, &Worker::Title>{};

struct Smith : Worker {
  static inline const std::string kGuild = "smiths";
  std::string Title() override { return "smith"; }
};
const MemberTable<Smith, Worker> kSmith = Members<&Smith::kGuild>{};
struct Uses {
  Tool TargetEnumValue;
};
const ReflectionAttributes<Uses> kUses = {{typeOf<Smith>(), {Tool::Hammer}}};

struct Bill {
  int64_t wage = 0;
  std::string payer = "the city";
};
const MemberTable<Bill> kBill = Members<&Bill::wage, &Bill::payer>{};

class ReflectionTest : public WorldTest {};

TEST_F(ReflectionTest, EnumValuesAreSortedWithNegativeOnesLast) {
  EXPECT_THAT(EnumHelper::GetNames<Tool>(), ElementsAre("Saw", "Hammer", "None"));
  EXPECT_THAT(EnumHelper::GetEnumValuesNoContainsValue(Tool::Saw), ElementsAre(Tool::Hammer, Tool::None));
  EXPECT_EQ(EnumHelper::GetName(Tool{77}), "");
  EXPECT_EQ(EnumHelper::GetAttribute<Price>(Tool::Saw)->gold, 30);
  EXPECT_EQ(EnumHelper::GetAttribute<Price>(Tool::Hammer), nullptr);
}

TEST_F(ReflectionTest, EnumValuesAreParsedFromText) {
  EXPECT_EQ(EnumHelper::Parse<Tool>("hammer"), Tool::Hammer);
  EXPECT_EQ(EnumHelper::Parse<Tool>(" Saw , Hammer"), Tool{3});
  EXPECT_EQ(EnumHelper::GetEnumValues<Tool>("-1"), Tool::None);
  for (const char* wrong : {"hammer", "", "Saw,", "1x"})
    EXPECT_THROW(EnumHelper::GetEnumValues<Tool>(wrong), Error) << wrong;
}

TEST_F(ReflectionTest, FlagHelpersTreatValuesAsBitSets) {
  using Flags = EnumFlagsHelper;
  EXPECT_THAT(Flags::GetFlags(5), ElementsAre(1, 4));
  EXPECT_THAT(Flags::GetFlags(0), IsEmpty());
  EXPECT_TRUE(Flags::HasFlag(6, 2) && !Flags::HasFlag(6, 3) && Flags::HasFlag(6, 0));
  EXPECT_EQ(Flags::AddFlag(4, 1), 5);
  EXPECT_EQ(Flags::RemoveFlag(7, 2), 5);
  EXPECT_THROW(Flags::AddFlag(Tool::None, Tool::Saw), Error);
}

TEST_F(ReflectionTest, ClassesAreFoundCreatedAndReadByName) {
  const Type& smith = *TypeHelper::GetClassTypeByFullName("Smith");
  EXPECT_THAT(AssemblyHelper::GetTypesByBaseClassType(typeOf<Worker>()), ElementsAre(&smith));
  EXPECT_EQ(AssemblyHelper::CreateInstanceByFullName<Worker>("Smith")->Title(), "smith");
  EXPECT_EQ(AssemblyHelper::CreateInstanceByFullName<Worker>("Bill"), nullptr);
  EXPECT_EQ(AssemblyHelper::CreateInstanceByFullName<Worker>("Baker"), nullptr);
  EXPECT_EQ(ClassTargetEnumValueHelper::GetTargetEnumClassType<Uses>().at(Tool::Hammer), &smith);

  Smith one;
  EXPECT_EQ(AssemblyHelper::ReflectProperty(smith, &one, "Title").as<std::string>(), "smith");
  EXPECT_FALSE(AssemblyHelper::ReflectProperty(smith, &one, "Age"));
  EXPECT_THAT(AssemblyHelper::ToArray(AssemblyHelper::GetClassFieldValues(smith, &one)),
      ElementsAre("Ann", std::nullopt, "smiths"));

  Bill bill;
  AssemblyHelper::CopyToValue(smith, &one, typeOf<Bill>(), &bill);
  EXPECT_EQ(bill.wage, 3);
  EXPECT_EQ(bill.payer, "the city");
}

}  // namespace
}  // namespace Ostra
