#include "module/ModuleTest.h"
#include "Finger.h"
#include "login/LoginHelper.h"

namespace Ostra {

TEST_F(ContentModuleTest, WhoIsLockedOutReadsForHowLong) {
  manager().Alert("", "您的城市正在遭受攻击。", {}, "", false, true);
  LoginHelper::Instance().CoolDown(61'500);
  frames(10);
  EXPECT_EQ(textOf("Dialog_MessageUI", "View/Text_Context"), "您的城市正在遭受攻击。\n1:0后可以登录");
  Finger().click("Dialog_MessageUI/Box/Buttons/Button_OK");
  frames(10);
  EXPECT_TRUE(LoginHelper::Instance().OnBeAgainstCountDownStr.empty());
}

}  // namespace Ostra
