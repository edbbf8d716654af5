/*
 * Reads the server's game record into fields and derives the turns left, the last turn and the end
 * of the current turn from them. Refresh comes first, since the other calculations use the
 * parcels, limits and rules type that it stores. CalculateTurnCounts then subtracts the turns
 * played and settles the last turn again. CalculateEndTurnTime works from the time limit, the last
 * turn's date and the moment of the last refresh.
 */
#include "match/core/game_data.h"

#include "match/core/api/game_modes.h"
#include "match/core/api/records/settings.h"
#include "match/core/turn_data.h"
#include "modes/api/express_service.h"
#include "modes/api/gauntlet_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/log.h"
#include "rules/board/api/records/board.h"
#include "rules/board/game_options.h"
#include "rules/play/api/records/game_flow_actions.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

namespace {

// Whether a message says how many turns are left. It comes at certain percentages of all turns, rounded up.
bool ShouldShowTurnMessageExpress(int turn, int numTurns) {
    auto percentages = Service<ILexaroExpressService>()->ShowTurnsPercentages();
    // At 50 percent of 15 turns, (750 + 99) / 100 gives 8, which is 7.5 rounded up.
    return std::ranges::any_of(
        percentages, [&](int percent) { return turn == (percent * numTurns + 99) / 100; });
}

}

// ---- Reading the record ----

void LexaroGameData::Refresh(Ref<::Lexaro::GameDetailDto> game) {
    GameDetailDto = std::move(game);
    auto& parcels = GameDetailDto->Data;
    if (auto header = GetParcel<GameHeaderDataParcel>(parcels)) {
        GameLocale = header->Locale;
        TournamentId = header->Metadata.Get("TournamentId");
    }
    // A parcel that the record lacks becomes null here, so the methods below test for null to
    // learn what kind of game this is.
    ClassicLexaroDataParcel = GetParcel<::Lexaro::ClassicLexaroDataParcel>(parcels);
    SitNGoDataParcel = GetParcel<::Lexaro::SitNGoDataParcel>(parcels);
    BoostDataParcel = GetParcel<BoostsDataParcel>(parcels);
    WordPowerDataParcel = GetParcel<WordPowerMeterDataParcel>(parcels);
    GauntletDataParcel = GetParcel<::Lexaro::GauntletDataParcel>(parcels);
    AdventureDataParcel = GetParcel<::Lexaro::AdventureDataParcel>(parcels);
    BlitzTimerDataParcel = GetParcel<::Lexaro::BlitzTimerDataParcel>(parcels);
    // The order matters: ReadLastTurnDate needs the time limit from ReadTimer, and the rules type
    // and FirstTurn from ReadTurnLimit. CalculateLastTurn depends on the rules type as well.
    ReadTimer();
    ReadTurnLimit();
    ReadLastTurnDate();
    CalculateLastTurn();
    // CalculateEndTurnTime measures from here how much time the player has lost.
    _lastRefreshTime = Clock::Instance()->ServerTime();
}

void LexaroGameData::ReadTimer() {
    auto timer = GetParcel<TimeLimitDataParcel>(GameDetailDto->Data);
    HasTimer = timer != nullptr;
    if (!timer) return;
    TimeLimit = timer->TimeLimit * 0.001f;  // the record counts milliseconds
    // The player may open a round that has already begun. ReadLastTurnDate only handles the first turn.
    if (StartingTimeLimit == 0) StartingTimeLimit = TimeLimit;
    BufferTime = timer->TimeLimitConfirmationBuffer * 0.001f;
    ExpirationTime = timer->Expiration;
    if (int limit = timer->PassOnExpireTurnLimit; limit > 0) {
        // With a limit of 3 and one automatic pass in a row, 2 are left. The result never falls
        // below 0, and without a positive limit the field isn't touched.
        AutoPassesLeft = std::max(0, limit - GetNumConsecutiveAutopasses(SelfUserId));
    }
}

