// On the match screen: the board that is done with slides away as a picture, and the next one lies beneath. After a win,
// each board that was not needed brings its bonus.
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
    float _startDelay = 2;  // after the winning word
    Connection _turns;

    Observable<Ref<Texture>> _lastBoardImage;
    Observable<int> _remaininigBoardBonus;
};

}
