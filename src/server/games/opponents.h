// The computer opponents: who they are, and how they play.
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

// How well somebody plays, from 0 to 1.
struct Skill : Record {
    double Choice = 1;
    // how he thinks on a board against one other (rules/words/bots/minds.h); else, or without one, as a person
    Text Mind;

    Text AsPerson() const { return Concat("person ", Choice); }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct Opponent : Record {
    int UserId = 0;
    Text Name;
    Text Picture;  // a file of content/server/pictures
    int Level = 1;
    BotIdentity Identity{};
    Text Strength;  // of the difficulties, for which he is the partner in practice
    Ref<Server::Skill> Skill;
    OrderedMap<Text, Text> Wears;  // by category

    Ref<ProfileDTO> Profile() const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// content/server/opponents.json
struct Cast : Record {
    std::vector<Ref<Opponent>> Opponents;
    std::vector<Ref<Opponent>> Residents;
    std::vector<Text> Crowd;  // names, the weakest first
    OrderedMap<Text, Ref<Skill>> Difficulties;  // that players may choose for the practice opponent

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

void TrySkills(Cast& cast);  // throws for somebody without one, or with a mind that nobody has

const std::vector<Ref<Opponent>>& Opponents();
const std::vector<Ref<Opponent>>& Crowd();  // who fill the fields of events; no search finds them
int LevelInCrowd(double strength);  // of whoever there is so strong, from 0 to 1
// who take their time, as people do (server/social/residents.h)
const std::vector<Ref<Opponent>>& Residents();
const Opponent* FindOpponent(int userId);  // of any of these; or null
const Skill& SkillOf(int userId);  // a middling one of who isn't in the file any more
bool IsResident(int userId);
// who plays so well, where one asks for a partner; else the same
int PracticePartner(int userId, const Text& difficulty);

// What the opponent on turn does.
Ref<ActionBase> ChooseAction(const GameDetailDto& game);
void NoteEnd(const GameDetailDto& game);  // for those who learn from it

}
