/*
 * Turns a player model into what an avatar shows: a picture, or else a symbol or letter, with the
 * tile, frame and online state around it. PlayerAvatarLoader passes its options to the
 * PlayerAvatar on the same node, then binds a model to it. Each update of the model sets the plain
 * values and requests the art. Art can arrive later, so the avatar remembers the keys of its
 * picture, tile and frame to skip repeated loads or drop late results. PlayerCardModuleVM works
 * separately and fills a card with text from the same type of model.
 */
#include "metagame/avatar/player_avatar.h"

#include "base/culture.h"
#include "base/unicode.h"
#include "engine/app.h"
#include "engine/parts.h"
#include "framework/assets/api/asset_service.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/assets/api/records/asset_bundles.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/player_service.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/board/api/constants/commodity_keys.h"

namespace Lexaro {

// Without a picture, the avatar is a tile with the initial. The tile has one of LookCount looks, and
// LooksPerAngle looks in a row are tilted by the same angle.
static constexpr size_t LookCount = 15, LooksPerAngle = 5;
// Needs an entry for each row of looks, here 15 / 5 = 3. With more looks and no more angles, the
// index in OnModelUpdate would run past the end.
static constexpr std::array TileAngles{8.f, -5.f, -9.f};  // in degrees

// The same name always leads to the same look.
static size_t LookOf(const Text& name) {
    size_t look = 0;
    // For "ab", the units 97 and 98 give 97 % 15 = 7, then (7 + 98) % 15 = 0. The order of letters
    // doesn't matter, so "ba" gets the same look.
    for (char16_t unit : ToUtf16(name)) look = (look + unit) % LookCount;
    return look;
}

void PlayerAvatar::Describe(PartFields& f) {
    PART_FIELDS(f, PlayerAvatar, _tileColors, _searchingPicture, _botPicture);
}

void PlayerAvatar::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _displayName, _letter, _level, _picture, _symbol, _frame, _tile, _tileColor,
        _tileAngle, _socialState, _showsLetter, _isOnline, _isLocalUser, _isPlayerDisabled);
    ViewModel::Fields(binder);
}

void PlayerAvatar::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    auto& player = *Model();
    const Text name = options.useProfileName ? player.DisplayProfileName() : player.DisplayName();
    _displayName.Set(name);
    // The initial of the default name would say nothing about the player, so the letter stays
    // empty until the name is known.
    const bool isNameKnown = name != LexaroPlayerModel::DEFAULT_DISPLAY_NAME;
    _letter.Set(isNameKnown ? ToUpper(FirstCharacter(name)) : "");
    _level.Set(Concat(std::max(player.Level, 1)));
    _socialState.Set(player.SocialState());
    _isLocalUser.Set(player.IsSelf());
    _isOnline.Set(!player.IsSelf() && !options.disableOnlinePip && player.GetOnlineStatus());

    const size_t look = LookOf(name);
    // Without colours, the modulo would divide by zero. With five colours, look 7 takes colour 2
    // and, in the next line, angle 7 / 5 = 1, which is -5 degrees.
    if (!_tileColors.empty()) _tileColor.Set(_tileColors[look % _tileColors.size()]);
    _tileAngle.Set({0, 0, TileAngles[look / LooksPerAngle]});
    LoadPicture();
    LoadFrameAndTile();
    // Comes after LoadPicture, which may have removed the picture. When a load ends later, its
    // callback calls this again.
    ShowSymbolOrLetter();
}

void PlayerAvatar::OnStarted() {
    _vanityInitialized =
        DomainEvents::RegisterDomainEventHandler<VanityServiceInitializedEvent>([this](auto&) {
            // An avatar bound before the vanity service was ready looks up its frame and tile
            // again. The event can also come without a model, which LoadFrameAndTile couldn't
            // handle.
            if (HasModel()) LoadFrameAndTile();
        });
}

void PlayerAvatar::OnModelUnBind() {
    ViewModel::OnModelUnBind();
    _pictureLoad = {};
    _frameLoad = {};
    // Without this, binding the same player again would look unchanged, and the picture and frame
    // cleared below would not come back.
    _pictureSource = _tileKey = _framePath = nullptr;
    _picture.Set(nullptr);
    _frame.Set(nullptr);
    _tile.Set(nullptr);
    _symbol.Set(nullptr);
    _showsLetter.Set(false);
    _isOnline.Set(false);
}

