// Fills the players' racks up to seven tiles from the match's bag. The players draw in the order of their
// seats, so that client and server deal the same letters. In its first turns, a match may control which
// letters they get (see RiggedRackConfig).
#pragma once
#include "rules/board/api/records/locale_letter.h"
#include "rules/play/api/records/classic_parcels.h"

namespace Kindrel {
class IRandom;
}

namespace Lexaro {

// Controls which letters a refill deals.
struct RackRefillConstraints {
    // How often each letter is on the rack. Limits the repeats of a letter.
    std::optional<OrderedMap<Text, int>> CurCount;
    // The first letters to deal, whichever player draws them. Null stands for any letter.
    std::vector<Text> RequiredLetters;
    std::vector<Text> ExcludeLetters;
    int TurnOffset = 0;  // 1 if the refill belongs to a turn that TurnCount() doesn't include yet
};

// `inTurn`: the refill belongs to a turn that TurnCount() doesn't include yet.
RackRefillConstraints GetRackConstraints(const ClassicLexaroDataParcel& state, GameLocale locale,
    std::optional<GameMode> mode, IRandom& random, bool inTurn);

// Fills the racks and returns what each player has drawn, by seat. Players who have left get nothing.
std::map<int, std::vector<LocaleLetter>> CommonRackRefill(const ClassicLexaroDataParcel& state,
    std::optional<GameMode> mode, IRandom& random, RackRefillConstraints constraints);

// Returns the tiles of a rack to the bag, except the blanks.
void ClearRack(const ClassicLexaroDataParcel& state, LexaroPlayerStateDataParcel& player, GameLocale locale);

}
