// The gallery, ./play --scene gallery: what screens are made of, at work. Each file in content/archives/gallery/pages is
// a page of it, and can be looked at by itself: --scene gallery/pages/Binders. Its examples stand in cells, gallery/Cell.
#pragma once
#include "base/date_time.h"
#include "engine/pointer.h"
#include "framework/mvvm/observable_behaviour.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

void RegisterGallery();
void RegisterSampleLists();
void RegisterSampleModels();

class GalleryVM : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

protected:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;

private:
    void Turn(int pages);  // on, or back when negative; around the ends

    Weak<Node> _stage;  // where the page is shown
    int _page = 0;
    Observable<Text> _title;
    Observable<std::vector<Text>> _place;  // of the page: "2", "5"
    Observable<Action<>> _back, _next;
};

// Everything is said in another language after a click.
class GalleryLanguage : public Component, public IPointerClick {
public:
    static void Describe(PartFields& f);
    void OnPointerClick(PointerEvent& event) override;

private:
    GameLocale _locale = GameLocale::English_US;
};

// Something of each type for examples to follow. It changes with every beat.
class SampleVM : public ObservableBehaviour {
protected:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override { Start(Live()); }
    void OnTick() override;

private:
    Routine Live();

    Observable<bool> _on;
    Observable<int> _choice;  // 0 to 3
    Observable<float> _part;  // 0 to 1
    Observable<float> _whole{1};
    Observable<int> _score;
    Observable<Text> _name;
    Observable<Color> _color;
    Observable<DateTime> _end;  // in a while
    ObservableEvent _beat;
};

}
