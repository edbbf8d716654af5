// The popups of the albums, and what they have in common.
#pragma once
#include "framework/mvvm/harbix_response.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/collections/card_packs.h"

namespace Lexaro {

struct CollectionsPopupConfig : PopupConfig {
    Ref<AlbumModel> Album;
    Ref<Object> Subject;  // what it is about: a book, a card, a pack, a tile
    Answer<bool> Closed;  // whether it was accepted
    Text Name;            // tells those apart that share a screen

    using PopupConfig::PopupConfig;
    Text GetId() const override { return PopupConfig::GetId() + Name; }
};

// As it is, for popups that only show their album and subject, or ask for a yes.
class CollectionsPopupContent : public PopupContent {
public:
    void ProcessConfig() override;
    void OnOutroAfterAcceptComplete() override { _wasAccepted = true; }
    void OnClose() override;

protected:
    void Fields(ObservableBinder& binder) override;
    template <class M>
    Ref<M> Subject() const {
        return _subject.Value().As<M>();
    }
    void NameScreen(const Text& name);  // for the analytics: it shows something else now

    Observable<Ref<AlbumModel>> _album;
    Observable<Ref<Object>> _subject;
    Routines _routines;  // that go on while another popup covers this one

private:
    bool _wasAccepted = false;
};

// Found by the view of a card, a book or a tile among the components above it.
class ICollectionsPicker {
public:
    virtual ~ICollectionsPicker() = default;
    virtual void Pick(const Ref<Object>& model) = 0;
    static void Tell(const ViewModel<>& view);
};

// Time as an animation sees it: the player may hurry it.
struct Pace {
    bool IsHurried = false;

    Routine Pause(float seconds) {
        return Over(seconds, [](float) {});
    }
    Routine Over(float seconds, Function<void(float t)> pose);  // t runs up to 1
    // each comes to 1 just once
    Routine OneByOne(size_t count, float gap, float seconds, Function<void(size_t i, float t)> pose);
    static float Overshoot(float t) { return 1 + (t - 1) * (t - 1) * (2.7f * (t - 1) + 1.7f); }
    static float Smooth(float t) { return t * t * (3 - 2 * t); }
};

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

// without one, that of the master coins
void OpenGacha(const Ref<AlbumModel>& album, bool isFromThemedCoin = false);
void OpenSelectTile(const Ref<ThemeCoinRewardModel>& chosen, Answer<bool> kept);
void AskToKeep(const Ref<ThemeCoinRewardModel>& tile, Answer<bool> agreed);
void AskToReroll(const Ref<HarbixCostModel>& cost, Answer<bool> agreed);

void OpenHowToPlay();
void OpenHowToPlayThemedCoin();
void OpenHowToPlayMasterCoin();
void OpenServerError(Answer<bool> closed = nullptr);
void OpenDelayed(Answer<> closed);  // the packs open when the server answers

}

void PlayCollectionsSound(const char* name);

}
