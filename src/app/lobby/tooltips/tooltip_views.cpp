/*
 * Turns a tap or a game event into an open tooltip and fills its bubble. TooltipBinder passes the
 * centre of the tapped element to a bound action, which can be the TooltipVM's OnClick; a trigger
 * calls OnClick directly. OnClick gathers the fixed and observed values into a TooltipConfig for
 * ITooltipService, whose view, a Tooltip, copies them into its observables in Initialize. From
 * then on OnTick watches for a reason to close it.
 */
#include "app/lobby/tooltips/tooltip_views.h"

#include "app/lobby/tooltips/bubble.h"
#include "base/culture.h"
#include "base/strings.h"
#include "engine/painter.h"
#include "engine/parts.h"
#include "engine/pointer.h"
#include "engine/theme.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "metagame/api/enums/metagame.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

namespace {

// The observer's value, or `fixed` if the observer has no value of this type.
template <class T>
T ObservedOr(const Observer& observed, T fixed) {
    return observed.IsValue<T>() ? observed.GetValue<T>() : fixed;
}

// Alpha 0 means that no colour is chosen, and Tooltip::Initialize then uses its default. An
// observed transparent colour does the same, even if the fixed one is visible.
std::optional<Color> ColorOf(const Observer& observed, Color fixed) {
    Color color = ObservedOr(observed, fixed);
    return color.a > 0 ? std::optional(color) : std::nullopt;
}

// Makes a list for Format from each type that the params observers accept. A single text or number
// becomes a list of one.
std::vector<Value> ParamsOf(const Observer& params) {
    if (params.IsValue<Text>()) return {Value(params.GetValue<Text>())};
    if (params.IsValue<int>()) return {Value(params.GetValue<int>())};
    auto texts = params.GetValue<std::vector<Text>>();
    return std::vector<Value>(texts.begin(), texts.end());
}

// Parts are registered by class, so each tooltip type gets a class of its own that needs no
// constructor argument.
template <TooltipTypes type>
struct TooltipOf final : TooltipVM {
    TooltipOf() : TooltipVM(type) {}
};

}

void RegisterTooltips() {
    using enum TooltipTypes;
    REGISTER_PARTS(Bubble, Tooltip, TooltipBinder);
    Parts::Register<TooltipOf<Text>>("TooltipTextVM");
    Parts::Register<TooltipOf<HeaderText>>("TooltipHeaderTextVM");
    Parts::Register<TooltipOf<HeaderImageText>>("TooltipHeaderImageTextVM");
    Parts::Register<TooltipOf<LeagueChest>>("TooltipLeagueChestVM");
    Parts::Register<TooltipOf<LeftImageHeaderText>>("TooltipLeftImageHeaderTextVM");
    Parts::Register<TooltipOf<NonLocalizedText>>("TooltipNonLocalizedTextVM");
    Parts::Register<TooltipOf<NonLocalizedHeaderText>>("TooltipNonLocalizedHeaderTextVM");
    Parts::Register<TooltipOf<Reward>>("TooltipRewardVM");
    Parts::Register<TooltipOf<TextCTA>>("TooltipTextCTAVM");
}

// ---- What the player taps ----

void TooltipBinder::Describe(PartFields& f) {
    // Adds the fields of the base class, which PART_FIELDS below doesn't list.
    TouchManager::Describe(f);
    PART_FIELDS(f, TooltipBinder, _onClickObserver);
}

void TooltipBinder::OnClick() {
    _onClickObserver.InvokeAction(Rect()->WorldRect().Center());
    LexaroAudioConfig::PlayButtonSound(LexaroButtonAudioType::ButtonClick);
}

void TooltipVM::Describe(PartFields& f) {
    PART_FIELDS(f, TooltipVM, useScreenPosition, topOffset, bottomOffset, toPosition, offsetPosition, width,
        headerText, descriptionText, ctaText, headerColor, descriptionColor, _offsetPosition, _headerText,
        _headerParams, _headerColor, _descriptionText, _descriptionParams, _descriptionColor, _image,
        _rewardModel, _cta, _ctaText, _chestRewardGems, _chestRewardCards, _chestRewardTickets,
        _chestRewardRarity, _trigger);
}

