// The gallery shows the parts of screens at work: ./play --scene gallery. Each file in
// content/archives/gallery/pages is a page. To open a single page: ./play --scene gallery/pages/Binders.
// Pages show their examples in cells, which are made from the template gallery/Cell.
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
    void TurnPages(int pages);  // back if negative; the first page follows the last

    Weak<Node> _stage;  // the parent of the page
    int _page = 0;
    Observable<Text> _title;
    Observable<std::vector<Text>> _place;  // the page's number and the number of pages
    Observable<Action<>> _back, _next;
};

// A click on the node changes the language.
class GalleryLanguage : public Component, public IPointerClick {
public:
    static void Describe(PartFields& f);
    void OnPointerClick(PointerEvent& event) override;

private:
    GameLocale _locale = GameLocale::English_US;
};

// Values of all types, for the examples to bind to. They change every 1.5 seconds.
class SampleVM : public ObservableBehaviour {
protected:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override { Start(KeepChanging()); }
    void OnTick() override;

private:
    Routine KeepChanging();

    Observable<bool> _on;
    Observable<int> _choice;  // 0 to 3
    Observable<float> _part;  // 0 to 1
    Observable<float> _whole{1};
    Observable<int> _score;
    Observable<Text> _name;
    Observable<Color> _color;
    Observable<DateTime> _end;  // 100 seconds after the start
    ObservableEvent _beat;
};

}
