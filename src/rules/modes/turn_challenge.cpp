/*
 * Adds challenges of played words to the classic game, and decides when and how such a game ends.
 * ProcessAction looks at one action at a time and returns the action that should follow from it,
 * or null. Apart from the parcels it keeps no state: whether the game waits for a last challenge,
 * and which play is challenged, is read from the list of past actions. A challenge itself changes
 * nothing, but yields a revert, a pass or a reward, and the revert and the reward have their
 * effects when they come through ProcessAction in turn.
 */
#include "rules/modes/turn_challenge.h"

#include "platform/foundation/clock.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/board/game_options.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/rack_tiles.h"

namespace Lexaro {

using Constants::UserConstants::IsRealUser;

// Stamps the action with the server's time. For a GameOverWaitingAction, this is the time from
// which ProcessWhileWaiting can measure the wait.
template <std::derived_from<ActionBase> A>
static Ref<A> MakeActionBy(int userId) {
    auto action = Make<A>();
    action->UserId = userId;
    action->TurnDate = Clock::Instance()->ServerTime();
    return action;
}

// Must run before any action is processed, since the other methods use these members without a
// check.
void TurnChallengeGameModule::Init(const DataParcels& parcels, const GameModuleParameters& parameters) {
    _game = GetParcelOrFail<ClassicLexaroDataParcel>(parcels);
    _challenge = GetParcelOrFail<TurnChallengeDataParcel>(parcels);
    _header = GetParcelOrFail<GameHeaderDataParcel>(parcels);
    _dictionary = parameters.DictionaryManager;
}

// Whether it is a check of the overtime clocks or a penalty. These can come between any two turns.
static bool IsClockAction(const ActionBase& action) {
    return action.ActionType() == ActionType::CHECK_OVERTIME_CALCULATION ||
        action.ActionType() == ActionType::OVERTIME_LIMIT;
}

// Skips clock actions, so that a check of the clocks doesn't end the wait for a challenge. Returns
// null if there is no other action.
Ref<ActionBase> TurnChallengeGameModule::LastAction() const {
    for (auto& action : std::views::reverse(_game->Actions)) {
        if (!IsClockAction(*action)) return action;
    }
    return nullptr;
}

Ref<ActionBase> TurnChallengeGameModule::ProcessAction(
    const Ref<ActionBase>& action, GameModuleProcessFlags) {
    // This works only while the current action isn't in the list yet, because otherwise LastAction
    // would find that one. Actions of unknown type don't count as an answer to the wait.
    const bool isWaiting = LastAction().Is<GameOverWaitingAction>() &&
        action->ActionType() != ActionType::UNKNOWN && !action.Is<GameOverWaitingAction>();
    if (isWaiting) return ProcessWhileWaiting(action);
    // A reward follows a challenge of a valid word. If the rewarded player has no tiles left, the
    // game is over. The reward is passed to FindLeader because the total score doesn't contain it
    // yet.
    if (auto reward = action.As<TurnChallengeRewardAction>()) {
        return HasRunOutOfTiles(reward->UserId)
            ? MakeGameOver(FindLeader(reward->UserId, reward->RewardScore))
            : nullptr;
    }
    if (auto play = action.As<PlayTilesAction>()) return ProcessPlay(*play);
    if (action.Is<ChallengeWordAction>()) return ProcessChallenge(*action);
    if (auto revert = action.As<RevertLastTurnAction>()) {
        // The revert names the play by its id, so the tiles taken back are those of the play that
        // was challenged, even if other actions came after it.
        for (auto& earlier : _game->Actions) {
            auto play = earlier.As<PlayTilesAction>();
            if (play && play->Id == revert->LastTurnActionId) RevertPlay(*play);
        }
    }
    auto over = action.As<GameOverAction>();
    // A ChallengeLastWordAction is an end that this module has already decided on, so it isn't
    // judged again.
    return over && !action.Is<ChallengeLastWordAction>() ? ProcessGameOver(*over) : nullptr;
}

// The last tile has been played, and the opponent can still challenge the word.
Ref<ActionBase> TurnChallengeGameModule::ProcessWhileWaiting(const Ref<ActionBase>& action) {
    if (action.Is<GameOverAction>()) return nullptr;
    const double secondsWaited = (action->TurnDate - _game->Actions.back()->TurnDate).TotalSeconds();
    // The time is tested before the challenge, so a challenge that comes too late ends the game
    // instead of being judged. With a limit of 60 seconds, a challenge after exactly 60 still
    // counts. A pass gives up the challenge and ends the wait at once.
    if (secondsWaited > _challenge->TurnChallengeGameOverWaitingTimeSeconds || action.Is<PassTurnAction>()) {
        action->StopPropagation = true;
        // The module of the classic rules may already have ended the game because of the same pass.
        return action->GeneratedGameOver ? nullptr : MakeGameOver(FindLeader());
    }
    if (action.Is<ChallengeWordAction>()) return ProcessChallenge(*action);
    // While the game waits, other moves such as a new play are refused with an error.
    throw CommonException(LexaroErrors::TurnChallenge::InvalidAction);
}

// Matters only for the play that empties the rack while the bag is empty. With FivePoint the
// opponent gets time to challenge, and with Double an invalid last play is taken back at once,
// without a challenge.
Ref<ActionBase> TurnChallengeGameModule::ProcessPlay(PlayTilesAction& play) {
    if (!HasRunOutOfTiles(play.UserId)) return nullptr;
    if (_challenge->TurnChallengeType == TurnChallengeType::FivePoint) {
        return MakeActionBy<GameOverWaitingAction>(play.UserId);
    }
    if (_challenge->TurnChallengeType == TurnChallengeType::Double && !AreWordsValid(play)) {
        RevertPlay(play);
        play.StopPropagation = true;
    }
    return nullptr;
}

// Judges the opponent's last turn.
Ref<ActionBase> TurnChallengeGameModule::ProcessChallenge(const ActionBase& challenge) const {
    Ref<PlayTilesAction> challengedPlay;
    // Finds the latest turn of the opponent, passing over the challenger's own actions, clock
    // actions and the wait. The search stops at that turn even if it isn't a play, so after a pass
    // or a swap the challenge is refused and an older play can't be reached.
    for (auto& action : std::views::reverse(_game->Actions)) {
        const bool isTurn = !IsClockAction(*action) && action->ActionType() != ActionType::GAME_OVER_WAITING;
        if (action->UserId == challenge.UserId || !isTurn) continue;
        challengedPlay = action.As<PlayTilesAction>();
        break;
    }
    if (!challengedPlay) throw CommonException(LexaroErrors::TurnChallenge::InvalidTurnChallenge);

    if (!AreWordsValid(*challengedPlay)) {
        auto revert = MakeActionBy<RevertLastTurnAction>(challengedPlay->UserId);
        // The revert carries the tiles, the score and the id of the play, so that it can be undone
        // from this action alone.
        revert->Tiles = challengedPlay->Tiles;
        revert->LastTurnScore = challengedPlay->Score();
        revert->LastTurnActionId = challengedPlay->Id;
        return revert;
    }
    // The word is valid, so the challenge fails. With Double the challenger loses the turn, and
    // with the other types the player of the word gets extra points.
    if (_challenge->TurnChallengeType == TurnChallengeType::Double) {
        return MakeActionBy<PassTurnAction>(challenge.UserId);
    }
    auto reward = MakeActionBy<TurnChallengeRewardAction>(challengedPlay->UserId);
    reward->RewardScore = GetRewardScore(_challenge->TurnChallengeType);
    return reward;
}

// Returns the play's tiles to the player's rack, and the letters drawn after it to the bag. The score isn't
// changed here: a RevertLastTurnAction takes it back.
void TurnChallengeGameModule::RevertPlay(const PlayTilesAction& play) {
    auto player = PlayerOf(*_game, play.UserId);
    auto tiles = ToTiles(play.Tiles, *_dictionary);
    _game->BoardState->RemoveTiles(tiles);
    // Makes room by returning letters from the back of the rack, where the newly drawn ones are
    // expected. With a limit of 7, a player who had 7 tiles, played 3 and could draw only 1 holds
    // 5. Since 5 + 3 is 8, one letter goes back to the bag, and the rack is full again with the 3
    // played tiles.
    while (!player->Rack.empty() && player->Rack.size() + tiles.size() > BoardLayout::RACK_TILE_MAX) {
        _game->TileBag->ReturnLetter({_header->Locale, player->Rack.back()});
        player->Rack.pop_back();
    }
    for (auto& tile : tiles) {
        // A blank loses the letter that it stood for on the board, so that the player can choose
        // again.
        player->Rack.push_back(tile->IsBlank ? Text(Tile::BLANK_LETTER) : tile->Content.Letter);
    }
    // If this was the last play, the game goes on now, and the tiles on the racks don't count yet.
    for (auto& other : _game->Players) other.As<LexaroPlayerStateDataParcel>()->RackTilesOffset = 0;
}

// Decides whether the end of a game stands. Returns another end in its place, or null.
Ref<ActionBase> TurnChallengeGameModule::ProcessGameOver(GameOverAction& over) const {
    const auto type = _challenge->TurnChallengeType;
    const bool isLastTile = over.Reason == GameOverReason::LAST_TILE_PLAYED;
    // In games with challenges, running out of tiles or moves doesn't end the game here, unless the last word
    // is known to be valid.
    if (type != TurnChallengeType::Void &&
        (isLastTile || over.Reason == GameOverReason::NO_MORE_VALID_MOVES)) {
        // The proposed end is stopped in any case. Null then means that the game goes on, for
        // example to wait for a challenge.
        over.StopPropagation = true;
        auto last = LastAction().As<PlayTilesAction>();
        // Only Double can end here, because its last play is checked without a challenge. The end
        // is rebuilt as a ChallengeLastWordAction, which ProcessAction lets through.
        const bool isLastPlayValid = type == TurnChallengeType::Double && isLastTile && last &&
            HasRunOutOfTiles(last->UserId) && AreWordsValid(*last);
        if (!isLastPlayValid) return nullptr;
        auto end = Make<ChallengeLastWordAction>();
        CopyFields(over, *end);
        return end;
    }

    const bool areAllReal =
        std::ranges::all_of(_game->Players, [](auto& player) { return IsRealUser(player->UserId); });
    const bool isAcceptedByPeople = areAllReal && IsInviteAccepted();
    const bool isTooShort = _game->TurnCount() < MAX_PLAYED_TURNS_TO_CANCEL_MATCH;
    // The test of the reason keeps an end that is already a cancellation from being replaced by
    // another one. The test for RejectGameAction below does the same for rejections.
    if (isAcceptedByPeople && isTooShort && over.Reason != GameOverReason::MATCH_CANCELLED) {
        over.StopPropagation = true;
        auto cancelled = MakeActionBy<GameOverAction>(over.UserId);
        cancelled->ResultingStatus = GameStatus::Rejected;
        cancelled->Reason = GameOverReason::MATCH_CANCELLED;
        return cancelled;
    }
    // Games against computer players and invitations that nobody accepted end as rejected games, so that they
    // don't become part of a player's history.
    if (!isAcceptedByPeople && !dynamic_cast<RejectGameAction*>(&over)) {
        over.StopPropagation = true;
        return MakeActionBy<RejectGameAction>(over.UserId);
    }
    return nullptr;
}

// ---- Questions ----

bool TurnChallengeGameModule::AreWordsValid(const PlayTilesAction& play) const {
    // Each word that the play formed must be in the dictionary, not only the main one. A play
    // without words counts as valid.
    return std::ranges::all_of(
        play.WordsPlayed, [&](auto& word) { return _dictionary->Dawg()->HasWord(word->Word); });
}

// Both conditions are needed: an empty rack can still be filled while the bag has tiles. An
// unknown player gives false.
bool TurnChallengeGameModule::HasRunOutOfTiles(int userId) const {
    auto player = PlayerOf(*_game, userId);
    return player && player->Rack.empty() && _game->TileBag->TilesLeft() == 0;
}

// A game that didn't start from an invitation counts as accepted. For the others, one
// PlayerReadyAction from anybody is enough.
bool TurnChallengeGameModule::IsInviteAccepted() const {
    bool isInvite = _header->StartContext == StartContext::Username ||
        _header->StartContext == StartContext::EndOfGameRematch;
    return !isInvite || std::ranges::any_of(_game->Actions, [](auto& action) {
        return action.template Is<PlayerReadyAction>();
    });
}

// Adds the upcoming score to one player's total before comparing. With 200 against 203 and a
// reward of 5 for the first player, the totals are 205 and 203, and the first player leads.
// Returns 0 if all totals are equal.
int TurnChallengeGameModule::FindLeader(int upcomingUser, int upcomingScore) const {
    struct Total {
        int userId, score;
    };
    std::vector<Total> totals;
    for (auto& player : _game->Players) {
        const int addedScore = player->UserId == upcomingUser ? upcomingScore : 0;
        totals.push_back({player->UserId, _game->TotalScore(player->UserId) + addedScore});
    }
    const auto leader = std::ranges::max_element(totals, {}, &Total::score);
    const bool isTied =
        std::ranges::all_of(totals, [&](auto& total) { return total.score == leader->score; });
    return isTied ? 0 : leader->userId;
}

Ref<ActionBase> TurnChallengeGameModule::MakeGameOver(int winnerId) {
    auto end = MakeActionBy<ChallengeLastWordAction>(winnerId);
    // Relies on the 0 that FindLeader returns for a tie not being the id of a real user.
    end->ResultingStatus = IsRealUser(winnerId) ? GameStatus::Won : GameStatus::Tied;
    end->Reason = GameOverReason::LAST_TILE_PLAYED;
    return end;
}

}
