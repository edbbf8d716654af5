/*
 * Adds the console commands that inspect and tune the board on the screen. The callbacks refer to
 * the manager and its board directly, so the returned connections have to be dropped before either
 * of them is destroyed; the manager does this when it unloads. It also has to bind its views
 * first, since some commands reach for the board's view and model.
 */
#include "framework/mvvm/game_console.h"
#include "match/board/manager/board_manager.h"
#include "match/board/tiles/tile_touch.h"
#include "match/board/view/board_camera.h"
#include "match/board/view/board_vm.h"
#include "platform/foundation/api/records/game_lists.h"

namespace Lexaro {

// Seats are counted from 0 in the order of the game's list, one line each, such as "PLAYER 0 : 17"
// for a first player with the id 17.
static void ShowPlayersIds(const GameDetailDto& game) {
    std::string ids;
    for (int seat = 0; auto& player : game.Players) ids += Concat("\nPLAYER ", seat++, " : ", player->UserId);
    Log::Info("Showing Players Ids", {{"player_ids", Text(ids)}});
}

Connections AddBoardCommands(BoardManager& manager) {
    auto& board = manager.Board;
    Connections commands;
    auto add = [&](const char* key, auto callback, const char* description) {
        commands += GameConsole::AddCallback(key, callback, description);
    };
    commands += GameConsole::AddOverride(
        "gameid", [&board] { return board.GameId(); }, "Game ID of the on-screen game");
    add(
        "get-gameid", [&board] { Log::Info("ShowGameId", {{"game_id", board.GameId()}}); },
        "Logs the id of the game on the board");
    // This offset and the next are static members of TileTouch, so a new value also holds for
    // later matches.
    add(
        "tile-set-drag", [](float offset) { TileTouch::TILE_DRAG_OFFSET = offset; },
        "How far above the finger a tile is carried");
    add(
        "tile-set-ray", [](float offset) { TileTouch::TILE_RAYCAST_OFFSET = offset; },
        "How far above its middle a tile looks for its square");
    // The model is looked up when a command runs, not when it is added, so the command reaches
    // whichever model the view has then.
    auto camera = [&manager]() -> LexaroBoardModel& { return *manager.Views.Board->Model(); };
    // The lock lasts until the next match binds the board and sets it according to the game.
    add(
        "cameradisablezoom", [&manager] { manager.Views.Board->SetPermanentLock(true); },
        "Disable zooming of the camera");
    add(
        "cameraswipeacceleration",
        [camera](float multiplier) { camera().AccelerationMultiplier = multiplier; },
        "adjust acceleration of camera");
    add(
        "cameraswipetime", [camera](float seconds) { camera().AccelerationTime = seconds; },
        "adjust time of swipe tween");
    if (manager.GameService->IsMultiplayer()) {
        add(
            "multiplayer-show-ids", [&board] { ShowPlayersIds(*board.Rules().Game); },
            "Logs the ids of the players");
    }
    return commands;
}

}
