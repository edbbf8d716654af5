// Opens the popups of the albums. Also contains what these popups have in common.
#pragma once
#include "framework/mvvm/harbix_response.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/collections/card_packs.h"

namespace Lexaro {

struct CollectionsPopupConfig : PopupConfig {
    Ref<AlbumModel> Album;
    Ref<Object> Subject;  // what the popup is about, such as a book, a card, a pack or a tile
    Answer<bool> OnClosed;  // true if the player has accepted the popup
    Text Name;  // makes the id unique among popups with the same screen file

    using PopupConfig::PopupConfig;
    Text GetId() const override { return PopupConfig::GetId() + Name; }
};

// The base of the album popups. Popups that only show their album and subject, or only ask the player to
// agree, need no class of their own and use this one.
class CollectionsPopupContent : public PopupContent {
public:
    void ProcessConfig() override;
    void OnOutroAfterAcceptComplete() override { _wasAccepted = true; }
    void OnClose() override;

protected:
    void Fields(ObservableBinder& binder) override;
    template <class M>
    Ref<M> SubjectAs() const {
        return _subject.Value().As<M>();
    }
    // For the analytics, when the popup shows something else.
    void SetScreen(const Text& name, const Text& type, const Text& subcategory);

    Observable<Ref<AlbumModel>> _album;
    Observable<Ref<Object>> _subject;
    Routines _routines;  // continue while another popup covers this one

private:
    bool _wasAccepted = false;
};

// For parts that contain the views of cards, books or tiles. When the player clicks such a view, it calls
// NotifyClick, which finds the picker among the parts above the view.
class ICollectionsPicker {
public:
    virtual ~ICollectionsPicker() = default;
    virtual void OnItemClicked(const Ref<Object>& model) = 0;
    static void NotifyClick(const ViewModel<>& view);
};

// Runs animations that the player can skip.
struct SkippableAnimation {
    bool IsSkipped = false;  // the animations jump to their end

    Routine Pause(float seconds) {
        return Animate(seconds, [](float) {});
    }
    // Calls `pose` in every frame, with t running from 0 to 1.
    Routine Animate(float seconds, Function<void(float t)> pose);
    // Animates several objects. Each one starts `gap` seconds after the one before and takes `seconds`. Its t
    // is 1 in a single call, the last one.
    Routine AnimateOneByOne(size_t count, float gap, float seconds, Function<void(size_t i, float t)> pose);
};

// Easing curves from 0 to 1. The first one goes beyond 1 on the way.
inline float EaseWithOvershoot(float t) {
    return 1 + (t - 1) * (t - 1) * (2.7f * (t - 1) + 1.7f);
}
inline float EaseSmoothly(float t) {
    return t * t * (3 - 2 * t);
}

namespace CollectionsPopups {

Ref<PopupConfig> Lobby();
void OpenPast();
void OpenAlbum(const Ref<AlbumModel>& album, bool isFromCosmetic = false);
void OpenBook(const Ref<AlbumModel>& album, const Ref<BookModel>& book);
void OpenShare(const Ref<AlbumModel>& album);
void OpenScrap(const Ref<AlbumModel>& album);
void OpenWildcards(const Ref<AlbumModel>& album);
void OpenDetails(const Ref<AlbumModel>& album, const Ref<Object>& cardPackOrTile);
void OpenCreateCard(const Ref<AlbumModel>& album, const Ref<CardModel>& card, Answer<bool> created);

void OpenFirstPack();
void OpenCardPacks(const Ref<OpenCardPackController>& controller, Answer<HarbixResponse<>> closed);
void OpenDrawnCard(const Ref<AlbumModel>& album, const Ref<CardModel>& card);
void OpenOdds(const Ref<CardPackModel>& pack);

// Opens the popup in which the album's coins win tiles. If the album is null, the popup is for master coins.
void OpenGacha(const Ref<AlbumModel>& album, bool isFromThemedCoin = false);
void OpenSelectTile(const Ref<ThemeCoinRewardModel>& chosen, Answer<bool> tileKept);
void OpenKeepTileQuestion(const Ref<ThemeCoinRewardModel>& tile, Answer<bool> agreed);
void OpenRerollQuestion(const Ref<HarbixCostModel>& cost, Answer<bool> agreed);

void OpenHowToPlay();
void OpenHowToPlayThemedCoin();
void OpenHowToPlayMasterCoin();
void OpenServerError(Answer<bool> closed = nullptr);
void OpenDelayMessage(Answer<> closed);  // tells the player that the cards will come later

}

void PlayCollectionsSound(const char* name);

}
