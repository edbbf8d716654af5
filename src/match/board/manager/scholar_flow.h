#pragma once
#include "match/hud/boosts/scholar.h"
#include "match/board/manager/flows.h"

namespace Lexaro {

// Lays the best move of the player's last turn over the board. The opponent's answer waits meanwhile.
class ScholarFlow : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    const Ref<LexaroScholarModel> Model = Make<LexaroScholarModel>();

    void Offer();  // after the player's turn, if he could have done better
    void Withdraw();
    void Open();
    bool Close();  // whether it was open
    void Unload() { _panel.Destroy(); }

private:
    void Show(const Ref<LexaroTurnData>& move);
    void AnimatePlayedTiles(TileAnimationType animation);
    void OnClosePressed();

    Panel<LexaroScholarVM> _panel;
    Connection _hold;  // while he is asked
};

}
