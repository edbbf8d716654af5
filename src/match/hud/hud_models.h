// The models of everything around the board. They are made once for a match and then follow the game service.
//
//   HudModels hud(board);   // before the first RefreshUI
//   headerVM.Bind(hud.Header);
#pragma once
#include "base/signal.h"
#include "match/core/api/game_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

class BoardModel;
class GameLedgerModel;
class LexaroFooterModel;
class LexaroHeaderModel;
class LexaroMessageModel;
class TileBagModel;
struct LexaroTurnData;
struct TargetScoreMeterModel;

class HudModels {
public:
    explicit HudModels(BoardModel& board);  // for the match that the game service has open
    ~HudModels();

    const Ref<LexaroHeaderModel> Header;
    const Ref<LexaroFooterModel> Footer;
    const Ref<LexaroMessageModel> Message;
    const Ref<GameLedgerModel> Ledger;
    const Ref<TileBagModel> TileBag;

private:
    void Refresh();
    void RefreshTurnCounts();
    void RefreshTimer();
    void RefreshHeaderAndFooter();
    void SetPlayedTurn(const Ref<LexaroTurnData>& turn);

    Weak<BoardModel> _board;
    Service<ILexaroGameService> _game;
    Connections _connections;
};

}
