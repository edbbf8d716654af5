// Covers the screen while the player has to wait for something.
//
//   _loading->StartLoading(this, {this, &Shop::GiveUp}, LoadingScreenType::SERVER);
//   …
//   _loading->StopLoading(this);
//
// The screen stays until the last sender has stopped. After a while
// the player can cancel, and later the screen cancels by itself.
#pragma once
#include "framework/mvvm/action.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/loading_screen_model.h"

namespace Harbix {

class ILoadingScreenService : public virtual IBaseService {
public:
    const Ref<LoadingScreenModel> Model = Make<LoadingScreenModel>();
    bool IsActive() const { return Model->IsActive(); }

    // The type and the style of the first sender decide what the screen looks like.
    virtual void StartLoading(const void* sender, Action<> cancelHandler = nullptr,
        LoadingScreenType = LoadingScreenType::DEFAULT, const Text& styleId = {}) = 0;
    virtual void StopLoading(const void* sender) = 0;  // one call ends all StartLoading calls of a sender
    virtual void CancelLoading() = 0;  // calls the cancelHandler of each sender
    virtual bool IsLoading(const void* sender) const = 0;
};

}
