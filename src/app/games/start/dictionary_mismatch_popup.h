// Asks before a game in a language that isn't one of the player's.
#pragma once
#include "framework/shell/api/popup_content.h"
#include "base/answer.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {
// DECLINE comes only from the popup's decline button. Cancelling gives CLOSE, so the caller can
// tell a refusal from a popup that was merely dismissed.
enum class DictionaryMismatchResult : int32_t { ACCEPT = 0, DECLINE = 1, CLOSE = 2 };
}
// A popup that is removed without an answer counts as closed.
template <>
struct Base::FailedAnswer<Lexaro::DictionaryMismatchResult> {
    static auto Value() { return Lexaro::DictionaryMismatchResult::CLOSE; }
};

namespace Lexaro {

class DictionaryMismatchConfirmationPopupContent final : public PopupContent {
public:
    using Result = DictionaryMismatchResult;

    struct Config : PopupConfig {
        ::Lexaro::GameLocale GameLocale;
        Answer<Result> Callback;

        Config(::Lexaro::GameLocale locale, Answer<Result> callback)
            : PopupConfig("DictionaryMismatchConfirmationPopupContent", "popups/gamemodes.ab"),
              GameLocale(locale),
              Callback(std::move(callback)) {}
    };

    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _gameLocale.Set(ConfigAs<Config>().GameLocale);
    }
    void Accept() override { CloseWith(Result::ACCEPT); }
    void Cancel() override { CloseWith(Result::CLOSE); }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _gameLocale, _onDeclinePressed);
        PopupContent::Fields(binder);
    }
    // The calls name PopupContent because this class's own Accept and Cancel lead back here and
    // would never end. The base class knows only two ways to close, so DECLINE and CLOSE both go
    // through its Cancel; the difference reaches the caller through the callback alone.
    void CloseWith(Result result) {
        if (result == Result::ACCEPT) {
            PopupContent::Accept();
        } else {
            PopupContent::Cancel();
        }
        // Runs last, when the popup has already been told to close.
        ConfigAs<Config>().Callback(result);
    }

    Observable<GameLocale> _gameLocale;
    Observable<Action<>> _onDeclinePressed{[this] { CloseWith(Result::DECLINE); }};
};

}
