/*
 * Connects the daily puzzle to the app through one constant, which lists the functions to call for
 * its parts, its services, its late start, its link and its fact. The service is registered
 * together with the kind of card that leads to the puzzle. Card, link and fact hold no copy of the
 * day's state: they ask TheDailyPuzzle() whenever they are called. The card's view does the same,
 * on enabling and after each data update. The card and the link both open the game through
 * GoToGame, each with its own funnel value.
 */
#include "modes/daily_puzzle/register.h"

#include "app/games/cards/game_card_kinds.h"
#include "modes/daily_puzzle/daily_puzzle_service.h"
#include "modes/daily_puzzle/play_popup.h"

namespace Lexaro {

namespace {

// The puzzle's card among the player's games. It is shown until the day is solved.
class DailyPuzzleGameCardVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _timer, _isNew, _pieces); }
    void OnEnabled() override {
        _updateConnection = DomainEvents::RegisterDomainEventHandler<DailyPuzzleDataUpdated>(
            [this](auto&) { UpdateValues(); });
        // Updates that came while the card was disabled had no handler here, so the values are
        // read once now.
        UpdateValues();
    }
    // The handler captures this, so the subscription must not outlast the time in which the card
    // is enabled.
    void OnDisabled() override { _updateConnection = {}; }
    void UpdateValues() {
        auto puzzle = TheDailyPuzzle();
        _timer.Set(puzzle->Expires());
        _isNew.Set(puzzle->IsNewPuzzle);
        _pieces.Set(Concat(puzzle->GetDailyPieces(), '/', DailyPuzzleService::MAX_DAILY_PIECES));
    }

    Observable<DateTime> _timer;
    Observable<bool> _isNew;
    Observable<Text> _pieces;
    Connection _updateConnection;
};

}

static void RegisterDailyPuzzleServices() {
    CommonServiceFactory::Register<IDailyPuzzleService, DailyPuzzleService>();
    Service<GameCardKinds> kinds;
    kinds->AddSingleCardKind({.kind = GameCardTemplates::DAILY_PUZZLE,
        .section = HomeLobbyCards::DAILY_PUZZLE,
        .needsNetwork = false,
        .isAvailable = [] {
            return TheDailyPuzzle()->IsReadyAndEnabled() && !TheDailyPuzzle()->IsDayCompleted();
        }});
    kinds->AddHandler(GameCardTemplates::DAILY_PUZZLE,
        [](auto&) { TheDailyPuzzle()->GoToGame(DailyPuzzleCreationFunnel::EndOfTurnTray); });
}

static void RegisterDailyPuzzle() {
    REGISTER_PARTS(DailyPuzzleGameCardVM, DailyPuzzlePopupContent, DailyPuzzleWheelVM, DailyPuzzleTileVM,
        DailyPuzzleLineManager, DailyPuzzleFormingWordVM, DailyPuzzleFlyingVM, DailyPuzzleFlights,
        DailyPuzzleWordRowVM, DailyPuzzleWordRowCellVM, DailyPuzzleScoreMeterVM, DailyPuzzlePiecesVM,
        DailyPuzzleHintVM, DailyPuzzleHeaderVM, DailyPuzzleTitle, DailyPuzzleGenericMascotPopupContent,
        DailyPuzzleIntroPopup, DailyPuzzleHowToPlayPopupContent, DailyPuzzleWordLedgerPopupContent,
        DailyPuzzleWordsGroupVM, DailyPuzzleWordsLedgerRowVM, DailyPuzzleCalendarPopupContent,
        DailyPuzzleCalendarRewardVM, DailyPuzzleCurrentLanguagePopupContent,
        DailyPuzzleLanguageSelectionPopupContent);
}

const Feature DailyPuzzleFeature{
    .parts = RegisterDailyPuzzle,
    .services = RegisterDailyPuzzleServices,
    .start = {{StartStage::LATE, Initialize<IDailyPuzzleService>}},
    .links = {{.route = TopLevelRoute::DAILY_PUZZLE,
        .find =
            [](auto&, auto&) {
                TheDailyPuzzle()->GoToGame(DailyPuzzleCreationFunnel::Deeplink);
                // GoToGame has already opened the puzzle, so the returned model names no view.
                return Make<NavigationModel>(NavigationViews::NONE, "");
            }}},
    .facts = {{"DailyPuzzleSolved",
        [] {
            const auto puzzle = TheDailyPuzzle();
            // As long as nothing has been loaded, the player may have solved the puzzle on another device.
            const bool isKnown = puzzle->DayData() || puzzle->IsNewPuzzle;
            // The empty value means unknown. With no day data and IsNewPuzzle false, the fact is
            // left open instead of being reported as unsolved.
            return isKnown ? Value(puzzle->IsDayCompleted()) : Value();
        }}},
};

}
