#include "platform/games/api/records/pending_games.h"

#include "rules/play/api/records/action.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

const RecordType PendingGame::record = RecordType::Of<PendingGame>("PendingGame", nullptr, {
    {1, "Game", &PendingGame::Game},
    {2, "Actions", &PendingGame::Actions},
});

const RecordType PendingGames::record = RecordType::Of<PendingGames>("PendingGames", nullptr, {
    {1, "Games", &PendingGames::Games},
});

}
