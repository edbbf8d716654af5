// For tests of binders: a view model with a field of each type, a screen around it, and functions that read
// what the screen shows.
#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/json.h"
#include "engine/app.h"
#include "engine/scene.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/assets/asset_service.h"
#include "framework/mvvm/observer.h"
#include "platform/foundation/common_service_factory.h"
#include "all_features.h"

namespace Harbix {

enum class Weather { SUN = 0, RAIN = 3, SNOW = 5 };
ENUM_NAMES(Weather, SUN, RAIN, SNOW)

struct AnyVM : ObservableBehaviour {
    Observable<bool> _flag;
    Observable<int> _number;
    Observable<float> _float;
    Observable<Text> _text;
    Observable<std::vector<Text>> _texts;
    Observable<LocalizableString> _words;
    Observable<std::optional<DateTime>> _date;
    Observable<Weather> _weather;
    Observable<Color> _color;
    Observable<Ref<Sprite>> _sprite;
    Observable<Ref<AssetConfig>> _config;
    ObservableEvent _event;
    Observable<Action<>> _done;
    int doneCount = 0;

    AnyVM() {
        _done.Set([this] { ++doneCount; });
    }
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _flag, _number, _float, _text, _texts, _words, _date, _weather, _color, _sprite,
            _config, _event, _done);
    }
};

struct BinderTest : testing::Test {
    BinderTest() {
        RegisterAllFeatures();
        REGISTER_PARTS(AnyVM);
        CommonServiceFactory::Register<IAssetService, AssetService>();
    }
    ~BinderTest() override { Scene::UnloadAll(); }

    Node* screen = nullptr;
    AnyVM* vm = nullptr;

    // Creates the node "Screen" with the view model and with what `rest` adds in the syntax of screen files.
    // In `rest`, "@_flag" stands for an observer of the field _flag.
    void Show(std::string rest) {
        for (size_t at = rest.find("\"@"); at != rest.npos; at = rest.find("\"@")) {
            rest.insert(rest.find('"', at + 1) + 1, "}");
            rest.replace(at, 2, R"({"vm": "/:AnyVM", "field": ")");
        }
        screen = &Template::Parse(Concat(R"({"name": "Screen", "AnyVM": {}, )", rest, "}"))->Instantiate();
        vm = screen->Get<AnyVM>();
    }
    template <class T>
    T& Part(std::string_view path = {}) {
        return *(path.empty() ? screen : screen->Find(path))->Get<T>();
    }

    // The value of a field, as text. ":Image.color" is a field of the screen itself, "Icon:Label.text" one of
    // the node Icon below it. "Icon.active" and "Icon.layer" are properties of the node.
    std::string ReadField(std::string_view what) {
        auto colon = what.find(':');
        auto dot = what.rfind('.');
        auto path = what.substr(0, std::min(colon, dot));
        Node& node = path.empty() ? *screen : *screen->Find(path);
        auto name = what.substr(dot + 1);
        if (colon == what.npos) return name == "active" ? Concat(node.ActiveSelf()) : Concat(node.layer);
        auto* type = Parts::TypeNamed(what.substr(colon + 1, dot - colon - 1));
        for (auto& part : node.Components()) {
            if (Parts::TypeOf(*part) == type) {
                return ToText(*type->Field(name)->type, type->Field(name)->ValueOf(part.get()));
            }
        }
        return "no such part";
    }

private:
    static std::string ToText(const PartValueType& type, const void* value) {
        if (type.kind == PartKind::Asset) {
            auto& asset = *static_cast<const Ref<Asset>*>(value);
            return asset ? asset->name.Str() : "none";
        }
        if (type.plain) return Value(ToJson(*type.plain, value)).ToText().Str();
        std::string numbers;
        for (size_t i = 0; i < type.floats.size(); ++i) {
            numbers += Concat(i ? "," : "", std::round(static_cast<const float*>(value)[i] * 1000) / 1000);
        }
        return numbers;
    }
};

}
