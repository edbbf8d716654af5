#include "modes/daily_puzzle/register.h"

#include "app/games/cards/game_card_kinds.h"
#include "modes/daily_puzzle/daily_puzzle_service.h"
#include "modes/daily_puzzle/play_popup.h"

namespace Lexaro {

namespace {

// What its card says of the day, while there are words to find.
class DailyPuzzleGameCardVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override {
        binder.Field("_timer", _timer);
        binder.Field("_isNew", _isNew);
        binder.Field("_pieces", _pieces);
    }
    void OnEnabled() override {
        _updated = DomainEvents::RegisterDomainEventHandler<DailyPuzzleDataUpdated>([this](auto&) { UpdateValues(); });
        UpdateValues();
    }
    void OnDisabled() override { _updated = {}; }
    void UpdateValues() {
        auto puzzle = TheDailyPuzzle();
        _timer.Set(puzzle->Expires());
        _isNew.Set(puzzle->IsNewPuzzle);
        _pieces.Set(Concat(puzzle->GetDailyPieces(), '/', DailyPuzzleService::MAX_DAILY_PIECES));
    }

    Observable<DateTime> _timer;
    Observable<bool> _isNew;
    Observable<Text> _pieces;
    Connection _updated;
};

}

void RegisterDailyPuzzleServices() {
    CommonServiceFactory::Register<IDailyPuzzleService, DailyPuzzleService>();
    auto kinds = CommonServiceFactory::GetService<GameCardKinds>();
    kinds->AddOneCard({.kind = GameCardTemplates::DAILY_PUZZLE, .section = HomeLobbyCards::DAILY_PUZZLE, .needsNetwork = false,
                       .belongs = [] { return TheDailyPuzzle()->IsReadyAndEnabled() && !TheDailyPuzzle()->IsDayCompleted(); }});
    kinds->AddHandler(GameCardTemplates::DAILY_PUZZLE, [](auto&) { TheDailyPuzzle()->GoToGame(DailyPuzzleCreationFunnel::EndOfTurnTray); });
}

void RegisterDailyPuzzle() {
    Parts::Register<DailyPuzzleGameCardVM>("DailyPuzzleGameCardVM");
    Parts::Register<DailyPuzzlePopupContent>("DailyPuzzlePopupContent");
    Parts::Register<DailyPuzzleWheelVM>("DailyPuzzleWheelVM");
    Parts::Register<DailyPuzzleTileVM>("DailyPuzzleTileVM");
    Parts::Register<DailyPuzzleLineManager>("DailyPuzzleLineManager");
    Parts::Register<DailyPuzzleFormingWordVM>("DailyPuzzleFormingWordVM");
    Parts::Register<DailyPuzzleFlyingVM>("DailyPuzzleFlyingVM");
    Parts::Register<DailyPuzzleFlights>("DailyPuzzleFlights");
    Parts::Register<DailyPuzzleWordRowVM>("DailyPuzzleWordRowVM");
    Parts::Register<DailyPuzzleWordRowCellVM>("DailyPuzzleWordRowCellVM");
    Parts::Register<DailyPuzzleScoreMeterVM>("DailyPuzzleScoreMeterVM");
    Parts::Register<DailyPuzzlePiecesVM>("DailyPuzzlePiecesVM");
    Parts::Register<DailyPuzzleHintVM>("DailyPuzzleHintVM");
    Parts::Register<DailyPuzzleHeaderVM>("DailyPuzzleHeaderVM");
    Parts::Register<DailyPuzzlePrompt>("DailyPuzzlePrompt");
    Parts::Register<DailyPuzzleGenericMascotPopupContent>("DailyPuzzleGenericMascotPopupContent");
    Parts::Register<DailyPuzzleIntroPopup>("DailyPuzzleIntroPopup");
    Parts::Register<DailyPuzzleHowToPlayPopupContent>("DailyPuzzleHowToPlayPopupContent");
    Parts::Register<DailyPuzzleWordLedgerPopupContent>("DailyPuzzleWordLedgerPopupContent");
    Parts::Register<DailyPuzzleWordsGroupVM>("DailyPuzzleWordsGroupVM");
    Parts::Register<DailyPuzzleWordsLedgerRowVM>("DailyPuzzleWordsLedgerRowVM");
    Parts::Register<DailyPuzzleCalendarPopupContent>("DailyPuzzleCalendarPopupContent");
    Parts::Register<DailyPuzzleCalendarRewardVM>("DailyPuzzleCalendarRewardVM");
    Parts::Register<DailyPuzzleCurrentLanguagePopupContent>("DailyPuzzleCurrentLanguagePopupContent");
    Parts::Register<DailyPuzzleLanguageSelectionPopupContent>("DailyPuzzleLanguageSelectionPopupContent");
}

}
