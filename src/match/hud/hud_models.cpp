/*
 * Builds the models of header, footer, messages, ledger and tile bag for the open match and keeps
 * them up to date. The constructor fills them once and then connects to the game service, whose
 * general refresh signal recomputes everything, while narrower signals touch just the timer, the
 * played turn, the dragging state or the word count. Data is pulled from the services and the
 * board on each refresh, and views hear of it through RaiseChange. Because the record's scores can
 * be ahead of the board, opponents' turns that are not yet shown are passed to the header and kept
 * out of the ledger.
 */
#include "match/hud/hud_models.h"

#include "app/lobby/api/records/settings.h"
#include "match/hud/footer.h"
#include "match/hud/ledger.h"
#include "match/hud/messages.h"
#include "match/hud/target_score_meter.h"
#include "match/core/api/game_modes.h"
#include "match/core/board_model.h"
#include "match/core/game_boosts.h"
#include "match/core/game_data.h"
#include "match/core/open_match.h"
#include "match/core/turn_data.h"
#include "modes/api/blitz_clocks.h"
#include "modes/api/gauntlet_service.h"
#include "platform/foundation/api/records/game_lists.h"

namespace Lexaro {

namespace {

// Uses a service handle of its own, because the constructor's initializer list calls it before the
// member _game exists: members are built in the order of their declaration, and _game comes after
// the models.
Ref<LexaroGameData> OpenGame() {
    return Service<ILexaroGameService>()->Game();
}

Ref<LexaroFooterModel> FooterOf(const LexaroGameData& game) {
    return Make<LexaroFooterModel>(
        game.LexaroRulesType, game.GameMode(), game.IsTournament(), game.GameDetailDto->IsMultiplayer());
}

// The opponents' turns that the record's scores include, but that the board hasn't shown yet: the one that is
// being shown, and all after it. With more than two players, scores are updated as soon as a record arrives,
// so turns can be pending before any of them is being shown.
ILexaroTurnService::TurnList PendingTurns(const BoardModel& board, const GameDetailDto& record) {
    auto first = board.OpponentTurnPending();
    if (!first && !record.IsMultiplayer()) return {};
    ILexaroTurnService::TurnList turns;
    if (first) turns.push_back(first);
    // If the turn service holds another version of the record than the one whose scores are
    // displayed, its unseen turns don't belong to these scores. Then the turn being shown is the
    // only one counted.
    if (Service<ILexaroTurnService>()->GameDetailDto()->Version != record.Version) return turns;
    std::ranges::copy_if(board.UnseenTurns(), std::back_inserter(turns), [&](auto& turn) {
        // The turn being shown is already in the list and may also be among the unseen ones. If it
        // has id 7 and the unseen turns are 7, 8 and 9, the result is 7, 8, 9.
        if (first) return turn->ActionId != first->ActionId;
        return turn->IsCompleteTurn() && turn->CurrentPlayer() == CurrentPlayer::OPPONENT;
    });
    return turns;
}

// The turns for the ledger. It lists an opponent's turn only once the board has shown it, but the player's
// own even before the server has confirmed it.
ILexaroTurnService::TurnList ShownTurns(const BoardModel& board) {
    ILexaroTurnService::TurnList turns = Service<ILexaroTurnService>()->Turns();
    if (auto ownTurn = Service<ILexaroGameService>()->Match()->UnconfirmedTurn) turns.push_back(ownTurn);
    auto hiddenTurns = board.UnseenTurns();
    if (auto pending = board.OpponentTurnPending()) hiddenTurns.push_back(pending);
    for (auto& hidden : hiddenTurns) {
        // The player's own turns stay in the ledger, even if the board counts them as unseen.
        if (hidden->CurrentPlayer() != CurrentPlayer::OPPONENT) continue;
        std::erase_if(turns, [&](auto& turn) { return turn->ActionId == hidden->ActionId; });
    }
    return turns;
}

// Gives a null text if the game has no classic data, if that names no difficulty, or if the
// settings don't list the name.
Text DifficultyKeyOf(const LexaroGameData& game) {
    auto classic = game.ClassicLexaroDataParcel;
    if (!classic || classic->BotDifficultyKey.Empty()) return nullptr;
    auto keys = Settings::BotAiList();
    auto* key = keys.Find(classic->BotDifficultyKey);
    return key ? *key : nullptr;
}

}

HudModels::HudModels(BoardModel& board)
    : Header(Make<LexaroHeaderModel>(Service<ILexaroGameService>()->CanShowTallHeader())),
      Footer(FooterOf(*OpenGame())),
      Message(Make<LexaroMessageModel>(OpenGame()->LexaroRulesType)),
      Ledger(Make<GameLedgerModel>()),
      TileBag(Make<TileBagModel>()),
      _board(&board) {
    auto game = _game->Game();
    Service<ILexaroTurnService> turns;
    // Must come first, as it works out the turn numbers that the header reads next. The local turn
    // that is still pending is counted too.
    game->CalculateTurnCounts(turns->Turns(), turns->GetPendingLocalTurn());
    if (game->HasTurnLimit) {
        // This call sets the maximum number of turns. The later refreshes outside overtime pass
        // current values without a maximum, so it has to happen before the first Refresh.
        Header->InitTurnData(game->SelfTurn, game->SelfTurnCount, game->OpponentTurn, game->OpponentTurnCount,
            /*isOvertime=*/false);
    }
    Refresh();

    // The handlers use this object, so the connections must not outlive it. _connections is the
    // last member and is therefore destroyed first.
    _connections += _game->OnRefreshUI.Connect([this] { Refresh(); });
    _connections +=
        _game->OnPlayedTurn.Connect([this](const Ref<LexaroTurnData>& turn) { SetPlayedTurn(turn); });
    _connections += _game->OnRefreshTimer.Connect([this] {
        // RefreshTimer doesn't announce the change itself, since a full refresh does so at its
        // end. Called alone, it needs the RaiseChange below.
        RefreshTimer();
        Header->RaiseChange();
    });
    _connections += _game->OnTileDragging.Connect([this](bool dragging) {
        Footer->IsTileDragging = dragging;
        Footer->RaiseChange();
    });
    _connections +=
        _game->Boosts().PossibleWords.AddListener([this](int count) { Header->SetPossibleWordCount(count); });
}

// Defined here, where the types of the models are complete. The header file only declares them.
HudModels::~HudModels() = default;

void HudModels::Refresh() {
    auto game = _game->Game();
    // The board is held weakly and may be gone. The models then keep their last values.
    // RefreshTurnCounts and RefreshHeaderAndFooter rely on this check and don't repeat it.
    if (!game || !_board) return;
    RefreshTurnCounts();
    RefreshTimer();
    RefreshHeaderAndFooter();
    Message->Refresh(game, _board->LastProcessedTurn(), _board->IsGameOver(), _board->HasToReshuffle());
    // The ledger gets the players only once the header counts the racks, so that both settle the
    // remaining tiles at the same time. Until then the list is empty.
    const auto settledPlayers =
        Header->AreRacksCounted ? _game->Players() : std::vector<Ref<LexaroPlayerData>>();
    Ledger->Refresh(ShownTurns(*_board), settledPlayers, game->LexaroRulesType,
        Culture::Of(ToIsoString(game->GameLocale)));
    TileBag->Refresh(GetMenuLetterArray(*_board, /*includeBlanks=*/true, /*includeBoard=*/true),
        game->TilesLeft(), game->GameMode());
}

// In overtime, the dots in the header count extensions instead of turns.
void HudModels::RefreshTurnCounts() {
    auto game = _game->Game();
    if (!game->HasTurnLimit) return;
    int usedExtensions =
        GameModeExtensions::ShouldChangeOvertimeHeader(game->GameMode()) ? game->GetUsedExtends() : 0;
    if (usedExtensions > 0) {
        const int maxExtensions = game->GetNumMaximumExtensions();
        const int extensionsLeft = maxExtensions - usedExtensions;
        // The extension being played counts as remaining for the player. With 3 extensions of
        // which 1 is used, 2 are left and the player's side gets 3 of 3.
        Header->InitTurnData(/*selfTurnsRemaining=*/extensionsLeft + 1, /*selfMaxTurns=*/maxExtensions,
            /*opponentTurnsRemaining=*/extensionsLeft, /*opponentMaxTurns=*/usedExtensions,
            /*isOvertime=*/true);
    } else {
        Header->HydrateTurnData(
            game->SelfTurn, game->OpponentTurn, game->CurrentPlayer(), /*isOvertime=*/false);
    }
    Header->TurnCount = game->SelfTurn;
}

void HudModels::RefreshTimer() {
    auto game = _game->Game();
    // Checks the game again, because the timer signal gets here without passing through Refresh.
    if (!game || !game->HasTimer) return;
    bool isOneClock = game->LexaroRulesType == LexaroRulesType::ONE_PLAYER_TIMED;
    Header->HydrateTimeData(isOneClock ? game->StartingTimeLimit : game->TimeLimit, game->EndTurnTime);
}

void HudModels::RefreshHeaderAndFooter() {
    auto game = _game->Game();
    auto& record = *game->GameDetailDto;
    const auto pending = PendingTurns(*_board, record);
    // While an opponent's turn still waits to be shown, the footer treats the opponent as the
    // current player, even if the record has already moved on.
    Footer->CurrentPlayer = pending.empty() ? game->CurrentPlayer() : CurrentPlayer::OPPONENT;
    Footer->RaiseChange();

    if (auto target = GetParcel<TargetScoreDataParcel>(record.Data)) {
        // Made when the first target arrives and then reused, so that a view bound to the meter
        // keeps a living model.
        if (!Header->TargetScoreMeter) Header->TargetScoreMeter = Make<TargetScoreMeterModel>();
        Header->TargetScoreMeter->Hydrate(*target, record.Players.front()->Score);
    }
    const bool isGauntlet = GameModeExtensions::ChangesBoards(game->GameMode());
    // Without a level, the header keeps the one it had.
    if (auto level = isGauntlet ? Service<IGauntletService>()->CurrentLevel() : std::nullopt) {
        Header->CurrentLevel = level->LevelNumber;
        Header->IsDifficultyHard = level->IsHard;
    }
    if (ModeRules::HasPlayerClocks(game->GameMode())) {
        Header->BlitzClocks = Service<IBlitzService>()->GetClocks(record.GameId);
    }
    if (_game->IsMultiplayer()) Header->Players = _game->Players();
    // The header gets the game's actual current player, unlike the footer, and the pending turns
    // beside it, so that it can hold back points the player hasn't seen yet. RaiseChange follows
    // last, after all fields are set.
    Header->Init({
        .SelfData = _game->Self(),
        .OpponentData = _game->Opponent(),
        .CurrentPlayer = game->CurrentPlayer(),
        .CurrentPlayerId = record.CurrentPlayerId,
        .GameLocale = game->GameLocale,
        .LexaroRulesType = game->LexaroRulesType,
        .GameMode = game->GameMode(),
        .ShowLogo = !game->BoostDataParcel,
        .PendingTurns = pending,
        .IsOver = record.IsGameOver(),
        .AIDifficultyText = DifficultyKeyOf(*game),
        .ChatRoomId = record.ChatRoomId(),
    });
    Header->RaiseChange();
}

void HudModels::SetPlayedTurn(const Ref<LexaroTurnData>& turn) {
    // The flag is true until the player has played a turn: a count of 0 gives true, 1 gives false.
    Footer->SetLexaroTurnData(turn, _game->Game()->SelfPlayedTurnCount < 1);
    Header->SetLexaroTurnData(turn);
}

}
