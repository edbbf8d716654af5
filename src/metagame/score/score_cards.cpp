// The cards with statistics on a profile, and the views that stand on them.
#include "base/culture.h"
#include "engine/parts.h"
#include "engine/scroll_rect.h"
#include "framework/assets/api/asset_config.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/assets/api/localization_service.h"
#include "framework/binders/touch_manager.h"
#include "framework/binders/tweener.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/score_service.h"
#include "metagame/progression/feature_popups.h"
#include "metagame/score/score_models.h"
#include "metagame/score/score_service.h"
#include "metagame/score/score_views.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/board/character_mappings.h"
#include "rules/word_filter/api/bad_word_filter.h"

namespace Lexaro {

// Turns score models into the observable values that the views of a profile show. ScoreCardVM
// picks the normal or the express page of a card and fills its lists of figures and words, whose
// entries are the models of ScoreFigureVM and PlayedWordVM. A figure looks up its card through its
// parent nodes, so it depends on being placed below one. Word tiles, medals, change arrows and the
// win bar are small views that each translate one model. Labels go through the localization helper
// here, and RegisterScoreCards registers the views.
Text ScoreText(const Text& key) {
    return Service<ILocalizationService>()->GetLocalizedValue(key, "");
}

// The smallest date stands for "no date" and gives an empty text, which callers use to leave the
// date out. The pattern is itself a localized text: if it were "d MMM", the format would become
// "{0:d MMM}".
static Text FormatDate(DateTime date) {
    return date == DateTime::Min() ? Text("")
                                   : Text(Format(Concat("{0:", ScoreText("SCORE_DATE_TIME"), "}"), date));
}

// Moves a view through its states as it scrolls in and out of sight. It compares positions on each
// call, so the owner has to call it again and again, as PlayedWordVM does on its late tick.
void ViewportWatch::Update(Node& view) {
    using enum AsyncLoadedViewStates;
    // Entering needs this margin but leaving does not, which keeps a view at the edge from
    // flickering between two states. In a viewport 1000 high, a view coming from below turns
    // visible once its bottom is under 975, and then stays visible until its bottom is over 1000.
    constexpr float EntryMargin = 25;
    auto* scroll = view.GetInParents<ScrollRect>();
    // This happens even without a scroll area. The same call can go on to a visible state, because
    // Loaded is handled below like NotVisible.
    if (State == Loading) State.Set(Loaded);
    if (!scroll) return;
    const RectTransform& viewport = *scroll->Rect();
    const auto corners = view.Rect()->Corners();
    // Subtracting the lower edge of the viewport makes both positions run from 0 at its bottom to
    // its height at the top, wherever its pivot is.
    const float bottom = viewport.ToLocal(corners[0]).y - viewport.LocalRect().y;
    const float top = viewport.ToLocal(corners[1]).y - viewport.LocalRect().y;
    if (State == Visible || State == FirstTimeVisible) {
        if (top < 0 || bottom > viewport.Size().y) State.Set(NotVisible);
    } else if (top > EntryMargin && bottom < viewport.Size().y - EntryMargin) {
        // The state has to be chosen before the flag is set. The other way round, FirstTimeVisible
        // would never be reached.
        State.Set(HasBeenVisible ? Visible : FirstTimeVisible);
        HasBeenVisible.Set(true);
    }
}

namespace {

// The first four values must keep the order of the percentile tiers, because a tier number is cast
// straight to this type. NONE_MAX lies beyond the clamped range, so no tier can produce it.
enum class MedalToShow : int32_t { GOLD, SILVER, BRONZE, BASE, NONE_MAX };
ENUM_NAMES(MedalToShow, GOLD, SILVER, BRONZE, BASE, NONE_MAX)

// Shows the medal for a percentile. Numbers below 0 have no medal.
class ProfileMedalVM final : public ViewModel<Boxed<int>> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _medalToShow, _tierText);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        const int percentile = Model()->value;
        if (percentile < 0) return _medalToShow.Set(MedalToShow::NONE_MAX);
        Service<IScoreService> scores;
        // The format P0 multiplies by 100, hence the division: 10 becomes 0.1 and is shown as 10
        // percent. Dividing by 100.0 and not by 100 avoids an integer division.
        _tierText.Set(Culture::Current().FormatNumber(scores->GetSurfaceValue(percentile) / 100.0, "P0"));
        // The best tier is 0, like GOLD. All tiers from 3 on get BASE.
        _medalToShow.Set(
            MedalToShow(std::clamp(scores->GetPercentileTier(percentile), 0, int(MedalToShow::BASE))));
    }

    Observable<MedalToShow> _medalToShow{MedalToShow::NONE_MAX};
    Observable<Text> _tierText;
};

