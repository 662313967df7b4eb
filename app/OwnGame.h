// What a program plays unasked: a game in C++ itself, and ./run the sample game. Every program that is linked with
// `app` compiles OwnGame.cpp anew, so that its own build answers.
#pragma once

struct OwnGame {
  const char* name;   // of a game in C++; empty where scripts are played, whose folder names them
  const char* files;  // the folder with its pictures and sounds, on the machine that built it
};

OwnGame ownGame();