void TooltipVM::OnStarted() {
    // An event brings no position, so the element's centre is used, as for a tap.
    _trigger.Bind([this] { OnClick(Rect()->WorldRect().Center()); });
}

void TooltipVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _onClick, _onClose);
}

// Prefers the observed value to the fixed one. The non-localized types then show it as it stands,
// and the others translate it and, if `params` is bound, format it. An empty text returns early,
// so no empty key is looked up.
Text TooltipVM::TextOf(
    const Observer& observed, const LocalizableString& fixed, const Observer& params) const {
    const bool isLocalized =
        _type != TooltipTypes::NonLocalizedText && _type != TooltipTypes::NonLocalizedHeaderText;
    auto text = ObservedOr(observed, fixed);
    // An observed Text may be a key. If it has no translation, the Text itself is shown.
    if (observed.IsValue<Text>()) text = {observed.GetValue<Text>(), observed.GetValue<Text>()};
    if (text.Empty()) return "";
    // An observed Text was stored as both key and default, so "Level 5" comes out unchanged.
    if (!isLocalized) return text.DefaultValue.OrIfEmpty(text.Key);
    return params.HasObservable() ? Text(Culture::Current().Format(text.Localize(), ParamsOf(params)))
                                  : text.Localize();
}

// Lists the amounts above zero, one on a line, and then the rarity. With 50 gems, 0 cards, 2
// tickets and EPIC this makes three lines: gems, tickets, rarity.
Text TooltipVM::ChestContents() const {
    std::vector<Text> lines;
    for (auto [key, amount] : {std::pair{"TOOLTIP_CHEST_GEMS", &_chestRewardGems},
             {"TOOLTIP_CHEST_CARDS", &_chestRewardCards}, {"TOOLTIP_CHEST_TICKETS", &_chestRewardTickets}}) {
        if (amount->GetValue<int>() > 0) {
            lines.push_back(Format(LocalizableString{key}.Localize(), amount->GetValue<int>()));
        }
    }
    using enum MetagameRarity;
    for (auto [rarity, key] : {std::pair{RARE, "RARITY_RARE_LEAGUES"}, {EPIC, "RARITY_EPIC_LEAGUES"},
             {LEGENDARY, "RARITY_LEGENDARY"}}) {
        // At most one of the three matches; another rarity adds no line.
        if (_chestRewardRarity.GetValue<MetagameRarity>() != rarity) continue;
        lines.push_back(Format("TOOLTIP_CHEST_RARITY"_text.Localize(), LocalizableString{key}.Localize()));
    }
    return Join(lines, "\n");
}

void TooltipVM::OnClick(Vec2 position) {
    // This also holds for the trigger: a hidden or disabled element opens nothing.
    if (!IsActiveAndEnabled()) return;
    // World y = 0 is taken as the middle of the screen. With the default offsets, an element at y
    // = 300 gets Bottom and {0, -40}, so the bubble points at y = 260 and its card hangs below.
    const bool isInUpperHalf = position.y > 0;
    const Vec2 offsetToMiddle = isInUpperHalf ? bottomOffset : topOffset;
    const auto sideToMiddle = isInUpperHalf ? TooltipPosition::Bottom : TooltipPosition::Top;
    TooltipConfig config{
        .Type = _type,
        .Opener = node,
        .Position = position,
        .Offset = useScreenPosition ? offsetToMiddle : ObservedOr(_offsetPosition, offsetPosition),
        .ToPosition = useScreenPosition ? sideToMiddle : toPosition,
        .Width = width,
        .HeaderText = TextOf(_headerText, headerText, _headerParams),
        .DescriptionText = _type == TooltipTypes::LeagueChest
            ? ChestContents()
            : TextOf(_descriptionText, descriptionText, _descriptionParams),
        .HeaderColor = ColorOf(_headerColor, headerColor),
        .DescriptionColor = ColorOf(_descriptionColor, descriptionColor),
        .RewardModel = _rewardModel.GetValue<Ref<HarbixRewardModel>>(),
        .CTAText = TextOf(_ctaText, ctaText, {}),
        .CTA = _cta.GetValue<Action<>>(),
    };
    // The one _image observer serves both places. Only this type shows it at the left; the others
    // show it in the header.
    auto& image = _type == TooltipTypes::LeftImageHeaderText ? config.LeftImage : config.HeaderImage;
    image = _image.GetValue<Ref<AssetConfig>>();
    Service<ITooltipService>()->OpenTooltip(std::move(config));
}

