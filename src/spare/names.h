// Names and keys that this game doesn't use: of storefronts, commodities, metadata and others.
#pragma once
#include "base/strings.h"
#include "base/unicode.h"
#include "framework/assets/api/asset_config.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "social/api/enums/invites.h"

namespace Lexaro::StoreFrontContexts {
// These storefront contexts are plain char pointers, so == between two of them compares addresses,
// not text. Wrap one side in std::string_view to compare the characters. The pointers and their
// literals have static lifetime, so a caller can keep them without copying. The text can differ
// from the constant's name: this one ends in Store, which the name doesn't.
inline constexpr const char* StoreLobbyPromo = "StoreLobbyPromoStore";
inline constexpr const char* GenericPO = "GenericPO";
// The name is shortened but the string is not, so searching for POStorefront won't find places
// that hold the text PersonalOfferStorefront.
inline constexpr const char* POStorefront = "PersonalOfferStorefront";
inline constexpr const char* LiveOpsStore = "LiveOpsStore";
inline constexpr const char* NoAdsStore = "NoAdsStore";
inline constexpr const char* UpsellDailyPuzzle = "UpsellDailyPuzzle";
// The Upsell group has a Liveops twin for the daily puzzle and for the three boost entries, but
// not for the coin store. Code that derives the twin by putting Liveops after Upsell would
// therefore build UpsellLiveopsCoinStore, which has no constant here.
inline constexpr const char* UpsellCoinStore = "UpsellCoinStore";
inline constexpr const char* UpsellRaradidBoostEntry = "UpsellRaradidBoostEntry";
inline constexpr const char* UpsellVadiRiveBoostEntry = "UpsellVadiRiveBoostEntry";
inline constexpr const char* UpsellDaroRediBoostEntry = "UpsellDaroRediBoostEntry";
inline constexpr const char* UpsellLiveopsDailyPuzzle = "UpsellLiveopsDailyPuzzle";
inline constexpr const char* UpsellLiveopsRaradidBoostEntry = "UpsellLiveopsRaradidBoostEntry";
inline constexpr const char* UpsellLiveopsVadiRiveBoostEntry = "UpsellLiveopsVadiRiveBoostEntry";
inline constexpr const char* UpsellLiveopsDaroRediBoostEntry = "UpsellLiveopsDaroRediBoostEntry";
inline constexpr const char* BoostStore = "BoostStore";
inline constexpr const char* Interstitials = "Interstitials";
// The constant says avatars and the string says portraits. Building the key from the constant's
// name would give a different context.
inline constexpr const char* VanityAvatars = "VanityPortraits";
inline constexpr const char* HomeTurfWallpaper = "HomeTurfWallpaper";
inline constexpr const char* HomeTurfFlooring = "HomeTurfFlooring";
inline constexpr const char* HomeTurfCouches = "HomeTurfCouches";
inline constexpr const char* HomeTurfTables = "HomeTurfTables";
inline constexpr const char* HomeTurfAccessories = "HomeTurfAccessories";
inline constexpr const char* MetagameBoards = "MetagameBoards";
inline constexpr const char* MetagameCollectibles = "MetagameCollectibles";
inline constexpr const char* MetagameSkins = "MetagameSkins";
// Offer slots are numbered from 1 to 5, and so are the topper slots below. A zero-based index i
// needs i + 1: index 0 is OfferContext1 and index 4 is OfferContext5. The two families differ in
// the word Topper, so the same number can be used to pair them.
inline constexpr const char* OfferContext1 = "OfferContext1";
inline constexpr const char* OfferContext2 = "OfferContext2";
inline constexpr const char* OfferContext3 = "OfferContext3";
inline constexpr const char* OfferContext4 = "OfferContext4";
inline constexpr const char* OfferContext5 = "OfferContext5";
inline constexpr const char* OfferTopperContext1 = "OfferTopperContext1";
inline constexpr const char* OfferTopperContext2 = "OfferTopperContext2";
inline constexpr const char* OfferTopperContext3 = "OfferTopperContext3";
inline constexpr const char* OfferTopperContext4 = "OfferTopperContext4";
inline constexpr const char* OfferTopperContext5 = "OfferTopperContext5";
// The string has the extra word Round, so it can't be derived from the constant's name.
inline constexpr const char* TournamentExtensions = "TournamentRoundExtensions";
// The overtime contexts join a fixed prefix, a game and a mode with underscores, then may add a
// variant. For example, OvertimeUpsell_ plus LEXARO plus _SIT_N_GO plus _ALT2 gives the string of
// the Alt2 constant. The plain string is the start of its variants' strings, so a prefix test for
// it would also accept FTUE and ALT1 to ALT3. Use a full comparison to pick one context.
inline constexpr const char* OvertimeUpsellLexaroSitNGo = "OvertimeUpsell_LEXARO_SIT_N_GO";
inline constexpr const char* OvertimeUpsellLexaroSitNGoFtue = "OvertimeUpsell_LEXARO_SIT_N_GO_FTUE";
inline constexpr const char* OvertimeUpsellLexaroSitNGoAlt1 = "OvertimeUpsell_LEXARO_SIT_N_GO_ALT1";
inline constexpr const char* OvertimeUpsellLexaroSitNGoAlt2 = "OvertimeUpsell_LEXARO_SIT_N_GO_ALT2";
inline constexpr const char* OvertimeUpsellLexaroSitNGoAlt3 = "OvertimeUpsell_LEXARO_SIT_N_GO_ALT3";
// DailyTournament in the constants is just TOURNAMENT in the strings, here and in the Raradid and
// VadiRive groups. A key built with DAILY_TOURNAMENT would match none of them.
inline constexpr const char* OvertimeUpsellLexaroDailyTournament = "OvertimeUpsell_LEXARO_TOURNAMENT";
inline constexpr const char* OvertimeUpsellLexaroDailyTournamentFtue =
    "OvertimeUpsell_LEXARO_TOURNAMENT_FTUE";
inline constexpr const char* OvertimeUpsellLexaroDailyTournamentAlt1 =
    "OvertimeUpsell_LEXARO_TOURNAMENT_ALT1";
inline constexpr const char* OvertimeUpsellLexaroDailyTournamentAlt2 =
    "OvertimeUpsell_LEXARO_TOURNAMENT_ALT2";
inline constexpr const char* OvertimeUpsellLexaroDailyTournamentAlt3 =
    "OvertimeUpsell_LEXARO_TOURNAMENT_ALT3";
inline constexpr const char* OvertimeUpsellRaradidSitNGo = "OvertimeUpsell_RARADID_SIT_N_GO";
inline constexpr const char* OvertimeUpsellRaradidSitNGoFtue = "OvertimeUpsell_RARADID_SIT_N_GO_FTUE";
inline constexpr const char* OvertimeUpsellRaradidSitNGoAlt1 = "OvertimeUpsell_RARADID_SIT_N_GO_ALT1";
inline constexpr const char* OvertimeUpsellRaradidSitNGoAlt2 = "OvertimeUpsell_RARADID_SIT_N_GO_ALT2";
inline constexpr const char* OvertimeUpsellRaradidSitNGoAlt3 = "OvertimeUpsell_RARADID_SIT_N_GO_ALT3";
// Raradid has this additional OVERTIME variant, which the Lexaro and VadiRive overtime groups
// don't have. A loop that applies one list of suffixes to the three games must treat it as a
// special case.
inline constexpr const char* OvertimeUpsellRaradidSitNGoOvertime = "OvertimeUpsell_RARADID_SIT_N_GO_OVERTIME";
inline constexpr const char* OvertimeUpsellRaradidDailyTournament = "OvertimeUpsell_RARADID_TOURNAMENT";
inline constexpr const char* OvertimeUpsellRaradidDailyTournamentFtue =
    "OvertimeUpsell_RARADID_TOURNAMENT_FTUE";
inline constexpr const char* OvertimeUpsellRaradidDailyTournamentAlt1 =
    "OvertimeUpsell_RARADID_TOURNAMENT_ALT1";
inline constexpr const char* OvertimeUpsellRaradidDailyTournamentAlt2 =
    "OvertimeUpsell_RARADID_TOURNAMENT_ALT2";
inline constexpr const char* OvertimeUpsellRaradidDailyTournamentAlt3 =
    "OvertimeUpsell_RARADID_TOURNAMENT_ALT3";
// VadiRive is written WORD_FIND in the overtime and boost strings, while the upsell contexts near
// the top keep VadiRive in the text. One game-to-text mapping can't serve both families:
// UpsellVadiRiveBoostEntry and OvertimeUpsell_WORD_FIND_SIT_N_GO belong to the same game name.
inline constexpr const char* OvertimeUpsellVadiRiveSitNGo = "OvertimeUpsell_WORD_FIND_SIT_N_GO";
inline constexpr const char* OvertimeUpsellVadiRiveSitNGoFtue = "OvertimeUpsell_WORD_FIND_SIT_N_GO_FTUE";
inline constexpr const char* OvertimeUpsellVadiRiveSitNGoAlt1 = "OvertimeUpsell_WORD_FIND_SIT_N_GO_ALT1";
inline constexpr const char* OvertimeUpsellVadiRiveSitNGoAlt2 = "OvertimeUpsell_WORD_FIND_SIT_N_GO_ALT2";
inline constexpr const char* OvertimeUpsellVadiRiveSitNGoAlt3 = "OvertimeUpsell_WORD_FIND_SIT_N_GO_ALT3";
inline constexpr const char* OvertimeUpsellVadiRiveDailyTournament = "OvertimeUpsell_WORD_FIND_TOURNAMENT";
inline constexpr const char* OvertimeUpsellVadiRiveDailyTournamentFtue =
    "OvertimeUpsell_WORD_FIND_TOURNAMENT_FTUE";
inline constexpr const char* OvertimeUpsellVadiRiveDailyTournamentAlt1 =
    "OvertimeUpsell_WORD_FIND_TOURNAMENT_ALT1";
inline constexpr const char* OvertimeUpsellVadiRiveDailyTournamentAlt2 =
    "OvertimeUpsell_WORD_FIND_TOURNAMENT_ALT2";
inline constexpr const char* OvertimeUpsellVadiRiveDailyTournamentAlt3 =
    "OvertimeUpsell_WORD_FIND_TOURNAMENT_ALT3";
// In-game boost contexts use the same game and mode text as the overtime ones, under another
// prefix. LEXARO_MODERN is also the beginning of the PVE and MULTIPLAYER strings, so a prefix test
// for the plain mode would catch those two as well.
inline constexpr const char* GameBoostsLexaroModern = "GameBoosts_LEXARO_MODERN";
inline constexpr const char* GameBoostsLexaroModernPve = "GameBoosts_LEXARO_MODERN_PVE";
inline constexpr const char* GameBoostsLexaroModernMultiplayer = "GameBoosts_LEXARO_MODERN_MULTIPLAYER";
inline constexpr const char* GameBoostsLexaroExpress = "GameBoosts_LEXARO_EXPRESS";
inline constexpr const char* GameBoostsLexaroAdventureAlt1 = "GameBoosts_LEXARO_ADVENTURE_ALT1";
inline constexpr const char* GameBoostsLexaroDuel = "GameBoosts_LEXARO_DUEL";
// Fastplay in these names is the SIT_N_GO mode that the overtime constants call SitNGo.
// OvertimeUpsellLexaroSitNGo and GameBoostsLexaroFastplay thus share the ending LEXARO_SIT_N_GO
// and differ only in the prefix.
inline constexpr const char* GameBoostsLexaroFastplay = "GameBoosts_LEXARO_SIT_N_GO";
inline constexpr const char* GameBoostsLexaroFastplayFtue = "GameBoosts_LEXARO_SIT_N_GO_FTUE";
inline constexpr const char* GameBoostsLexaroFastplayAlt1 = "GameBoosts_LEXARO_SIT_N_GO_ALT1";
inline constexpr const char* GameBoostsLexaroFastplayAlt2 = "GameBoosts_LEXARO_SIT_N_GO_ALT2";
inline constexpr const char* GameBoostsLexaroFastplayAlt3 = "GameBoosts_LEXARO_SIT_N_GO_ALT3";
// Boost variants run up to ALT4, while the overtime upsells end at ALT3. Swapping the prefix of
// this string to OvertimeUpsell_ gives a context that has no constant above.
inline constexpr const char* GameBoostsLexaroFastplayAlt4 = "GameBoosts_LEXARO_SIT_N_GO_ALT4";
inline constexpr const char* GameBoostsLexaroDailyTournament = "GameBoosts_LEXARO_TOURNAMENT";
inline constexpr const char* GameBoostsLexaroBlitz = "GameBoosts_LEXARO_BLITZ";
inline constexpr const char* GameBoostsRaradidFastplayFtue = "GameBoosts_RARADID_SIT_N_GO_FTUE";
inline constexpr const char* GameBoostsRaradidFastplayAlt1 = "GameBoosts_RARADID_SIT_N_GO_ALT1";
inline constexpr const char* GameBoostsRaradidFastplayAlt2 = "GameBoosts_RARADID_SIT_N_GO_ALT2";
inline constexpr const char* GameBoostsRaradidFastplayAlt3 = "GameBoosts_RARADID_SIT_N_GO_ALT3";
inline constexpr const char* GameBoostsRaradidFastplayAlt4 = "GameBoosts_RARADID_SIT_N_GO_ALT4";
inline constexpr const char* GameBoostsRaradidDailyTournament = "GameBoosts_RARADID_TOURNAMENT";
inline constexpr const char* GameBoostsVadiRiveFastplayFtue = "GameBoosts_WORD_FIND_SIT_N_GO_FTUE";
inline constexpr const char* GameBoostsVadiRiveFastplayAlt1 = "GameBoosts_WORD_FIND_SIT_N_GO_ALT1";
inline constexpr const char* GameBoostsVadiRiveFastplayAlt2 = "GameBoosts_WORD_FIND_SIT_N_GO_ALT2";
inline constexpr const char* GameBoostsVadiRiveFastplayAlt3 = "GameBoosts_WORD_FIND_SIT_N_GO_ALT3";
inline constexpr const char* GameBoostsVadiRiveFastplayAlt4 = "GameBoosts_WORD_FIND_SIT_N_GO_ALT4";
inline constexpr const char* GameBoostsVadiRiveDailyTournament = "GameBoosts_WORD_FIND_TOURNAMENT";
// The string includes LEXARO, which the constant leaves out. It follows the same prefix, game,
// mode pattern as its neighbours.
inline constexpr const char* GameBoostsGauntlet = "GameBoosts_LEXARO_GAUNTLET";
// Each PreGameBoosts_ string contains GameBoosts_ from its fourth character on. A search for that
// text anywhere in the string would mix the two families, while a test at the start tells them
// apart: PreGameBoosts_LEXARO_DUEL begins with Pre, GameBoosts_LEXARO_DUEL does not.
inline constexpr const char* PreGameBoostsLexaroModern = "PreGameBoosts_LEXARO_MODERN";
inline constexpr const char* PreGameBoostsLexaroExpress = "PreGameBoosts_LEXARO_EXPRESS";
inline constexpr const char* PreGameBoostsLexaroAdventure = "PreGameBoosts_LEXARO_ADVENTURE";
inline constexpr const char* PreGameBoostsLexaroDuel = "PreGameBoosts_LEXARO_DUEL";
inline constexpr const char* PreGameBoostsLexaroFastplay = "PreGameBoosts_LEXARO_SIT_N_GO";
inline constexpr const char* PreGameBoostsLexaroFastplayFtue = "PreGameBoosts_LEXARO_SIT_N_GO_FTUE";
inline constexpr const char* PreGameBoostsLexaroFastplayAlt1 = "PreGameBoosts_LEXARO_SIT_N_GO_ALT1";
inline constexpr const char* PreGameBoostsLexaroFastplayAlt2 = "PreGameBoosts_LEXARO_SIT_N_GO_ALT2";
inline constexpr const char* PreGameBoostsLexaroFastplayAlt3 = "PreGameBoosts_LEXARO_SIT_N_GO_ALT3";
inline constexpr const char* PreGameBoostsLexaroFastplayAlt4 = "PreGameBoosts_LEXARO_SIT_N_GO_ALT4";
inline constexpr const char* PreGameBoostsLexaroDailyTournament = "PreGameBoosts_LEXARO_TOURNAMENT";
// Raradid has a plain context here beside its FTUE and ALT1 to ALT4 variants, and the VadiRive
// group below has the same set. The text after the prefix is the same as in the overtime family up
// to ALT3, so it can be shared between the two.
inline constexpr const char* PreGameBoostsRaradidFastplay = "PreGameBoosts_RARADID_SIT_N_GO";
inline constexpr const char* PreGameBoostsRaradidFastplayFtue = "PreGameBoosts_RARADID_SIT_N_GO_FTUE";
inline constexpr const char* PreGameBoostsRaradidFastplayAlt1 = "PreGameBoosts_RARADID_SIT_N_GO_ALT1";
inline constexpr const char* PreGameBoostsRaradidFastplayAlt2 = "PreGameBoosts_RARADID_SIT_N_GO_ALT2";
inline constexpr const char* PreGameBoostsRaradidFastplayAlt3 = "PreGameBoosts_RARADID_SIT_N_GO_ALT3";
inline constexpr const char* PreGameBoostsRaradidFastplayAlt4 = "PreGameBoosts_RARADID_SIT_N_GO_ALT4";
inline constexpr const char* PreGameBoostsRaradidDailyTournament = "PreGameBoosts_RARADID_TOURNAMENT";
inline constexpr const char* PreGameBoostsVadiRiveFastplay = "PreGameBoosts_WORD_FIND_SIT_N_GO";
inline constexpr const char* PreGameBoostsVadiRiveFastplayFtue = "PreGameBoosts_WORD_FIND_SIT_N_GO_FTUE";
inline constexpr const char* PreGameBoostsVadiRiveFastplayAlt1 = "PreGameBoosts_WORD_FIND_SIT_N_GO_ALT1";
inline constexpr const char* PreGameBoostsVadiRiveFastplayAlt2 = "PreGameBoosts_WORD_FIND_SIT_N_GO_ALT2";
inline constexpr const char* PreGameBoostsVadiRiveFastplayAlt3 = "PreGameBoosts_WORD_FIND_SIT_N_GO_ALT3";
inline constexpr const char* PreGameBoostsVadiRiveFastplayAlt4 = "PreGameBoosts_WORD_FIND_SIT_N_GO_ALT4";
inline constexpr const char* PreGameBoostsVadiRiveDailyTournament = "PreGameBoosts_WORD_FIND_TOURNAMENT";
}

