// The views of a tournament's screen apart from the round itself: the avatars of the players, the
// announcements, and the best players of a round.
#include "engine/app.h"
#include "engine/canvas.h"
#include "engine/display.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/random.h"
#include "engine/template.h"
#include "framework/binders/screen_follower.h"
#include "match/core/api/dictionary_sources.h"
#include "metagame/api/player_service.h"
#include "modes/shared/motion.h"
#include "modes/showdown/popups.h"
#include "modes/showdown/register.h"
#include "modes/showdown/tournament.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/network/api/network_health_service.h"

namespace Lexaro {

namespace {

using enum EquationEnum;
using enum GameplayStates;
using Status = ShowdownAvatarModel::Status;

// ---- The field ----

// A balloon that appears above an avatar for a moment. It shows an emote, or the face of a new player.
class PlayerAvatarProfileBalloon final : public ObservableBehaviour {
public:
    // An inactive node is the only sign that a balloon is free, so whatever ends a balloon must
    // deactivate its node.
    bool IsReadyForDisplay() const { return !node->ActiveSelf(); }
    // Expects a free balloon. An invalid emote means that the player's face is wanted instead.
    void OpenBubble(Vec2 position, Ref<LexaroPlayerModel> player, const AssetConfig& emote) {
        node->SetActive(true);
        // As the last sibling, the newest balloon is drawn over those that are still open.
        node->SetSiblingIndex(std::numeric_limits<int>::max());
        // This flag chooses between the two pictures. The one not in use keeps its old value.
        _hasEmote.Set(emote.IsValid());
        if (emote.IsValid()) {
            _emotePic.Set(Make<AssetConfig>(emote));
        } else {
            _player.Set(std::move(player));
        }
        Rect()->anchoredPosition = position;
        // A face gets 1 second in all: 0.25 to grow, 0.6 at full size and 0.15 to shrink.
        Start(AnimateBalloon(emote.IsValid() ? ShowdownEmoteController::SECONDS_SHOWN : 1));
    }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _player, _emotePic, _hasEmote); }
    void OnEnabled() override { SetScale(*node, 0); }
    // When the balloon closes by itself, its own node is already inactive here. If the node still
    // counts as active, a parent was hidden, and the animation can't be relied on to finish.
    void OnDisabled() override { _isCutShort = node->ActiveSelf(); }
    // Closes a balloon that was cut short, once the screen is back. Without this it would stay
    // active at scale 0 and never be free again.
    void OnTick() override {
        if (std::exchange(_isCutShort, false)) node->SetActive(false);
    }
    Routine AnimateBalloon(float seconds) {
        static constexpr float GrowSeconds = 0.25f, ShrinkSeconds = 0.15f;
        co_await Animate(GrowSeconds, BackEaseOut, [this](float t) { SetScale(*node, t); });
        // The total must be more than 0.4 seconds, or nothing is left for the pause.
        co_await Seconds(seconds - GrowSeconds - ShrinkSeconds);
        co_await Animate(ShrinkSeconds, QuadEaseIn, [this](float t) { SetScale(*node, 1 - t); });
        node->SetActive(false);
    }

    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<Ref<AssetConfig>> _emotePic;
    Observable<bool> _hasEmote;
    bool _isCutShort = false;  // the screen was hidden while the balloon was open
};

