// What the client offers in each mode of the game. One line a question, with the modes for which the answer is yes:
//
//   if (GameModeExtensions::IsPvP(game->GameMode)) …
#pragma once
#include "base/object.h"
#include "match/core/api/enums/squares.h"
#include "rules/play/api/enums/game.h"

namespace Harbix {
struct AssetConfig;
}

namespace Lexaro {

class GameModes {
public:
    constexpr GameModes(std::initializer_list<GameMode> modes) {
        for (GameMode mode : modes) _bits |= Bit(mode);
    }
    // Also a mode that this client does not know.
    static constexpr GameModes AllBut(std::initializer_list<GameMode> modes) {
        GameModes others(modes);
        others._bits = ~others._bits;
        return others;
    }
    constexpr bool operator()(GameMode mode) const { return _bits & Bit(mode); }

private:
    static constexpr uint32_t Bit(GameMode mode) { return 1u << ((int(mode) + 1) & 31); }
    uint32_t _bits = 0;
};

namespace GameModeExtensions {
using enum GameMode;

// ---- What kind of match it is ----
inline constexpr GameModes IsSinglePlayer{SIT_N_GO, GAUNTLET};
inline constexpr GameModes IsRealTime{SIT_N_GO, DUEL};
inline constexpr GameModes IsPvP{CLASSIC, MODERN, EXPRESS, BLITZ};
inline constexpr GameModes IsPersistentPvP{CLASSIC, MODERN, EXPRESS, BLITZ, EDUCATION};
inline constexpr GameModes IsAdventures{ADVENTURE};

// ---- Before it starts ----
inline constexpr GameModes ShouldAutoEnterMatch{EDUCATION};
inline constexpr GameModes CanDeclineMatch = GameModes::AllBut({EDUCATION});
inline constexpr GameModes ShouldShowMatchStartCloseButton = GameModes::AllBut({EDUCATION});
inline constexpr GameModes CanNavigateToOpponentProfile = GameModes::AllBut({EDUCATION});
inline constexpr GameModes IsInstantRoundStart{GAUNTLET};
inline constexpr GameModes ShouldDefaultRoundStart{CLASSIC, MODERN, EXPRESS, GAUNTLET, BLITZ, EDUCATION};

// ---- On the board ----
inline constexpr GameModes UsesDefaultSquares{CLASSIC, MODERN, GAUNTLET, BLITZ};
inline constexpr GameModes UsesCustomHeader{SIT_N_GO, GAUNTLET, ADVENTURE};
inline constexpr GameModes ShouldChangeOvertimeHeader{GAUNTLET};
inline constexpr GameModes CanShowLedgeHeader = GameModes::AllBut({SIT_N_GO, DUEL, GAUNTLET});
inline constexpr GameModes ShowPowerMeter{MODERN, BLITZ};
inline constexpr GameModes CanZoom{ADVENTURE};
inline constexpr GameModes ShouldReshuffle{ADVENTURE};
inline constexpr GameModes ShouldInstantUpdateTiles{GAUNTLET};
inline constexpr GameModes ShouldDisableToasts{SIT_N_GO, DUEL, GAUNTLET};
inline constexpr GameModes ShouldShowAds{CLASSIC, MODERN, EXPRESS, GAUNTLET, ADVENTURE, BLITZ, EDUCATION};
inline constexpr GameModes ShouldShowEOTT = GameModes::AllBut({EDUCATION});
inline constexpr GameModes ShouldRefreshBoardWhenComingFromBackground = GameModes::AllBut({ADVENTURE});
inline constexpr GameModes ShouldRegenerateSquares = GameModes::AllBut({ADVENTURE});

// ---- Giving up ----
inline constexpr GameModes CanForfeit = GameModes::AllBut({SIT_N_GO});
inline constexpr GameModes CanCancel = GameModes::AllBut({BLITZ});
inline constexpr GameModes IsForfeitLoss{SIT_N_GO, DUEL, ADVENTURE, BLITZ};

constexpr SquareTemplate GetDefaultSquareTemplate(GameMode mode) {
    return mode == ADVENTURE ? SquareTemplate::AdventuresDefault : SquareTemplate::Default;
}
constexpr SquareTemplate GetPremiumSquareTemplate(GameMode mode) {
    return mode == ADVENTURE ? SquareTemplate::AdventuresPremium : SquareTemplate::Premium;
}
constexpr std::string_view BoosterPlacementId(GameMode mode) {
    return mode == EXPRESS ? "EXPRESS_BOOSTER_REWARDED" : mode == GAUNTLET ? "GAUNTLET_BOOSTER_REWARDED" : "BOOSTER_REWARDED";
}
constexpr const char* GetMatchSummaryScreenCategory(GameMode mode) { return mode == EDUCATION ? "education" : "game"; }
// The header of a mode that has its own (UsesCustomHeader); null and an error in the log for any other.
Base::Ref<Harbix::AssetConfig> GetCustomAssetConfig(GameMode mode);

}

}