namespace Lexaro::ChallengeTrackedAction {
// Starts, completions, wins and total score each have a second key with Multiplayer in front. They
// are separate strings, so matching GamesStarted exactly does not match MultiplayerGamesStarted.
// Losses, ties and the score against have a single key, so a general rule that adds the prefix
// would produce keys without a constant.
inline constexpr std::string_view GamesStarted = "GamesStarted";
inline constexpr std::string_view MultiplayerGamesStarted = "MultiplayerGamesStarted";
inline constexpr std::string_view GamesCompleted = "GamesCompleted";
inline constexpr std::string_view MultiplayerGamesCompleted = "MultiplayerGamesCompleted";
inline constexpr std::string_view GamesWon = "GamesWon";
inline constexpr std::string_view MultiplayerGamesWon = "MultiplayerGamesWon";
inline constexpr std::string_view GamesLost = "GamesLost";
inline constexpr std::string_view GamesTied = "GamesTied";
inline constexpr std::string_view TotalScore = "TotalScore";
inline constexpr std::string_view MultiplayerTotalScore = "MultiplayerTotalScore";
inline constexpr std::string_view TotalScoreAgainst = "TotalScoreAgainst";
// The constant is singular but the key is plural. Stored or received text has to be
// ChallengesCompleted to match.
inline constexpr std::string_view ChallengeCompleted = "ChallengesCompleted";
}