// The avatar in one slot. Its pose depends on its status, and on how long it has had this status.
class ShowdownAvatarVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, ShowdownAvatarVM, _figure, _body, _face, _faces, _colors);
    }

    // Returns true if the player is new in this slot.
    bool UpdateAvatar(const ShowdownAvatarModel& avatar) {
        // An empty slot is not news, and it leaves the last player in _player. If the same player
        // comes back to the slot, no arrival is reported.
        const bool isNew = avatar.Player && avatar.Player != _player.Value();
        if (isNew) {
            _player.Set(avatar.Player);
            _name.Set(avatar.Player->DisplayNameOrYou());
            _arrivalTime = Time::Now();
        }
        // A new player needs this even when the status is the same as before, because the colour
        // depends on the player.
        if (isNew || avatar.CurrentStatus != _status) ChangeStatus(avatar.CurrentStatus);
        if (_status != Status::EMPTY) UpdatePose(float(Time::Now() - _statusTime));
        return isNew;
    }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _player, _name); }

    // Sets what stays fixed during a status: visibility, face and colour. UpdatePose does the
    // movement. Any status but EMPTY needs _player to be set, so UpdateAvatar stores the player
    // first.
    void ChangeStatus(Status status) {
        _status = status;
        _statusTime = Time::Now();
        _figure->SetActive(status != Status::EMPTY);
        if (status == Status::EMPTY) return;
        // The colour follows from the user id, so a player keeps it in any slot. With 8 colours,
        // user 21 gets number 21 % 8 = 5. The list of colours must not be empty.
        const Color own = _player.Value()->IsSelf()
            ? ThemeColor("gold")
            : _colors[size_t(_player.Value()->UserId) % _colors.size()];
        // The order of the faces must match the order of the enum. A missing face makes at()
        // throw.
        _face->sprite = _faces.at(size_t(status) - size_t(Status::DEFAULT));
        if (status == Status::ELIMINATED || status == Status::EXITING) {
            _body->color = ThemeColor("stone");
        } else if (status == Status::THINKING) {
            // Goes 60% of the way to the dark green, so that the player's own colour can still be
            // made out.
            _body->color = Lerp(own, ThemeColor("pineDeep"), 0.6f);
        } else {
            _body->color = own;
        }
    }

    // Works out the whole pose anew from the clocks, so a skipped frame does no harm. The
    // parameter is the time in the current status; idle movements use the running clock instead,
    // so they don't restart with it.
    void UpdatePose(float time) {
        // At 4 radians a second, one bob takes about 1.6 seconds. The sway while thinking uses
        // half the beat and takes twice as long.
        const float beat = float(Time::Now()) * 4 + _phase;
        // The phase lies between 0 and 6, so about half of the avatars lean each way, and each
        // keeps its side.
        const float side = _phase > 3 ? 1 : -1;
        // The avatar pops up within 0.3 seconds of its arrival. This is measured from the arrival
        // and not from the status, so that a change of status doesn't repeat it.
        float size =
            TweenEquation::Evaluate(BackEaseOut, std::min(1.f, float(Time::Now() - _arrivalTime) / 0.3f));
        float lift = 0, tilt = 0;
        if (_status == Status::DEFAULT) {
            lift = 2 * std::sin(beat);
        } else if (_status == Status::THINKING) {
            tilt = 7 * std::sin(beat / 2);
            size *= 0.88f;
        } else if (_status == Status::WINNER) {
            // Runs from 1 down to 0 in half a second. The sine is 0 at both ends, so the size
            // swells from 1 to 1.7 at 0.25 seconds and returns without a jump.
            const float cheer = std::max(0.f, 1 - time / 0.5f);
            size *= 1 + 0.7f * std::sin(cheer * std::numbers::pi_v<float>);
            lift = 8 * std::abs(std::sin(beat));
        } else if (_status == Status::ELIMINATED) {
            // A swing that dies away and leaves a lean of 12 degrees. After one second, exp(-5)
            // has reduced the 25 degrees to less than 0.2.
            tilt = 12 * side + 25 * std::exp(-5 * time) * std::sin(30 * time);
        } else {
            // EXITING: the avatar hops up, then drops and spins away in 0.55 seconds. The lift
            // peaks at about 12 when fall is 0.21, crosses 0 at 0.42 and ends at -168. The size
            // has reached 0 by then, so nothing is seen although the node is still active.
            const float fall = std::min(1.f, time / 0.55f);
            size *= 1 - fall * fall;
            lift = 120 * fall * (1 - 2.4f * fall);
            // Starts at the 12 degrees where an eliminated avatar comes to rest, so that one
            // status passes smoothly into the other.
            tilt = side * (12 + 200 * fall);
        }
        SetScale(*_figure, size);
        _figure->Rect()->anchoredPosition = Vec2{0, lift};
        _figure->Place().rotation = Vec3(0, 0, tilt);
    }

    Weak<Node> _figure;
    Weak<Image> _body, _face;
    std::vector<Ref<Sprite>> _faces;  // one for each status, beginning with DEFAULT
    std::vector<Color> _colors;
    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<Text> _name;
    Status _status = Status::EMPTY;
    double _arrivalTime = 0;  // when the player appeared
    double _statusTime = 0;  // when the status changed
    const float _phase = Random::Range(0.f, 6.f);  // lets each avatar move in its own time
};

