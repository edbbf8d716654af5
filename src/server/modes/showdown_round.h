// One round of a showdown: plays it for the computer players, and checks what a person's client reports.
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
    // Seconds until a computer player reached the target score. Empty if it didn't, or if the round goes on
    // after that.
    std::optional<double> TargetReachedAfter{};
};

// Plays a round for a computer player, word by word. The racks are dealt like those of people. The better the
// skill is, the less time each word takes.
ShowdownResult PlayShowdownRound(
    const ShowdownDataParcel& round, const Skill& skill, double seconds, bool stopsAtTarget, IRandom& random);

// Applies the actions of a person's round to the game, and takes the price of the boosts. Throws
// CommonException if the player can't have done what the client reports.
//
// The racks are dealt again from the game's seed, so the server knows which letters the player had. It can't
// know which of them were special, so a word may score as much as the special tiles that are left allow. With
// `trustsTotal`, the total needn't be the sum of the words.
ShowdownResult ApplyShowdownRound(
    const Ref<GameDetailDto>& game, std::span<const Ref<ActionBase>> actions, bool trustsTotal);

}