void LexaroGameData::ReadTurnLimit() {
    using enum ::Lexaro::LexaroRulesType;
    LexaroRulesType = REGULAR;
    auto limit = GetParcel<TurnLimitDataParcel>(GameDetailDto->Data);
    // Needs both parcels, because the turns played are read from the classic one. Without a limit,
    // FirstTurn is therefore false.
    HasTurnLimit = limit && ClassicLexaroDataParcel;
    FirstTurn = HasTurnLimit && ClassicLexaroDataParcel->TurnCount() == 0;
    if (HasTurnLimit) {
        LexaroRulesType = GameModeExtensions::LimitedRules(GameMode());
        TurnCount = limit->TurnLimit;
        // If TurnsSharedBy gives 2, a limit of 20 leaves each side 10 turns. The division drops
        // any remainder.
        SelfTurnCount = OpponentTurnCount = TurnCount / GameModeExtensions::TurnsSharedBy(GameMode());
    }
    // Later choices replace earlier ones: player clocks win over the limited rules, and a modern
    // match with several players wins over both.
    if (ModeRules::HasPlayerClocks(GameMode())) LexaroRulesType = TWO_PLAYER_TIMED_BLITZ;
    if (GameModeExtensions::IsModern(GameMode()) && GameDetailDto->IsMultiplayer()) {
        LexaroRulesType = MULTIPLAYER_TURNBASED;
    }
}

void LexaroGameData::ReadLastTurnDate() {
    LastTurnDate = GameDetailDto->LastTurnDate;
    if (LexaroRulesType == ::Lexaro::LexaroRulesType::ONE_PLAYER_TIMED) {
        LastTurnDate = GameDetailDto->StartDate;
    }
    // The loop below starts at size - 1, which would wrap around for an empty list, and back()
    // needs an element.
    if (!ClassicLexaroDataParcel || ClassicLexaroDataParcel->Actions.empty()) return;
    auto& actions = ClassicLexaroDataParcel->Actions;
    // Walks from the newest action to the oldest and takes the date of the first completed turn.
    // If there is none, the date chosen above remains.
    for (size_t i = actions.size() - 1; i > 0; --i) {  // the first action starts the game
        if (actions[i]->ActionType() != ActionType::COMPLETE_TURN) continue;
        LastTurnDate = actions[i]->TurnDate;
        break;
    }
    if (!FirstTurn) return;
    // Before any turn is played, the clock starts with the latest action instead, and the starting
    // limit follows the current one.
    LastTurnDate = actions.back()->TurnDate;
    StartingTimeLimit = TimeLimit;
}

// ---- Turns ----

void LexaroGameData::CalculateTurnCounts(const TurnList& turns, bool pendingLocalTurn) {
    SelfPlayedTurnCount = OpponentPlayedTurnCount = 0;
    for (auto& turn : turns) {
        // Turns with an error or not yet complete don't use up the limit.
        if (turn->HasErrorStatus() || !turn->IsCompleteTurn()) continue;
        if (turn->CurrentPlayer() == ::Lexaro::CurrentPlayer::SELF) {
            ++SelfPlayedTurnCount;
        } else {
            ++OpponentPlayedTurnCount;
        }
    }
    // The pending turn counts as 1 against the player's own turns, but not against Turn. With 10
    // turns each, 4 played by the player and 3 by the opponent, a pending turn leaves SelfTurn at
    // 5 and Turn at 13.
    SelfTurn = SelfTurnCount - SelfPlayedTurnCount - pendingLocalTurn;
    OpponentTurn = OpponentTurnCount - OpponentPlayedTurnCount;
    Turn = TurnCount - SelfPlayedTurnCount - OpponentPlayedTurnCount;
    // Must follow the subtraction, because the last turn is recognized by SelfTurn or Turn being
    // 1.
    CalculateLastTurn();
}

void LexaroGameData::CalculateLastTurn() {
    using enum ::Lexaro::LexaroRulesType;
    bool isOwnLastTurn = CurrentPlayer() == ::Lexaro::CurrentPlayer::SELF && SelfTurn == 1;
    switch (LexaroRulesType) {
        case ONE_PLAYER_TIMED:
            LastTurn = (Turn == 1 || SelfTurn == 1) && HasTurnLimit && !FirstTurn;
            ShowTurnMessage = LastTurn && IsOvertimeAvailable();
            break;
        case TWO_PLAYER_TIMED:
            LastTurn = isOwnLastTurn;
            ShowTurnMessage = isOwnLastTurn;
            break;
        case TWO_PLAYER_TURNBASED:
            // Unlike in the timed cases, the flag is kept once set, so it still holds when the
            // opponent is to move or SelfTurn has dropped to 0.
            LastTurn |= isOwnLastTurn;
            ShowTurnMessage = LastTurn || ShouldShowTurnMessageExpress(SelfTurn, SelfTurnCount);
            break;
        case ONE_PLAYER_TURNBASED:
            LastTurn |= isOwnLastTurn;
            ShowTurnMessage = LastTurn || ShouldShowTurnMessageGauntlet(SelfTurn, SelfTurnCount);
            break;
        default: LastTurn = false;
    }
}

