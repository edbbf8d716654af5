// The header of a game screen other than the board: a title and the way back. It has the back key while it is enabled.
#pragma once
#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/priority_events.h"
#include "framework/mvvm/view_model.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

struct GameHeaderModel : ModelBase {
    GameHeaderModel(Text title, GameLocale locale, Action<> backButtonPressed)
        : Title(std::move(title)), Locale(locale), BackButtonPressed(std::move(backButtonPressed)) {}

    Text Title;
    GameLocale Locale;
    Action<> BackButtonPressed;
};

template <std::derived_from<GameHeaderModel> T = GameHeaderModel>
class GameHeaderVM : public ViewModel<T> {
protected:
    // Adds the two fields of this class ahead of those that the base class binds.
    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _title, _backButton);
        ViewModel<T>::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel<T>::OnModelBind();
        _title.Set(this->Model()->Title);
        _backButton.Set(this->Model()->BackButtonPressed);
    }
    void OnEnabled() override {
        // The handler lasts as long as the connection in _backKey, so the key is taken only
        // between OnEnabled and OnDisabled.
        _backKey = PriorityEvents<BackButtonEvent>::RegisterHighestPriority([this](BackButtonEvent& event) { OnBackButton(event); });
    }
    // Replacing the connection with an empty one ends the registration, so a disabled header no
    // longer takes the key.
    void OnDisabled() override { _backKey = {}; }

    virtual void OnBackButton(BackButtonEvent& event) {
        // Set before the callback is checked, so a header without a callback still keeps the key
        // from reaching other handlers.
        event.stopPropagation = true;
        // A copy, so the function stays alive while it runs even if it replaces the model or
        // destroys this header.
        auto back = _backButton.Value();
        if (!back) return;
        LexaroAudioConfig::PlayButtonSound(LexaroButtonAudioType::ButtonClick);
        back();
    }

private:
    Observable<Text> _title;
    Observable<Action<>> _backButton;
    Connection _backKey;
};

}
