// The views of a player's rating: the dial, the parts of the rating, and the popup that explains one part.
#include "base/culture.h"
#include "engine/app.h"
#include "engine/parts.h"
#include "engine/scroll_rect.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/navigation_model.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/triggers.h"
#include "metagame/progression/feature_popups.h"
#include "metagame/score/score_models.h"
#include "metagame/score/score_service.h"
#include "metagame/score/score_views.h"
#include "modes/shared/motion.h"
#include "platform/foundation/common_service_factory.h"
#include "social/api/share_service.h"

namespace Lexaro {

namespace {

// If the tutorial about the rating is running, tells it what the player has done.
void NotifyTutorial(const Text& trigger) {
    Service<ITriggerService> triggers;
    if (triggers->FtueCheckSequenceRunning(FtueSequences::SCORE)) {
        triggers->CheckTrigger(trigger, /*callback=*/nullptr, /*allowDynamic=*/false);
    }
}

// ---- The details of one part ----

struct DetailViewColorBarModel : Object {
    int Score;
    int Max;  // the highest score in the chart
    bool IsHighest;
    Text Caption;  // what the score is for; empty in a chart of the last words

    DetailViewColorBarModel(int score, int max, bool isHighest, Text caption)
        : Score(score), Max(max), IsHighest(isHighest), Caption(std::move(caption)) {}
};

// The tallest bar fills the chart and the others are shares of it: with scores of 30 and 60, the
// heights are 0.5 and 1. ShowBars makes bars only if some score is above 0, so the maximum is
// positive.
class DetailViewColorBarVM final : public ViewModel<DetailViewColorBarModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _score, _barHeight, _isHighest, _caption);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _score.Set(Model()->Score);
        _barHeight.Set(IntStat::Fraction(Model()->Score, Model()->Max));
        _isHighest.Set(Model()->IsHighest);
        _caption.Set(Model()->Caption);
    }

    Observable<int> _score;
    Observable<Text> _caption;
    Observable<float> _barHeight;
    Observable<bool> _isHighest;
};

// Explains one part of the rating through a list of its figures. ScoreElementVM opens it with the
// part in the config, and the element views inside it then call ScrollTo when tapped.
class ScoreDetailPopupContent final : public PopupContent {
public:
    // Carries the part along with the names of the popup and its bundle, so whoever opens the
    // popup only has to pass the part.
    struct Config : PopupConfig {
        Ref<ScoreElementModel> Part;

        explicit Config(Ref<ScoreElementModel> part)
            : PopupConfig("ScoreDetailPopup", "popups/score/scoremeter.ab"), Part(std::move(part)) {}
    };

    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        auto part = ConfigAs<Config>().Part;
        ScoreAnalytics::ReportImpression(Service<ILexaroProfileService>()->Self()->UserId, part->Category);
        // The popup closes itself when the scene changes. The handler captures this, so the
        // connection is kept as a member of the popup.
        _transition =
            DomainEvents::RegisterDomainEventHandler<SceneTransitionEvent>([this](auto&) { Accept(); });
        _part.Set(part);
        // The figures are added without clearing the list first, which expects one call for each
        // popup.
        _figures.AddRange(part->Figures);
    }
    // Defined further down, because it needs the complete type DetailRankingVM.
    void ScrollTo(const Ref<ScoreElementModel>& figure);
    void OnClose() override {
        PopupContent::OnClose();
        Service<ITriggerService> triggers;
        // A running tutorial or hint holds the trigger back, so closing the popup does not cut in
        // on it.
        if (!triggers->FtueRunning() && !triggers->HintRunning()) {
            triggers->CheckTrigger(FtueSequences::SCORE_CLOSED, /*callback=*/nullptr, /*allowDynamic=*/false);
        }
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _part, _figures);
        PopupContent::Fields(binder);
    }

    Observable<Ref<ScoreElementModel>> _part;
    ObservableList<Ref<ScoreElementModel>> _figures;
    Connection _transition;
};