// Keeps one view for each avatar model, in the same order, lays them out in a square, and shares a
// few balloons among them.
class ShowdownAvatarMatrixVM final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(
            f, ShowdownAvatarMatrixVM, _avatarTemplate, _profileTemplate, _slots, _ownMark, _avatarBalloons);
    }

    // Meant to be called on every tick, since it also moves the avatars. Views are rebuilt or
    // rearranged only when the number of models or columns has changed.
    void UpdateAvatars(ShowdownAvatarMatrixController& matrix, bool greetsNewcomers) {
        if (_avatarVMs.size() != matrix.AvatarModels.size()) CreateAvatars(matrix);
        const size_t columns = Columns(matrix);
        if (columns != _columns) {
            _columns = columns;
            ArrangeAvatars();
        }
        for (size_t i = 0; i < _avatarVMs.size(); ++i) {
            auto& avatar = matrix.AvatarModels[i];
            const bool isNew = _avatarVMs[i]->UpdateAvatar(avatar);
            // At most one newcomer is greeted every 0.3 seconds. The others are not greeted later,
            // because isNew is true only once: if five arrive in one tick, there is one balloon
            // and one sound.
            const bool greets = isNew && greetsNewcomers && Time::Now() >= _nextGreeting;
            if (greets) {
                _nextGreeting = Time::Now() + 0.3;
                PlayNamedSound("tile_new");
            }
            // A greeting for a player who has an emote waiting shows the emote, since OpenBubble
            // prefers it to the face.
            if (greets || avatar.Emote.IsValid()) OpenBalloon(*_avatarVMs[i], avatar);
        }
    }
    void HideBalloons() {
        for (auto& balloon : _avatarBalloons) balloon->node->SetActive(false);
    }

private:
    void CreateAvatars(const ShowdownAvatarMatrixController& matrix) {
        // The list is emptied before the nodes are destroyed, so it never holds a pointer to a
        // destroyed view.
        for (auto* old : std::exchange(_avatarVMs, {})) old->node->Destroy();
        for (size_t i = 0; i < matrix.AvatarModels.size(); ++i) {
            Node& view =
                (matrix.IsInProfileView() ? _profileTemplate : _avatarTemplate)->Instantiate(_slots.Get());
            _avatarVMs.push_back(view.Get<ShowdownAvatarVM>());
        }
        // No layout has 0 columns, so UpdateAvatars is made to arrange the new views right after
        // this.
        _columns = 0;
        // An open balloon would otherwise hang over an avatar that no longer exists.
        HideBalloons();
        _ownMark->SetActive(!matrix.IsInProfileView());
    }

    // In the profile view, the last four players fill the whole square.
    static size_t Columns(const ShowdownAvatarMatrixController& matrix) {
        // All but the last four. With 16 models, the first 12 must have no player before the
        // layout changes to 2 by 2. With four or fewer models the range is empty, and the
        // condition holds.
        auto others = matrix.AvatarModels | std::views::reverse | std::views::drop(4);
        const bool areOthersGone =
            std::ranges::none_of(others, [](auto& avatar) { return bool(avatar.Player); });
        return matrix.IsInProfileView() && areOthersGone ? 2 : matrix.Columns();
    }
    void ArrangeAvatars() {
        // The width of one cell. A field 400 wide with 4 columns has cells of 100 and a middle of
        // 1.5, so the columns lie at -150, -50, 50 and 150.
        const float pitch = Rect()->Size().x / float(_columns);
        const float middle = float(_columns - 1) / 2;
        // Avatars at the front of the list that have no cell: with 16 avatars and 2 columns, the
        // first 12. The subtraction is unsigned, so there must be at least as many avatars as
        // cells.
        const size_t unused = _avatarVMs.size() - _columns * _columns;
        for (size_t i = 0; auto* avatar : _avatarVMs | std::views::drop(unused)) {
            avatar->Rect()->anchoredPosition =
                Vec2{float(i % _columns) - middle, middle - float(i / _columns)} * pitch;
            // The templates have a fixed size, so each avatar is scaled until its width fills the
            // cell.
            SetScale(*avatar->node, pitch / avatar->Rect()->Size().x);
            ++i;
        }
    }

    // The first balloon is reserved for the player's own emotes, so that they are always shown.
    void OpenBalloon(const ShowdownAvatarVM& view, ShowdownAvatarModel& avatar) {
        // Taking the emote out of the model makes sure that it opens one balloon only. If no
        // balloon is free, it is dropped, not kept for later.
        const AssetConfig emote = std::exchange(avatar.Emote, {});
        // The player's own search begins at the reserved balloon but can go on to the others.
        // Everybody else's begins at the second.
        auto balloons = std::span(_avatarBalloons).subspan(avatar.Player->IsSelf() ? 0 : 1);
        auto freeBalloon =
            std::ranges::find_if(balloons, [](auto& balloon) { return balloon->IsReadyForDisplay(); });
        if (freeBalloon == balloons.end()) return;
        static constexpr float RoomAboveField = 36;
        // Stops a balloon over the top row from rising more than 36 units above the field. Lower
        // rows don't reach this limit unless the balloon is tall.
        const float highest = Rect()->Size().y / 2 + RoomAboveField - (*freeBalloon)->Rect()->Size().y;
        Vec2 position = *view.Rect()->anchoredPosition;
        // A third of the avatar's height as it appears on screen, so the scale from ArrangeAvatars
        // has to be included.
        position.y = std::min(position.y + view.Rect()->Size().y * view.Place()->scale->y / 3, highest);
        (*freeBalloon)->OpenBubble(position, avatar.Player, emote);
    }

    Ref<Template> _avatarTemplate, _profileTemplate;
    Weak<Node> _slots, _ownMark;
    std::vector<Weak<PlayerAvatarProfileBalloon>> _avatarBalloons;
    // Plain pointers that don't own the views. They must leave the list whenever the nodes are
    // destroyed, as in CreateAvatars.
    std::vector<ShowdownAvatarVM*> _avatarVMs;
    size_t _columns = 0;
    double _nextGreeting = 0;
};

