// An option for developers that is kept between runs of the program. While it is off, the console has the
// command that turns it on; while it is on, the one that turns it off.
#pragma once
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"

namespace Harbix {

class ToggleCommand {
public:
    struct Names {
        const char *preference, *enable, *disable, *description;  // `enable` and `disable` are commands
    };
    // Calls `apply` with the current state, and again after each change.
    ToggleCommand(Names names, std::function<void(bool)> apply) : _names(names), _apply(std::move(apply)) {
        Set(IsOn());
    }

    bool IsOn() const { return PlayerPrefsProxy::GetInt(_names.preference) == 1; }

private:
    void Set(bool on) {
        if (on != IsOn()) PlayerPrefsProxy::PutInt(_names.preference, on);
        _apply(on);
        _command = GameConsole::AddCallback(
            on ? _names.disable : _names.enable,
            [this, on] {
                // Set replaces this callback, which must not be destroyed while it runs.
                MainThread::Post([this, on] { Set(!on); });
            },
            _names.description);
    }

    const Names _names;
    std::function<void(bool)> _apply;
    Connection _command;
};

}
