// The code that README.md and the pages of docs/ show.
#pragma once
#include <algorithm>
#include <fstream>
#include <iterator>
#include <string>
#include <vector>

inline std::string textOf(const std::string& path) {
  std::ifstream file(path);
  return {std::istreambuf_iterator<char>(file), {}};
}

inline std::vector<std::string> luaBlocksOf(const std::string& page) {
  std::ifstream lines(page);
  std::vector<std::string> blocks;
  std::string line;
  for (bool inside = false; std::getline(lines, line);) {
    if (line.starts_with("```")) {
      inside = line == "```lua";
      if (inside) blocks.emplace_back();
    } else if (inside) {
      blocks.back() += line + '\n';
    }
  }
  return blocks;
}

inline std::string asTestName(std::string name) {
  std::ranges::replace(name, '-', '_');
  return name;
}
