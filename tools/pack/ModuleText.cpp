#include "ModuleText.h"

#include <set>

#include "world/Files.h"

std::string moduleText(const std::filesystem::path& folder) {
  std::set<std::filesystem::path> files;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
    if (entry.path().extension() == ".lua") files.insert(entry.path());
  std::string text;
  for (const auto& file : files)
    text += "--@ " + file.lexically_relative(folder).replace_extension().generic_string() + "\n" +
            Ostra::readFile(file).value_or("") + "\n";
  return text;
}
