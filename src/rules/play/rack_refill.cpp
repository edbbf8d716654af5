/*
 * Refills racks in two steps. GetRackConstraints reads the match and its bag and works out a queue
 * of letters to deal first and a list of letters to avoid. CommonRackRefill then draws the tiles
 * seat by seat and uses up that queue from the front. The bag and the racks must not change
 * between the two calls, because the queue was computed from their contents. Although the state is
 * passed as const, the second step changes the bag and the racks that it refers to.
 */
#include "rules/play/rack_refill.h"

#include "platform/foundation/random_choices.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/board/api/records/board.h"
#include "rules/board/mode_rules.h"
#include "rules/board/tile.h"

namespace Lexaro {

namespace {

constexpr size_t RackSize = BoardLayout::RACK_TILE_MAX;
constexpr int MaxPullLetterTries = 26;

using LetterPool = OrderedMap<Text, int>;

bool Contains(const auto& list, const Text& letter) {
    return std::ranges::any_of(list, [&](auto& other) { return letter == other; });
}

bool IsRiggedRack(const ClassicLexaroDataParcel& state, int turnOffset) {
    // With `Turns` = 1 and no turn counted yet, an offset of 0 gives 0 < 1, so the rig applies. An
    // offset of 1 gives 1 < 1, so it doesn't.
    return state.RiggedRack && state.TurnCount() + turnOffset < state.RiggedRack->Turns;
}

// The players who draw tiles, by seat. The places of the others are null.
std::vector<Ref<LexaroPlayerStateDataParcel>> PlayersWhoDraw(
    const ClassicLexaroDataParcel& state, std::optional<GameMode> mode) {
    std::vector<Ref<LexaroPlayerStateDataParcel>> players;
    for (auto& seat : state.Players) {
        auto player = seat.As<LexaroPlayerStateDataParcel>();
        // The list ends at the first seat with another type of state, so it can be shorter than
        // `state.Players`.
        if (!player) break;
        bool isDrawing = player->Status != LexaroPlayerStatus::Left &&
            (!mode || !ModeRules::OnlyPeopleDraw(*mode) ||
                Constants::UserConstants::IsRealUser(player->UserId));
        players.push_back(isDrawing ? player : nullptr);
    }
    return players;
}

LetterPool MakeLetterPool(const auto& letters, const TileBagState& bag) {
    LetterPool pool;
    for (auto letter : letters) pool.Set(letter, bag.Count(letter));
    return pool;
}

// Takes random letters out of the pool and adds them to `required`. The more tiles of a letter are in the
// pool, the more likely it is. When the pool is empty, null is added, which stands for any letter.
void RigUsing(LetterPool& pool, int count, std::vector<Text>& required, IRandom& random) {
    auto weight = [](auto& entry) { return entry.second; };
    for (; count > 0; --count) {
        if (std::ranges::none_of(pool, weight)) {
            required.push_back(nullptr);
            continue;
        }
        auto& [letter, left] = PickByReplacing(pool, weight, random);
        // Only the tally goes down here. The bag keeps its tile until DrawLetter pulls it. Later
        // seats pick from the same tally, so a pool can't promise more copies than the bag had.
        --left;
        required.push_back(letter);
    }
}

// Takes the next required letter if the bag has it, otherwise a random one. A required entry is
// used up even if it is null or the bag lacks its letter, and it isn't checked against
// `excludedLetters`. Returns nothing if the bag is empty or each try gave an excluded letter.
std::optional<LocaleLetter> DrawLetter(IRandom& random, TileBagState& bag, std::deque<Text>& required,
    const std::vector<Text>& excludedLetters) {
    if (!required.empty()) {
        Text letter = required.front();
        required.pop_front();
        auto drawn = letter == nullptr ? std::nullopt : bag.TryPullSpecificLetter(letter);
        if (drawn) return drawn;
    }
    for (int i = 0; i < MaxPullLetterTries; ++i) {
        auto drawn = bag.TryPullLetter(random);
        if (!drawn || !Contains(excludedLetters, drawn->Letter)) return drawn;
        // The tile can come up again in the next try. The limit on tries ends the loop when the
        // bag holds only excluded letters.
        bag.ReturnLetter(*drawn);
    }
    return std::nullopt;
}

}

// The letters to deal: seven for the first player, then seven for the second player if there is a rig for
// that player. Null stands for any letter.
std::vector<Text> RiggedRackConfig::CombinedExplicitRig() const {
    if (ExplicitPlayerRigs.Empty()) return ExplicitRig;
    std::vector<Text> rig;
    for (int player = 0; player < 2; ++player) {
        auto letters = ExplicitPlayerRigs.Get(player);
        // Fills a short list up with nulls, so that the second player's letters start at index 7.
        // Two chosen letters are followed by five nulls.
        letters.resize(RackSize);
        rig.insert(rig.end(), letters.begin(), letters.end());
    }
    if (std::ranges::all_of(ExplicitPlayerRigs, [](auto& entry) { return entry.first < 1; })) {
        rig.resize(RackSize);
    }
    return rig;
}

RackRefillConstraints GetRackConstraints(const ClassicLexaroDataParcel& state, GameLocale locale,
    std::optional<GameMode> mode, IRandom& random, bool inTurn) {
    RackRefillConstraints constraints;
    if (!IsRiggedRack(state, inTurn)) return constraints;
    // Explicit letters take precedence over the numbers of vowels and consonants. They leave
    // `CurCount` unset, so repeats aren't limited, and blanks can still be drawn.
    constraints.RequiredLetters = state.RiggedRack->CombinedExplicitRig();
    if (!constraints.RequiredLetters.empty()) {
        constraints.TurnOffset = inTurn;
        return constraints;
    }

    auto vowels = CharacterMappings::Vowels(locale);
    auto consonants = CharacterMappings::Consonants(locale);
    LetterPool vowelPool = MakeLetterPool(vowels, *state.TileBag);
    LetterPool consonantPool = MakeLetterPool(consonants, *state.TileBag);
    constraints.CurCount.emplace();
    constraints.ExcludeLetters = {Tile::BLANK_LETTER};
    auto players = PlayersWhoDraw(state, mode);
    // For two empty racks with 2 vowels and 3 consonants wanted, each seat adds five letters and
    // two nulls, so the second seat's letters start at index 7.
    for (size_t seat = 0; seat < players.size(); ++seat) {
        if (!players[seat]) continue;
        auto& rack = players[seat]->Rack;
        constraints.CurCount->Clear();  // only the last player's letters are counted in the end
        for (auto& letter : rack) ++(*constraints.CurCount)[letter];
        auto countOnRack = [&](auto& letters) {
            return int(std::ranges::count_if(rack, [&](auto& letter) { return Contains(letters, letter); }));
        };
        RigUsing(
            vowelPool, state.RiggedRack->Vowels - countOnRack(vowels), constraints.RequiredLetters, random);
        RigUsing(consonantPool, state.RiggedRack->Consonants - countOnRack(consonants),
            constraints.RequiredLetters, random);
        // Null stands for any letter on the rest of the rack.
        constraints.RequiredLetters.resize(
            std::max(constraints.RequiredLetters.size(), RackSize * (seat + 1)));
    }
    return constraints;
}

std::map<int, std::vector<LocaleLetter>> CommonRackRefill(const ClassicLexaroDataParcel& state,
    std::optional<GameMode> mode, IRandom& random, RackRefillConstraints constraints) {
    std::deque<Text> required(constraints.RequiredLetters.begin(), constraints.RequiredLetters.end());
    auto& letterCounts = constraints.CurCount;
    auto& excluded = constraints.ExcludeLetters;
    const bool limitsRepeats = letterCounts && IsRiggedRack(state, constraints.TurnOffset);
    // How many equal letters a rack may have. 0 means any number.
    const int maxRepeats = limitsRepeats ? state.RiggedRack->MaxRepeatLetters : 0;
    if (maxRepeats) {
        for (auto& [letter, count] : *letterCounts) {
            if (count >= maxRepeats) excluded.push_back(letter);
        }
    }

    std::map<int, std::vector<LocaleLetter>> drawnBySeat;
    auto players = PlayersWhoDraw(state, mode);
    for (size_t seat = 0; seat < players.size(); ++seat) {
        if (!players[seat]) continue;
        auto& rack = players[seat]->Rack;
        auto& ownLetters = drawnBySeat[int(seat)];
        // The sizes are compared as int because a rack with more than seven tiles must give a
        // negative number, which skips the loop. With size_t it would wrap around.
        int missing = std::min(int(RackSize) - int(rack.size()), state.TileBag->TilesLeft());
        for (; missing > 0; --missing) {
            auto letter = DrawLetter(random, *state.TileBag, required, excluded);
            // A failed draw still uses up one of the missing places, so the loop ends and the rack
            // may stay short.
            if (!letter) continue;
            rack.push_back(letter->Letter);
            ownLetters.push_back(*letter);
            if (!letterCounts) continue;
            const int count = ++(*letterCounts)[letter->Letter];
            // Without a limit, `maxRepeats` is 0 and never equals the count, which is at least 1
            // here.
            if (count == maxRepeats) excluded.push_back(letter->Letter);
        }
    }
    return drawnBySeat;
}

void ClearRack(const ClassicLexaroDataParcel& state, LexaroPlayerStateDataParcel& player, GameLocale locale) {
    // The predicate also returns the tile to the bag. That works because std::erase_if calls it
    // exactly once for each letter.
    std::erase_if(player.Rack, [&](const Text& letter) {
        if (letter == Tile::BLANK_LETTER) return false;
        state.TileBag->ReturnLetter({locale, letter});
        return true;
    });
}

}
