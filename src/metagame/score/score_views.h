// What the views of a profile have in common. Their screen files are in popups/score.
#pragma once
#include "framework/mvvm/view_model.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

// Raised when the dial of a rating has finished all its animations.
struct TierUpAnimationsFinishedEvent : SingletonEvent<TierUpAnimationsFinishedEvent> {};

enum class AsyncLoadedViewStates : int32_t { Loading, Loaded, NotVisible, FirstTimeVisible, Visible };
ENUM_NAMES(AsyncLoadedViewStates, Loading, Loaded, NotVisible, FirstTimeVisible, Visible)

// Tells whether a view is visible in the scroll view around it. The view becomes visible when it is well
// inside, and stays so until it is completely outside.
struct ViewportWatch {
    Observable<AsyncLoadedViewStates> State;
    Observable<bool> HasBeenVisible;

    void Update(Node& view);  // to be called in every frame
};

// The base of views in a long column. Screen files can play an animation when a view is first seen.
template <class M>
class BaseScoreAsyncLoadedVM : public ViewModel<M> {
protected:
    void Fields(ObservableBinder& binder) override {
        binder.Field("_state", _viewportWatch.State);
        binder.Field("_hasBeenVisible", _viewportWatch.HasBeenVisible);
        ViewModel<M>::Fields(binder);
    }
    void OnLateTick() override {
        if (this->HasModel()) _viewportWatch.Update(*this->node);
    }

private:
    ViewportWatch _viewportWatch;
};

Text ScoreText(const Text& key);  // in the player's language

void RegisterScoreCards();
void RegisterScoreMeter();
void RegisterScorePopup();
void RegisterScorePopupRoute();

}