void PlayerAvatar::LoadPicture() {
    auto portrait = Model()->GetEquipped(CommodityKeys::CategoryKeys::VanityPortraitsCategory);
    if (portrait && portrait->CommodityKey == CommodityKeys::DEFAULT_AVATAR) portrait = nullptr;
    Text source;
    // Only identifies the picture, to notice changes: it holds a portrait's key, or else the
    // address from the profile.
    if (!options.disablePortrait) source = portrait ? portrait->CommodityKey : Model()->PictureUrl;
    // Stores the new source and compares the old one with it, so updates that only change the
    // level, for example, don't restart the load.
    const bool isUnchanged = std::exchange(_pictureSource, source) == source;
    if (isUnchanged) return;
    _pictureLoad = {};
    if (source.Empty()) return _picture.Set(nullptr);

    auto onLoaded = [this](const Ref<Texture>& picture) {
        if (!picture) {
            _pictureSource = nullptr;  // so that the next update of the model tries again
        } else {
            _picture.Set(picture);
        }
        ShowSymbolOrLetter();
    };
    Service<IAssetService> assets;
    CompressedImageDto image;
    image.OriginalUrl = source;
    if (portrait) {
        _pictureLoad = assets->LoadAsset<Texture>(*portrait->Asset, onLoaded, AssetContextName());
    } else {
        _pictureLoad = assets->LoadTextureFromUrl(image, onLoaded, AssetContextName());
    }
}

void PlayerAvatar::LoadFrameAndTile() {
    Service<IVanityService> vanity;
    // On smaller avatars, the player's tile would be too small to be recognised.
    constexpr float MinWidthWithTile = 110;
    // Uses the width at the time of the call: 109 hides the tile, 110 shows it. A later change of
    // size has no effect until the next call.
    const bool hidesTile = options.disableTile || Rect()->Size().x < MinWidthWithTile;
    auto equippedTile = hidesTile ? nullptr : Model()->GetEquipped("Tiles");
    const bool hasOwnTile = equippedTile && equippedTile->CommodityKey != CommodityKeys::DEFAULT_TILE;
    // Must be set before the load starts, because the callback compares its own copy with this
    // key.
    _tileKey = hasOwnTile ? equippedTile->CommodityKey : nullptr;
    if (auto tile = hasOwnTile ? vanity->GetTileModelOrDefault(_tileKey) : nullptr) {
        // This load leaves no connection that OnModelUnBind could drop, unlike the picture and the
        // frame. Hence the weak reference and the comparison of keys.
        tile->LoadSmallTile(AssetContextName(), [self = Weak(this), key = _tileKey](auto sprite) {
            // Meanwhile, the player may have equipped another tile, or the avatar may show another player.
            if (self && self->_tileKey == key) self->_tile.Set(sprite);
        });
    } else {
        _tile.Set(nullptr);
    }
    auto frame = options.disableFrame ? nullptr : Model()->GetEquipped("AvatarFrames");
    auto frameModel = frame ? vanity->GetFrameModel(frame->CommodityKey) : nullptr;
    // The path can depend on the league tier, so a new tier can load another frame although the
    // player equipped nothing new.
    const Text framePath = frameModel ? frameModel->GetAssetBundlePath(Model()->LeagueTierId) : nullptr;
    const bool isUnchanged = std::exchange(_framePath, framePath) == framePath;
    if (isUnchanged) return;
    _frame.Set(nullptr);
    _frameLoad = {};
    if (framePath.Empty()) return;
    _frameLoad = Service<IAssetService>()->LoadAsset<Sprite>(
        {"Frame", framePath}, [this](auto& sprite) { _frame.Set(sprite); }, AssetContextName());
}

void PlayerAvatar::ShowSymbolOrLetter() {
    const bool hasPicture = bool(_picture.Value());
    Ref<Sprite> symbol;
    // A search shows its symbol even over a loaded picture, while a bot's symbol only stands in
    // for a missing one.
    if (Model()->IsSearchingPlayer()) {
        symbol = _searchingPicture;
    } else if (Model()->IsVisibleBot && !hasPicture) {
        symbol = _botPicture;
    }
    _symbol.Set(std::move(symbol));
    // Has to read the observable, since the local symbol was moved into it. If the chosen symbol
    // isn't set in the asset, the letter shows instead.
    _showsLetter.Set(!hasPicture && !_symbol.Value());
}