bool LexaroGameData::ShouldShowTurnMessageGauntlet(int turn, int numTurns) const {
    // Once the game has been extended, the messages at set turns no longer appear.
    if (GetUsedExtends() > 0) return false;
    auto shown = Settings::GauntletShowTurnMessage().Get(numTurns);
    return std::ranges::count(shown, turn) > 0;
}

int LexaroGameData::GetUsedExtends() const {
    if (!ClassicLexaroDataParcel) return 0;
    return int(std::ranges::count_if(ClassicLexaroDataParcel->Actions,
        [](auto& action) { return action.template Is<ExtendGameAction>(); }));
}

int LexaroGameData::GetNumMaximumExtensions() const {
    if (!GauntletDataParcel) return 0;
    auto purchases = Service<IGauntletService>()->AvailablePurchases();
    size_t boards = GauntletDataParcel->Boards.size();
    // The list is indexed by the number of boards, so three boards use the entry at index 2.
    if (boards > 0 && boards <= purchases.size()) return purchases[boards - 1];
    Log::Warn("[Gauntlet] No num extensions found for n boards", {{"num_boards", int(boards)}});
    // The size is cast to int before subtracting, so that an empty list gives -1, raised to 0, and
    // not a huge number.
    return std::max(0, int(purchases.size()) - 1);
}

int LexaroGameData::ExtensionsRemaining() const {
    // The first parcel present decides. An adventure has no counter here and always reports one
    // extension.
    if (SitNGoDataParcel) return SitNGoDataParcel->ExtensionsRemaining;
    if (GauntletDataParcel) return GauntletDataParcel->ExtensionsRemaining;
    return AdventureDataParcel ? 1 : 0;
}

bool LexaroGameData::IsOvertimeAvailable() const {
    using enum ::Lexaro::GameOverReason;
    return ExtensionsRemaining() > 0 && HasTurnLimit && !FirstTurn && GameOverReason() != USER_RESIGNED &&
        GameOverReason() != USER_RESIGNED_OUT_OF_TURN;
}

// ---- Time ----

int LexaroGameData::GetNumConsecutiveAutopasses(int userId) const {
    if (!ClassicLexaroDataParcel) return 0;
    int count = 0;
    // Goes backwards and skips other users and actions that don't complete a turn. The user's
    // first turn that wasn't an automatic pass ends the count: a played turn followed by two
    // automatic passes gives 2.
    for (auto& action : std::views::reverse(ClassicLexaroDataParcel->Actions)) {
        if (action->UserId != userId || !action.Is<CompleteTurnActionBase>()) continue;
        if (!action.Is<AutoPassAction>()) break;
        ++count;
    }
    return count;
}

