// Commands for developers. A command is called by its name, and any service can add its own:
//
//   _connections += GameConsole::AddCallback("resolution", [](int width, int height) { … },
//       "Sets the window's size");
//
// The words after the name are converted to the types of the callback's parameters. Without a console, as in
// the players' build, adding a command does nothing.
#pragma once
#include "base/signal.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class GameConsole {
public:
    // The console cuts off long messages, unless they begin like this.
    static constexpr std::string_view UncutPrefix = "LONGTEXT";

    using Words = std::vector<Text>;
    enum class CaseSensitive : int32_t { YES = 0, NO = 1 };  // NO: the callback's words are in lower case

    struct Command {
        Function<void(const Words&)> run;  // throws InvalidArgument if the words don't fit
        Text description;
        CaseSensitive caseSensitive = CaseSensitive::NO;
        bool fixed = false;  // can't be replaced
    };

    static void Enable();  // creates the console, with the built-in commands
    static void Disable();
    static bool IsInitialized();

    template <class F>
    static Connection AddCallback(
        Text key, F callback, Text description, CaseSensitive caseSensitive = CaseSensitive::NO) {
        return Add(std::move(key),
            {Wrap(std::function(std::move(callback))), std::move(description), caseSensitive,
                /*fixed=*/false});
    }
    template <class F>
    static Connection AddCallbackNonOverridable(
        Text key, F callback, Text description, CaseSensitive caseSensitive = CaseSensitive::NO) {
        return Add(std::move(key),
            {Wrap(std::function(std::move(callback))), std::move(description), caseSensitive,
                /*fixed=*/true});
    }
    static void RemoveCallback(const Text& key);

    // Replaces a word wherever it is used as an argument. For example, "me" becomes the player's ID.
    static Connection AddOverride(Text key, Function<Text()> value, Text description);
    // The same for a word with the one after it, such as "level 5". As many words are replaced as `words`
    // returns.
    static Connection AddOverride(Text key, Function<Words(const Text& next)> words, Text description);

    // Runs a typed command. Returns false if the command doesn't exist, its words don't fit or it fails. The
    // log tells the reason.
    static bool Parse(const Text& typed);

    static const std::map<Text, Command>& Commands();

    // These go through the last ten commands, which are kept on this device. The first one follows the last
    // one.
    static Text GetPreviousCommand();
    static Text GetNextCommand();

private:
    static Connection Add(Text key, Command command);
    static int ToInt(const Text& word);
    static float ToFloat(const Text& word);
    static bool ToBool(const Text& word);

    template <class T>
    static T ConvertTo(const Text& word) {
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
            [&]<size_t... I>(std::index_sequence<I...>) {
                callback(ConvertTo<std::decay_t<Args>>(words[I])...);
            }(std::index_sequence_for<Args...>());
        };
    }
};

}