// Shows a part of the rating, or one figure of a part, as a bar. In a comparison, the other player's bar
// stands beside it.
class ScoreElementVM : public BaseScoreAsyncLoadedVM<ScoreElementModel> {
protected:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _label, _currentScore, _otherScore, _maxScore, _difference, _percentile,
            _currentPercentage, _otherPercentage, _best, _decaying, _pipPositionX, _pipPositionY, _clicked);
        BaseScoreAsyncLoadedVM::Fields(binder);
    }
    void OnModelUpdate() override {
        BaseScoreAsyncLoadedVM::OnModelUpdate();
        // PreviousValue feeds the second number, the second bar, the difference and the mark for
        // the better one. In a comparison, it has to hold the other player's score.
        const IntStat& score = Model()->Score;
        _label.Set(ScoreText(Model()->Label));
        _currentScore.Set(score.Value);
        _otherScore.Set(score.PreviousValue);
        _maxScore.Set(score.MaxValue);
        _difference.Set(score.Difference());
        // Without a score there is no percentile to show, and -1 says so. Each model needs a Kpi
        // here, as it is dereferenced without a score too.
        _percentile.Set(score.Value > 0 ? Model()->Kpi->Percentile : -1);
        _currentPercentage.Set(score.Progress());
        _otherPercentage.Set(IntStat::Fraction(score.PreviousValue, score.MaxValue));
        _best.Set(CompareScores(score.Value, score.PreviousValue));
        _decaying.Set(Model()->Kpi->IsDecaying);

        // A low percentile is a good one. An unknown one counts as 100 and puts the marker at the
        // left end, while 0 is raised to 1 so that the marker stays just inside the right end.
        const int percentile =
            Model()->Kpi->Percentile < 0 ? 100 : std::clamp(Model()->Kpi->Percentile, 1, 100);
        const float position = 1 - float(percentile) / 100;
        // Measures the distance from the middle in standard deviations of 0.2. Percentile 30 gives
        // position 0.7 and a distance of 1, which puts the marker at a height of about 0.6. In the
        // middle, at percentile 50, the height is 0.95.
        const float fromMiddle = (position - 0.5f) / 0.2f;
        _pipPositionX.Set(position);
        // The background shows a bell curve, and the marker moves along it.
        _pipPositionY.Set(0.05f + 0.9f * std::exp(-fromMiddle * fromMiddle / 2));
    }

private:
    // The same view is used on the dial's page and inside the popup. Inside, a tap only scrolls to
    // the figure. Outside, it first tells the tutorial and then opens the popup for this part.
    void OpenDetail() {
        if (auto* page = node->GetInParents<ScoreDetailPopupContent>()) return page->ScrollTo(Model());
        NotifyTutorial(Triggers::ClickScoreLexaroBar);
        Service<IPopupsService>()->OpenPopup(Make<ScoreDetailPopupContent::Config>(Model()));
    }

    Observable<Text> _label;
    Observable<int> _currentScore, _otherScore, _maxScore, _difference, _percentile{-1};
    Observable<float> _currentPercentage, _otherPercentage;
    Observable<ScoreComparisonBest> _best;
    Observable<bool> _decaying;
    Observable<float> _pipPositionX, _pipPositionY;  // the player's place among all players, from 0 to 1
    Observable<Action<>> _clicked{{this, &ScoreElementVM::OpenDetail}};
};

