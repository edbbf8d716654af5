/*
 * Bundles what the match screen's aids need at startup into one Feature value: a function that
 * registers the parts, one that registers the services, and a late start step for the word power
 * meter. Nothing is registered until startup code calls these functions.
 */
#include "match/hud/register.h"

#include "engine/parts.h"
#include "match/hud/blank_tile_vm.h"
#include "match/hud/board_key.h"
#include "match/hud/celebration_vm.h"
#include "match/hud/footer.h"
#include "match/hud/header_vm.h"
#include "match/hud/hints/hint_service.h"
#include "match/hud/hints/hint_views.h"
#include "match/hud/ledger.h"
#include "match/hud/menu_vm.h"
#include "match/hud/messages.h"
#include "match/hud/meter/word_power_meter.h"
#include "match/hud/meter/word_power_meter_service.h"
#include "match/hud/score_pip_vm.h"
#include "match/hud/target_score_meter.h"
#include "match/hud/tile_swap.h"
#include "match/hud/timer_vm.h"
#include "match/hud/tooltip_vm.h"
#include "metagame/api/player_model.h"
#include "metagame/api/records/settings.h"

namespace Lexaro {

static void RegisterMatchAids() {
    RegisterHints();
    // The lists continue one alphabetical order, with TimerVM in its place between the last two.
    REGISTER_PARTS(BlankTileVM, BoardKey, BoardTooltipVM, CelebrationView, CelebrationVM, CountVM,
        DefinitionWindowVM, DictionaryInfoVM, DuelsHeaderTurnPipVM);
    REGISTER_PARTS(GameLedgerAndTileBagVM, GameLedgerItemVM, GameLedgerVM, GameTileBagVM, HamburgerVM,
        LedgerEdge, LedgerLetterVM, LedgerWordVM, LexaroFooterVM, LexaroHeaderVM, LexaroMessageVM,
        LexaroPlayerTileBag, LexaroToastVM, ScorePipVM, TargetScoreMeterLoader, TargetScoreMeterVM,
        TileSwapDropTarget, TileSwapVM);
    Parts::Register<TimerVM>("CountdownTimerVM");  // the framework has another TimerVM
    REGISTER_PARTS(WordDefinitionItemVM, WordDefinitionVM, WordPowerMeterVM, WordPowerPipVM);
}

static void RegisterMatchAidServices() {
    // Hints are a plain service, with no config switch or lock.
    CommonServiceFactory::Register<IHintService, HintService>();
    // The feature name has to match the one in IsEnabled and in the start entry below, and the
    // lock is the one that EnabledStatusChange reports.
    RegisterFeatureService<IWordPowerMeterService, WordPowerMeterService>(FeatureName::WORD_POWER_METER,
        {.IsOn = Settings::WpmFeatureEnabled,
            .Name = "wpm",
            .MinClientVersion = "1.63.0",
            .Lock = FeatureLocks::WORD_POWER_METER});
}

const Feature MatchAidsFeature{
    .parts = RegisterMatchAids,
    .services = RegisterMatchAidServices,
    .start = {{StartStage::LATE, Initialize<FeatureName::WORD_POWER_METER>}},
};

}
