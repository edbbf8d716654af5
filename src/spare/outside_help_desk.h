// Connects the game with another company's help desk: signs in the player, and makes the data and the
// addresses of the help desk's pages.
#pragma once
#include "base/ordered_map.h"
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

// Signs the player in. Some help desks also need a token, which only the game can get. A token that arrives
// for an earlier login is ignored.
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
    void Logout();  // does nothing while a login is waiting for its token
    void SetTokenSource(TokenSource source);  // asks for a token at once if a login is waiting for one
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

// What the game sends along when the player opens a page of the help desk.
struct HelpPageData {
    OrderedMap<Text, Text> Metadata;
    OrderedSet<Text> Tags;
    struct Field {
        Text Type, Value;
    };
    OrderedMap<Text, Field> Fields;
    bool FullPrivacy = false;

    Base::Value::Map ToConfig() const;  // leaves out what is empty
};

// `page` is, for example, "section/5" or "faq/17". Without it, the address is that of the first page.
std::string HelpAddress(
    std::string_view host, const Text& language, const Text& product, std::string_view page = {});
// Whether the help desk has the language. It uses codes of its own, such as "iw" for Hebrew.
bool HelpSpeaks(std::string_view language);

}
