// The scholar, a booster that shows the best move the player could have made in the last turn.
#pragma once
#include "match/hud/boosts/scholar.h"
#include "match/board/manager/flows.h"

namespace Lexaro {

// Lays the tiles of the best move over the board. Meanwhile the opponent's answer isn't shown.
class ScholarFlow : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    const Ref<LexaroScholarModel> Model = Make<LexaroScholarModel>();

    void Offer();  // after the player's turn, if there was a better move
    void Withdraw();
    void Open();
    bool Close();  // returns whether it was open
    void Unload() { _panel.Destroy(); }

private:
    void ShowMove(const Ref<LexaroTurnData>& move);
    void AnimatePlayedTiles(TileAnimationType animation);
    void OnClosePressed();

    Panel<LexaroScholarVM> _panel;
    Connection _inputBlock;  // holds the board while the scholar is open
};

}
