#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "world/Files.h"

namespace Ostra {

struct ReadmeExample {
  std::string language, text;
};
inline std::vector<ReadmeExample> examplesOf(const char* readme) {
  const std::string book = readFile(readme).value();
  std::vector<ReadmeExample> examples;
  for (size_t begin = 0; (begin = book.find("\n```", begin)) != std::string::npos;) {
    const size_t language = begin + 4, first = book.find('\n', language) + 1, end = book.find("```", first);
    examples.push_back({book.substr(language, first - 1 - language), book.substr(first, end - first)});
    begin = end + 3;
  }
  return examples;
}

// Checks that one of the files contains the example character for character. So a README can't
// show code that is out of date.
inline void expectShown(const ReadmeExample& example, std::initializer_list<const char*> files) {
  std::string shown;
  for (const char* const file : files) shown += readFile(file).value();
  EXPECT_NE(shown.find(example.text), std::string::npos) << example.text;
}

}  // namespace Ostra
