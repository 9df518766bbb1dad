#include "Packing.h"
#include "ai/AIManager.h"
#include "world/Files.h"

// Checks the behaviour trees by reading them as a battle does. They are packed unchanged.
void packScripts(Packing& packing) {
  const std::filesystem::path trees = "GameAssets/TxtData/BehaviorTrees.txt";
  const auto text = Ostra::readFile(packing.content / trees);
  if (!text)
    return packing.fault(fmt::format("{} is missing. Without it fighters do nothing.", trees.generic_string()));
  const auto listening = packing.listen(trees.generic_string());
  try {
    Ostra::GameBattle::AIManager::Instance().Read(trees.stem().string(), *text);
  } catch (const Ostra::Error& failure) {
    packing.fault(fmt::format("{}: {}", trees.generic_string(), failure.what()));
  }
}
