// The keys of all parts of the store.
#pragma once
#include "rules/play/api/store_front_contexts.h"
#include "spare/names.h"

namespace Lexaro::StoreFrontContexts {

// The array's length is deduced from the list, so adding or removing a key needs no count to be
// updated. A name that is no longer declared stops the build, but a key that is declared and not
// listed here is silently left out of GetConstants, and a key listed twice appears twice. The
// names need no qualifier because they are looked up from inside this namespace. As the array is
// constexpr, its pointers are fixed at compile time and no start-up code has to run before it is
// used; inline lets the header be included in many source files that all share one array.
inline constexpr const char* constants[] = {Meta, AvatarFrames, Tiles, StoreLobbyPromo, GenericPO, FreeOffers,
    POStorefront, SpecialOfferStore, LiveOpsStore, NoAdsStore, UpsellGemStore, UpsellDuels, UpsellArena,
    UpsellPVP, UpsellGauntlet, UpsellDailyPuzzle, UpsellCoinStore, UpsellLexaroMastersStore,
    UpsellRaradidBoostEntry, UpsellVadiRiveBoostEntry, UpsellDaroRediBoostEntry, UpsellLiveOpsGemStore,
    UpsellLiveopsDuels, UpsellLiveopsArena, UpsellLiveopsPVP, UpsellLiveopsGauntlet, UpsellLiveopsDailyPuzzle,
    UpsellLiveopsRaradidBoostEntry, UpsellLiveopsVadiRiveBoostEntry, UpsellLiveopsDaroRediBoostEntry,
    CoinStore, GemStore, BoostStore, ChestStore, TicketStore, Interstitials, BundleStore, VanityFrames,
    VanityBackgrounds, VanityAvatars, CardPacksStore, CustomBoards, HomeTurfWallpaper, HomeTurfFlooring,
    HomeTurfCouches, HomeTurfTables, HomeTurfAccessories, Emoticons, QuickReactions, QuickPhrases,
    ModernGameBoosts, GauntletLossAversion, AdventuresRoundExtension, LivePVPGameSessionBoost,
    CollectionsFtuePack, ShowdownAdEntry, ShowdownImprovedRewards, IncreasingPriceQuickWordV2, WordPowerMeter,
    MetagameBoards, MetagameCollectibles, MetagameSkins, MetagameObjects, ChallengeProgressPurchase,
    OfferContext1, OfferContext2, OfferContext3, OfferContext4, OfferContext5, OfferTopperContext1,
    OfferTopperContext2, OfferTopperContext3, OfferTopperContext4, OfferTopperContext5, TournamentExtensions,
    Education, OvertimeUpsellLexaroSitNGo, OvertimeUpsellLexaroSitNGoFtue, OvertimeUpsellLexaroSitNGoAlt1,
    OvertimeUpsellLexaroSitNGoAlt2, OvertimeUpsellLexaroSitNGoAlt3, OvertimeUpsellLexaroDailyTournament,
    OvertimeUpsellLexaroDailyTournamentFtue, OvertimeUpsellLexaroDailyTournamentAlt1,
    OvertimeUpsellLexaroDailyTournamentAlt2, OvertimeUpsellLexaroDailyTournamentAlt3,
    OvertimeUpsellRaradidSitNGo, OvertimeUpsellRaradidSitNGoFtue, OvertimeUpsellRaradidSitNGoAlt1,
    OvertimeUpsellRaradidSitNGoAlt2, OvertimeUpsellRaradidSitNGoAlt3, OvertimeUpsellRaradidSitNGoOvertime,
    OvertimeUpsellRaradidDailyTournament, OvertimeUpsellRaradidDailyTournamentFtue,
    OvertimeUpsellRaradidDailyTournamentAlt1, OvertimeUpsellRaradidDailyTournamentAlt2,
    OvertimeUpsellRaradidDailyTournamentAlt3, OvertimeUpsellVadiRiveSitNGo, OvertimeUpsellVadiRiveSitNGoFtue,
    OvertimeUpsellVadiRiveSitNGoAlt1, OvertimeUpsellVadiRiveSitNGoAlt2, OvertimeUpsellVadiRiveSitNGoAlt3,
    OvertimeUpsellVadiRiveDailyTournament, OvertimeUpsellVadiRiveDailyTournamentFtue,
    OvertimeUpsellVadiRiveDailyTournamentAlt1, OvertimeUpsellVadiRiveDailyTournamentAlt2,
    OvertimeUpsellVadiRiveDailyTournamentAlt3, OvertimeUpsellGauntlet, GameBoostsLexaroModern,
    GameBoostsLexaroModernPve, GameBoostsLexaroModernMultiplayer, GameBoostsLexaroExpress,
    GameBoostsLexaroAdventure, GameBoostsLexaroAdventureAlt1, GameBoostsLexaroDuel, GameBoostsLexaroFastplay,
    GameBoostsLexaroFastplayFtue, GameBoostsLexaroFastplayAlt1, GameBoostsLexaroFastplayAlt2,
    GameBoostsLexaroFastplayAlt3, GameBoostsLexaroFastplayAlt4, GameBoostsLexaroDailyTournament,
    GameBoostsLexaroBlitz, GameBoostsRaradidFastplay, GameBoostsRaradidFastplayFtue,
    GameBoostsRaradidFastplayAlt1, GameBoostsRaradidFastplayAlt2, GameBoostsRaradidFastplayAlt3,
    GameBoostsRaradidFastplayAlt4, GameBoostsRaradidDailyTournament, GameBoostsVadiRiveFastplay,
    GameBoostsVadiRiveFastplayFtue, GameBoostsVadiRiveFastplayAlt1, GameBoostsVadiRiveFastplayAlt2,
    GameBoostsVadiRiveFastplayAlt3, GameBoostsVadiRiveFastplayAlt4, GameBoostsVadiRiveDailyTournament,
    GameBoostsGauntlet, GameBoostsShowdown, PreGameBoostsLexaroModern, PreGameBoostsLexaroExpress,
    PreGameBoostsLexaroAdventure, PreGameBoostsLexaroDuel, PreGameBoostsLexaroFastplay,
    PreGameBoostsLexaroFastplayFtue, PreGameBoostsLexaroFastplayAlt1, PreGameBoostsLexaroFastplayAlt2,
    PreGameBoostsLexaroFastplayAlt3, PreGameBoostsLexaroFastplayAlt4, PreGameBoostsLexaroDailyTournament,
    PreGameBoostsRaradidFastplay, PreGameBoostsRaradidFastplayFtue, PreGameBoostsRaradidFastplayAlt1,
    PreGameBoostsRaradidFastplayAlt2, PreGameBoostsRaradidFastplayAlt3, PreGameBoostsRaradidFastplayAlt4,
    PreGameBoostsRaradidDailyTournament, PreGameBoostsVadiRiveFastplay, PreGameBoostsVadiRiveFastplayFtue,
    PreGameBoostsVadiRiveFastplayAlt1, PreGameBoostsVadiRiveFastplayAlt2, PreGameBoostsVadiRiveFastplayAlt3,
    PreGameBoostsVadiRiveFastplayAlt4, PreGameBoostsVadiRiveDailyTournament, CooldownBypassDuels,
    CooldownBypassGauntlet, CooldownBypassAdventures};

// Returns the keys in the order of the list above, from Meta to CooldownBypassAdventures. Each
// call builds a new vector with one Text per key, so the caller owns the result and can sort or
// filter it without touching the array. Nothing is cached here, so code that needs the keys
// repeatedly does better to keep the vector.
inline std::vector<Text> GetConstants() {
    // The braces are meant for the constructor that takes two iterators, which makes a Text from
    // each pointer in between. It is chosen because a pointer into the array is not itself a text;
    // if it converted to Text, the constructor for a list of elements would win and the vector
    // would have just two entries. std::end takes the length from the array's type, so it works on
    // the array itself but not on a plain pointer to it.
    return {std::begin(constants), std::end(constants)};
}

}