namespace Lexaro::ChallengeTrackedAction::LexaroTrackedActions {
// This namespace is nested in ChallengeTrackedAction, so code inside it can use the general
// actions without qualification. A constant added here with the same name as a general one would
// hide it. Words and turn types have Multiplayer twins; the other four actions don't.
inline constexpr std::string_view WordsPlayed = "WordsPlayed";
inline constexpr std::string_view MultiplayerWordsPlayed = "MultiplayerWordsPlayed";
inline constexpr std::string_view WordScoreMin = "WordScoreMin";
inline constexpr std::string_view WordsWithLettersPlayed = "WordsWithLettersPlayed";
inline constexpr std::string_view PremiumSquarePlayed = "PremiumSquarePlayed";
inline constexpr std::string_view BingoWordsPlayed = "BingoWordsPlayed";
inline constexpr std::string_view TurnTypePlayed = "TurnTypePlayed";
inline constexpr std::string_view MultiplayerTurnTypePlayed = "MultiplayerTurnTypePlayed";
}

namespace Lexaro::ChallengeTrackedAction::Social {
// The strings give the action only, with no mention of the Social namespace. Two actions with
// equal text in different namespaces would be the same key once stored, so new names must be
// unique across the three groups.
inline constexpr std::string_view FriendsInvited = "FriendsInvited";
inline constexpr std::string_view FriendsChallenged = "FriendsChallenged";
inline constexpr std::string_view FriendsDefeated = "FriendsDefeated";
}

