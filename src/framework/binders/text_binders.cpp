// Binders that set the text, the style and the colour of labels.
#include "base/culture.h"
#include "base/numbers.h"
#include "engine/label.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/assets/api/tokenization_service.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/color_multiplier.h"
#include "framework/binders/register.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

namespace {

// A float is formatted by the current culture. BindText turns an int into plain digits instead, so
// -1234 shows as "-1234".
Text FormatNumber(float number) {
    return Culture::Current().FormatNumber(number);
}

// Binds to a text or a number, which is passed on as a text.
template <class F>
void BindText(Observer& source, F handler) {
    source.Bind<Text>([handler](const Text& text) { handler(text); });
    source.Bind<int>([handler](int number) { handler(Text(Concat(number))); });
    source.Bind<float>([handler](float number) { handler(FormatNumber(number)); });
}

// The values for the placeholders {0}, {1}… of a text.
using Arguments = std::vector<Value>;
// Turns the source's value into a list for FillPlaceholders. Floats aren't bound here, so a caller
// must bind them as well: TextBinder cuts them to whole numbers, MultipleTextStatesBinder keeps
// the fraction.
template <class F>
void BindArguments(Observer& source, F handler) {
    // The round brackets build a list with one element. Braces could be read as a list of two: the
    // number 1 and the value.
    source.Bind<Text>([handler](const Text& text) { handler(Arguments(1, Value(text.Or("")))); });
    source.Bind<int>([handler](int number) { handler(Arguments(1, Value(number))); });
    // Text n of the list fills {n}, and surplus texts are ignored: "English {0}" with "a" and "b"
    // gives "English a".
    source.Bind<std::vector<Text>>(
        [handler](const std::vector<Text>& texts) { handler(Arguments(texts.begin(), texts.end())); });
}

// Fills in the placeholders. If the text has more of them than there are arguments, it is returned unchanged,
// and an error is logged.
Text FillPlaceholders(
    const Text& pattern, const std::optional<Arguments>& arguments, const Component& binder) {
    // Before the first arguments arrive, or with an empty list, the braces stay visible and no
    // error is logged.
    if (!arguments || arguments->empty()) return pattern;
    try {
        return Culture::Current().Format(pattern, *arguments);
    } catch (const FormatError& e) {
        Log::Error(e, {{"text", pattern}, {"node", binder.node->Path()}});
        return pattern;
    }
}

// ---- One text and its style ----

class TextBinder final : public WithTarget<Component, Label> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_component");
        PART_FIELDS(f, TextBinder, _text, LocalizationKey, _localized, _tokenized, _params, _fontSize,
            _fontMaterial, _fontColor, _isBold, _isItalic, _hasUnderline, _hasStrikethrough);
        f.Check(&TextBinder::CheckKey);
    }

