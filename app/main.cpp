#include "app/LaunchConfig.h"
#include "app/Player.h"

int main(int count, char** arguments) {
  const auto config = LaunchConfig::read(count, arguments);
  return config ? play(*config) : 2;
}
