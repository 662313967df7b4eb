// Turns JSON text into the editor's binary JSON, so that a test states a file once and reads it in both encodings.
// Members keep their order; true and false become the texts "1" and "0".
#pragma once
#include <cstdint>
#include <string>
#include <vector>

struct BinaryJsonStyle {
  bool deflated = false;
  bool described = false;  // names and types of members stand in descriptors, not in the nodes themselves
};

std::vector<std::uint8_t> binaryJson(const std::string& json, BinaryJsonStyle style = {});