// Shows one figure with the details that the server sends: the last words, the results of games, or three
// amounts.
class DetailRankingVM final : public ScoreElementVM {
    // Limits the bars but not the average: of 15 plays, all 15 count for the average and the last
    // 10 get a bar.
    static constexpr size_t NUM_WORDS = 10;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _description, _bars, _hasBars, _words, _results, _showMeter);
        ScoreElementVM::Fields(binder);
    }
    // The type of the Kpi decides what is shown, and As gives null for the types that do not fit.
    // If none of them yields bars, the chart is hidden by ShowBars. The average stays 0 for all
    // but the word scores.
    void OnModelUpdate() override {
        ScoreElementVM::OnModelUpdate();
        const Ref<Kpi>& kpi = Model()->Kpi;
        std::vector<int> bars;
        std::vector<Text> captions;
        int average = 0;
        _words.Clear();
        if (auto words = kpi.As<AverageWordScoreKpi>()) average = ShowPlays(words->LastWordScores, bars);
        if (auto games = kpi.As<AverageGameScoreKpi>()) {
            // Bars and captions are matched by position, so both lists must be in the same order.
            // The same goes for the kinds below.
            bars = {games->DaroRedi, games->Rush, games->Veruvov};
            captions = {ScoreText("HEADER_WORD_FIND"), ScoreText("HEADER_RUSH"), ScoreText("HEADER_RARADID")};
        }
        if (auto places = kpi.As<TopPlacementsKpi>()) {
            bars = {places->Tier1, places->Tier2, places->Tier3};
            // Each bar counts only the places after those of the previous one.
            int first = 1;
            // The tiers are fractions of all players and have to rise. With 0.05, 0.1 and 0.25,
            // the ranges are 1–5, 6–10 and 11–25.
            for (double tier : {Model()->Config->Tier1, Model()->Config->Tier2, Model()->Config->Tier3}) {
                const int last = RoundToInt(float(tier * 100));
                captions.push_back(Format("GENERIC_PERCENT"_text.Localize(), Concat(first, "–", last)));
                first = last + 1;
            }
        }
        if (auto exercises = kpi.As<ExercisesCompletedKpi>()) {
            bars = {exercises->Hard, exercises->Medium, exercises->Easy};
            captions = {ScoreText("bot-hard"), ScoreText("bot-medium"), ScoreText("bot-easy")};
        }
        ShowBars(bars, captions);

        auto rate = kpi.As<WinRateKpi>();
        // The bar for wins and losses needs at least one game.
        _showMeter.Set(rate && rate->Wins + rate->Ties + rate->Losses > 0);
        // The rate is dereferenced only if the meter is shown, which implies that it is not null.
        _results.Set(_showMeter ? Make<WinLoseBarModel>(rate->Wins, rate->Ties, rate->Losses) : nullptr);
        // The key is made from the label, so each figure needs a second text that ends in "_TEXT".
        // That text can use the size of the history as {0} and the average as {1}.
        _description.Set(Format(ScoreText(Model()->Label + "_TEXT"), Model()->Config->HistorySize, average));
    }

    // Returns the average score of all plays. Only the last few get a bar.
    int ShowPlays(const std::vector<Ref<StatWordPlay>>& plays, std::vector<int>& scores) {
        // Guards the division at the end, and also the search for the best play, which needs at
        // least one.
        if (plays.empty()) return 0;
        int sum = 0;
        for (auto& play : plays) sum += play->Score();
        // A span must not be asked for more elements than it has, hence the minimum.
        const auto last = std::span(plays).last(std::min(plays.size(), NUM_WORDS));
        for (auto& play : last) scores.push_back(play->Score());

        auto best = Make<PlayedWordMilestone>();
        // The position in the scores is used as the position in the plays, which works because the
        // caller passes an empty list of scores. Of several equal plays, the earliest is taken.
        auto& play = *last[size_t(std::ranges::max_element(scores) - scores.begin())];
        best->Label = "SCORE_BEST_WORD";
        best->Score = play.Score();
        best->Word = play.HighestWord();
        // A play may have no highest word. It still has its bar, but PlayedWordVM cannot show a
        // milestone without a word.
        if (best->Word) _words.Add(best);
        // A half is rounded to the even number by default: 25 points in 2 plays give 12, not 13.
        return int(std::nearbyint(float(sum) / float(plays.size())));
    }

    // If several scores are the highest, the last of them is highlighted.
    void ShowBars(const std::vector<int>& scores, const std::vector<Text>& captions) {
        _bars.Clear();
        // An empty list and one with nothing but zeros both hide the chart. Past the return below,
        // there is a highest score and it is above 0.
        _hasBars.Set(std::ranges::any_of(scores, [](int score) { return score > 0; }));
        if (!_hasBars) return;
        // With "less or equal", a later score replaces an equal earlier one: in 40, 70, 70, the
        // result is the third.
        const auto highest = std::ranges::max_element(scores, std::less_equal());
        for (size_t i = 0; i < scores.size(); ++i) {
            // Compares addresses and not values, so exactly one bar is highlighted even if others
            // are as high.
            const bool isHighest = &scores[i] == &*highest;
            // The charts of the last words come without captions.
            Text caption = i < captions.size() ? captions[i] : Text("");
            _bars.Add(Make<DetailViewColorBarModel>(scores[i], *highest, isHighest, std::move(caption)));
        }
    }

    Observable<Text> _description;
    ObservableList<Ref<DetailViewColorBarModel>> _bars;
    ObservableList<Ref<PlayedWordMilestone>> _words;
    Observable<Ref<WinLoseBarModel>> _results;
    Observable<bool> _hasBars, _showMeter;
};