class ShowdownEmoteVM final : public ViewModel<ShowdownEmoteModel, ShowdownEmoteController> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _emoticonImage, _sendEmoticon);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        _emoticonImage.Set(Make<AssetConfig>(Model()->AssetConfig));
    }

    Observable<Ref<AssetConfig>> _emoticonImage;
    // The model is read at the moment of the click, so the button sends the right emote even after
    // the view is bound to another one.
    Observable<Action<>> _sendEmoticon{[this] { Controller()->SubmitEmote(Model()->CurrentEmote); }};
};

// ---- The best of a round ----

class ShowdownTopPlayersRowVM final : public ViewModel<ShowdownTopPlayersRowModel> {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, ShowdownTopPlayersRowVM, _content); }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(
            binder, _name, _place, _score, _isSelf, _isFavorite, _playerModel, _favoritePlayerToggle);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        auto& player = Model()->PlayerModel;
        _name.Set(player->DisplayNameOrYou());
        _place.Set(Model()->Index);
        _score.Set(Format("{0:N0}", Model()->Score));
        _isSelf.Set(player->IsSelf());
        // Stands until the service answers, so that a view used again doesn't show the mark of its
        // previous player.
        _isFavorite.Set(false);
        _playerModel.Set(player);
        // The rows appear one after the other. The best player comes last.
        _shownAt =
            Time::Now() + 0.15 * double(ShowdownTopPlayersModel::MAX_NUM_ROWS - size_t(Model()->Index));
        // Applies the first pose at once. Otherwise the row could be seen at full size for a
        // moment before its turn. The row whose index is MAX_NUM_ROWS starts now, and each smaller
        // index waits 0.15 seconds longer.
        OnTick();
        if (player->IsSelf()) return;
        Service<ILexaroPlayerService>()->GetPlayer(
            player->UserId, [self = Weak(this), row = Model()](auto known) {
                // The answer may come late. By then the row may be gone, or bound to another
                // player, and the player may be unknown.
                if (self && known && self->Model() == row) self->_isFavorite.Set(known->IsFavorite());
            });
    }
    void OnTick() override {
        // Stays at 0 until the row's turn, then reaches 1 in 0.3 seconds. The opacity is full
        // after half of that, so the overshoot of the scale is clearly visible.
        const float t = std::clamp(float(Time::Now() - _shownAt) / 0.3f, 0.f, 1.f);
        SetOpacity(*_content, 2 * t);
        SetScale(*_content, Lerp(0.8f, 1, TweenEquation::Evaluate(BackEaseOut, t)));
    }
    void ToggleFavorite() {
        Service<ILexaroPlayerService> players;
        // The view changes first, without waiting for the service, which is then given the new
        // value.
        _isFavorite.Set(!_isFavorite);
        players->FavoritePlayer(players->GetPlayer(Model()->PlayerModel->UserId), _isFavorite);
    }

    Weak<Node> _content;
    Observable<Text> _name, _score;
    Observable<int> _place;
    Observable<bool> _isSelf, _isFavorite;
    Observable<Ref<LexaroPlayerModel>> _playerModel;
    Observable<Action<>> _favoritePlayerToggle{{this, &ShowdownTopPlayersRowVM::ToggleFavorite}};
    double _shownAt = 0;
};

