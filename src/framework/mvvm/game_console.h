// Commands for developers, by name. Any service adds its own:
//
//   _connections += GameConsole::AddCallback("resolution", [](int width, int height) { … }, "Sets the window's size");
//
// A command's words become the callback's arguments, converted to their types. Without a console (in the players' build)
// adding one costs nothing and does nothing.
#pragma once
#include "base/signal.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class GameConsole {
public:
    using Words = std::vector<Text>;
    enum class CaseSensitive : int32_t { YES = 0, NO = 1 };  // NO: the callback gets its words in lower case

    struct Command {
        Function<void(const Words&)> run;  // throws InvalidArgument for words that don't fit
        Text description;
        CaseSensitive caseSensitive = CaseSensitive::NO;
        bool fixed = false;  // nobody may replace it
    };

    static void Enable();  // a console exists from now on, with the built-in commands
    static void Disable();
    static bool IsInitialized();

    template <class F>
    static Connection AddCallback(
        Text key, F callback, Text description, CaseSensitive caseSensitive = CaseSensitive::NO) {
        return Add(std::move(key),
            {Wrap(std::function(std::move(callback))), std::move(description), caseSensitive, false});
    }
    template <class F>
    static Connection AddCallbackNonOverridable(
        Text key, F callback, Text description, CaseSensitive caseSensitive = CaseSensitive::NO) {
        return Add(std::move(key),
            {Wrap(std::function(std::move(callback))), std::move(description), caseSensitive, true});
    }
    static void RemoveCallback(const Text& key);

    // A word that stands for others wherever it is used as an argument: "me" for the player's id.
    static Connection AddOverride(Text key, Function<Text()> value, Text description);
    // One that stands for others together with the next word, "level 5"; as many are replaced as it gives.
    static Connection AddOverride(Text key, Function<Words(const Text& next)> words, Text description);

    // Runs what was typed. False when there is no such command, its words don't fit or it fails; the log says why.
    static bool Parse(const Text& typed);

    static const std::map<Text, Command>& Commands();

    // The last ten commands, kept on this device; next and previous go round.
    static Text GetPreviousCommand();
    static Text GetNextCommand();

private:
    static Connection Add(Text key, Command command);
    static int ToInt(const Text& word);
    static float ToFloat(const Text& word);
    static bool ToBool(const Text& word);

    template <class T>
    static T To(const Text& word) {
        if constexpr (std::same_as<T, bool>) {
            return ToBool(word);
        } else if constexpr (std::integral<T>) {
            return T(ToInt(word));
        } else if constexpr (std::floating_point<T>) {
            return T(ToFloat(word));
        } else {
            return word;
        }
    }

    static Function<void(const Words&)> Wrap(std::function<void(Words)> callback) { return callback; }
    template <class... Args>
    static Function<void(const Words&)> Wrap(std::function<void(Args...)> callback) {
        return [callback = std::move(callback)](const Words& words) {
            if (words.size() != sizeof...(Args)) {
                throw InvalidArgument(Concat("It takes ", sizeof...(Args), " words"));
            }
            [&]<size_t... I>(std::index_sequence<I...>) { callback(To<std::decay_t<Args>>(words[I])...); }(
                std::index_sequence_for<Args...>());
        };
    }
};

}