// ---- The loader ----

void PlayerAvatarLoader::Describe(PartFields& f) {
    PART_FIELDS(f, PlayerAvatarLoader, _user, _isPlayerDisabled, _isLeagueEnded, _invertDisabledPlayerValue,
        _onShowProfile, _disableFrame, _disableTile, _disablePortrait, _disableOnlinePip, _useProfileName);
}

void PlayerAvatarLoader::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _isRealPlayer, _showProfile);
}

void PlayerAvatarLoader::OnStarted() {
    constexpr double IgnoreTapsSeconds = 0.5;
    // If the loader starts at 10.0 seconds, ShowProfile ignores taps until 10.5.
    _ignoreTapsUntil = Time::Now() + IgnoreTapsSeconds;
    // Set before the bindings below, because OnModelUpdate reads the options as soon as a model is
    // bound. The values are matched by position, so their order counts.
    node->Get<PlayerAvatar>()->options = {
        _disableFrame, _disableTile, _disablePortrait, _disableOnlinePip, _useProfileName};
    // The screen can supply either an id or a whole model. The id 0 stands for no player and binds
    // null.
    _user.Bind<int>([this](int userId) {
        BindModel(userId == 0 ? nullptr : Service<ILexaroPlayerService>()->GetPlayer(userId));
    });
    _user.BindModel([this](const Ref<Object>& model) { BindModel(model.As<LexaroPlayerModel>()); });
    _isPlayerDisabled.Bind<bool>([this](bool value) {
        // The comparison flips the value when inversion is on: true with inversion gives false,
        // and false gives true.
        node->Get<PlayerAvatar>()->SetPlayerDisabled(value != _invertDisabledPlayerValue);
    });
}

void PlayerAvatarLoader::BindModel(const Ref<LexaroPlayerModel>& player) {
    _isRealPlayer.Set(player && player->IsRealPlayer());
    node->Get<PlayerAvatar>()->Bind(player);
}

void PlayerAvatarLoader::ShowProfile() {
    auto player = node->Get<PlayerAvatar>()->Model();
    // The null check must come before UserId is read, as a loader may have no player bound.
    if (Time::Now() < _ignoreTapsUntil || !player || player->UserId <= 0 || _isLeagueEnded.GetValue<bool>()) {
        return;
    }
    _onShowProfile.InvokeAction();
    Service<ILexaroPlayerService>()->ShowPlayerProfile(player->UserId, node);
}

// ---- The player's card ----

void PlayerCardModuleVM::Describe(PartFields& f) {
    PART_FIELDS(f, PlayerCardModuleVM, _playerModelToObserve);
}

void PlayerCardModuleVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _displayName, _level, _joinedOn, _hasJoinedOn, _isBot, _socialState, _showProfile);
    ViewModel::Fields(binder);
}

void PlayerCardModuleVM::OnStarted() {
    // The card gets a finished model here and can't look up a player by id, as the loader does.
    _playerModelToObserve.BindModel(
        [this](const Ref<Object>& player) { Bind(player.As<LexaroPlayerModel>()); });
}

void PlayerCardModuleVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    const LexaroPlayerModel& player = *Model();
    _displayName.Set(player.DisplayName());
    _level.Set(Concat(std::max(player.Level, 1)));
    _isBot.Set(player.IsVisibleBot);
    _hasJoinedOn.Set(player.AccountCreated.has_value());
    Text joinedOn = "";
    if (player.AccountCreated) {
        // The localized text is only the date pattern. A pattern such as "yyyy" becomes
        // "{0:yyyy}", which Format then fills with the local time.
        const auto format = Concat("{0:", "SCORE_DATE_TIME"_text.Localize(), "}");
        joinedOn = Format(format, player.AccountCreated->ToLocalTime());
    }
    _joinedOn.Set(std::move(joinedOn));
    _socialState.Set(player.SocialState());
}

void PlayerCardModuleVM::ShowProfile() {
    // Also covers a card without a player. Unlike the loader, it accepts taps from the start.
    if (Model() && Model()->IsRealPlayer()) {
        Service<ILexaroPlayerService>()->ShowPlayerProfile(Model()->UserId, node);
    }
}

}
