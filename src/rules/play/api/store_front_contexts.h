// The keys of the store's parts. The client uses them to ask the server what each part sells.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro::StoreFrontContexts {

// The key of a part for one kind of game. `variant` distinguishes several parts for the same kind.
inline std::string ForGames(
    std::string_view store, GameType type, GameMode mode, std::string_view variant = "") {
    // With the store "GameBoosts", a type named RARADID and a mode named SHOWDOWN, this gives
    // "GameBoosts_RARADID_SHOWDOWN". A variant "B" would add "_B". The last underscore depends on
    // the variant, so that a key without one doesn't end in an underscore. The enum names are part
    // of the key, so renaming an enumerator changes which part of the store is asked for.
    return Concat(store, "_", EnumName(type), "_", EnumName(mode), variant.empty() ? "" : "_", variant);
}
inline std::string OvertimeUpsell(GameType type, GameMode mode, std::string_view variant = "") {
    // For a type named LEXARO and a mode named GAUNTLET this equals the constant
    // OvertimeUpsellGauntlet below.
    return ForGames("OvertimeUpsell", type, mode, variant);
}
inline std::string GameBoosts(GameType type, GameMode mode, std::string_view variant = "") {
    // The result can be handed to PreGameBoosts to get the matching part for the time before the
    // game.
    return ForGames("GameBoosts", type, mode, variant);
}
inline std::string CooldownBypass(GameType type, GameMode mode, std::string_view variant = "") {
    return ForGames("CooldownBypass", type, mode, variant);
}
// The part for boosts that are bought before the game starts.
inline std::string PreGameBoosts(const Text& gameBoostStore) {
    // Expects a complete key, not the bare name of a store: "GameBoosts_RARADID_SHOWDOWN" becomes
    // "PreGameBoosts_RARADID_SHOWDOWN". No underscore is put after "Pre".
    return Concat("Pre", gameBoostStore);
}

// These keys are plain pointers to characters. Comparing two of them with == compares addresses,
// so turn one side into a Text or a string view first.
inline constexpr const char* Meta = "Meta";
inline constexpr const char* AvatarFrames = "AvatarFrames";
inline constexpr const char* Tiles = "Tiles";
inline constexpr const char* FreeOffers = "FreeOffers";
inline constexpr const char* SpecialOfferStore = "SpecialOfferStore";
inline constexpr const char* UpsellGemStore = "UpsellGemStore";
inline constexpr const char* UpsellDuels = "UpsellDuels";
inline constexpr const char* UpsellArena = "UpsellArena";
inline constexpr const char* UpsellPVP = "UpsellPVP";
inline constexpr const char* UpsellGauntlet = "UpsellGauntlet";
inline constexpr const char* UpsellLexaroMastersStore = "UpsellLexaroMastersStore";
inline constexpr const char* UpsellLiveOpsGemStore = "UpsellLiveOpsGemStore";
// This key and the next three are written with "Liveops", while the gem store above has "LiveOps".
// The strings are what the server is asked for, so the capitals have to stay as they are.
inline constexpr const char* UpsellLiveopsDuels = "UpsellLiveopsDuels";
inline constexpr const char* UpsellLiveopsArena = "UpsellLiveopsArena";
inline constexpr const char* UpsellLiveopsPVP = "UpsellLiveopsPVP";
inline constexpr const char* UpsellLiveopsGauntlet = "UpsellLiveopsGauntlet";
inline constexpr const char* CoinStore = "CoinStore";
inline constexpr const char* GemStore = "GemStore";
inline constexpr const char* ChestStore = "ChestStore";
inline constexpr const char* TicketStore = "TicketStore";
inline constexpr const char* BundleStore = "BundleStore";
inline constexpr const char* VanityFrames = "VanityFrames";
inline constexpr const char* VanityBackgrounds = "VanityBackgrounds";
inline constexpr const char* CardPacksStore = "CardPacksStore";
inline constexpr const char* CustomBoards = "CustomBoards";
inline constexpr const char* Emoticons = "Emoticons";
inline constexpr const char* QuickReactions = "QuickReactions";
inline constexpr const char* QuickPhrases = "QuickPhrases";
// BoostCostLogic::PreparePayment falls back on this part when an action names no context.
inline constexpr const char* ModernGameBoosts = "ModernGameBoosts";
inline constexpr const char* GauntletLossAversion = "GauntletLossAversion";
inline constexpr const char* AdventuresRoundExtension = "AdventuresRoundExtension";
inline constexpr const char* LivePVPGameSessionBoost = "LivePVPGameSessionBoost";
inline constexpr const char* CollectionsFtuePack = "CollectionsFtuePack";
inline constexpr const char* ShowdownAdEntry = "ShowdownAdEntry";
inline constexpr const char* ShowdownImprovedRewards = "ShowdownImprovedRewards";
inline constexpr const char* IncreasingPriceQuickWordV2 = "IncreasingPriceQuickWordV2";
inline constexpr const char* WordPowerMeter = "WordPowerMeter";
inline constexpr const char* MetagameObjects = "MetagameObjects";
inline constexpr const char* ChallengeProgressPurchase = "ChallengeProgressPurchase";
// Here the key differs from the name of the constant, so the name can't be used in its place.
inline constexpr const char* Education = "EducationGameBoosts";

// From here on the keys have the form that ForGames builds, but they are written out. They don't
// follow a renamed enumerator, so they have to be changed by hand together with it.
inline constexpr const char* OvertimeUpsellGauntlet = "OvertimeUpsell_LEXARO_GAUNTLET";
inline constexpr const char* GameBoostsLexaroAdventure = "GameBoosts_LEXARO_ADVENTURE";
inline constexpr const char* GameBoostsRaradidFastplay = "GameBoosts_RARADID_SIT_N_GO";
// The key says WORD_FIND where the constant says VadiRive.
inline constexpr const char* GameBoostsVadiRiveFastplay = "GameBoosts_WORD_FIND_SIT_N_GO";
// The constructors of the showdown boost actions repeat this string, so a change has to be made
// there too.
inline constexpr const char* GameBoostsShowdown = "GameBoosts_RARADID_SHOWDOWN";
inline constexpr const char* CooldownBypassDuels = "CooldownBypass_LEXARO_DUEL";
inline constexpr const char* CooldownBypassGauntlet = "CooldownBypass_LEXARO_GAUNTLET";
inline constexpr const char* CooldownBypassAdventures = "CooldownBypass_LEXARO_ADVENTURE";

}
