// For a help desk of another company: who the player is, what goes along with each of its pages, and where they lie.
#pragma once
#include "base/ordered_map.h"
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

// Some desks want a token with the player, which only the game can get. An answer to an earlier question is dropped.
class HelpSignIn {
public:
    struct Player {
        Text Id, Email, Name, Token;
    };
    using TokenSource =
        std::function<void(const Player& player, std::function<void(const Text& token)> done)>;

    HelpSignIn(bool needsToken, std::function<void(const Player&)> signIn, std::function<void()> signOut)
        : _needsToken(needsToken), _signIn(std::move(signIn)), _signOut(std::move(signOut)) {}

    void Login(const Text& id) { Begin({id, {}, {}, {}}); }
    void AddUserInfo(const Text& name, const Text& email);
    void Logout();  // one that waits for a token goes on waiting
    void SetTokenSource(TokenSource source);
    const Player* SignedIn() const { return _isIn ? _player.get() : nullptr; }

private:
    void Begin(Player player);
    void AskForToken();
    void SignIn();

    const bool _needsToken;
    const std::function<void(const Player&)> _signIn;
    const std::function<void()> _signOut;
    TokenSource _source;
    std::shared_ptr<Player> _player;  // signed in, or waiting for a token
    bool _isIn = false;
};

struct HelpPageData {
    OrderedMap<Text, Text> Metadata;
    OrderedSet<Text> Tags;
    struct Field {
        Text Type, Value;
    };
    OrderedMap<Text, Field> Fields;
    bool FullPrivacy = false;

    Base::Value::Map ToConfig() const;  // only what there is
};

// "section/5" or "faq/17"; the desk's first page without one.
std::string HelpAddress(
    std::string_view host, const Text& language, const Text& product, std::string_view page = {});
bool HelpSpeaks(std::string_view language);  // by its codes: Hebrew is "iw"

}
