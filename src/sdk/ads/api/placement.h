// The places in the game where adverts can appear. By these names, the server's rules decide which adverts
// there are, and how often.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

namespace AdsPlacement {

// Each constant converts to a Placement through its const char* constructor, so it can be passed
// to the adverts service directly. The string is what counts for the server's rules: a constant
// can be renamed freely, but a changed string no longer matches its rule.
inline constexpr const char* BANNER = "game.mainLobbyBanner";
inline constexpr const char* OFFERWALL = "offerwall";

// ---- Interstitials, between two screens ----
inline constexpr const char* CLASSIC_TURN_INTERSTITIAL = "game.classicTurn";
// Each mode has a string of its own for the break between turns, so the rules can treat the modes
// differently.
inline constexpr const char* EXPRESS_TURN_INTERSTITIAL = "game.expressTurn";
inline constexpr const char* BLITZ_TURN_INTERSTITIAL = "game.blitzTurn";
inline constexpr const char* MULTIPLAYER_INTERSITIAL = "game.multiplayerTurn";
inline constexpr const char* EDUCATION_INTERSITIAL = "game.educationTurn";
inline constexpr const char* LIVEPVP_INGAME_MATCH = "game.livepvp.ingame";
inline constexpr const char* GAUNTLET_CHANGE_BOARD_INTERSTITIAL = "game.gauntletChangeBoard";
inline constexpr const char* GAUNTLET_WON_INTERSTITIAL = "game.gauntletWon";
inline constexpr const char* DUELS_END_INTERSTITIAL = "game.duelsEnd";
inline constexpr const char* ADVENTURES_TURN_INTERSTITIAL = "game.adventuresTurn";
inline constexpr const char* ADVENTURES_END_INTERSTITIAL = "game.adventuresEnd";
inline constexpr const char* DAILY_PUZZLE_INTERSTITIAL = "game.dailyPuzzle.piece";
// The string ends in "lost" although the constant says END. The rules go by the string.
inline constexpr const char* SHOWDOWN_END_INTERSTITIAL = "game.raradidShowdown.lost";
inline constexpr const char* TOURNAMENT_ROUND_COMPLETE_INTERSTITIAL = "game.tournamentRoundComplete";

// ---- Videos for a reward ----
inline constexpr const char* STORE_REWARDED = "store";
// This string begins with the whole of STORE_REWARDED, "store". Placements must therefore be
// compared as whole strings, not by prefix.
inline constexpr const char* OUT_OF_CURRENCY_REWARDED = "store.outOfCurrency.popup";
inline constexpr const char* GAME_COMMODITIES_PURCHASE = "game.commodities.purchases";
inline constexpr const char* BOOST_LOOTBOX_REWARDED = "game.boostLootBox";
inline constexpr const char* BOOST_LEVEL_UP_REWARDED = "game.boostLevelUpBonus";
inline constexpr const char* BOOSTER_REWARDED = "game.booster";
inline constexpr const char* EXPRESS_BOOSTER_REWARDED = "game.expressBooster";
inline constexpr const char* GAUNTLET_BOOSTER_REWARDED = "game.gauntletBooster";
inline constexpr const char* DUELS_COOLDOWN_REWARDED = "game.duelsCooldown.rebuy";
inline constexpr const char* GAUNTLET_COOLDOWN_REWARDED = "game.gauntletCooldown.rebuy";
inline constexpr const char* GAUNTLET_LOSS_AVERSION_REWARDED = "game.gauntletLossAversion";
inline constexpr const char* ADVENTURES_COOLDOWN_REWARDED = "game.adventuresCooldown.rebuy";
// The three extensions differ in the middle part of the string. The constant without a mode in its
// name is the one for tournaments.
inline constexpr const char* ROUND_EXTENSION_REWARDED = "game.tournament.roundExtension";
inline constexpr const char* ROUND_EXTENSION_REWARDED_GAUNTLET = "game.gauntlet.roundExtension";
inline constexpr const char* ROUND_EXTENSION_REWARDED_ADVENTURES = "game.adventures.roundExtension";
// Another pair that differs: the constant says ARENA, but a rule has to name
// "game.tournament.entry".
inline constexpr const char* ARENA_ENTRY = "game.tournament.entry";
inline constexpr const char* DAILY_PUZZLE_HINT_REWARDED = "game.dailyPuzzle.hint";
inline constexpr const char* SHOWDOWN_ENTRY_REWARDED = "game.raradidShowdown.gameEntry";
inline constexpr const char* SHOWDOWN_REWARDS_IMPROVED = "game.raradidShowdown.reward";
// From here on the strings lack the prefix "game.", as do those of the store and the offer wall.
// The prefix can't be used to recognise a placement.
inline constexpr const char* CHARMS_EXTENSION = "charms.videoextension";
inline constexpr const char* COLLECTIONS_EXTRA_CARDS = "collections.extracards";
inline constexpr const char* DPC_UNLOCK = "dpc.unlock";

}

}