class ShowdownTopPlayersVM final : public ViewModel<ShowdownTopPlayersModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _rows);
        ViewModel::Fields(binder);
    }
    // The rows are filled once for each loading. Later updates leave them alone, so that their
    // entrance doesn't start again; they are cleared when the model is no longer loaded, which
    // makes room for the next round.
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        if (!Model()->IsLoaded) {
            _rows.Clear();
        } else if (_rows.Count() == 0) {
            _rows.AddRange(Model()->Rows);
        }
    }

    ObservableList<Ref<ShowdownTopPlayersRowModel>> _rows{/*disableSorting=*/true, /*disableEquals=*/true};
};

// ---- The whole screen ----

// A part of the screen that can be shown and hidden. It grows when it appears, and fades out.
struct Appearing {
    Weak<Node> node;
    Spring shown{};

    static void Describe(PartFields& f) { PART_FIELDS(f, Appearing, node); }
    // Moves the spring one step, so it has to be called on every tick, also while the part is
    // hidden. The node needs a CanvasGroup.
    void SetShown(bool isWanted, float fromSize = 0.9f) {
        // Lighter damping lets a part swing in with some life, and heavier damping keeps it from
        // bouncing while it fades out.
        const float damping = isWanted ? 30 : 50;
        const float t = shown.StepTowards(isWanted, /*stiffness=*/500, damping);
        // The node outlives the wish to show it until the fade is all but done.
        node->SetActive(isWanted || t > 0.02f);
        SetOpacity(*node, t);
        SetScale(*node, Lerp(fromSize, 1, t));
        // Follows the wish and not the fade, so a part that is disappearing can't be clicked any
        // more.
        node->Get<CanvasGroup>()->blocksRaycasts = isWanted;
    }
    void HideAtOnce() {
        // With the spring back at 0, the call below finds nothing left to fade and deactivates the
        // node at once.
        shown = {};
        SetShown(false);
    }
};

