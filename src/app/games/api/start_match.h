// What a new match is to be, on its way to the versus screen.
//
//   navigation->Navigate(Make<LexaroMatchStartNavigationModel>(Concat(opponentId), Make<StartMatchData>(StartMatchData{…})));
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
    Text DifficultyKey = "";  // of a game of practice
    // the way by which the player comes to it, sent with the game; none: GameCreateFunnel
    Text GameCreationFunnel = {};
    Ref<GameRoomModel> GameRoom = {};  // with the start context GameRoom
};

// The id is a game's, or for a new match the opponent's; "-1" for anybody.
struct LexaroMatchStartNavigationModel : NavigationModel {
    Ref<StartMatchData> LexaroMatchData;

    LexaroMatchStartNavigationModel(Text id, Ref<StartMatchData> data)
        : NavigationModel(NavigationViews::POPUP_MATCH_START, std::move(id), false),
          LexaroMatchData(std::move(data)) {}
};

// The way by which the player comes to a new game, for those who don't name it in its StartMatchData: links, and whole screens.
inline Text& GameCreateFunnel() {
    static Text funnel;
    return funnel;
}

}