enum class PipState : int32_t {
    POSITIVE_1,
    POSITIVE_2,
    POSITIVE_3,
    NEUTRAL,
    NEGATIVE_1,
    NEGATIVE_2,
    NEGATIVE_3
};
ENUM_NAMES(PipState, POSITIVE_1, POSITIVE_2, POSITIVE_3, NEUTRAL, NEGATIVE_1, NEGATIVE_2, NEGATIVE_3)

PipState PipFor(int change) {
    using enum PipState;
    // Each test has only a lower bound, so the order matters: 51 and more gives three pips, 11 to
    // 50 two, and 1 to 10 one.
    if (change > 50) return POSITIVE_3;
    if (change > 10) return POSITIVE_2;
    if (change > 0) return POSITIVE_1;
    if (change == 0) return NEUTRAL;
    // Here -1 to -9 gives NEGATIVE_1, -10 to -49 gives NEGATIVE_2, and everything from -50 down
    // falls through to NEGATIVE_3.
    if (change > -10) return NEGATIVE_1;
    if (change > -50) return NEGATIVE_2;
    return NEGATIVE_3;
}

// Shows how much a value has changed, with an arrow.
class ScoreIndicatorVM final : public ViewModel<Boxed<int>> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _pipState, _value, _signed);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        const int change = Model()->value;
        _pipState.Set(PipFor(change));
        // The direction is already in the pip state, so the number goes without a sign. The signed
        // text is for layouts that show no arrow beside it.
        _value.Set(std::abs(change));
        _signed.Set(Concat(change > 0 ? "+" : "−", std::abs(change)));
    }

    Observable<PipState> _pipState{PipState::NEUTRAL};
    Observable<int> _value;
    Observable<Text> _signed;
};

// The bar is cut at two positions that add up from the left, and the losses take what remains.
// With 6 wins, 1 draw and 3 losses, the wins end at 0.6 and the draws at 0.7.
class WinLoseBarVM final : public ViewModel<WinLoseBarModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _wins, _draws, _losses, _winsEnd, _drawsEnd, _hasLosses);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& bar = *Model();
        _wins.Set(bar.Win);
        _draws.Set(bar.Ties);
        _losses.Set(bar.Losses);
        _hasLosses.Set(bar.Losses > 0);
        _winsEnd.Set(IntStat::Fraction(bar.Win, bar.Win + bar.Ties + bar.Losses));
        _drawsEnd.Set(IntStat::Fraction(bar.Win + bar.Ties, bar.Win + bar.Ties + bar.Losses));
    }

    Observable<int> _wins, _draws, _losses;
    Observable<float> _winsEnd, _drawsEnd;  // positions along the bar, from 0 to 1
    Observable<bool> _hasLosses;            // without any games, the bar stays empty
};

