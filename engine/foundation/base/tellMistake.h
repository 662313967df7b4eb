// What a game does wrong without an error, most often a misspelt file name. One line of the log tells of it, with the
// file and line of the script that asked for it, when one did. Where nothing is wrong with the game, use log.
#pragma once
#include <string>

namespace engine {

// "main.lua:12: " during a call by a script; else the line that the work is done for, or nothing.
std::string callingLine();

// Logs the text behind the line, from any thread. Once for each such line: the script may repeat it in every frame.
void tellMistake(const std::string& text, const std::string& line = callingLine());

// For what a script asks for and gets later, or from another thread. Who takes the order notes the calling line, and
// whoever does the work holds one of these meanwhile.
class OnBehalfOf {
 public:
  explicit OnBehalfOf(std::string line);
  OnBehalfOf(const OnBehalfOf&) = delete;
  ~OnBehalfOf();

 private:
  const std::string line;
  const OnBehalfOf* const outer;
  friend std::string callingLine();
};

unsigned timesTold(const std::string& text);  // how often, with this time
void forgetTold();                            // so that a new script engine tells all of it anew

}  // namespace engine
