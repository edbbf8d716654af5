// Which of the player's languages the next game is played in. Seen by those who play in several.
#pragma once
#include "framework/mvvm/view_model.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

struct LexaroLanguageModel : ModelBase {
    GameLocale Language{};
    bool IsLastPlayed = false;  // or chosen since

    int CompareTo(const LexaroLanguageModel& other) const;  // no strict order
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
    bool _overrideVisibility = false;  // seen also with one language
    std::optional<GameLocale> _chosen; // since the screen was opened; it may have been covered meanwhile
    ObservableList<Ref<LexaroLanguageModel>> _locales;
    Observable<bool> _isVisible;
};

// A row, below the list's node.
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