class StatWordLetterVM final : public ViewModel<StatWordLetter> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _letter, _score, _bonusType, _wasThisTileBlank);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        const Text language = ToIsoString(Service<ILexaroProfileService>()->PrimaryLanguage());
        // Upper case depends on the language: in Turkish, "i" becomes "İ". The player's primary
        // language decides, not the language of the device.
        _letter.Set(Culture::Of(language).ToUpper(Model()->Letter));
        _score.Set(Model()->Score == 0 ? "" : Concat(Model()->Score));
        _bonusType.Set(Model()->Modifier);
        // A score of 0 marks a blank tile, which is why the score text above is left empty for it
        // too.
        _wasThisTileBlank.Set(Model()->Score == 0);
    }

    Observable<Text> _letter, _score;
    Observable<TileModifier> _bonusType;
    Observable<bool> _wasThisTileBlank;
};

// Shows a word as a row of tiles with its score, label, date and player. The tiles are filled on
// each model update, but their entrance is played once, when the word first scrolls into view.
class PlayedWordVM final : public ViewModel<PlayedWordMilestone> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _label, _date, _score, _letters, _player, _hasPlayer, _isSensitiveWord,
            _openSettingsButton);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& word = *Model();
        _label.Set(ScoreText(word.Label));
        _date.Set(FormatDate(word.Date));
        _score.Set(word.Score);
        _player.Set(word.Player);
        _hasPlayer.Set(bool(word.Player));
        _letters.Clear();
        // The setting is read from the player of this device, so it also hides words that somebody
        // else has played.
        const bool hidesWords = Service<ILexaroProfileService>()->Self()->PrivacyHideSensitiveWords;
        // The filter is asked only if the setting is on. The model must have a word, because its
        // letters are read below in either case.
        _isSensitiveWord.Set(hidesWords && Service<IBadWordFilter>()->ContainsBadWord(word.Word->Word()));
        for (auto& letter : word.Word->Letters) {
            // Every letter of a hidden word is replaced by an empty tile, so the length of the
            // word still shows but not its letters.
            _letters.Add(_isSensitiveWord ? Make<StatWordLetter>() : letter);
        }
    }
    void OnLateTick() override {
        // Once the word has been seen, the watch is no longer updated, so scrolling back does not
        // replay the entrance.
        if (!HasModel() || _viewportWatch.HasBeenVisible) return;
        _viewportWatch.Update(*node);
        if (_viewportWatch.HasBeenVisible) AnimateEntrance();
    }
    // Lets the tiles grow one after the other, and finally the score.
    void AnimateEntrance() {
        constexpr float TotalSeconds = 0.8f, MaxIntervalSeconds = 0.08f;
        // Up to 10 letters start 0.08 seconds apart. Longer words share the 0.8 seconds: with 16
        // letters, the interval is 0.05. Without letters, the division gives infinity, and the
        // minimum is still 0.08.
        const float interval = std::min(TotalSeconds / float(_letters.Count()), MaxIntervalSeconds);
        float delay = 0;
        // The parts are found by the names of their nodes, so renaming them in the layout would
        // stop the animation. The score takes the delay gathered so far, and therefore starts last
        // only if it comes after the letters in the tree.
        node->Walk([&](Node& part) {
            if (part.name != "Letter" && part.name != "Score") return true;
            part.Add<Tweener>().Tween(0.2f, delay).SetEquation(EquationEnum::BackEaseOut).ScaleFrom(0);
            if (part.name == "Letter") delay += interval;
            return false;
        });
    }

    Observable<Text> _label, _date;
    Observable<int> _score;
    // The tiles must keep the order of the word, and a word may contain equal tiles.
    ObservableList<Ref<StatWordLetter>> _letters{/*disableSorting=*/true, /*disableEquals=*/true};
    ViewportWatch _viewportWatch;
    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<bool> _hasPlayer, _isSensitiveWord;  // sensitive words are shown as blank tiles
    Observable<Action<>> _openSettingsButton{
        [] { Service<INavigationService>()->Navigate(NavigationViews::POPUP_PRIVACY_OPTIONS); }};
};

