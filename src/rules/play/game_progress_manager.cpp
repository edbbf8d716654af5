/*
 * Runs each submitted action through the game's modules and writes the outcome to the game's
 * record. ProcessAction works through a queue: ApplyAction appends the actions that modules
 * return, and RecordAction then updates scores, turn, end state and events before the next one
 * starts. Only the submitted action is kept for the server, which derives the follow-ups itself by
 * the same rules. Init has to come first, because without modules an action would be recorded with
 * no rules applied.
 */
#include "rules/play/game_progress_manager.h"

#include "base/hash.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/log.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/classic_stats.h"
#include "rules/play/parcel_random.h"

namespace Lexaro {

using Flags = GameModuleProcessFlags;
using Constants::UserConstants::IsRealUser;

void HxGameProgressManager::Init(Ref<DictionaryManager> dictionary) {
    auto header = GetParcelOrFail<GameHeaderDataParcel>(CurrentGame->Data);
    // Seed and state both come from the header, so a game that is loaded again continues its
    // random numbers instead of repeating them.
    Init(std::move(dictionary),
        Make<PseudoRandom>(ThreadSafeRandom::PseudoProject(header->RandomSeed, header->RandomState)));
}

void HxGameProgressManager::Init(Ref<DictionaryManager> dictionary, Ref<IRandom> random) {
    _modules = Service<GameModulesFactory>()->GetModules(CurrentGame->Config);
    GameModuleParameters parameters{CurrentGame->GameType, CurrentGame->GameMode, std::move(dictionary),
        Make<DataParcelStateRandomDecorator>(
            std::move(random), GetParcelOrFail<GameHeaderDataParcel>(CurrentGame->Data))};
    for (auto& module : _modules) module->Init(CurrentGame->Data, parameters);
}

// ---- Applying an action ----

// The id of an action that follows from another one. Client and server must both give it this id.
static Text FollowUpId(const ActionBase& submitted, const ActionBase& action, size_t number) {
    // The digest depends only on the submitted id, the record type and the place in the queue.
    // Both sides therefore compute the same id, while two follow-ups of the same type still differ
    // by their number. MD5 yields 16 bytes, which fill the Guid exactly.
    Bytes digest = Md5(Concat(submitted.Id, action.recordType().Name(), number));
    std::array<uint8_t, 16> bytes;
    std::ranges::copy(digest, bytes.begin());
    return Guid(bytes).ToString();
}

bool HxGameProgressManager::ProcessAction(const Ref<ActionBase>& action, Flags flags) {
    auto rules = GetParcelOrFail<GameRulesDataParcel>(CurrentGame->Data);
    // Date and id are written into the caller's object. That same object is queued for the server,
    // so it arrives with the values that were used here.
    if (action->TurnDate == DateTime::Min()) action->TurnDate = Clock::Instance()->ServerTime();
    if (action->Id.Empty()) action->Id = Guid::New().ToString();
    // Looks only at recorded actions. A preview isn't recorded by StoreAction, so the same object
    // can be submitted again for real under the id it got in the preview.
    if (std::ranges::any_of(rules->Actions, [&](auto& applied) { return applied->Id == action->Id; })) {
        Log::Warn(Concat("Duplicate Action attempted: ", action->Id));
        return false;
    }

    bool isAccepted = true;
    std::vector<Ref<ActionBase>> queue{action};
    // The queue grows during the loop, which is why it runs by index and reads the size again each
    // time.
    for (size_t i = 0; i < queue.size(); ++i) {
        Ref<ActionBase> next = queue[i];  // a copy, because ApplyAction adds to the queue
        if (next->Id.Empty()) next->Id = FollowUpId(*action, *next, i);
        // A refusal neither ends the loop nor undoes earlier actions. Each pass overwrites the
        // result, so the last action decides it.
        isAccepted = ApplyAction(next, flags, queue);
        // An action that a module stopped counts as accepted, but brings no points, event or
        // change of turn.
        if (isAccepted && !next->StopPropagation && !HasFlag(flags, Flags::Simulate)) {
            RecordAction(next, action->UserId);
        }
    }
    if (isAccepted && !HasFlag(flags, Flags::Simulate)) _unsentActions.push_back(action);
    return isAccepted;
}

bool HxGameProgressManager::ApplyAction(
    const Ref<ActionBase>& action, Flags flags, std::vector<Ref<ActionBase>>& queue) {
    action->StopPropagation = false;  // may be left over from a preview
    // All modules are asked before the first one applies the action, so that a refusal by the last
    // module can't leave the action half applied.
    for (auto& module : _modules) {
        if (!module->BeforeAction(action, flags)) return false;
    }
    for (auto& module : _modules) {
        if (auto followUp = module->ProcessAction(action, flags)) queue.push_back(followUp);
        // Later modules and every AfterAction are skipped. A follow-up from the stopping module is
        // already in the queue and still runs.
        if (action->StopPropagation) return true;
    }
    for (auto& module : _modules) module->AfterAction(action, flags);
    return true;
}

// ---- Updating the game's record ----

static void AddScore(PlayerStateBase& player, int score) {
    // The total is rebuilt from the list, so that the two agree: scores of 14 and -8 give 6.
    player.Scores.push_back(score);
    player.Score = std::accumulate(player.Scores.begin(), player.Scores.end(), 0);
}

void HxGameProgressManager::RecordAction(const Ref<ActionBase>& action, int submitterId) {
    auto& game = *CurrentGame;
    // An action worth 0 points adds no entry to Scores.
    if (action->Score() > 0) {
        // The points of these rewards go to the action's user, all others to the player on turn.
        const bool isReward = action.Is<ThresholdRewardAction>() || action.Is<TurnChallengeRewardAction>();
        // Has to happen before PassTurn below, which changes CurrentPlayerId.
        AddScore(*game.Player(isReward ? action->UserId : game.CurrentPlayerId), action->Score());
    } else if (action.Is<RevertLastTurnAction>()) {
        // The player's last word was taken back, so its points are subtracted.
        AddScore(*game.Player(action->UserId), action->Score());
    }
    auto& events = GetParcelOrFail<GameRulesDataParcel>(game.Data)->Events;
    if (action.Is<StartGameAction>()) {
        events.push_back(Make<TurnBasedGameStartEvent>(game, submitterId));
    } else if (action.Is<CompleteTurnActionBase>()) {
        if (auto play = action.As<PlayTilesAction>()) {
            events.push_back(Make<LexaroGameTurnTakenEvent>(game, *play));
        }
        if (auto submit = action.As<WordSubmitAction>()) {
            events.push_back(Make<WordPuzzleGameTurnTakenEvent>(*submit));
        }
        events.push_back(Make<GameTurnTakenEvent>(*action));
        // Comes after the events, so that they are made while the player who took the turn is
        // still the current one.
        PassTurn();
    } else if (action.Is<PlayerLeaveAction>() && action->UserId == game.CurrentPlayerId) {
        PassTurn();
    } else if (auto over = action.As<GameOverAction>()) {
        // The end event reads the game, so the final status, winner and scores must be in place
        // first.
        RecordGameOver(*over);
        events.push_back(Make<TurnBasedGameEndEvent>(game, submitterId));
    }
}

void HxGameProgressManager::PassTurn() {
    auto rules = GetParcel<GameRulesDataParcel>(CurrentGame->Data);
    auto hasLeft = [&](int userId) {
        return std::ranges::any_of(rules->Players, [&](auto& player) {
            // A player whose parcel is of another kind never counts as having left.
            auto lexaro = player.template As<LexaroPlayerStateDataParcel>();
            return lexaro && lexaro->UserId == userId && lexaro->Status == LexaroPlayerStatus::Left;
        });
    };
    std::vector<int> playerIds;
    for (auto& player : CurrentGame->Players) {
        if (player->UserId != 0) playerIds.push_back(player->UserId);
    }
    if (playerIds.empty()) throw InvalidOperation("A game without players has no turns");
    size_t seat = size_t(std::ranges::find(playerIds, CurrentGame->CurrentPlayerId) - playerIds.begin());
    if (seat == playerIds.size()) seat = playerIds.size() - 1;  // nobody is on turn: the first player is next
    // The last round reaches the current player again, who stays on turn if all others have left.
    // With players 11, 22 and 33 and 22 on turn, the order is 33, 11, 22. If everyone has left,
    // CurrentPlayerId stays as it is.
    for (size_t i = 1; i <= playerIds.size(); ++i) {
        int next = playerIds[(seat + i) % playerIds.size()];
        if (hasLeft(next)) continue;
        CurrentGame->CurrentPlayerId = next;
        return;
    }
}

void HxGameProgressManager::RecordGameOver(const GameOverAction& over) {
    auto& game = *CurrentGame;
    game.Status = over.ResultingStatus;
    game.GameOverReason = over.Reason;
    game.IsAutoForfeit = over.IsAutoForfeit;
    game.WinningPlayerId = over.UserId;
    // A broken tie changes only the game's record; `over` keeps the status Tied.
    if (game.Status == GameStatus::Tied) {
        if (auto winner =
                BreakTie(game.StartContext, GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions)) {
            game.Status = GameStatus::Won;
            game.WinningPlayerId = *winner;
        }
    }
    if (over.ResultingStatus == GameStatus::Resigned) {
        // `over` names the winner, so the one who resigned is the first other player: 11 if 22
        // wins. A winner of 0 makes it the first seated user.
        auto resigned = OpponentOf(over.UserId);
        game.ResigningPlayerId = resigned ? resigned->UserId : 0;
    }
    // Adds the points that the tiles left on the racks bring or cost.
    auto classic =
        game.GameType == GameType::LEXARO ? GetParcelOrFail<ClassicLexaroDataParcel>(game.Data) : nullptr;
    // Seats are matched by index, so both lists must have the same order. For other types of game
    // `classic` is null and the loop doesn't run.
    for (size_t i = 0; classic && i < std::min(classic->Players.size(), game.Players.size()); ++i) {
        auto player = classic->Players[i].As<LexaroPlayerStateDataParcel>();
        if (player && player->RackTilesOffset != 0) AddScore(*game.Players[i], player->RackTilesOffset);
    }
}

std::optional<int> BreakTie(StartContext context, std::span<const Ref<ActionBase>> actions) {
    // The check for an empty list also protects the dereference below, since min_element would
    // return the end.
    if (context != StartContext::LexaroTournament || actions.empty()) return std::nullopt;
    // The highest score comes first, and of equal scores the earliest.
    auto ranksHigher = [](const Ref<ActionBase>& a, const Ref<ActionBase>& b) {
        return a->Score() != b->Score() ? a->Score() > b->Score() : a->TurnDate < b->TurnDate;
    };
    return (*std::ranges::min_element(actions, ranksHigher))->UserId;
}

Ref<ProcessEventsRequest> HxGameProgressManager::GetProcessRequest() {
    auto request = Make<ProcessEventsRequest>();
    // Leaves the list empty, so an action goes into one request only and the caller now holds it.
    request->Actions = std::exchange(_unsentActions, {});
    return request;
}

// ---- Ending the game ----

Ref<PlayerStateBase> HxGameProgressManager::OpponentOf(int userId) const {
    // A seat with the id 0 counts as another player here, so the result can be a seat without a
    // user.
    auto& players = CurrentGame->Players;
    auto opponent = std::ranges::find_if(players, [&](auto& player) { return player->UserId != userId; });
    return opponent == players.end() ? nullptr : *opponent;
}

Ref<GameOverAction> HxGameProgressManager::ApplyGameOver(Ref<GameOverAction> over, int winnerId) {
    // In a game-over action, UserId is the winner and not the user who acted; RecordGameOver
    // relies on this.
    over->UserId = winnerId;
    over->TurnDate = Clock::Instance()->ServerTime();
    ProcessAction(over);
    return over;
}

// A seat that is still searching for an opponent counts as a person, so leaving at that stage is a
// resignation and not a win.
Ref<GameOverAction> HxGameProgressManager::Forfeit(int userId) {
    const auto peopleCount = std::ranges::count_if(CurrentGame->Players, [](auto& player) {
        return IsRealUser(player->UserId) || player->UserId == Constants::UserConstants::SEARCHING_USER_ID;
    });
    auto other = OpponentOf(userId);
    if (peopleCount != 1) return ApplyGameOver(Make<ResignAction>(), other ? other->UserId : 0);
    // Without a human opponent, the player ends the game but doesn't lose it.
    auto over = Make<GameOverAction>();
    over->ResultingStatus = GameStatus::Won;
    over->Reason = GameOverReason::USER_RESIGNED;
    return ApplyGameOver(over, userId);
}

Ref<GameOverAction> HxGameProgressManager::ForfeitOutOfTurn(int userId) {
    auto other = OpponentOf(userId);
    // Checked before an action is made, so the game is unchanged when this throws.
    if (!other) throw CommonException("Invalid State - Player other than Current doesn't exist");
    return ApplyGameOver(Make<OutOfTurnResignAction>(), other->UserId);
}

Ref<GameOverAction> HxGameProgressManager::RejectGame() {
    auto other = OpponentOf(CurrentGame->CurrentPlayerId);
    if (!other) throw CommonException("Invalid State - Player other that Current does't exist");
    return ApplyGameOver(Make<RejectGameAction>(), other->UserId);
}

Ref<GameOverAction> HxGameProgressManager::TimedModeSyncFailed() {
    auto resignation = Make<ResignAction>();
    resignation->Reason = GameOverReason::UNKNOWN;
    resignation->TimedModeSyncFailed = true;
    // The 0 means that nobody wins.
    return ApplyGameOver(resignation, 0);
}

}
