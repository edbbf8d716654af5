// A switch for developers that outlasts the program: the console has the command that turns it on while it is off, and the other
// while it is on.
#pragma once
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"

namespace Harbix {

class ToggleCommand {
public:
    struct Names {
        const char *preference, *enable, *disable, *description;
    };
    // `apply` is told the state at once, and each change.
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
                MainThread::Post([this, on] { Set(!on); });  // it may not go while it runs
            },
            _names.description);
    }

    const Names _names;
    std::function<void(bool)> _apply;
    Connection _command;
};

}
