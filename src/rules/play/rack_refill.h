// Fills players' racks up to seven tiles from the match's bag, in the order of their seats, so that client and server deal
// the same letters. In the first turns a match may steer what they get.
#pragma once
#include "rules/board/api/records/locale_letter.h"
#include "rules/play/api/records/classic_parcels.h"

namespace Kindrel {
class IRandom;
}

namespace Lexaro {

struct RackRefillConstraints {
    std::optional<OrderedMap<Text, int>> CurCount;  // how often letters are on the rack: limits repeats
    // handed out first, one a tile, whoever draws; an absent one is any letter
    std::vector<Text> RequiredLetters;
    std::vector<Text> ExcludeLetters;
    int TurnOffset = 0;  // 1 for a refill within a turn that is not counted yet
};

// `inTurn`: the refill belongs to a turn that is not counted yet.
RackRefillConstraints GetRackConstraints(const ClassicLexaroDataParcel& state, GameLocale locale,
    std::optional<GameMode> mode, IRandom& random, bool inTurn);

// What each player drew, by seat. Who has left gets nothing.
std::map<int, std::vector<LocaleLetter>> CommonRackRefill(const ClassicLexaroDataParcel& state,
    std::optional<GameMode> mode, IRandom& random, RackRefillConstraints constraints);

// All but blanks go back to the bag.
void ClearRack(const ClassicLexaroDataParcel& state, LexaroPlayerStateDataParcel& player, GameLocale locale);

}
