/*
 * Checks when an observable calls its listeners, in which order, and what holds when a listener
 * changes or destroys the observable during the call. Further tests link two observables, one way,
 * both ways or through a conversion, and count the calls on each side. The last one sends a number
 * through Post to observables of several types. Adding a listener to a value calls it at once with
 * the current value, so many of the expected counts and lists begin with that call.
 */
#include "framework/mvvm/observable.h"

#include <gtest/gtest.h>

#include "base/date_time.h"

using namespace Harbix;

namespace {

enum class Mood { CALM = 0, ANGRY = 4 };

// How often a listener is called when the value changes from `first` to `second`.
template <class T>
int CallsFor(T first, T second, bool force = false) {
    Observable<T> value(first);
    int calls = -1;  // the call by AddListener itself doesn't count
    auto c = value.AddListener([&](const T&) { ++calls; });
    value.Set(second, force);
    return calls;
}

}

TEST(Observables, NumbersFlagsAndEnumsReportOnlyChanges) {
    EXPECT_EQ(CallsFor(false, false), 0);
    EXPECT_EQ(CallsFor(false, true), 1);
    // With force, a write is reported even though the value stays the same.
    EXPECT_EQ(CallsFor(true, true, /*force=*/true), 1);
    // NAN never equals itself, so a plain == would report a change here.
    EXPECT_EQ(CallsFor(NAN, NAN), 0);
    EXPECT_EQ(CallsFor(0.f, -0.f), 0);
    EXPECT_EQ(CallsFor(Mood::ANGRY, Mood::ANGRY), 0);
    // For these types a write is reported even when the new value equals the old one, so a call
    // doesn't prove that something changed.
    EXPECT_EQ(CallsFor(Text("a"), Text("a")), 1);
    EXPECT_EQ(CallsFor(std::optional(1), std::optional(1)), 1);
    EXPECT_EQ(CallsFor(TimeSpan(), TimeSpan()), 1);
}

TEST(Observables, ANestedChangeIsReportedBeforeTheOuterOne) {
    Observable<int> value;
    std::vector<int> first;
    std::vector<int> last;
    Connections c;
    c += value.AddListener([&](int v) { first.push_back(v); });
    c += value.AddListener([&](int v) {
        // This Set runs through all three listeners before the outer Set reaches the third one.
        // The condition keeps the nested call, which brings a 2, from setting the value again.
        if (v == 1) value.Set(2);
    });
    c += value.AddListener([&](int v) { last.push_back(v); });

    value.Set(1);
    EXPECT_EQ(first, (std::vector{0, 1, 2}));
    // The third listener hears the nested 2 first and the outer 1 afterwards. So the last number a
    // listener got may be older than the current value, which is 2 here.
    EXPECT_EQ(last, (std::vector{0, 2, 1}));
    EXPECT_EQ(value, 2);
}

TEST(Observables, TypedListenersAreCalledBeforeUntypedOnes) {
    Observable<Mood> mood;
    std::string calls;
    Connections c;
    c += mood.AddModelListener(
        [&](const Ref<Object>& v) { calls += Concat('o', int(Boxing<Mood>::Unbox(v)), ' '); });
    c += mood.AddEnumListener([&](int v) { calls += Concat('n', v, ' '); });
    c += mood.AddListener([&](Mood v) { calls += Concat('v', int(v), ' '); });

    mood.Set(Mood::ANGRY);
    // The first three entries come from adding the listeners. Set then calls them by kind and not
    // by age: the typed one, the one for enumeration numbers, and last the one for objects,
    // although that was added first.
    EXPECT_EQ(calls, "o0 n0 v0 v4 n4 o4 ");

    // This removes the typed listener only. The other two still hear the 0 of CALM.
    mood.RemoveObservers();
    mood.Set(Mood::CALM);
    EXPECT_EQ(calls, "o0 n0 v0 v4 n4 o4 n0 o0 ");
}

TEST(Observables, AListenerMayDestroyTheObservable) {
    auto value = std::make_unique<Observable<int>>();
    Connections c;
    c += value->AddListener([&](int v) {
        // The condition skips the call that AddListener makes with 0. The 1 then destroys the
        // observable while its own Set is still running.
        if (v) value = nullptr;
    });
    // Listeners for objects come after typed ones, so Set still has this one ahead of it when the
    // observable disappears.
    c += value->AddModelListener([](const Ref<Object>&) {});

    value->Set(1);
    EXPECT_EQ(value, nullptr);
}