private:
    void CheckKey() const {
        CheckTextKey(LocalizationKey);
        // Only the build's check sets isTextKey. In the game, such a label shows its own text.
        const bool isIgnored = !LocalizationKey.Empty() && !_localized;
        if (isIgnored && isTextKey) throw FormatError("LocalizationKey needs \"_localized\": true");
    }
    // The arguments are bound before the text. Binding can call a handler at once with the present
    // value, and Print does nothing while _content is empty, so the first print already has the
    // values.
    void OnStarted() override {
        WithTarget::OnStarted();
        if (!_target) return;
        BindArguments(_params, [this](Arguments arguments) {
            _arguments = std::move(arguments);
            Print();
        });
        // The fraction is dropped: -2.9 fills {0} with -2.
        _params.Bind<float>([this](float number) {
            _arguments = Arguments(1, Value(SaturatedInt(number)));
            Print();
        });
        if (_text.HasObservable()) {
            // A plain text or number gets an empty key, so Print doesn't translate it even with
            // _localized: the text "WON" shows as "WON".
            BindText(_text, [this](const Text& text) { SetContent({{}, text.Or("")}); });
            // An empty value is skipped, so the label keeps what it showed last. An empty plain
            // text does clear the label.
            _text.Bind<LocalizableString>([this](const LocalizableString& text) {
                if (!text.Empty()) SetContent(text);
            });
        } else {
            // Copies the label's own text before Print overwrites it. The copy keeps {0} for later
            // arguments, while the label may by then say "English -2".
            SetContent({LocalizationKey, _target->text});
        }
        // Print works from the stored _content and _arguments, so a new language needs no new
        // value from the view model.
        if (_localized || _params.HasObservable()) {
            _updated = DomainEvents::RegisterDomainEventHandler<LocalizationsUpdatedEvent>(
                [this](auto&) { Print(); });
        }

        _fontSize.Bind<float>([this](float size) { _target->maxFontSize = size; });
        _fontMaterial.Bind<Ref<Material>>(
            [this](const Ref<Material>& material) { _target->material = material; });
        _fontColor.Bind<Color>([this](Color color) { ColorMultiplier::SetColor(*_target, color); });
        // Each flag owns one bit of fontStyle, so switching Bold off leaves Italic on. The
        // handlers capture style by value because they outlive the list in this loop.
        for (auto& [source, style] : {std::pair{&_isBold, Label::Style::Bold},
                 {&_isItalic, Label::Style::Italic}, {&_hasUnderline, Label::Style::Underline},
                 {&_hasStrikethrough, Label::Style::Strikethrough}}) {
            source->Bind<bool>([this, style](bool on) {
                _target->fontStyle = (_target->fontStyle & ~int(style)) | (on ? int(style) : 0);
            });
        }
    }
    void SetContent(LocalizableString content) {
        _content = std::move(content);
        Print();
    }
    // Translates, then replaces tokens, then fills in the placeholders. A token inside an argument
    // is therefore left as it is. _content stays unchanged, so this can run again when one of its
    // inputs changes.
    void Print() {
        if (!_content || !_target) return;
        Text text = _localized && !_content->Key.Empty() ? _content->Localize() : _content->DefaultValue;
        auto tokens = _tokenized ? CommonServiceFactory::GetServiceIfExists<ITokenizationService>() : nullptr;
        if (tokens) text = tokens->Tokenize(text);
        _target->text = FillPlaceholders(text, _arguments, *this);
    }

    ObserverOf<LocalizableString, Text, int, float> _text;
    // The key of a text that never changes, if _text isn't linked. The label's own text is the default.
    Text LocalizationKey;
    bool _localized = false, _tokenized = false;
    ObserverOf<Text, int, float, std::vector<Text>> _params;  // the values for {0}, {1}…
    // The largest font size, for labels that choose their size themselves.
    ObserverOf<float> _fontSize;
    ObserverOf<Ref<Material>> _fontMaterial;
    ObserverOf<Color> _fontColor;
    ObserverOf<bool> _isBold, _isItalic, _hasUnderline, _hasStrikethrough;

    std::optional<LocalizableString> _content;
    std::optional<Arguments> _arguments;
    Connection _updated;
};

// ---- One of several texts and styles ----

struct TextProperties {
    // Screen files call this field "LocalizableString". A member of that name would clash with its
    // type, which is also why Text and Color are written Base::Text and Engine::Color here.
    LocalizableString Localizable;
    // The values for {0}, {1}… in it.
    ObserverOf<Base::Text, int, float, std::vector<Base::Text>> TextFormatParams;
    Base::Text nonLocalizedText;  // shown instead, unless it is empty
    ObserverOf<Base::Text, int, float> Text;  // sets nonLocalizedText
    Engine::Color Color, BottomColor;
    float FontSize = 0;
    Ref<Material> MaterialPreset;
    Ref<GradientPreset> ColorGradientPreset;
    Align TextAlignment = Align::MiddleCenter;
    bool EnableWordWrapping = false;

    static void Describe(PartFields& f) {
        f.Field("LocalizableString", &TextProperties::Localizable);
        PART_FIELDS(f, TextProperties, TextFormatParams, nonLocalizedText, Text, Color, BottomColor, FontSize,
            MaterialPreset, ColorGradientPreset, TextAlignment, EnableWordWrapping);
    }
};