// Shows one figure of a card as a number, a picture or the requirement that unlocks it, with the
// other player's beside it in a comparison. A tap leads to another page or explains the lock.
class ScoreFigureVM final : public ViewModel<ScoreFigureModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _label, _value, _otherValue, _percentile, _best, _picture, _otherPicture,
            _pictureName, _otherPictureName, _isLocked, _openLockedPopup);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& figure = *Model();
        const Text label = ScoreText(figure.Label);
        // In a comparison, there is only room for the names in the tips of the pictures.
        const Text detail = Card().Compared ? Text() : figure.Name.OrIfEmpty(FormatDate(figure.Date));
        // The name is preferred to the date. With the label "Best game" and the name "Anna", this
        // gives "Best game · Anna".
        _label.Set(detail.Empty() ? label : Text(Concat(label, " · ", detail)));
        // One picture on either side is enough to drop the numbers on both.
        const bool isPicture = figure.Picture || figure.ComparedPicture;
        _value.Set(isPicture ? Text("") : Text(Format("{0:N0}", figure.Value)));
        _otherValue.Set(isPicture ? Text("") : Text(Format("{0:N0}", figure.ComparedValue.value_or(0))));
        // A requirement replaces whatever was set above, so these two lines have to come after the
        // values.
        if (!figure.RequirementText.Empty()) _value.Set(figure.RequirementText);
        if (!figure.ComparedRequirementText.Empty()) _otherValue.Set(figure.ComparedRequirementText);
        // Only the requirement of the player's own side locks the figure. The one of the other
        // side changes nothing but its text.
        _isLocked.Set(!figure.RequirementText.Empty());
        _picture.Set(figure.Picture);
        _otherPicture.Set(figure.ComparedPicture);
        // A name is finished text and not a key to translate, so it is passed as the default
        // value.
        _pictureName.Set({.Key = {}, .DefaultValue = figure.Name});
        _otherPictureName.Set({.Key = {}, .DefaultValue = figure.ComparedName});
        // There are no medals for the lower half of all players.
        _percentile.Set(figure.Percentile <= 50 ? figure.Percentile : -1);
        // A missing value is shown as 0 above, but here the player's own value stands in for it,
        // so the comparison is between equal numbers.
        _best.Set(CompareScores(figure.Value, figure.ComparedValue.value_or(figure.Value)));
        // Touch stays on only where OnFigureTapped has something to do. This reads _isLocked, so
        // it must follow the line that sets it.
        node->Get<TouchManager>()->isDisabled = !_isLocked && figure.TapDestination == NavigationViews::NONE;
    }

    // Works only below a card view that already has its model, as both the parent and the model
    // are dereferenced.
    const ScoreCardModel& Card() const { return *node->GetInParents<ViewModel<ScoreCardModel>>()->Model(); }

    // A destination goes before the lock, so a locked figure that has one navigates and opens no
    // popup.
    void OnFigureTapped() {
        const FeatureLocks feature = Model()->Lock;
        if (Model()->TapDestination != NavigationViews::NONE) {
            return Service<INavigationService>()->Navigate(Model()->TapDestination);
        }
        if (!_isLocked) return;
        // The arena is the category for each lock that none of the tests below names.
        const char* category = "profile_arena_locked";
        if (feature == FeatureLocks::DUELS) category = "profile_duels_locked";
        if (feature == FeatureLocks::META) category = "profile_meta_locked";
        if (feature == FeatureLocks::LEAGUES) category = "profile_leagues_locked";
        // In a comparison, the events about leagues and duels name the other player.
        const bool namesOther = Card().Compared && feature != FeatureLocks::META;
        ScoreAnalytics::ReportImpression((namesOther ? Card().Compared : Card().Player)->UserId, category);
        // Not every lock needs to have a popup. The impression has been reported by then, whether
        // or not one opens.
        if (auto popup = LockedFeaturePopupContent::ConfigFor(feature)) {
            Service<IPopupsService>()->OpenPopup(popup);
        }
    }

    Observable<Text> _label, _value, _otherValue;
    Observable<bool> _isLocked;  // for the player of this device
    Observable<Action<>> _openLockedPopup{{this, &ScoreFigureVM::OnFigureTapped}};
    Observable<int> _percentile{-1};
    Observable<ScoreComparisonBest> _best;
    Observable<Ref<AssetConfig>> _picture, _otherPicture;
    Observable<LocalizableString> _pictureName, _otherPictureName;
};

