// A view model with a field of each type, and screens around it, for tests of binders.
#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/app.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "framework/mvvm/observer.h"
#include "rooms.h"

namespace Harbix {

enum class Weather { SUN = 0, RAIN = 3, SNOW = 5 };

struct AnyVM : ObservableBehaviour {
    Observable<bool> _flag;
    Observable<int> _number;
    Observable<float> _float;
    Observable<Text> _text;
    Observable<Weather> _weather;
    Observable<Color> _color;
    ObservableEvent _event;
    Observable<Action<>> _done;
    int done = 0;

    AnyVM() { _done.Set([this] { ++done; }); }
    void Fields(ObservableBinder& binder) override {
        binder.Field("_flag", _flag);
        binder.Field("_number", _number);
        binder.Field("_float", _float);
        binder.Field("_text", _text);
        binder.Field("_weather", _weather);
        binder.Field("_color", _color);
        binder.Field("_event", _event);
        binder.Field("_done", _done);
    }
};

struct BinderTest : testing::Test {
    BinderTest() {
        RegisterRooms();
        Parts::Register<AnyVM>("AnyVM");
    }
    ~BinderTest() override { Scene::UnloadAll(); }

    Node* screen = nullptr;
    AnyVM* vm = nullptr;

    // A screen "Screen" with the view model and what `rest` says of it. "@_flag" stands for an observer of that field.
    void Show(std::string rest) {
        for (size_t at; (at = rest.find("\"@")) != rest.npos;) {
            rest.insert(rest.find('"', at + 1) + 1, "}");
            rest.replace(at, 2, R"({"vm": "/:AnyVM", "field": ")");
        }
        screen = &Template::Parse(Concat(R"({"name": "Screen", "AnyVM": {}, )", rest, "}"))->Instantiate();
        vm = screen->Get<AnyVM>();
    }
    void Step(double seconds = 0) { App::Step(seconds); }
    template <class T>
    T& Part(std::string_view path = {}) { return *(path.empty() ? screen : screen->Find(path))->Get<T>(); }
};

}
