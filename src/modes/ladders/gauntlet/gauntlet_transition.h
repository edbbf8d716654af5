// Animates the change of boards in a gauntlet. A picture of the last board slides away, and uncovers the new
// one. After a won level, each board that wasn't needed brings a bonus.
#pragma once
#include "engine/texture.h"
#include "framework/mvvm/observable_behaviour.h"

namespace Lexaro {

struct GameDetailDto;

class GauntletTransitionVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void OnDisabled() override;

    Routine ChangeBoard(Ref<GameDetailDto> game);
    Routine CountBonus(Ref<GameDetailDto> game);
    Routine SlideAway(Weak<Node> board);

    Weak<RectTransform> _rtBoard;
    Weak<Node> _picture, _bonusBoard;
    float _startDelay = 2;  // seconds between the winning word and the first bonus
    Connection _turnConnection;

    Observable<Ref<Texture>> _lastBoardImage;
    Observable<int> _remaininigBoardBonus;
};

}
