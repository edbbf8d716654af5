/*
 * Bundles the views and services of the match aids into one Feature. One function registers the
 * view classes as parts, another registers the services, and the Feature refers to both, so that
 * nothing is registered until they are called. The start entry initializes the word power meter in
 * the LATE stage.
 */
#include "match/aids/register.h"

#include "engine/parts.h"
#include "match/aids/blank_tile_vm.h"
#include "match/aids/celebration_vm.h"
#include "match/aids/footer.h"
#include "match/aids/header_vm.h"
#include "match/aids/hints/hint_service.h"
#include "match/aids/hints/hint_views.h"
#include "match/aids/ledger.h"
#include "match/aids/menu_vm.h"
#include "match/aids/messages.h"
#include "match/aids/meter/word_power_meter.h"
#include "match/aids/meter/word_power_meter_service.h"
#include "match/aids/prize_vm.h"
#include "match/aids/score_pip_vm.h"
#include "match/aids/target_score_meter.h"
#include "match/aids/tile_swap.h"
#include "match/aids/timer_vm.h"
#include "match/aids/tooltip_vm.h"
#include "metagame/api/player_model.h"
#include "metagame/api/records/settings.h"

namespace Lexaro {

static void RegisterMatchAids() {
    RegisterHints();
    REGISTER_PARTS(BlankTileVM, BoardTooltipVM, CelebrationView, CelebrationVM, CountVM, DefinitionWindowVM,
        DictionaryInfoVM, DuelsHeaderTurnPipVM);
    REGISTER_PARTS(GameLedgerAndTileBagVM, GameLedgerItemVM, GameLedgerVM, GameTileBagVM, HamburgerVM, LedgerLetterVM,
        LedgerWordVM, LexaroFooterVM, LexaroHeaderVM, LexaroMessageVM, LexaroPlayerTileBag, LexaroToastVM, PrizeVM,
        ScorePipVM, TargetScoreMeterLoader, TargetScoreMeterVM, TileSwapDropTarget, TileSwapVM);
    // Anything that looks up this part by name has to use "CountdownTimerVM", not the name of the
    // class.
    Parts::Register<TimerVM>("CountdownTimerVM");  // the framework has a TimerVM of its own
    REGISTER_PARTS(WordDefinitionItemVM, WordDefinitionVM, WordPowerMeterVM, WordPowerPipVM);
}

static void RegisterMatchAidServices() {
    CommonServiceFactory::Register<IHintService, HintService>();
    // Unlike the hint service above, the meter is registered as a feature, with a setting, a
    // minimum client version and a lock. The FeatureName must be the one that MatchAidsFeature
    // initializes below.
    RegisterFeatureService<IWordPowerMeterService, WordPowerMeterService>(FeatureName::WORD_POWER_METER,
        {.IsOn = Settings::WpmFeatureEnabled, .Name = "wpm", .MinClientVersion = "1.63.0", .Lock = FeatureLocks::WORD_POWER_METER});
}

const Feature MatchAidsFeature{
    .parts = RegisterMatchAids,
    .services = RegisterMatchAidServices,
    .start = {{StartStage::LATE, Initialize<FeatureName::WORD_POWER_METER>}},
};

}