namespace Lexaro::CommodityKeys {
inline constexpr std::string_view Boost = "Boost";
// A dot separates the parts of a commodity key, while a C++ name can't contain one. The underscore
// in the name stands for that dot here, but this isn't a general rule: the keys below also use
// dots where the names have other words or abbreviations.
inline constexpr std::string_view Tickets_Free = "Tickets.Free";
inline constexpr std::string_view AdventureHearts = "AdventureHearts";
inline constexpr std::string_view EXTEND_ROUND_TIME_60 = "Extend.Round.Time.60";
inline constexpr std::string_view EXTEND_ROUND_TURNS_1 = "Extend.Round.Turns.1";
inline constexpr std::string_view EXTEND_ROUND_TURNS_5 = "Extend.Round.Turns.5";
// The combined extension puts the turns before the time and drops both labels: 1 is the number of
// turns and 30 the time. The name has them in the opposite order, so reading the numbers by the
// name would give 30 turns. A parser for Extend.Round.Time.60 or Extend.Round.Turns.5, which
// expects a label in third place, would find 1 there instead.
inline constexpr std::string_view EXTEND_ROUND_TIME_30_TURNS_1 = "Extend.Round.1.30";
inline constexpr std::string_view RANDOM_UPSELL_BOOST = "Boost.RandomUpsell";
inline constexpr std::string_view QUICK_WORD_V3_BOOST = "Boost.QuickWordV3";
inline constexpr std::string_view DP_HINT_BOOST = "DailyPuzzle.Hint";
inline constexpr std::string_view SHOWDOWN_TICKETS_FREE = "ShowdownTickets.Free";
// The prefix and the two suffixes below carry their own dots, so the id goes between them without
// any. With the id Birds, prefix plus id plus COLLECTION_SHARD_SUFFIX gives
// Collection.Birds.Shard; adding a dot by hand would double it. To get the id back, remove the
// prefix and suffix by their lengths, since the id itself may contain dots.
inline constexpr std::string_view COLLECTION_PREFIX = "Collection.";
inline constexpr std::string_view COLLECTION_SHARD_SUFFIX = ".Shard";
inline constexpr std::string_view COLLECTION_TICKET_SUFFIX = ".Ticket";
// The defaults here are complete item keys, not categories. The tile, background and frame
// defaults use the short prefixes VT, BG and VF, so they can't be matched against the longer
// category strings in CategoryKeys.
inline constexpr std::string_view DEFAULT_BOARD = "Board.Classic";
inline constexpr std::string_view COMING_SOON_BOARD = "Board.ComingSoon";
inline constexpr std::string_view DEFAULT_VANITY_TILE = "VT.Default";
inline constexpr std::string_view DEFAULT_BACKGROUND = "BG.Default";
inline constexpr std::string_view DEFAULT_FRAME = "VF.Default";
inline constexpr std::string_view FREE_DAILY_TOURNAMENT_ENTRY = "FreeEntry.DailyTournament";
inline constexpr std::string_view FREE_SNG_ENTRY_LEXARO = "FreeEntry.SNG.Lexaro";
// The key says Veruvov where the constant says RARADID, and LOCK_RARADID does the same. The boost
// contexts write RARADID for this game, so text can't be copied from one family to the other.
inline constexpr std::string_view FREE_SNG_ENTRY_RARADID = "FreeEntry.SNG.Veruvov";
inline constexpr std::string_view FREE_SNG_ENTRY_VADIRIVE = "FreeEntry.SNG.VadiRive";
inline constexpr std::string_view FREE_DUELS_BYPASS = "FreeEntry.DUEL.Bypass";
inline constexpr std::string_view FREE_GAUNTLET_BYPASS = "FreeEntry.GAUNTLET.Bypass";
// This key and the plain gauntlet bypass both end in Bypass. Testing for that ending accepts both,
// while .Bypass with its dot accepts only the plain one, because here the character before Bypass
// is an n. The two adventure keys below differ in the same way.
inline constexpr std::string_view FREE_GAUNTLET_LOSSAVERSION = "FreeEntry.GAUNTLET.LossAversionBypass";
inline constexpr std::string_view FREE_ADVENTURES_BYPASS = "FreeEntry.ADVENTURES.Bypass";
inline constexpr std::string_view FREE_ADVENTURES_ROUND_EXT_BYPASS =
    "FreeEntry.ADVENTURES.RoundExtensionBypass";
// Item keys start with the singular Lock and a dot, while the category is the plural Locks. An
// item key such as Lock.Clubs therefore doesn't equal the category and fails a category test; the
// item's category has to be passed instead.
inline constexpr std::string_view LOCK_DAILY_TOURNAMENT = "Lock.DailyTournament";
inline constexpr std::string_view LOCK_RUSH = "Lock.Rush";
inline constexpr std::string_view LOCK_RARADID = "Lock.Veruvov";
inline constexpr std::string_view LOCK_VADIRIVE = "Lock.VadiRive";
inline constexpr std::string_view LOCK_CLUBS = "Lock.Clubs";
inline constexpr std::string_view LOCK_PROFILE = "Lock.Profile";
inline constexpr std::string_view LOCK_CHALLENGES = "Lock.Challenges";
inline constexpr std::string_view LOCK_INBOX = "Lock.Inbox";
inline constexpr std::string_view LOCK_BOARDS = "Lock.Boards";
inline constexpr std::string_view QUICK_REACTION_WELL_PLAYED = "QP.WellPlayed";
// The same text is used by CharmsGroups::NoAds. The string alone can't tell the commodity from the
// charm group, so code that handles both must keep track of which namespace a value belongs to.
inline constexpr std::string_view NO_ADS_UNLIMITED = "NoAds";
inline constexpr std::string_view LEAGUES_AVATAR_FRAME = "AvatarFrame.0014";
inline constexpr std::string_view LEAGUE_CARD = "LeagueCards.LeagueCard";
// The name speaks of XP but the key ends in Stars. The key is what has to match, so don't build it
// from the name.
inline constexpr std::string_view LEAGUE_BONUS_XP = "Bonuses.League.Stars";
inline constexpr std::string_view WordPowerHour = "WPM.Hour";
inline constexpr std::string_view WordPowerMinute = "WPM.Minute";
inline constexpr std::string_view WordPowerDay = "WPM.Day";
}

namespace Lexaro::CommodityKeys::CategoryKeys {
// Categories are mostly plural and group the single items keyed in CommodityKeys. Being nested
// there, this namespace hides outer constants of the same name for code written inside it, so the
// functions below pick up the category first.
inline constexpr std::string_view FreeEntries = "FreeEntries";
inline constexpr std::string_view CoinsCategory = "Coins";
// XP is filed under the text Achievements. A lookup for a category called XP would not match this
// constant.
inline constexpr std::string_view XPCategory = "Achievements";
inline constexpr std::string_view GemsCategory = "Gems";
inline constexpr std::string_view CustomBoardCategory = "CustomBoards";
inline constexpr std::string_view CustomTilesCategory = "CustomTiles";
inline constexpr std::string_view VanityBackgroundsCategory = "VanityBackgrounds";
inline constexpr std::string_view HomeTurfItemsCategory = "HomeTurfItems";
inline constexpr std::string_view CollectionShardsCategory = "CollectionShards";
inline constexpr std::string_view CollectionTicketsCategory = "CollectionTickets";
inline constexpr std::string_view RoundExtensions = "RoundExtensions";
inline constexpr std::string_view PrizeBoxes = "PrizeBoxes";
inline constexpr std::string_view Emoticons = "Emoticons";
inline constexpr std::string_view QuickReactions = "QuickReactions";
inline constexpr std::string_view QuickEmotes = "QuickEmotes";
inline constexpr std::string_view QuickPhrases = "QuickPhrases";
inline constexpr std::string_view Boards = "Boards";
inline constexpr std::string_view BoardXp = "BoardXp";
// MetagameObjectKeys has a BoardStars too, with the text BoardStars.All. This one is the category
// and that one an object key, so qualify the name where both namespaces are in reach.
inline constexpr std::string_view BoardStars = "BoardStars";
inline constexpr std::string_view Collectibles = "Collectibles";
inline constexpr std::string_view CollectibleShards = "CollectibleShards";
inline constexpr std::string_view CollectibleSkins = "CollectibleSkins";
inline constexpr std::string_view CollectibleSkinShards = "CollectibleSkinShards";
inline constexpr std::string_view UpgradeableTile = "UpgradeableTile";
inline constexpr std::string_view Tiers = "Tiers";
inline constexpr std::string_view Locks = "Locks";
// The string is just Ads, unlike AssetContext::VIDEO_ADS, whose text is VideoAds. The two can't
// stand in for each other.
inline constexpr std::string_view VideoAds = "Ads";
inline constexpr std::string_view Free = "Free";
inline constexpr std::string_view Cards = "Cards";
inline constexpr std::string_view CardCollectionsItem = "CardCollectionsItem";
inline constexpr std::string_view Collections = "Collections";
inline constexpr std::string_view AvatarFrames = "AvatarFrames";
inline constexpr std::string_view CardsByRarity = "CardsByRarity";
inline constexpr std::string_view Vouchers = "Vouchers";
inline constexpr std::string_view LeagueCards = "LeagueCards";
inline constexpr std::string_view Bonuses = "Bonuses";
inline constexpr std::string_view PBLeagueCards = "PBLeagueCards";
inline constexpr std::string_view LexaroMastersCurrencies = "LexaroMastersCurrencies";
inline constexpr std::string_view UpgradeableCollections = "UpgradeableCollections";
inline constexpr std::string_view MutableCommodities = "MutableCommodities";
inline constexpr std::string_view InboxTokens = "InboxTokens";
inline constexpr std::string_view Charms = "Charms";
inline constexpr std::string_view CardScrap = "CardScrap";
inline constexpr std::string_view Invite = "Invite";
inline constexpr std::string_view ThemedCoins = "ThemedCoins";
inline constexpr std::string_view WordPowerMeter = "WPM";
inline constexpr std::string_view LexaroTrophy = "LexaroTrophy";

inline bool IsVanityItem(const Text& categoryKey) {
    return categoryKey == Tiles || categoryKey == AvatarFrames;
}
// Compares the category with 17 entries and reports whether one matches. The match is on the whole
// text, so Cards is accepted while CardsByRarity is not, and CollectibleShards is accepted while
// CollectionShards is not. A new metagame category must be added to this list, as declaring its
// constant changes nothing here.
inline bool IsMetagameObject(const Text& categoryKey) {
    // Being static and constexpr, the array is built at compile time and shared by all calls. This
    // requires its entries to be constant expressions that convert to string_view, so a category
    // whose text is only known at run time can't be put in it.
    static constexpr std::string_view all[] = {Tiers, Boards, BoardXp, BoardStars, Collectibles,
        CollectibleShards, CollectibleSkins, CollectibleSkinShards, Locks, Tiles, Collections, Cards,
        QuickEmotes, QuickPhrases, AvatarFrames, LexaroMastersCurrencies, UpgradeableCollections};
    // View gives the text in a form that compares with the entries by content. Counting looks at
    // the whole list even after a match, which costs little at this length, and a duplicate entry
    // would only raise the count and leave the answer true.
    return std::ranges::count(all, categoryKey.View()) > 0;
}
}