// Finds the view by the identity of its model, so the figure must be the same object that the
// popup lists. If no view has it, nothing moves.
void ScoreDetailPopupContent::ScrollTo(const Ref<ScoreElementModel>& figure) {
    auto* scroll = node->GetFirstInChildren<ScrollRect>();
    for (auto* view : node->GetInChildren<DetailRankingVM>()) {
        if (view->Model() != figure) continue;
        auto& content = *scroll->content;
        // Local coordinates grow upwards, so the distance down from the content's pivot is the
        // negated y. This equals the scroll position if the pivot is at the top edge.
        const float top = -content.ToLocal(view->Rect()->Corners()[1]).y;
        // Content of 1500 in an area of 900 can scroll by 600, so a figure at 800 stops at 600.
        // Content that fits gives 0 and stays in place.
        const float maxScroll = std::max(content.Size().y - scroll->Rect()->Size().y, 0.f);
        // Ends a scroll that is still gliding, which would otherwise work against the animation.
        scroll->Stop();
        Start(Animate(0.3f, EquationEnum::CubicEaseOut,
            [&content, from = content.anchoredPosition->y, to = std::clamp(top, 0.f, maxScroll)](
                float t) { content.anchoredPosition = Vec2{0, std::lerp(from, to, t)}; }));
    }
}

// ---- The whole rating ----

