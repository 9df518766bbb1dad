#pragma once

#include <map>

#include "../../../tools/pack/ModuleText.h"
#include "../../../tools/pack/ScriptSigner.h"
#include "../PlayerTest.h"
#include "core/GameConfigManager.h"
#include "resources/Archive.h"

namespace Ostra {

// A client that gets an update: the script module of a later release, with screens that the installed client doesn't
// know.
class ModuleUpdateTest : public PlayerTest {
protected:
  // Lets the service offer an update with the present script module and new screens. `scripts` is appended to the
  // module, which is then signed. `templates` contains the templates of the new screens by their ids.
  void offer(const std::string& scripts, const std::map<std::string, std::string>& templates) {
    std::string module = moduleText("content/module") + scripts;
    const std::string screens = "local Screens = {\n";
    size_t at = module.find(screens) + screens.size();
    std::map<std::string, std::string> files;
    for (const auto& [id, text] : templates) {
      module.insert(at, fmt::format("  {} = {{LayerType = Layer.PopLayer, StyleType = Style.Dialog}},\n", id));
      std::string file = id;
      std::ranges::transform(file, file.begin(), [](unsigned char letter) { return std::tolower(letter); });
      files["gameassets/gameui/" + file] = Archive::write({{id + ".template.json", text}});
    }
    files["gameassets/hotscript/hotscriptdll"] =
        Archive::write({{"HotScriptDLL.bytes", module}, {"signature", signer_.sign("HotScriptDLL", module)}});
    offerUpdate(99, files);
  }

  // Starts the client, installs the update and enters the game.
  void update() {
    start();
    // The update is signed with the key of this test. The client replaces `ScriptKey` whenever it starts, so the test
    // sets its own key again in each frame.
    const auto withKey = [this](const std::function<bool()>& isSo) {
      return [this, isSo] {
        GameConfigManager::Instance().ScriptKey = signer_.publicKey();
        return isSo();
      };
    };
    waitUntil(withKey([this] { return sees("Dialog_MessageUI"); }), "the offer of the update");
    tap("Button_OK");
    waitUntil(withKey([this] { return isInReach("Panel_Login/Input_Name"); }), "the login");
    EXPECT_EQ(goOn(), kInTheGame);
  }

private:
  ScriptSigner signer_;
};

}  // namespace Ostra