namespace Lexaro::CommodityKeys::PrizeBoxCategoryKeys {
// These are kinds of prize box, one level below the general categories. PrizeBoxes appears at both
// levels with the same text, so the string alone doesn't say which level is meant.
// IsMetagameObject has none of these five in its list by these names.
inline constexpr std::string_view Chests = "Chests";
inline constexpr std::string_view DailyRetention = "DailyRetention";
inline constexpr std::string_view MysteryBox = "MysteryBox";
inline constexpr std::string_view PrizeBoxes = "PrizeBoxes";
inline constexpr std::string_view SitAndGoLoot = "SitAndGoLoot";
}

namespace Lexaro::CommodityKeys::Denominations {
inline constexpr std::string_view USP = "USP";
}

namespace Lexaro::CommodityKeys::MetagameObjectKeys {
// The dot and All make this an object key. Passing it to IsMetagameObject in place of the category
// BoardStars fails, since that comparison needs the full text to be equal.
inline constexpr std::string_view BoardStars = "BoardStars.All";
}

namespace Lexaro::DeepLinkRefs::RefTypes {
// Reference types use lower camel case in the text although the constants are upper case. A value
// made by lowercasing the name would give push_notification, not pushNotification.
inline constexpr std::string_view ORGANIC = "organic";
inline constexpr std::string_view PUSH_NOTIFICATION = "pushNotification";
inline constexpr std::string_view EMAIL = "email";
inline constexpr std::string_view SOCIAL = "social";
}

namespace Lexaro::DeepLinkRefs::RefSubTypes {
// The subtypes narrow down a reference, and their text is also lower camel case. The Facebook ones
// begin with a small fb followed by a capital, as in fbShare, so a case-sensitive comparison with
// FbShare fails.
inline constexpr std::string_view GENERAL = "general";
inline constexpr std::string_view FTUE = "ftue";
inline constexpr std::string_view TURN_WAITING = "turnWaiting";
inline constexpr std::string_view GAME_START = "gameStart";
inline constexpr std::string_view GAME_END = "gameEnd";
inline constexpr std::string_view GAME_EVENT = "gameEvent";
inline constexpr std::string_view GAME_SALE = "gameSale";
inline constexpr std::string_view CHAT_WAITING = "chatWaiting";
inline constexpr std::string_view FB_FRIEND_INVITE = "fbFriendInvite";
inline constexpr std::string_view FB_ADS = "fbAds";
inline constexpr std::string_view FB_NOTIFICATION = "fbNotification";
inline constexpr std::string_view FB_SHARE = "fbShare";
inline constexpr std::string_view TOURNAMENT_PUSH = "tournamentPush";
inline constexpr std::string_view USER_ONLINE = "userOnline";
}

namespace Lexaro::Constants::Education {
inline constexpr std::string_view CoachingLevelIdMetadataKey = "education-coaching-level-id";
// The name suggests a switch, while the key ends in count. Go by the key when deciding how to read
// the value, and don't assume it is true or false.
inline constexpr std::string_view EnabledFreebiesMetadataKey = "education-free-boosters-count";
}

namespace Lexaro::Constants::Education::MoveWarningsKey {
// The next two keys are this text plus -tw or -tl. A prefix test for the general hook warning
// would also take both special ones, so compare the full key, or test the longer ones first.
inline constexpr std::string_view DangerousHook = "move-open-to-dangerous-hook";
inline constexpr std::string_view DangerousHookOnTW = "move-open-to-dangerous-hook-tw";
inline constexpr std::string_view DangerousHookOnTL = "move-open-to-dangerous-hook-tl";
inline constexpr std::string_view VowelExposedToPremium = "move-exposes-vowel-to-premium";
inline constexpr std::string_view ExposesTripleWordMultiplier = "move-exposes-triple-word-multiplier";
inline constexpr std::string_view SuggestedMovesAsWarnings = "suggested-moves-as-warnings";
inline constexpr std::string_view TileWithoutComplementary = "tile-without-complementary";
// The rack leave in this key and the next two is the set of tiles that stay on the rack after the
// move. These warnings concern what the player keeps, in contrast to the move-open and
// move-exposes keys above, which concern what the move opens on the board.
inline constexpr std::string_view TooManyOfSameTile = "too-many-of-same-tile-in-rack-leave";
inline constexpr std::string_view NoConsonants = "no-consonants-in-rack-leave";
inline constexpr std::string_view NoVowels = "no-vowels-in-rack-leave";
inline constexpr std::string_view QWhithoutU = "q-without-u";
}

namespace Lexaro::Constants::Education::StatisticKeys {
// The keys hold different kinds of numbers: an average, a maximum, several counts and a streak.
// When results are merged, counts can be added and the best score takes the larger value, but
// averages need weighting by the number of moves. For example, 10 over 1 move and 20 over 3 moves
// give 17.5, not 15.
inline constexpr std::string_view AverageMoveScore = "average-move-score";
inline constexpr std::string_view BestMoveScore = "best-move-score";
inline constexpr std::string_view Bingos = "bingo-count";
inline constexpr std::string_view Hooks = "hook-count";
inline constexpr std::string_view PraiseCount = "praise-count";
inline constexpr std::string_view MistakeCount = "mistake-count";
inline constexpr std::string_view PraiseStreak = "praise-streak";
}

namespace Lexaro::Constants {
// Plain English text, not a key to look up. It is a different fallback from
// General::DefaultPlayerName, which is You and so only makes sense when shown to the player it
// refers to.
inline constexpr std::string_view DefaultDisplayName = "Guest";
}

