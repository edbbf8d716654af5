// Mentions edits that are mostly slips, but can be meant, such as two texts that have changed places. The build
// prints them and goes on.
#pragma once
#include "base/text.h"

// The end of each such message.
constexpr std::string_view MentionEnding = ". If this isn't meant, correct it";

// Adds the line to a message that begins with a file and a place in it.
std::string Located(const std::string& message);

// Prints the slips that other checks have found, but not again if an earlier build has mentioned them. Then compares
// all files with the copies that the build has last accepted, and mentions unlikely edits.
void MentionSlips(std::vector<std::string> slips);