// The player gets back the time that was lost because the record came late or the board was still showing a
// turn, but no more than the buffer that the server allows. A solo round has one clock for all its turns, so
// there the lost time is added only once, even if the round is extended while it runs.
void LexaroGameData::CalculateEndTurnTime(const Ref<LexaroTurnData>& lastShownTurn) {
    auto clock = Clock::Instance();
    DateTime now = clock->ServerTime();
    double bufferSeconds = std::trunc(BufferTime);
    // The delay is rounded up and the buffer down, so 2.3 seconds with a buffer of 5.8 give 3,
    // while 9 seconds give 5.
    double extraSeconds = std::min(std::ceil((now - _lastRefreshTime).TotalSeconds()), bufferSeconds);
    if (LexaroRulesType == ::Lexaro::LexaroRulesType::ONE_PLAYER_TIMED) {
        // True if the round's end is unchanged or the earlier end is still ahead. The time added
        // before is then recovered from the old values, so this must happen before _roundEnd is
        // overwritten. With an old end at 100 and a maximum at 103, an extension to 160 gives 163.
        if (_roundEnd == ExpirationTime || _roundEnd > now) {
            extraSeconds = (MaxTurnTime - _roundEnd).TotalSeconds();
        }
        _roundEnd = ExpirationTime;
        MaxTurnTime = ExpirationTime.AddSeconds(extraSeconds);
        EndTurnTime = MaxTurnTime;
    } else {
        // Time spent showing the last turn is added, then capped again: 3 seconds plus a delay of
        // 4 stay at 5 if the buffer is 5.
        if (lastShownTurn &&
            (lastShownTurn->DidThisTurnAnimate || CurrentPlayer() == ::Lexaro::CurrentPlayer::OPPONENT)) {
            extraSeconds =
                std::min(extraSeconds + std::ceil(lastShownTurn->CalculateTimeDelay()), bufferSeconds);
        }
        constexpr double marginSeconds = 0.1;
        DateTime begin = LastTurnDate.value_or(now);
        // The maximum includes the whole buffer and a margin, the shown end only the time lost.
        // With a limit of 60, a buffer of 5 and 3 seconds lost, they fall 65.1 and 63 seconds
        // after the turn began.
        MaxTurnTime = begin.AddSeconds(TimeLimit + bufferSeconds + marginSeconds);
        EndTurnTime = begin.AddSeconds(TimeLimit + extraSeconds);
    }
    // Only EndTurnTime is shifted. MaxTurnTime stays on the server's clock, because a later call
    // subtracts _roundEnd from it.
    EndTurnTime = EndTurnTime + (clock->DeviceTime() - now);  // from the server's clock to the device's
    Log::Info("CalculateEndTurnTime",
        {{"EndTurnTime", EndTurnTime}, {"MaxTurnTime", MaxTurnTime}, {"TimeLimit", TimeLimit},
            {"AdditionalTime", extraSeconds}, {"LastTurnTime", LastTurnDate}, {"server_time", now}});
}

// ---- What the player may do, and is shown ----

CurrentPlayer LexaroGameData::CurrentPlayer() const {
    using enum ::Lexaro::CurrentPlayer;
    // Without a record, and for any other player's id, this is OPPONENT.
    return GameDetailDto && GameDetailDto->CurrentPlayerId == SelfUserId ? SELF : OPPONENT;
}

int LexaroGameData::TilesLeft() const {
    // A missing bag counts as 0 tiles, which GameBoosts treats as an empty bag.
    return ClassicLexaroDataParcel && ClassicLexaroDataParcel->TileBag
        ? ClassicLexaroDataParcel->TileBag->TilesLeft()
        : 0;
}

bool LexaroGameData::ShouldShowUpsell() const {
    using enum ::Lexaro::LexaroRulesType;
    return IsGameTurnBased() || LexaroRulesType == ONE_PLAYER_SCORE ||
        LexaroRulesType == ONE_PLAYER_REACH_FINISH_LINE;
}

bool LexaroGameData::ShouldShowEott() const {
    return LexaroRulesTypeExtensions::ShouldShowEott(LexaroRulesType) &&
        GameModeExtensions::ShouldShowEOTT(GameMode());
}

// A match of three or four can't be cancelled, because the others play on and one of them wins.
bool LexaroGameData::CanCancel() const {
    // Relies on the counts from CalculateTurnCounts and on a record being present. A single
    // completed turn by either side rules out cancelling.
    return GameModeExtensions::CanCancel(GameMode()) && !ModeRules::IsForfeitLoss(GameMode()) &&
        !GameDetailDto->IsMultiplayer() && SelfPlayedTurnCount + OpponentPlayedTurnCount == 0;
}

bool LexaroGameData::IsForfeitLoss() const {
    // The comparison is strict, so exactly FORFEITLOSS_MAX turns don't yet make it a loss by this
    // rule.
    return ModeRules::IsForfeitLoss(GameMode()) ||
        SelfPlayedTurnCount + OpponentPlayedTurnCount > FORFEITLOSS_MAX;
}

bool LexaroGameData::CanZoom() const {
    auto board = BoardLayout();
    // Without a board layout there is no zoom. A wide enough board also needs turn-based rules or
    // a mode that permits it.
    return board && board->Width >= MIN_WIDTH_ZOOM &&
        (IsGameTurnBased() || GameModeExtensions::CanZoom(GameMode()));
}

}
