// A word on display: its tiles appear one after another, and then its score.
//
//   builder.Bind(Make<TileWord>(locale, letters, 42));
#pragma once
#include "framework/mvvm/view_model.h"
#include "match/core/tile_model.h"

namespace Lexaro {

class GridLayout3D;
class TileVM;

struct TileWord : Object {
    struct Letter {
        Text Content;
        int Score = 0;  // 0: a blank
    };
    TileWord(GameLocale locale, std::vector<Letter> letters, int totalScore) : Locale(locale), Letters(std::move(letters)), TotalScore(totalScore) {}

    GameLocale Locale;
    std::vector<Letter> Letters;
    int TotalScore;
};

class WordBuilder3DVM final : public ViewModel<TileWord> {
public:
    static void Describe(PartFields& f);

protected:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;
    void OnModelUnBind() override;

private:
    Routine Build();

    Weak<GridLayout3D> _gridWord;  // its height is that of a tile; it gets the word's width
    Weak<Node> _pipTransform;      // if there is one: 100 units are a tile's side for it
    float _maxWidth = 580;         // tiles shrink to fit
    float _tileSize = 0;
    Observable<int> _wordScore;
    std::vector<Weak<TileVM>> _tiles;
    Routines _routines;
};

}