namespace Lexaro::Constants::General {
inline constexpr std::string_view DefaultPlayerName = "You";
// 24 hours of 60 minutes. Dividing a number of minutes by it as integers drops the unfinished day:
// 2000 / 1440 is 1, with 560 minutes left over.
inline constexpr int MINUTES_IN_A_DAY = 1440;
// The web has its own, lower minimum on the next line. A game of 3 turns reaches the web minimum
// but not this one, so the platform must be known before the comparison.
inline constexpr int MIN_TURNS_GAME_UPDATES_STATS = 4;
inline constexpr int MIN_TURNS_GAME_UPDATES_STATS_WEB = 2;
}

namespace Lexaro::Constants::GameSettings {
// Builds the config key from the enumerator's name, so renaming an enumerator also changes the key
// that is looked up. Lowercasing adds no separators: a name such as GameWon would end up as
// facebook-brag-gamewon, without a hyphen between the words. The result is a new string owned by
// the caller.
inline std::string FacebookBragOpportunityConfig(BragOpportunity opportunity) {
    return "facebook-brag-" + ToLower(EnumName(opportunity));
}
}

namespace Lexaro::Constants::GameRooms {
inline constexpr std::string_view SocialLeaderBoardsCategory = "game_room";
}

namespace Lexaro::Constants::SocialInvites {
// The first three constants name parameters, and the last three are values for them. An address
// book invite would pair channel with address_book and context with abc_address_book_contacts.
// Mixing the two kinds still compiles, as they have the same type.
inline constexpr std::string_view ChannelParameterIdentifier = "channel";
inline constexpr std::string_view ContextParameterIdentifier = "context";
inline constexpr std::string_view InviteIdParameterIdentifier = "invite_id";
inline constexpr std::string_view AddressBookChannelIdentifier = "address_book";
inline constexpr std::string_view AddressBookContext = "abc_address_book_contacts";
inline constexpr std::string_view FriendsPageContext = "friends_page";
}

namespace Lexaro::LexaroFeatures {
// Feature names match on exact text, including capitals. They are bare names without the dotted
// path that ConfigKeys uses.
inline constexpr std::string_view BatchChallengeUpdates = "BatchChallengeUpdates";
inline constexpr std::string_view Progression = "Progression";
}

namespace Lexaro::ConfigKeys {
// Both keys are full dotted paths under GameConfigurations.Client. Code that already works inside
// that section needs only the last part, or the path would be repeated.
inline constexpr std::string_view FIRST_SCENE = "GameConfigurations.Client.FirstScene";
inline constexpr std::string_view FIRST_ASSETS = "GameConfigurations.Client.InitialBundlesToLoad";
}

namespace Lexaro::InstrumentationConstants {
// Analytics keys are in snake case, unlike the metadata keys further down. LEVEL is level in small
// letters, while AchievementMetadataKeys::Level has a capital, so the two don't match in a
// case-sensitive map.
inline constexpr std::string_view GAME_ID_KEY = "game_id";
inline constexpr std::string_view GAME_TYPE_KEY = "game_type";
inline constexpr std::string_view GAME_MODE_KEY = "game_mode";
inline constexpr std::string_view TRANSACTION_TYPE_KEY = "transaction_type";
inline constexpr std::string_view LEAGUE_TIER_ID_KEY = "league_tier_id";
inline constexpr std::string_view CHALLENGE_MILESTONE_KEY = "challenge_milestone";
inline constexpr std::string_view LEVEL = "level";
}

namespace Lexaro::Constants::AchievementMetadataKeys {
inline constexpr std::string_view Level = "Level";
inline constexpr std::string_view IconSpriteName = "IconSpriteName";
// PlayerRuleAttributes::LeagueTier has the same text. Keep achievement metadata and player
// attributes in separate maps, or one value would overwrite the other.
inline constexpr std::string_view LeagueTier = "LeagueTier";
}

namespace Lexaro::Constants::SitAndGoMetadataKeys {
inline constexpr std::string_view GameType = "GameType";
inline constexpr std::string_view UpdateRule = "UpdateRule";
// Time and Turns are in small letters, while the other keys of this group start with a capital.
// Normalising the case for the whole group would break these two lookups.
inline constexpr std::string_view Time = "time";
inline constexpr std::string_view Turns = "turns";
inline constexpr std::string_view NumExtensions = "NumExtensions";
inline constexpr std::string_view LocalizedName = "LocalizedName";
inline constexpr std::string_view BoostStorefrontOverride = "BoostStorefrontOverride";
inline constexpr std::string_view OvertimeStorefrontOverride = "OvertimeStorefrontOverride";
inline constexpr std::string_view Weight = "Weight";
// The key has Rules in the plural, the constant Rule in the singular. Use the constant instead of
// typing the key from memory.
inline constexpr std::string_view EligibilityRuleConfigId = "EligibilityRulesConfigId";
inline constexpr std::string_view StyleId = "StyleId";
inline constexpr std::string_view FlavorCopy = "FlavorCopy";
inline constexpr std::string_view ThresholdRewardsConfigId = "ThresholdRewardsConfigId";
inline constexpr std::string_view TotalWinners = "TotalWinners";
inline constexpr std::string_view GetNotifiedTpsId = "GetNotifiedTpsId";
inline constexpr std::string_view LeaderboardSegmentationId = "LeaderboardSegmentationId";
inline constexpr std::string_view VureDuvidFixedEventId = "VureDuvidFixedEventId";
}

namespace Lexaro::Constants::CharmsGroups {
inline constexpr std::string_view NoAds = "NoAds";
inline constexpr std::string_view TrophiesMultiplier = "TrophiesMultiplier";
inline constexpr std::string_view UnlimitedGauntlet = "UnlimitedGauntlet";
inline constexpr std::string_view UnlimitedDuels = "UnlimitedDuels";
inline constexpr std::string_view UnlimitedAdventureHearts = "UnlimitedAdventureHearts";
}

namespace Lexaro::Constants::CharmsMetadataKeys {
inline constexpr std::string_view TransactionId = "TransactionId";
// The key carries the prefix Charm, unlike TransactionId above. Looking up plain UniqueId would
// not find it.
inline constexpr std::string_view UniqueId = "CharmUniqueId";
}

namespace Lexaro::Constants::BlitzGameParametersMetadataKeys {
inline constexpr std::string_view BlitzPlayerTime = "BlitzPlayerTime";
}

namespace Lexaro::StoreListingDisplayDetailsKeys {
inline constexpr std::string_view Icon = "Icon";
inline constexpr std::string_view Tier = "Tier";
inline constexpr std::string_view Subtitle = "Subtitle";
inline constexpr std::string_view BannerText = "BannerText";
inline constexpr std::string_view Title = "Title";
inline constexpr std::string_view PopupDescription = "PopupDescription";
inline constexpr std::string_view Duration = "Duration";
// The singular and plural names are separate keys, so the plural is given as its own text and not
// formed by adding a letter. That matters for words and languages where the plural isn't regular.
inline constexpr std::string_view CustomDisplayName = "CustomDisplayName";
inline constexpr std::string_view CustomDisplayNamePlural = "CustomDisplayNamePlural";
inline constexpr std::string_view Description = "Description";
inline constexpr std::string_view ImageUrl = "ImageUrl";
}

namespace Lexaro::GachaConstants {
inline constexpr std::string_view ThemedCoinGacha = "ThemedCoinGacha";
inline constexpr std::string_view MasterCoinGacha = "MasterCoinGacha";
// This groups card collections, but its text is not that of CategoryKeys::CardCollectionsItem or
// CategoryKeys::Collections. A category comparison with it fails.
inline constexpr std::string_view GroupingName = "CardCollections";
}

