// The settings of a new match, on their way to the versus screen:
//
//   auto match = Make<StartMatchData>(StartMatchData{…});
//   navigation->Navigate(Make<LexaroMatchStartNavigationModel>(Concat(opponentId), match));
#pragma once
#include "framework/shell/api/navigation_model.h"
#include "platform/foundation/api/enums/game_lists.h"
#include "rules/play/api/enums/game.h"
#include "social/api/enums/friends.h"

namespace Lexaro {

struct GameRoomModel;

struct StartMatchData {
    ::Lexaro::MatchReason MatchReason{};  // why this opponent was offered
    Text MatchReasonRefValue = "";
    ::Kindrel::StartContext StartContext{};
    ::Lexaro::GameMode GameMode{};
    Text DifficultyKey = "";  // the strength of a practice opponent
    // Where the player started the match, for analytics. If empty, GameCreateFunnel() is sent.
    Text GameCreationFunnel = {};
    Ref<GameRoomModel> GameRoom = {};  // only with StartContext::GameRoom
};

// `id` is that of a game or, for a new match, of the opponent. "-1" looks for any opponent.
struct LexaroMatchStartNavigationModel : NavigationModel {
    Ref<StartMatchData> LexaroMatchData;

    LexaroMatchStartNavigationModel(Text id, Ref<StartMatchData> data)
        : NavigationModel(NavigationViews::POPUP_MATCH_START, std::move(id), false),
          LexaroMatchData(std::move(data)) {}
};

// Where the player is about to start a match, for analytics. Screens and buttons set it before they open the
// versus screen, which sends it with the new game.
inline Text& GameCreateFunnel() {
    static Text funnel;
    return funnel;
}

}