TEST(Observables, FollowOneSourceAtATime) {
    Observable<int> listener(5);
    Observable<int> other(6);
    std::vector<int> values;
    auto c = listener.AddListener([&](int v) { values.push_back(v); });
    {
        Observable<int> source(5);
        // Bind hands over the source's value at once, and the listener reports it although it was
        // 5 already.
        ObservableTAdapter::Bind(listener, source);
        source.Set(5, true);
        listener.Set(9);
        // The link runs one way: the 9 set on the listener doesn't reach the source.
        EXPECT_EQ(source, 5);
        ObservableTAdapter::Bind(listener, other);
        // The second Bind has replaced the first, so this 7 must not show up in values.
        source.Set(7);
    }

    // These come from AddListener, the first Bind, source.Set, listener.Set and the second Bind.
    EXPECT_EQ(values, (std::vector{5, 5, 5, 9, 6}));

    // Unbinding keeps the last value received, the 6, and the later 8 no longer arrives.
    listener.UnBindAdapter();
    other.Set(8);
    EXPECT_EQ(listener, 6);
}

TEST(Observables, TwoWayBindingKeepsBothValuesEqual) {
    Observable<int> source(1);
    Observable<int> listener;
    int sourceCalls = 0;
    int listenerCalls = 0;
    ObservableTAdapter::BindTwoWay(listener, source);
    Connections c;
    c += source.AddListener([&](int) { ++sourceCalls; });
    c += listener.AddListener([&](int) { ++listenerCalls; });

    // AddListener has made the first call of each listener.
    source.Set(2);
    EXPECT_EQ(listener, 2);
    // A write to source is heard twice there and once at listener. The write to listener below is
    // heard once on each side.
    EXPECT_EQ(sourceCalls, 1 + 2);
    EXPECT_EQ(listenerCalls, 1 + 1);

    listener.Set(3);
    EXPECT_EQ(source, 3);
    EXPECT_EQ(sourceCalls, 3 + 1);
    EXPECT_EQ(listenerCalls, 2 + 1);

    Observable<int> another(7);
    ObservableTAdapter::BindTwoWay(listener, another);
    EXPECT_EQ(listener, 7);
    EXPECT_EQ(source, 3);  // no longer connected
}

TEST(Observables, AConvertedValueReportsOnlyItsOwnChanges) {
    Observable<float> left(3);
    Observable<bool> running;
    int calls = 0;
    auto c = running.AddListener([&](bool) { ++calls; });
    ObservableTConverter::Bind(running, left, [](float v) { return v > 0; });

    left.Set(2);
    left.Set(0);
    // The calls are false from AddListener, true from Bind because 3 > 0, and false from Set(0).
    // Set(2) changes left, but the converted value stays true, so it adds no call.
    EXPECT_EQ(calls, 3);
    EXPECT_FALSE(running);
}

TEST(Observables, ABoundEventForwardsItsSource) {
    ObservableEvent source;
    ObservableEvent listener;
    int calls = 0;
    auto c = listener.AddListener([&] { ++calls; });

    EXPECT_FALSE(source.HasObservers());
    ObservableEventAdapter::Bind(listener, source);
    EXPECT_TRUE(source.HasObservers());
    source.Raise();
    listener.Raise();
    // One call was forwarded from source and one came from listener's own Raise. Unlike a value,
    // an event doesn't call a listener when it is added.
    EXPECT_EQ(calls, 2);

    listener.UnBindAdapter();
    EXPECT_FALSE(source.HasObservers());

    Observable<int> number;
    // An event can only follow another event; a number as its source is refused with an exception.
    EXPECT_THROW(listener.BindAdapter(number), InvalidArgument);
}

TEST(Observables, AnEmptyActionMakesAnEmptyFunction) {
    // A Function that wrapped the empty action would test as true, and callers that check before
    // calling would be misled.
    EXPECT_FALSE(Function<void()>(Action<>()));
    EXPECT_TRUE(Function<void()>(Action<>([] {})));
}

TEST(Observables, PostConvertsNumbersToFlagsAndEnums) {
    std::string calls;
    Observable<Action<>> plain(Action<>([&] { calls += "plain "; }));
    Observable<Action<bool>> flag(Action<bool>([&](bool v) { calls += Concat(v, ' '); }));
    Observable<Action<Mood>> mood(Action<Mood>([&](Mood v) { calls += Concat(int(v), ' '); }));
    Observable<Action<Text>> text(Action<Text>([&](const Text&) { calls += "text "; }));
    Observable<Action<>> none;
    for (ObservableBase* observable :
        std::initializer_list<ObservableBase*>{&plain, &flag, &mood, &text, &none}) {
        observable->Post(4);
    }

    // The action without a parameter ignores the number, the flag turns 4 into true, and the
    // enumeration gets 4. The action for a Text isn't called, and the empty action does nothing.
    EXPECT_EQ(calls, "plain True 4 ");

    Observable<bool> on;
    Observable<int> number;
    Observable<Mood> state;
    Observable<Text> word;
    for (ObservableBase* observable : std::initializer_list<ObservableBase*>{&on, &number, &state, &word}) {
        observable->Post(4);
    }
    EXPECT_TRUE(on);
    EXPECT_EQ(number, 4);
    EXPECT_EQ(state.Value(), Mood::ANGRY);
    // A number isn't converted to text, so the word keeps its initial null.
    EXPECT_EQ(word.Value(), nullptr);
}
