// Covers the screen while the player has to wait for something.
//
//   _loading->StartLoading(this, {this, &Shop::GiveUp}, LoadingScreenType::SERVER);
//   …
//   _loading->StopLoading(this);
//
// It stays until the last sender stops. After a while the player may cancel, later it does so itself.
#pragma once
#include "framework/mvvm/action.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/loading_screen_model.h"

namespace Harbix {

class ILoadingScreenService : public virtual IBaseService {
public:
    const Ref<LoadingScreenModel> Model = Make<LoadingScreenModel>();
    bool IsActive() const { return Model->IsActive(); }

    // The first sender decides how it looks.
    virtual void StartLoading(const void* sender, Action<> cancelHandler = nullptr,
        LoadingScreenType = LoadingScreenType::DEFAULT, const Text& styleId = {}) = 0;
    virtual void StopLoading(const void* sender) = 0;  // however often it has started
    virtual void CancelLoading() = 0;  // for all: their handlers are called
    virtual bool IsLoading(const void* sender) const = 0;
};

}
