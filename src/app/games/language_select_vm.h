// A list in which the player chooses the language of the next game. It is hidden if the player has only one.
#pragma once
#include "framework/mvvm/view_model.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

struct LexaroLanguageModel : ModelBase {
    GameLocale Language{};
    bool IsLastPlayed = false;  // at first true for the player's primary language

    // Not a strict order: languages without a fixed place are compared by their numbers.
    int CompareTo(const LexaroLanguageModel& other) const;
    bool Equals(const LexaroLanguageModel& other) const { return Language == other.Language; }
};

class LanguageSelectVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);
    void Select(const LexaroLanguageModel& model);

protected:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;

private:
    bool _overrideVisibility = false;  // shows the list even if there is only one language
    // What the player has chosen since the screen was opened. Another screen may have covered it meanwhile.
    std::optional<GameLocale> _chosenLanguage;
    ObservableList<Ref<LexaroLanguageModel>> _locales;
    Observable<bool> _isVisible;
};

// A row of the list. Its node lies below that of the LanguageSelectVM.
class LanguageItemVM final : public ViewModel<LexaroLanguageModel> {
protected:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

private:
    void OnSelect();

    Observable<GameLocale> _locale;
    Observable<bool> _isSelected;
    Observable<Action<>> _selectHandler;
};

}