// Follows the model's state by comparing it with _state on each tick. EnterState does what happens
// once per state, ShowTexts sets the words, and OnTick moves the parts towards being shown or
// hidden.
class ShowdownTournamentLobbyVM final
    : public ViewModel<ShowdownTournamentLobbyModel, ShowdownTournamentLobbyController> {
public:
    static void Describe(PartFields& f) {
        using VM = ShowdownTournamentLobbyVM;
        PART_FIELDS(f, VM, _matrixVM, _gameplayVM, _topPlayersVM, _banner, _goal, _play, _board, _emoteMenu,
            _gold, _quitPrompt, _titleNode, _countNode, _playersNode, _confetti, _fieldInRound);
    }

    // Closes an open prompt in any state, but opens it only while the player is still in the
    // tournament. Both the quit button and the popup's Cancel come here.
    void ToggleQuitPrompt() {
        _isQuitMatchPromptOpen = !_isQuitMatchPromptOpen && !IsOver(Model()->CurrentState);
    }

private:
    // Whether the player has been eliminated, or has played the last round.
    static bool IsOver(GameplayStates state) { return state == REWARDS || state == OWN_ELIMINATION; }

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _title, _subtitle, _currentRound, _goalText, _goalScore, _count, _isLastRound,
            _numPlayers, _numQualified, _playerGems, _language, _isOffline, _logo, _isGathering,
            _awaitsNextRound, _emoteList, _dictionaryInfos, _showsDictionaries, _onQuitGame,
            _onQuitMatchButtonClicked, _onDictionaryInfo);
        ViewModel::Fields(binder);
    }

    void OnModelBind() override {
        ViewModel::OnModelBind();
        _gameplayVM->Bind(PairOf(Model()->GameplayModel, Controller()->GameplayController.Get()));
        _topPlayersVM->Bind(Model()->TopPlayersModel);
        _language.Set(Model()->SelectedLanguage);
        if (Model()->LobbyLogo.IsValid()) _logo.Set(Make<AssetConfig>(Model()->LobbyLogo));
        _dictionaryInfos.AddRange(GetDictionarySourcesByLocale(Model()->SelectedLanguage));
        _pulseConnection = Controller()->EliminationsMarked.Connect([this] {
            PlayNamedSound("showdown_out");
            // The sound is heard even while a popup covers the screen, but the shaking needs an
            // active view.
            if (IsActiveAndEnabled()) Start(Shake(_matrixVM->node));
        });
        // Sets the texts and the parts straight away instead of leaving the template's contents
        // until the next tick.
        OnTick();
    }

    // A popup has covered this screen. Emotes that have arrived meanwhile would now appear all at once, "GO!"
    // would stay, because it has stopped fading, and the letters of a round that is over would flash up.
    void OnEnabled() override {
        _count.Set(Text(""));
        // The view can be enabled before it has been bound.
        if (!Model()) return;
        for (auto& avatar : Controller()->AvatarMatrix.AvatarModels) avatar.Emote = {};
        if (Model()->GameplayModel->GameStatus != GameStatus::Playing) _play.HideAtOnce();
    }

    // The offer to stay and the end of the final cover this screen before its next tick.
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        // Before the first tick _state is empty, which also counts as not playing.
        if (_state != PLAYING) return;
        auto& round = *Model()->GameplayModel;
        const bool isFinalOver = Model()->CurrentState == TOP_PLAYERS && round.IsJackpotRound();
        // This also stores the state, so the next tick doesn't enter it again and repeat the
        // sound.
        if (isFinalOver) EnterState(TOP_PLAYERS);
        if (isFinalOver || (round.GameStatus == GameStatus::Lost && Model()->CanBuyBack())) {
            _isQuitMatchPromptOpen = false;
            // An ordinary fade needs ticks, and a covered screen gets none. The prompt would still
            // be there when the cover is gone.
            _quitPrompt.HideAtOnce();
        }
    }

    void OnTick() override {
        if (!Model()) return;
        const GameplayStates state = Model()->CurrentState;
        auto& matrix = Controller()->AvatarMatrix;
        // Has to come before ShowTexts, which reads _state and _hasQualified.
        if (_state != state) EnterState(state);
        _isOffline.Set(!NetworkHealthHelper::IsInternetReachable());
        ShowTexts();
        _matrixVM->UpdateAvatars(matrix, state == PREPARATION);
        // Retried on each tick until there are emotes to show, and then left alone.
        if (_emoteList.Count() == 0) {
            for (auto& emote : Controller()->EmoteController->Emotes) {
                _emoteList.Add(PairOf(emote, Controller()->EmoteController.Get()));
            }
        }

        const bool hasBoard = state == TOP_PLAYERS && Model()->TopPlayersModel->IsLoaded;
        // In a narrow window, the avatars make room for the round.
        const bool isNarrow = !IsWide(*_display.Get());
        const bool makesRoom = isNarrow && (state == GOAL_PRESENTATION || state == PLAYING);
        // Glides between 0, the avatars' normal place, and 1, their place during a round. In a
        // wide window it stays at 0.
        const float shrinkage = _fieldShrinkage.StepTowards(makesRoom, /*stiffness=*/160, /*damping=*/24);
        // With a z of 0.5, the field is at 75% when the shrinkage is 0.5. The parent is scaled and
        // moved because Shake works on the matrix node itself.
        SetScale(*_matrixVM->node->Parent(), Lerp(1, _fieldInRound.z, shrinkage));
        _matrixVM->node->Parent()->Rect()->anchoredPosition = _fieldInRound.Flat() * shrinkage;
        const bool hasRoomForBanner = shrinkage < 0.3f;  // the avatars have nearly returned to their place
        _banner.SetShown(
            hasRoomForBanner && state != GOAL_PRESENTATION && state != PLAYING && state != REWARDS);
        _goal.SetShown(state == GOAL_PRESENTATION, 0.6f);
        _play.SetShown(state == PLAYING, 1);
        _board.SetShown(hasBoard, 0.7f);
        _emoteMenu.SetShown(_emoteList.Count() > 0 && (state == SPECTATOR || state == WAITING_NEXT_ROUND));
        // ShowTexts has set _isLastRound earlier in this tick.
        _gold.SetShown(_isLastRound, 1);
        _quitPrompt.SetShown(_isQuitMatchPromptOpen, 1);
    }

    // Runs once when a state begins. The previous state must still be in _state while isLate is
    // worked out, so the new one is stored after that.
    void EnterState(GameplayStates state) {
        // The player has reached the target, but too late to watch the others.
        const bool isLate =
            state == TOP_PLAYERS && _state == PLAYING && !Model()->GameplayModel->IsJackpotRound();
        // Going from SPECTATOR to TOP_PLAYERS makes this false again: the confetti stops, and the
        // end of the round is announced instead.
        _hasQualified = state == SPECTATOR || isLate;
        _state = state;
        _showsDictionaries.Set(false);
        if (state == GOAL_PRESENTATION || IsOver(state)) _isQuitMatchPromptOpen = false;
        _confetti->SetActive(_hasQualified);
        _isGathering.Set(state == PREPARATION);
        _awaitsNextRound.Set(
            (state == TOP_PLAYERS || state == PLAYER_ELIMINATION || state == WAITING_NEXT_ROUND) &&
            !Model()->GameplayModel->IsJackpotRound());
        Start(Bump(_titleNode));
        if (state == GOAL_PRESENTATION) {
            _matrixVM->HideBalloons();
            // The fading "GO!" of the previous round has left this node transparent, and the
            // countdown would be invisible.
            SetOpacity(*_countNode, 1);
            PlayNamedSound(Model()->GameplayModel->IsJackpotRound() ? "levelup" : "showdown_goal");
        }
        if (state == PLAYING) {
            // "GO!" takes the place of the countdown in the same label and fades in 0.7 seconds.
            _count.Set(ShowdownText("MINIGAME_GO"));
            Start(Animate(0.7f, QuadEaseIn, [this](float t) { SetOpacity(*_countNode, 1 - t); }));
            PlayNamedSound("showdown_go");
        }
        // A late qualification is also TOP_PLAYERS, so it is checked first and gets the winning
        // sound instead of the gong.
        if (_hasQualified) {
            PlayNamedSound("match_won");
        } else if (state == TOP_PLAYERS) {
            PlayNamedSound("showdown_gong");
        }
        if (state == OWN_ELIMINATION) PlayNamedSound("showdown_out");
    }

    void ShowTexts() {
        auto& round = *Model()->GameplayModel;
        auto& matrix = Controller()->AvatarMatrix;
        // Without a timer this is 0, which ShowGoal takes as no countdown.
        const int seconds = Model()->CurrentStateTimer ? SecondsUntil(*Model()->CurrentStateTimer) : 0;
        const int players = matrix.NumPlayers();
        // These two can change while the state, the seconds and the players stay the same, so they
        // are set before the early return.
        _numQualified.Set(matrix.CountAvatars(Status::WINNER));
        _playerGems.Set(Model()->PlayerGems);
        // The texts below are renewed only when one of these three changes, about once a second
        // during a countdown. The initial -1 makes sure that the first call gets through.
        const auto previousValues = std::exchange(_shownValues, {*_state, seconds, players});
        if (previousValues == _shownValues) return;

        if (players != _numPlayers) {
            _numPlayers.Set(players);
            Start(Bump(_playersNode, 0.1f));
        }
        _isLastRound.Set(round.IsJackpotRound());
        // Rounds count from 0, and a negative number means that none has begun. Round 0 of 5 is
        // shown as 1 of 5.
        if (round.CurrentRound < 0) {
            _currentRound.Set(ShowdownText("SHOWDOWN_TITLE"));
        } else if (round.IsJackpotRound()) {
            _currentRound.Set(ShowdownText("SHOWDOWN_FINAL"));
        } else {
            _currentRound.Set(ShowdownText("SHOWDOWN_ROUND_OF", round.CurrentRound + 1, round.TotalRounds));
        }
        const char* next = round.IsNextRoundJackpotRound() ? "SHOWDOWN_FINAL_IN" : "SHOWDOWN_NEXT_IN";
        // The number of players is passed to each title. The subtitle is left blank if there is no
        // timer to count down.
        auto announce = [&](const char* title, const char* subtitle) {
            _title.Set(ShowdownText(title, players));
            _subtitle.Set(
                subtitle && Model()->CurrentStateTimer ? ShowdownText(subtitle, seconds) : Text(""));
        };
        switch (*_state) {
            case PREPARATION: return announce("SHOWDOWN_GATHERING", "SHOWDOWN_STARTS_IN");
            case SPECTATOR: return announce("SHOWDOWN_QUALIFIED", "SHOWDOWN_ENDS_IN");
            case TOP_PLAYERS:
                return announce(_hasQualified ? "SHOWDOWN_QUALIFIED" : "SHOWDOWN_ROUND_OVER", nullptr);
            case PLAYER_ELIMINATION: return announce("SHOWDOWN_KNOCKOUT", next);
            case WAITING_NEXT_ROUND:
                return announce(players == 1 ? "SHOWDOWN_ONE_LEFT" : "SHOWDOWN_LEFT", next);
            case OWN_ELIMINATION: return announce("SHOWDOWN_TIME_UP", nullptr);
            case GOAL_PRESENTATION: return ShowGoal(seconds);
            // The banner is hidden in these states, so its texts can stay as they are.
            case PLAYING:
            case REWARDS: return;
        }
    }

    void ShowGoal(int seconds) {
        static constexpr int CountsFrom = 3;
        _goalScore.Set(Model()->Level->TargetScore);
        _goalText.Set(
            ShowdownText(_isLastRound ? "SHOWDOWN_GOAL_FINAL" : "SHOWDOWN_GOAL", Model()->Level->TimeLimit));
        // Blank for 5 and 4 seconds, then "3", "2", "1", and blank again at 0.
        const Text count = seconds > CountsFrom || seconds == 0 ? Text("") : Text(Concat(seconds));
        // Compared before _count is set, so each number ticks and bumps once.
        if (count != _count.Value() && !count.Empty()) {
            PlayNamedSound("showdown_tick");
            Start(Bump(_countNode, 0.5f));
        }
        _count.Set(count);
    }

    Weak<ShowdownAvatarMatrixVM> _matrixVM;
    Weak<ViewModel<>> _gameplayVM, _topPlayersVM;
    Appearing _banner, _goal, _play, _board, _emoteMenu, _gold, _quitPrompt;
    Weak<Node> _titleNode, _countNode, _playersNode, _confetti;
    Vec3 _fieldInRound;  // where the avatars are in a narrow window during a round; z is their scale

    Observable<Text> _title, _subtitle, _currentRound, _goalText, _count;
    Observable<int> _goalScore, _numPlayers, _numQualified, _playerGems;
    Observable<bool> _isLastRound, _isGathering, _awaitsNextRound;
    Observable<Ref<AssetConfig>> _logo;  // of the event
    Observable<GameLocale> _language;
    ObservableList<Ref<DictionaryInfoModel>> _dictionaryInfos;  // the word lists that contain all valid words
    Observable<bool> _showsDictionaries, _isOffline;
    Observable<Action<>> _onDictionaryInfo{[this] { _showsDictionaries.Set(!_showsDictionaries); }};
    ObservableList<Ref<IModelControllerPair>> _emoteList{/*disableSorting=*/true, /*disableEquals=*/true};
    Observable<Action<>> _onQuitGame{{this, &ShowdownTournamentLobbyVM::ToggleQuitPrompt}};
    Observable<Action<>> _onQuitMatchButtonClicked{
        [this] { Controller()->QuitMatch(DisconnectionType::QUITTING); }};

    // Empty until the first tick, so that the first state is entered too, whichever it is.
    std::optional<GameplayStates> _state;
    // The state, the seconds and the number of players for which the texts were last set.
    std::tuple<GameplayStates, int, int> _shownValues{PREPARATION, -1, -1};
    bool _hasQualified = false;  // the player has reached the target, and the screen is announcing it
    bool _isQuitMatchPromptOpen = false;
    Spring _fieldShrinkage;
    Service<IDisplayService> _display;
    Connection _pulseConnection;
};

}