// The dial. Its arrow sweeps to the player's rating and lights up the tiers on its way. If the rating is new,
// the tiers that the player has gained are then celebrated one after the other.
class ScoreMeterVM final : public ViewModel<ScoreMeterModel> {
public:
    // Lists the settings that do not come from the model. The class only reads them, and the
    // values given with the members are the defaults.
    static void Describe(PartFields& f) {
        PART_FIELDS(f, ScoreMeterVM, _arrowAnimationDuration, _tierUpDuration, _isPicture);
    }

private:
    // HIDDEN and SHOWN are the states that the player can switch between. NONE means that there
    // are no parts to show, and ALWAYS_SHOWN belongs to pictures.
    enum class Details : int32_t { HIDDEN, SHOWN, NONE, ALWAYS_SHOWN };

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _textScore, _otherScore, _scorePercentageTier, _difference, _litTiers,
            _animToRun, _requiredLevel, _arrowRotation, _isLocked, _isOpponentLocked, _isRated, _goldNumber,
            _isPlayerBest, _playerModel, _otherPlayerModel, _playerCurrentTier, _otherCurrentTier, _parts,
            _detailsShown, _showDetailsClicked, _hideDetailsClicked, _share, _infoPopupClicked,
            _onFeatureLockedClicked);
        constexpr const char* ranges[] = {"_firstTierValues", "_secondTierValues", "_thirdTierValues",
            "_fourthTierValues", "_fifthTierValues"};
        // Each tier has its own field name in the layout. The loop runs over the tiers, so another
        // tier also needs another name in the list above.
        for (size_t tier = 0; tier < _tierValues.size(); ++tier) {
            binder.Field(ranges[tier], _tierValues[tier]);
        }
        ViewModel::Fields(binder);
    }

    // Sets at once what does not depend on the animation, and then either starts the sweep or
    // jumps to its end. The remaining values are set by ShowRating.
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& meter = *Model();
        const IntStat& score = meter.Score;
        for (size_t tier = 0; tier < _tierValues.size(); ++tier) {
            auto [from, to] = meter.RangeOf(int(tier));
            _tierValues[tier].Set(Format("{0:N0}–{1:N0}", from, to));
        }
        _isLocked.Set(meter.IsLocked);
        _isOpponentLocked.Set(meter.IsComparedLocked);
        _isRated.Set(!meter.IsLocked && score.Value > 0);  // true as soon as the arrow starts moving
        _requiredLevel.Set(meter.RequiredLevel);
        _playerModel.Set(meter.Player);
        _otherPlayerModel.Set(meter.Compared);
        _otherScore.Set(score.PreviousValue);
        // Two players who both have the highest score are both marked as best.
        const bool bothAtTop = score.Value == score.MaxValue && score.Difference() == 0;
        auto best = CompareScores(score.Value, score.PreviousValue);
        if (bothAtTop) best = ScoreComparisonBest::BOTH;
        // Comes last because a lock on either side overrides every result of the comparison.
        if (meter.IsLocked || meter.IsComparedLocked) best = ScoreComparisonBest::NONE;
        _isPlayerBest.Set(best);
        _playerCurrentTier.Set(meter.TierOf(score.Value) + 1);
        _otherCurrentTier.Set(meter.TierOf(score.PreviousValue) + 1);
        _parts.Clear();
        if (!meter.IsLocked && !meter.IsComparedLocked) _parts.AddRange(meter.Parts);
        if (!_parts.Any()) {
            _detailsShown.Set(Details::NONE);
        } else if (_isPicture) {
            _detailsShown.Set(Details::ALWAYS_SHOWN);
        } else if (_detailsShown == Details::NONE) {
            // Only NONE goes back to HIDDEN, so details that the player has opened stay open when
            // the model is updated.
            _detailsShown.Set(Details::HIDDEN);
        }

        // A sweep for the previous model may still be running, and two of them would pull the
        // arrow to different places.
        _sweep.Stop();
        // These cases skip the animation but still go through FinishSweep, so that the tutorial
        // and the listeners of the event get their signal.
        if (meter.IsLocked || meter.Compared || _isPicture || !IsActiveAndEnabled()) {
            FinishSweep();
        } else {
            // Set before the start, so that the false from FinishSweep is not overwritten should
            // the sweep end at once.
            _isSweeping = true;
            _sweep = Start(Sweep());
        }
    }
    void OnDisabled() override {
        // Puts the final values in place, as the dial may be left in the middle of a sweep.
        // _isSweeping is not touched, so OnEnabled can see that FinishSweep is still due.
        if (HasModel()) ShowRating();
        _animToRun.Set(0);  // otherwise, the last celebration would be repeated
    }
    void OnEnabled() override {
        // Another page has covered the dial and stopped the sweep.
        if (_isSweeping) FinishSweep();
    }

    // Runs in two phases over several frames: first the arrow moves up to the rating, then each
    // gained tier lights up on its own. It holds a reference to the meter from start to end.
    Routine Sweep() {
        const auto meter = Model();
        const int value = meter->Score.Value;
        const int tier = meter->TierOf(value);
        // The tiers above this one are celebrated after the sweep.
        const int previousTier =
            meter->IsNew ? std::min(meter->TierOf(meter->Score.PreviousValue), tier) : tier;
        // With a duration of 0, the loop is skipped, and so is the division by it.
        for (float time = 0; time < _arrowAnimationDuration; time += Time::Delta()) {
            // Fast at first and slow at the end: half of the value is reached after a tenth of the
            // time, and about 97 percent after half of it.
            const int shownScore = int(float(value) * (1 - std::exp2(-10 * time / _arrowAnimationDuration)));
            PointAt(shownScore);
            // The tiers are counted from 0 and the lit ones are a number of tiers, hence the 1.
            // The minimum keeps gained tiers dark until they are celebrated.
            _litTiers.Set(std::min(meter->TierOf(shownScore), previousTier) + 1);
            co_await NextFrame();
        }
        // The curve stops just short of the value, so the exact rating is set here.
        PointAt(value);
        // From tier 1 to tier 3, the sweep lights 2 tiers. Then tier 2 is celebrated with 3 lit,
        // and tier 3 with 4 lit. If nothing is gained, the loop does not run.
        for (int gainedTier = previousTier + 1; gainedTier <= tier; ++gainedTier) {
            _litTiers.Set(gainedTier + 1);
            _animToRun.Set(gainedTier);
            co_await Seconds(_tierUpDuration);
        }
        FinishSweep();
    }

    void PointAt(int score) {
        _textScore.Set(score);
        // Half a turn covers the whole scale: 0 points to 90 degrees, half of the maximum to 0,
        // and the maximum to -90.
        _arrowRotation.Set({0, 0, 90 - 180 * IntStat::Fraction(score, Model()->Score.MaxValue)});
    }
    // Sets the final picture without any animation, and may be called repeatedly. The percentile,
    // the difference and the gold number are set only here, so a new rating changes them at the
    // end of its sweep. A locked rating is shown as 0.
    void ShowRating() {
        auto& meter = *Model();
        const int value = meter.IsLocked ? 0 : meter.Score.Value;
        PointAt(value);
        _litTiers.Set(meter.IsLocked ? 0 : meter.TierOf(value) + 1);
        // Reads the number of lit tiers that was set just before, so the order of these lines
        // matters.
        _goldNumber.Set(_litTiers == ScoreMeterModel::NUM_TIERS);
        _scorePercentageTier.Set(value > 0 ? meter.ScorePercentile : -1);
        _difference.Set(meter.IsLocked ? 0 : meter.Score.Difference());
    }
    // Every sweep that completes or is skipped ends here. The event is raised last, when the dial
    // already shows its final values.
    void FinishSweep() {
        _isSweeping = false;
        ShowRating();
        NotifyTutorial("SCORE_INTRO_ANIMATION_FINISHED");
        TierUpAnimationsFinishedEvent::Raise();
    }

    void ShowDetails() {
        const bool isOwnProfile = Model()->Player && !Model()->Compared;
        // Clicks are reported only outside a comparison.
        if (isOwnProfile) ScoreAnalytics::ReportClick(Model()->Player->UserId, "show_details");
        _detailsShown.Set(Details::SHOWN);
        NotifyTutorial(Triggers::ClickScoreShowDetails);
    }
    void HideDetails() {
        // While the tutorial about the rating is running, the button does nothing, so the details
        // stay open for it.
        if (!Service<ITriggerService>()->FtueCheckSequenceRunning(FtueSequences::SCORE)) {
            _detailsShown.Set(Details::HIDDEN);
        }
    }
    void OpenScoreInfoPopup() {
        Service<IPopupsService>()->OpenPopup(
            Make<PopupConfig>("InfoScorePopupContent", "popups/infoscore.ab"));
    }
    void OpenFeatureLocked() {
        ScoreAnalytics::ReportImpression(Model()->Player->UserId, "profile_score_locked");
        Service<IPopupsService>()->OpenPopup(
            LockedFeaturePopupContent::ConfigFor(FeatureLocks::LEXARO_SCORE));
    }

    float _arrowAnimationDuration = 1.4f, _tierUpDuration = 0.7f;  // seconds
    bool _isPicture = false;  // for a picture to be shared: no animation, and all details at once
    Observable<int> _textScore, _otherScore, _scorePercentageTier{-1}, _difference, _litTiers, _requiredLevel;
    Observable<int> _playerCurrentTier, _otherCurrentTier;  // the lowest tier is 1
    Observable<Details> _detailsShown;
    Observable<Action<>> _showDetailsClicked{{this, &ScoreMeterVM::ShowDetails}};
    Observable<Action<>> _hideDetailsClicked{{this, &ScoreMeterVM::HideDetails}};
    // A value of 0 means no celebration. The loop in Sweep starts above the previous tier, so the
    // lowest tier is not celebrated.
    Observable<int> _animToRun;  // the tier that is being celebrated
    std::array<Observable<Text>, ScoreMeterModel::NUM_TIERS> _tierValues;
    // This is where PointAt puts the arrow for a score of 0.
    Observable<Vec3> _arrowRotation{{0, 0, 90}};
    Observable<bool> _isLocked, _isOpponentLocked, _isRated, _goldNumber;
    Observable<ScoreComparisonBest> _isPlayerBest;
    Observable<Ref<LexaroPlayerModel>> _playerModel, _otherPlayerModel;
    ObservableList<Ref<ScoreElementModel>> _parts;
    Observable<Action<>> _share{[this] { Service<IShareService>()->ShareScore(Model()); }};
    Observable<Action<>> _infoPopupClicked{{this, &ScoreMeterVM::OpenScoreInfoPopup}};
    Observable<Action<>> _onFeatureLockedClicked{{this, &ScoreMeterVM::OpenFeatureLocked}};
    RoutineHandle _sweep;
    // Stays true if the dial is disabled in the middle of a sweep, and tells OnEnabled to finish
    // it.
    bool _isSweeping = false;
};

}

// ScoreElementVM is registered as a view of its own, besides being the base of DetailRankingVM.
void RegisterScoreMeter() {
    REGISTER_PARTS(
        DetailRankingVM, DetailViewColorBarVM, ScoreDetailPopupContent, ScoreElementVM, ScoreMeterVM);
}

}