void TooltipVM::CloseTooltip() {
    // Closes by type, so it also closes a tooltip of this type that another element opened.
    Service<ITooltipService>()->CloseTooltip(_type);
}

// ---- The bubble ----

void Tooltip::Describe(PartFields& f) {
    PART_FIELDS(f, Tooltip, _bubble);
}

void Tooltip::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _enabled, _header, _headerColor, _hasHeader, _description, _descriptionColor,
        _hasDescription, _headerImage, _hasHeaderImage, _leftImage, _hasLeftImage, _rewardModel, _hasReward,
        _cta, _ctaText, _hasCta);
}

// The same view is used for each opening of its type. So all fields are set again, even to empty
// values, or parts of the previous tooltip would remain.
void Tooltip::Initialize(TooltipConfig config) {
    // A second tap on the opener closes the tooltip.
    if (_enabled && config.Opener && config.Opener == _config.Opener) return Close();
    // Must come after the comparison above, which needs the opener of the previous config.
    _config = std::move(config);
    _hasOpener = bool(_config.Opener);
    _bubble->SetWidth(_config.Width);
    const auto side =
        _config.ToPosition == TooltipPosition::Bottom ? Bubble::Side::Below : Bubble::Side::Above;
    // Offset.x moves only the card: the tip of the bubble still points at the position.
    _bubble->PointAt(_config.Position + Vec2{0, _config.Offset.y}, side, _config.Offset.x);

    _header.Set(_config.HeaderText);
    _hasHeader.Set(!_config.HeaderText.Empty());
    // The default is looked up even if the config has a colour, so "ink" must be a name that
    // ParseColor knows.
    _headerColor.Set(_config.HeaderColor.value_or(*ParseColor("ink")));
    _description.Set(_config.DescriptionText);
    _hasDescription.Set(!_config.DescriptionText.Empty());
    _descriptionColor.Set(_config.DescriptionColor.value_or(*ParseColor("ink")));
    _headerImage.Set(_config.HeaderImage);
    _hasHeaderImage.Set(_config.HeaderImage != nullptr);
    _leftImage.Set(_config.LeftImage);
    _hasLeftImage.Set(_config.LeftImage != nullptr);
    _rewardModel.Set(_config.RewardModel);
    _hasReward.Set(_config.RewardModel != nullptr);
    _ctaText.Set(_config.CTAText);
    _hasCta.Set(bool(_config.CTA));
    // Closes before it runs the action, so that a tooltip opened by the action isn't closed right
    // after.
    _cta.Set([this, action = _config.CTA] {
        Close();
        if (action) action();
    });
    // Set last, so that the contents are complete when the tooltip appears.
    _enabled.Set(true);
}

void Tooltip::OnTick() {
    // _hasOpener tells a tooltip whose opener was destroyed, which must close, from one that never
    // had an opener and may stay.
    const bool isOpenerGone = _hasOpener && !(_config.Opener && _config.Opener->ActiveInHierarchy());
    if (_enabled && (isOpenerGone || IsDismissedByPlayer())) Close();
}

// Whether the player has just tapped outside the tooltip, or pressed a key.
// A tap on the node that opened the tooltip doesn't count: that node closes the tooltip itself.
bool Tooltip::IsDismissedByPlayer() const {
    // If OnTick closed the tooltip on the opener's own tap or Enter, the click that follows would
    // find _enabled false in Initialize and open it again.
    if (!Input::WasPrimaryPressed()) {
        // Enter taps the node that contains the keyboard's TabFrame.
        const bool isOpenerTapped = _config.Opener && _config.Opener->Find("TabFrame") &&
            std::ranges::count(Input::Keystrokes(), Key::Enter, &Keystroke::key);
        return Input::WasAnythingPressed() && !isOpenerTapped;
    }
    auto hits = EventSystem::RaycastAll(Input::MousePosition());
    // The tap hit nothing at all, so it was outside.
    if (hits.empty()) return true;
    // Only the first hit counts, so a tap on something that lies over the bubble is a tap outside.
    Node& touched = *hits[0].component->node;
    return !touched.IsBelow(*node) && !(_config.Opener && touched.IsBelow(*_config.Opener));
}

}