void ShowdownGameplayPopup::ProcessConfig() {
    PopupContent::ProcessConfig();
    auto& controller = ConfigAs<Config>().TournamentLobbyController;
    controller->TournamentPopup = PopupSkeleton;
    // The pair gives the view both the model it shows and the controller it calls.
    node->Get<ShowdownTournamentLobbyVM>()->Bind(PairOf(controller->Model, controller.Get()));
    Screen::KeepAwake(true);
}

// Doesn't close the popup, but asks first, or takes the question back.
void ShowdownGameplayPopup::Cancel() {
    node->Get<ShowdownTournamentLobbyVM>()->ToggleQuitPrompt();
}

void ShowdownGameplayPopup::OnDestroyed() {
    Screen::KeepAwake(false);
    // The popup may be destroyed before it was given a config, and then there is no match to
    // leave.
    if (popupConfig) {
        auto& controller = ConfigAs<Config>().TournamentLobbyController;
        // Cleared before the match is left, so that the controller no longer finds a popup that is
        // being destroyed.
        controller->TournamentPopup = nullptr;
        // Runs however the popup came to its end, so it can follow a QuitMatch from the button.
        controller->QuitMatch(DisconnectionType::QUITTING);
    }
    PopupContent::OnDestroyed();
}

void RegisterShowdownStageViews() {
    // A component added above belongs in this list as well. Appearing is not listed, because it is
    // a plain struct inside the lobby's view.
    REGISTER_PARTS(ShowdownGameplayPopup, ShowdownTournamentLobbyVM, ShowdownAvatarMatrixVM, ShowdownAvatarVM,
        PlayerAvatarProfileBalloon, ShowdownEmoteVM, ShowdownTopPlayersVM, ShowdownTopPlayersRowVM);
}

}
