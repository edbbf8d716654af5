// A language in a list, shown as its flag.
#pragma once
#include "framework/mvvm/boxed.h"
#include "framework/mvvm/view_model.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

class LanguageFlagVM final : public ViewModel<Boxed<GameLocale>> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _locale);
        ViewModel::Fields(binder);
    }
    // Copies the language out of its box into the observable that the screen is bound to, so a new
    // model in a reused row changes the flag.
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _locale.Set(Model()->value);
    }

    Observable<GameLocale> _locale;
};

}