namespace Lexaro::VanityFrameMetadataKeys {
inline constexpr std::string_view FrameLevel = "FrameLevel";
inline constexpr std::string_view Description = "Description";
// The word Vanity and the ending Name are in the constant only; the key is SocialFrameIcon.
inline constexpr std::string_view SocialVanityFrameIconName = "SocialFrameIcon";
inline constexpr std::string_view FrameCategory = "FrameCategory";
inline constexpr std::string_view FrameFeaturedFlag = "FrameFeatured";
inline constexpr std::string_view SortOrder = "SortOrder";
}

namespace Lexaro::InventoryMetadataKeys {
inline constexpr std::string_view Icon = "Icon";
}

namespace Lexaro::PlayerRuleAttributes {
// Each attribute's text equals its constant's name, letter for letter. Keep that when adding one,
// including spelling: FavoritesCount and FavouritableOpponentsCount are spelled differently, and
// correcting either string would make it another attribute.
inline constexpr std::string_view InboxUnclaimedRewardsCount = "InboxUnclaimedRewardsCount";
inline constexpr std::string_view InboxEntriesUnread = "InboxEntriesUnread";
inline constexpr std::string_view UiLocale = "UiLocale";
inline constexpr std::string_view ActiveGamesCount = "ActiveGamesCount";
inline constexpr std::string_view ActiveGamesCurrentTurnCount = "ActiveGamesCurrentTurnCount";
inline constexpr std::string_view GamesInPendingResultsState = "GamesInPendingResultsState";
inline constexpr std::string_view ArenaDebug = "ArenaDebug";
inline constexpr std::string_view LeagueTrophies = "LeagueTrophies";
inline constexpr std::string_view LeagueTier = "LeagueTier";
inline constexpr std::string_view SuggestedMatchesCount = "SuggestedMatchesCount";
inline constexpr std::string_view FacebookFriendsCount = "FacebookFriendsCount";
inline constexpr std::string_view DailyPointChestAvailable = "DailyPointChestAvailable";
inline constexpr std::string_view TournamentResultsReady = "TournamentResultsReady";
inline constexpr std::string_view FavoritesCount = "FavoritesCount";
inline constexpr std::string_view ClientVersion = "ClientVersion";
inline constexpr std::string_view UnclaimedTilesCount = "UnclaimedTilesCount";
inline constexpr std::string_view TilesCompleted = "TilesCompleted";
inline constexpr std::string_view FramesCollected = "FramesCollected";
inline constexpr std::string_view HighestLeagueRank = "HighestLeagueRank";
inline constexpr std::string_view DuelsCooldown = "DuelsCooldown";
inline constexpr std::string_view LexaroTurnCount = "LexaroTurnCount";
inline constexpr std::string_view FavouritableOpponentsCount = "FavouritableOpponentsCount";
inline constexpr std::string_view DaysSinceInstall = "DaysSinceInstall";
inline constexpr std::string_view Brand = "Brand";
inline constexpr std::string_view CountryCode = "CountryCode";
inline constexpr std::string_view GooglePreReg = "GooglePreReg";
inline constexpr std::string_view InactiveCharms = "InactiveCharms";
inline constexpr std::string_view DaysSinceReactivation = "DaysSinceReactivation";
}

namespace Lexaro::Constants::UserConstants {
// Neither of these special ids is positive. A check for id != 0 filters out the null user but lets
// -3 through, while id > 0 rejects both. The id also needs a signed type, since -3 turns into a
// very large number when stored unsigned.
inline constexpr int PHANTON_USER_ID = -3;
inline constexpr int NULL_USER_ID = 0;
}

namespace Lexaro::AssetConfigs {
inline constexpr const char* GLOBALS_DATA_AB = "globals/data.ab";
inline constexpr const char* GLOBALS_PREFABS_AB = "globals/prefabs.ab";
// This archive path goes on after .ab, so a test for that ending finds the two paths above but not
// this one.
inline constexpr const char* GLOBALS_IMMEDIATE_UI_AB = "globals/immediate/ui.ab.kestrowx1";
// The asset's name comes first and the archive that holds it second. Both are string literals, so
// swapping them is not something the types would reveal. The objects are inline, which makes them
// one shared instance for the program, and const, so a caller can't redirect a panel for everyone
// else.
inline const AssetConfig Panel_Arenas{"Arena_ListView", "lobby/arenas/prefabs.ab"};
inline const AssetConfig Panel_StoreLobby{"StoreLobby", "lobby/store/prefabs.ab"};
inline const AssetConfig Panel_Social{"Social_Lobby", "lobby/social.ab"};
inline const AssetConfig Panel_AdventuresLobby{"AdventuresLobby", "lobby/adventures.ab"};
// The asset name is the same text as AssetContext::GAME_ROOMS_FOOTER_LOBBY below. If the asset is
// renamed, look at both places.
inline const AssetConfig Panel_GameRooms{"GameRoomsFooterLobby", "lobby/gamerooms.ab"};
inline const AssetConfig Logo_Duels{"DuelsAnim", "lobby/duels/logo.ab"};
}

namespace Harbix::AssetContext {
inline constexpr std::string_view LOADING_SCREEN = "LoadingScreen";
}

namespace Kindrel::CommonConstants::Api {
// Without inline, a namespace-scope constexpr pointer has internal linkage, so each source file
// gets its own copy. The text is the same everywhere, but code must not rely on the address of the
// pointer variable. Note that this key starts with a capital and userId doesn't.
constexpr const char* SessionTokenQueryKey = "SessionToken";
constexpr const char* UserIdKey = "userId";
}

namespace Kindrel::CommonConstants::MimeType {
constexpr const char* Json = "application/json";
// Protobuf data goes by two media types, with and without x-. Code that reads a content type
// should accept both. An exact comparison also fails when parameters follow, as in
// application/json; charset=utf-8, so cut the text at the semicolon first.
constexpr const char* Protobuf = "application/protobuf";
constexpr const char* XProtobuf = "application/x-protobuf";
}

namespace Lexaro {
namespace Constants::Education::MoveAssessmentKey {
inline constexpr std::string_view CommonBingo = "common-bingo";
inline constexpr std::string_view CommonWord = "common-word";
inline constexpr std::string_view UncommonWord = "uncommon-word";
inline constexpr std::string_view TwoLetter = "two-letter";
inline constexpr std::string_view Hook = "hook";
inline constexpr std::string_view Parallel = "parallel";
inline constexpr std::string_view ScoringSpot = "scoring-spot";
inline constexpr std::string_view ParallelHook = "parallel-hook";
// The text starts with better-move, which the constant leaves out, and the same holds for the S
// tile key below. These two point to another possible move, while a key such as common-word
// describes the move itself.
inline constexpr std::string_view MoveWithoutUsingBlankTiles = "better-move-without-using-blank-available";
inline constexpr std::string_view MoveWithoutSTiles = "better-move-without-using-s-available";
inline constexpr std::string_view GenericGoodRackLeave = "generic-good-rack-leave";
inline constexpr std::string_view PassTurn = "turn-pass";
inline constexpr std::string_view SwapTiles = "swap-tiles";
// The size is deduced from the list, 13 at present, so adding a key here needs no count to be
// changed. A key that is declared above but left out would be skipped by code that loops over All.
// The order isn't that of the declarations: TwoLetter is declared fourth but comes last, at index
// 12, so use the text and not the position to identify a key. Deduction also requires the entries
// to have one common type.
inline constexpr std::array All{CommonBingo, CommonWord, UncommonWord, Hook, Parallel, ScoringSpot,
    ParallelHook, MoveWithoutUsingBlankTiles, MoveWithoutSTiles, GenericGoodRackLeave, PassTurn, SwapTiles,
    TwoLetter};
}
}

