// One round of a showdown, apart from its tournament: how the computer's players do, and what a person can have done.
#pragma once
#include "rules/modes/showdown.h"

namespace Lexaro {
struct GameDetailDto;
struct ShowdownGameOverAction;
}

namespace Lexaro::Server {

struct Skill;

struct ShowdownResult {
    int Score = 0, BestWord = 0;
    // seconds; none: the target was not reached, or did not end the round
    std::optional<double> ReachedAfter{};
};

// Word by word from racks that are dealt as a person's are. The better he chooses, the quicker he is, too.
ShowdownResult PlayShowdownRound(
    const ShowdownDataParcel& round, const Skill& skill, double seconds, bool stopsAtTarget, IRandom& random);

// Applies a person's actions to his game, and has him pay for his boosts. His racks are dealt once more, so his words are known to
// be laid from them; which tiles were special is not, and a word may be worth what those that he can still have make it.
// Throws CommonException for what can't be. With `trustsTotal` the sum need not be that of the words.
ShowdownResult JudgeShowdownRound(
    const Ref<GameDetailDto>& game, std::span<const Ref<ActionBase>> actions, bool trustsTotal);

}
