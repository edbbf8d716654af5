// Collects the faults of a file in content/ that the build reports. Each message names the file and the
// place, and should say what would be right:
//
//   faults.Add("Levels[3].Turns", "a level needs at least one turn");
//       // "content/server/adventures.json: Levels[3].Turns: a level needs at least one turn"
//   faults.Try("Levels[3]", [&] { level->MakeBoard(); });  // what MakeBoard throws is a fault
//
// A false alarm is worse than a missed mistake: it stops somebody who changes the game on purpose.
#pragma once
#include "base/function.h"
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

class ContentFaults {
public:
    explicit ContentFaults(std::string file) : _file(std::move(file)) {}

    // `place` leads to the value, as in "Levels[3].Turns". If it is empty, the whole file is meant.
    void Add(const std::string& place, const std::string& fault);
    // Uses a part of the file as the game does. What this throws is a fault.
    void Try(const std::string& place, const Function<void()>& use);

    const std::vector<std::string>& Messages() const { return _messages; }

private:
    std::string _file;
    std::vector<std::string> _messages;
};

// Whether a number is so much higher than its neighbours in the list that somebody must have typed a zero too
// many. Zeros don't count as neighbours.
bool HasZeroTooMany(std::span<const int> numbers, size_t index);

// Returns the texts that are in the list more than once.
std::set<Text> DoubledNames(const Value::List& list);

// Returns a hint that names the most similar of the names, such as ". Did you mean Gems?". If none is
// similar, it is empty.
std::string HintFor(const Text& wrongName, const std::vector<Text>& names);

}
