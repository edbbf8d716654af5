#include "match/aids/register.h"

#include "engine/parts.h"
#include "match/aids/blank_tile_vm.h"
#include "match/aids/celebration_vm.h"
#include "match/aids/footer.h"
#include "match/aids/game_header.h"
#include "match/aids/header_vm.h"
#include "match/aids/hints/hint_views.h"
#include "match/aids/ledger.h"
#include "match/aids/menu_vm.h"
#include "match/aids/messages.h"
#include "match/aids/meter/word_power_meter.h"
#include "match/aids/prize_vm.h"
#include "match/aids/score_pip_vm.h"
#include "match/aids/target_score_meter.h"
#include "match/aids/tile_swap.h"
#include "match/aids/timer_vm.h"
#include "match/aids/tooltip_vm.h"
#include "metagame/api/player_model.h"

namespace Lexaro {

void RegisterMatchAids() {
    RegisterHints();
    Parts::Register<BlankTileVM>("BlankTileVM");
    Parts::Register<BoardTooltipVM>("BoardTooltipVM");
    Parts::Register<CelebrationView>("CelebrationView");
    Parts::Register<CelebrationVM>("CelebrationVM");
    Parts::Register<CountVM>("CountVM");
    Parts::Register<DefinitionWindowVM>("DefinitionWindowVM");
    Parts::Register<DictionaryInfoVM>("DictionaryInfoVM");
    Parts::Register<DuelsHeaderTurnPipVM>("DuelsHeaderTurnPipVM");
    Parts::Register<GameHeaderVM<>>("GameHeaderVM");
    Parts::Register<GameLedgerAndTileBagVM>("GameLedgerAndTileBagVM");
    Parts::Register<GameLedgerItemVM>("GameLedgerItemVM");
    Parts::Register<GameLedgerVM>("GameLedgerVM");
    Parts::Register<GameTileBagVM>("GameTileBagVM");
    Parts::Register<HamburgerVM>("HamburgerVM");
    Parts::Register<LedgerLetterVM>("LedgerLetterVM");
    Parts::Register<LedgerWordVM>("LedgerWordVM");
    Parts::Register<LexaroFooterVM>("LexaroFooterVM");
    Parts::Register<LexaroHeaderVM>("LexaroHeaderVM");
    Parts::Register<LexaroMessageVM>("LexaroMessageVM");
    Parts::Register<LexaroPlayerTileBag>("LexaroPlayerTileBag");
    Parts::Register<LexaroToastVM>("LexaroToastVM");
    Parts::Register<PrizeVM>("PrizeVM");
    Parts::Register<ScorePipVM>("ScorePipVM");
    Parts::Register<TargetScoreMeterLoader>("TargetScoreMeterLoader");
    Parts::Register<TargetScoreMeterVM>("TargetScoreMeterVM");
    Parts::Register<TileSwapDropTarget>("TileSwapDropTarget");
    Parts::Register<TileSwapVM>("TileSwapVM");
    Parts::Register<TimerVM>("CountdownTimerVM");  // the framework has a TimerVM of its own
    Parts::Register<WordDefinitionItemVM>("WordDefinitionItemVM");
    Parts::Register<WordDefinitionVM>("WordDefinitionVM");
    Parts::Register<WordPowerMeterVM>("WordPowerMeterVM");
    Parts::Register<WordPowerPipVM>("WordPowerPipVM");
}

}
