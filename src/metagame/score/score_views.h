// What the screens of a profile are made of; their files are in popups/score.
#pragma once
#include "framework/mvvm/view_model.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

struct TierUpAnimationsFinishedEvent : SingletonEvent<TierUpAnimationsFinishedEvent> {};

enum class AsyncLoadedViewStates : int32_t { Loading, Loaded, NotVisible, FirstTimeVisible, Visible };
ENUM_NAMES(AsyncLoadedViewStates, Loading, Loaded, NotVisible, FirstTimeVisible, Visible)

// Whether a view is within the scroll view around it. It has come in when it is well inside, and left when it is wholly out.
struct ViewportWatch {
    Observable<AsyncLoadedViewStates> State;
    Observable<bool> HasBeenVisible;

    void Look(Node& view);
};

// A view in a long column, which makes its entrance when it is first seen.
template <class M>
class BaseScoreAsyncLoadedVM : public ViewModel<M> {
protected:
    void Fields(ObservableBinder& binder) override {
        binder.Field("_state", _watch.State);
        binder.Field("_hasBeenVisible", _watch.HasBeenVisible);
        ViewModel<M>::Fields(binder);
    }
    void OnLateTick() override {
        if (this->HasModel()) _watch.Look(*this->node);
    }

private:
    ViewportWatch _watch;
};

Text ScoreText(const Text& key);  // in the player's language

void RegisterScoreCards();
void RegisterScoreMeter();
void RegisterScorePopup();
void RouteScorePopup();

}