// One option is linked at a time: Bind unlinks the old one, links the new one, then writes its
// style and text. What is exposed is the same for all options.
class MultipleTextStatesBinder final : public WithTarget<MultipleStatesBinderBase<TextProperties>, Label> {
public:
    static void Describe(PartFields& f) { WithTarget::Describe(f, "_target"); }

private:
    void OnStarted() override {
        _updated =
            DomainEvents::RegisterDomainEventHandler<LocalizationsUpdatedEvent>([this](auto&) { Print(); });
        WithTarget::OnStarted();
    }
    void Bind(int i) override {
        if (!_target) return;
        // Taken once, before the first Print. Taken again later, it would be the text of the
        // previous state.
        if (!_initialString) _initialString = *_target->text;
        // Otherwise a change meant for the old option would replace _arguments, which the options
        // share.
        if (_shownOption) {
            _shownOption->Text.UnBind();
            _shownOption->TextFormatParams.UnBind();
        }
        // The handlers and _shownOption keep the option's address, so _properties mustn't be
        // resized while they are in use.
        auto& option = _properties[size_t(i)];
        _shownOption = nullptr;  // until it is set below, the new handlers print nothing
        _arguments.reset();
        BindText(option.Text, [this, &option](const Text& text) {
            option.nonLocalizedText = text;
            Print();
        });
        BindArguments(option.TextFormatParams, [this](Arguments arguments) {
            _arguments = std::move(arguments);
            Print();
        });
        // The fraction is kept here: 8.5 fills {0} with 8.5.
        option.TextFormatParams.Bind<float>([this](float number) {
            _arguments = Arguments(1, Value(double(number)));
            Print();
        });
        // Without arguments, {0} is left out.
        if (!option.TextFormatParams.HasObservable()) _arguments = Arguments(1, Value(Text("")));
        _shownOption = &option;
        ApplyStyle();
        Print();
    }
    // Properties that aren't exposed stay as the label has them. Exposed ones are written even if
    // the option leaves them out: with "FontSize" exposed, an option {} sets the size to 0.
    void ApplyStyle() {
        Label& label = *_target;
        // The gradient takes the two top corners first, then the two bottom ones. BottomColor has
        // no effect without Color.
        if (Exposes("Color") && Exposes("BottomColor")) {
            label.useGradient = true;
            label.gradient = {_shownOption->Color, _shownOption->Color, _shownOption->BottomColor,
                _shownOption->BottomColor};
        } else if (Exposes("Color")) {
            ColorMultiplier::SetColor(label, _shownOption->Color);
        }
        if (Exposes("FontSize")) label.fontSize = label.maxFontSize = _shownOption->FontSize;
        if (Exposes("MaterialPreset")) label.material = _shownOption->MaterialPreset;
        if (Exposes("ColorGradientPreset")) label.gradientPreset = _shownOption->ColorGradientPreset;
        if (Exposes("TextAlignment")) label.alignment = _shownOption->TextAlignment;
        if (Exposes("EnableWordWrapping")) label.wrap = _shownOption->EnableWordWrapping;
    }
    void Print() {
        if (!_shownOption || !_target) return;
        // A plain text wins over the localized one, and its placeholders aren't filled in. If no
        // text property is exposed, the label keeps its text.
        if ((Exposes("nonLocalizedText") || Exposes("Text")) && !_shownOption->nonLocalizedText.Empty()) {
            _target->text = _shownOption->nonLocalizedText;
        } else if (Exposes("LocalizableString") || Exposes("TextFormatParams")) {
            Text text =
                _shownOption->Localizable.Empty() ? *_initialString : _shownOption->Localizable.Localize();
            _target->text = Exposes("TextFormatParams") ? FillPlaceholders(text, _arguments, *this) : text;
        }
    }
    TextProperties* _shownOption = nullptr;
    std::optional<Arguments> _arguments;
    std::optional<Text> _initialString;  // the label's own text, for options without a text
    Connection _updated;
};

// _color and _state write the same label colour, so if both are linked, the last change wins.
class TextColorBinder final : public WithTarget<Component, Label> {
public:
    static void Describe(PartFields& f) {
        WithTarget::Describe(f, "_component");
        PART_FIELDS(f, TextColorBinder, _color, _state, _colorAssetTrue, _colorAssetFalse);
    }

private:
    void OnStarted() override {
        WithTarget::OnStarted();
        if (!_target) return;
        _color.Bind<Color>([this](Color color) { _target->color = color; });
        _state.Bind<bool>(
            [this](bool state) { _target->color = state ? _colorAssetTrue : _colorAssetFalse; });
    }
    // Either a colour, or a flag that chooses one of the two colours below.
    ObserverOf<Color> _color;
    ObserverOf<bool> _state;
    Color _colorAssetTrue, _colorAssetFalse;
};

}

void RegisterTextBinders() {
    REGISTER_PARTS(TextBinder, MultipleTextStatesBinder, TextColorBinder);
    // Writes the value straight into the label, without keys, tokens or placeholders. Numbers
    // become text in the same way as in BindText.
    Follows(
        "SimpleTextBinder", "_text", "_component", [](Label& label, const Text& text) { label.text = text; },
        [](Label& label, int number) { label.text = Text(Concat(number)); },
        [](Label& label, float number) { label.text = FormatNumber(number); });
}

}
