// The computer players: who they are, and how they play. board_games.cpp picks one for a new game.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"
#include "rules/play/api/enums/bots.h"

namespace Lexaro {
struct ActionBase;
struct GameDetailDto;
struct ProfileDTO;
}

namespace Lexaro::Server {

// How well a computer player plays.
struct Skill : Record {
    double Choice = 1;  // strength, from 0 to 1
    // How the computer player thinks (rules/words/bots/minds.h). If this is empty, it plays as PersonMind()
    // says. In games of three or more, and in a new player's first games, it always plays like a person, so
    // other minds than "person" are ignored there.
    Text Mind;

    Text PersonMind() const { return Concat("person ", Choice); }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Opponent : Record {
    int UserId = 0;
    Text Name;
    Text Picture;  // a file of content/server/pictures
    int Level = 1;
    BotIdentity Identity{};
    Text Strength;  // only for practice partners: the difficulty that they stand for
    Ref<Server::Skill> Skill;
    OrderedMap<Text, Text> Wears;  // the keys of cosmetic items, by category

    Ref<ProfileDTO> Profile() const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The file content/server/opponents.json.
struct Cast : Record {
    std::vector<Ref<Opponent>> Opponents;
    std::vector<Ref<Opponent>> Residents;
    std::vector<Text> Crowd;  // names, the weakest first
    std::vector<Ref<Opponent>> CrowdPlayers;  // made from these names; not in the file
    OrderedMap<Text, Ref<Skill>> Difficulties;  // which players can choose for practice

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Throws if a computer player lacks something, if two have the same user id, or if a difficulty doesn't have
// exactly one practice partner.
void CheckCast(const Cast& cast);

const std::vector<Ref<Opponent>>& Opponents();
// Computer players who take part in events. Searches don't find them.
const std::vector<Ref<Opponent>>& Crowd();
// The level that players of the crowd have at this strength, from 0 to 1.
int LevelInCrowd(double strength);
// Computer players who take their time, as people do (server/social/residents.h).
const std::vector<Ref<Opponent>>& Residents();
const Opponent* FindOpponent(int userId);  // in all three lists; null for people
const Skill& SkillOf(int userId);  // an average one for players who were removed from the file
bool IsResident(int userId);
// If the user is a practice partner, the one for this difficulty; otherwise the same user.
int OpponentForDifficulty(int userId, const Text& difficulty);

// What the computer player on turn does.
Ref<ActionBase> ChooseAction(const GameDetailDto& game);
// The game is over. Some computer players learn from its result.
void LearnFromResult(const GameDetailDto& game);

}