namespace Lexaro {
namespace Constants::Notifications {
// The period runs over midnight, because it begins at a larger hour than it ends. A test must
// therefore join the two bounds with or: hour >= 22 || hour < 8. With and, no hour could satisfy
// it. 23 and 3 fall inside, 12 falls outside, and the period lasts 24 - 22 + 8 = 10 hours.
inline constexpr int BlackoutBegin = 22, BlackoutEnd = 8;  // hours of the day
inline constexpr int NotificationPermissionSeperation = 60, ShowsBetweenPermissionPrompt = 5;
inline constexpr const char* NotificationPermissionView = "NotificationPermissionView";
inline constexpr const char* NotificationsContextPath = "Contexts/NotificationsContextView";
inline constexpr const char* AndroidNotificationTitle = "Lexaro";
}
namespace Constants::Show {
inline constexpr int BuyVowelCost = 250;
}
namespace Constants::SuggestedPlayers {
// The star belongs to each name, not to the type, so a further constant in this list needs its own
// star. Without it the constant would be a single char and the string wouldn't compile. The first
// string is a config id and the second a readable label, which is why they are written so
// differently.
inline constexpr const char *AutoInviteConfig = "auto-invite-config",
                            *AutoInviteCreationFunnel = "Auto Invite";
}
namespace Constants::UserMetadataPlayerAttributeKeys {
// The sender and the campaign are stored as two attributes, so one can be present without the
// other. Check each before using it.
inline constexpr const char* SocialInvitesSendingUserId = "SocialInvitesSendingUserId";
inline constexpr const char* SocialInvitesSendingCampaignId = "SocialInvitesSendingCampaignId";
}
namespace Constants::AdminGeneratedMatch {
inline constexpr const char* AdminGeneratedMatchCreationFunnel = "Admin Generated Match";
}
// Each of these doubles the reward of one of the daily puzzle's chests.
namespace BuffKeys {
// The numbers in the keys start at 1. With a zero-based chest index i the key needs i + 1, so
// index 0 gives DPC.Double.1.DailyPuzzleReward. The number sits in the middle of the key, so it
// can't simply be appended to a prefix.
inline constexpr const char* DailyPuzzleFirstDPCDouble = "DPC.Double.1.DailyPuzzleReward";
inline constexpr const char* DailyPuzzleSecondDPCDouble = "DPC.Double.2.DailyPuzzleReward";
inline constexpr const char* DailyPuzzleThirdDPCDouble = "DPC.Double.3.DailyPuzzleReward";
}
namespace ChallengeTrackerCategory {
// These texts contain spaces and capitals, so they can't be derived from the constants, and
// UserStats is even stored as Others. Compare them as text through a string_view, because == on
// these pointers compares addresses.
inline constexpr const char *Deprecated = "DEPRECATED", *GameActions = "Game Actions",
                            *WordPlayed = "Word Played", *LetterPlayed = "Letter Played",
                            *TilePlayed = "Tile Played", *UserActions = "User Actions", *UserStats = "Others";
}
namespace TagConstants {
inline constexpr const char *Lexaro1 = "Lexaro 1.x", *Lexaro2 = "Lexaro 2.x";
}
namespace IconKeys {
inline constexpr const char* SomeVanityFrameIconName = "SomeVanityFrame";
}
}

// Archives with content that the server provides, and the names of the assets in them.
namespace Lexaro::DLCAssetConfigs {
// Puts the event id between the folder and the extension: spring becomes dlc/events/spring.ab. The
// id is used as it is, so it should come without a folder or .ab, and an empty one gives
// dlc/events/.ab instead of an error. The result is an owned string, so the view passed in needs
// to last only for the call.
inline std::string EventsBundle(std::string_view id) {
    return Concat("dlc/events/", id, ".ab");
}

// Two constants here are archive paths, the first one and ASSETNAME_GAUNTLET_STAGES_BUNDLE,
// despite the latter's prefix. The others name assets inside an archive, and short ones such as
// Logo or BG say nothing by themselves until combined with a path like the one from EventsBundle.
// Static and prefab forms are separate assets: Logo_Static is not another spelling of Logo.
inline constexpr const char *ASSETBUNDLENAME_DLC_MAINLEADERBOARD = "dlc/socialleaderboards/score.ab",
                            *ASSETNAME_CONFIG_LEADERBOARD = "SocialLeaderboardsConfig",
                            *ASSETNAME_LOGO_STATIC = "Logo_Static", *ASSETNAME_LOGO_PREFAB = "Logo",
                            *ASSETNAME_COLLECTIONS_CARD = "Card",
                            *ASSETNAME_CONTENT_STATIC = "Content_Static",
                            *ASSETNAME_CONTENT_PREFAB = "Content", *ASSETNAME_ALERTSPOT_PREFAB = "AlertSpot",
                            *ASSETNAME_BG = "BG", *ASSETNAME_BG_HEADER = "Header",
                            *ASSETNAME_BG_PREFAB = "Background", *ASSETNAME_BG_MATERIAL = "BG_Material",
                            *ASSETNAME_BG_GRADIENT = "BG_Gradient",
                            *ASSETNAME_HEADER_GRADIENT = "BG_Header_Gradient", *ASSETNAME_COLOR = "Color",
                            *ASSETNAME_BG_GRADIENT_ASSET = "BG_GradientAsset",
                            *ASSETNAME_LOBBY_BG = "Lobby_BG", *ASSETNAME_LOBBY_SHADOW = "Lobby_Shadow",
                            *ASSETNAME_BANNER_BG_PREFAB = "BannerBackground",
                            *ASSETNAME_GAUNTLET_STAGES_BUNDLE = "dlc/gauntlet/stages.ab",
                            *ASSETNAME_GAUNTLET_STAGES_CONFIG = "GauntletStageMapper";

}

namespace Harbix::AssetContext {
// No star is needed before these names, as string_view is a value type and applies to the whole
// list, unlike the pointer lists above. The namespace was opened earlier for LOADING_SCREEN, and
// both parts form one scope, so a name can't be defined twice across them. Several texts contain
// others, such as LobbyBackgroundColor within ArenaListLobbyBackgroundColor, so contexts have to
// be compared in full.
inline constexpr std::string_view GAME_BOARD = "GameBoard", DUELS_MATCH_SUMMARY = "DuelsMatchSummary",
                                  VIDEO_ADS = "VideoAds", HINT_SERVICE = "HintService",
                                  HINT_PREFAB = "HintPrefab", TOAST = "Toast", FTUE = "Ftue",
                                  ALERT_SPOT = "AlertSpot", LOBBY_BACKGROUND_COLOR = "LobbyBackgroundColor",
                                  SOCIAL_STORIES = "SocialStories", COMMODITY_THEMES = "CommodityThemes",
                                  LOBBY_PANEL = "LobbyPanel", LEXARO_HEADER = "LexaroHeader",
                                  STORE_ITEM_CONFIG = "StoreItemConfig",
                                  DYNAMIC_EVENT_PROMO_MODEL = "DynamicEventPromoModel",
                                  GAME_DATA = "GameData", LEXARO_DICTIONARY = "LexaroDictionary",
                                  STORE_SECTION = "StoreSection", GRAPHIC_COLOR_BINDER = "GraphicColorBinder",
                                  ARENA_LIST_LOBBY_BACKGROUND_COLOR = "ArenaListLobbyBackgroundColor",
                                  ARENA_EVENT_CARD_LOBBY_BACKGROUND_COLOR =
                                      "ArenaGameCardLobbyBackgroundColor",
                                  ARENA_EVENT_CARD_LOBBY_DROP_SHADOW_COLOR =
                                      "ArenaEventCardLobbyDropShadowColor",
                                  ARENA_GAME_CARD_LOBBY_DROP_SHADOW_COLOR =
                                      "ArenaGameCardLobbyDropShadowColor",
                                  GAME_ROOMS_FOOTER_LOBBY = "GameRoomsFooterLobby";

}
