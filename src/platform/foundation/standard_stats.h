// Keys under which every game keeps its players' counters.
#pragma once

namespace Kindrel::StandardStats {

// Gives each counter's key one spelling for all code that uses it. These are pointers, so compare
// them as text and not with ==.
constexpr const char* Ties = "Ties";
constexpr const char* Wins = "Wins";
constexpr const char* Losses = "Losses";
constexpr const char* Resigns = "Resigns";
constexpr const char* GamesPlayed = "GamesPlayed";
constexpr const char* GamesCompleted = "GamesCompleted";
constexpr const char* HighScore = "HighScore";
constexpr const char* LowScore = "LowScore";
constexpr const char* TotalScore = "TotalScore";

}