enum class ScoreViewState : int32_t { NORMAL, EXPRESS };
ENUM_NAMES(ScoreViewState, NORMAL, EXPRESS)

class ScoreCardVM final : public BaseScoreAsyncLoadedVM<ScoreCardModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _title, _icon, _playerModel, _otherModel, _isComparison, _hasExpress,
            _showMeter, _viewState, _results, _figures, _comparedFigures, _words, _onNormalPressed,
            _onExpressPressed);
        BaseScoreAsyncLoadedVM::Fields(binder);
    }
    void OnModelUpdate() override {
        BaseScoreAsyncLoadedVM::OnModelUpdate();
        auto& card = *Model();
        _title.Set(ScoreText(card.Title));
        _icon.Set(Make<AssetConfig>(card.Icon, "ui/common.ab"));
        _playerModel.Set(card.Player);
        _otherModel.Set(card.Compared);
        _isComparison.Set(bool(card.Compared));
        _hasExpress.Set(card.Express.has_value());
        // The model remembers the page last chosen, so a card that is bound again opens on it.
        // ShowPage reads _isComparison, which therefore has to be set before this.
        ShowPage(card.ShowsExpress ? ScoreViewState::EXPRESS : ScoreViewState::NORMAL);
    }
    // Both the buttons and a model update come through here, which keeps the view state, the model
    // and the lists in step.
    void ShowPage(ScoreViewState state) {
        _viewState.Set(state);
        Model()->ShowsExpress = state == ScoreViewState::EXPRESS;
        // Without an express page, the normal one is shown, so the optional is read only when it
        // has a value.
        const bool isExpress = state == ScoreViewState::EXPRESS && Model()->Express;
        auto& page = isExpress ? *Model()->Express : Model()->Normal;
        _showMeter.Set(bool(page.Results));
        _results.Set(page.Results);
        // Both lists are emptied but only one is filled, because a comparison has its own list.
        // Otherwise, a card that turns from one kind to the other would show its old figures too.
        _figures.Clear();
        _comparedFigures.Clear();
        auto& figures = _isComparison ? _comparedFigures : _figures;
        figures.AddRange(page.Figures);
        _words.Clear();
        _words.AddRange(page.Words);
    }
    void OnNormalPressed() { ShowPage(ScoreViewState::NORMAL); }
    void OnExpressPressed() { ShowPage(ScoreViewState::EXPRESS); }

    Observable<Text> _title;
    Observable<Ref<AssetConfig>> _icon;
    Observable<Ref<LexaroPlayerModel>> _playerModel, _otherModel;
    Observable<bool> _isComparison, _hasExpress, _showMeter;
    Observable<ScoreViewState> _viewState;
    Observable<Ref<WinLoseBarModel>> _results;
    ObservableList<Ref<ScoreFigureModel>> _figures, _comparedFigures;
    ObservableList<Ref<PlayedWordMilestone>> _words;
    Observable<Action<>> _onNormalPressed{{this, &ScoreCardVM::OnNormalPressed}};
    Observable<Action<>> _onExpressPressed{{this, &ScoreCardVM::OnExpressPressed}};
};

}

// The views are in an unnamed namespace, so no other source file can name them. A new view in this
// file has to be added to this list.
void RegisterScoreCards() {
    REGISTER_PARTS(PlayedWordVM, ProfileMedalVM, ScoreCardVM, ScoreFigureVM, ScoreIndicatorVM,
        StatWordLetterVM, WinLoseBarVM);
}

}
