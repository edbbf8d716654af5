// The row of dots below a view with several pages. It has a dot for each page, and actions that turn the
// pages.
#include "engine/parts.h"
#include "framework/binders/register.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/view_model.h"

namespace Harbix {

namespace {

struct PageItemModel : ModelBase {
    const int Index;
    bool Selected = false;
    Vec2 Position;  // the anchored position of its view
    Action<int> SelectHandler;

    PageItemModel(int index, Action<int> selectHandler)
        : Index(index), SelectHandler(std::move(selectHandler)) {}
    void SetSelected(bool selected) {
        Selected = selected;
        RaiseChange();
    }
};

class PageItemVM final : public ViewModel<PageItemModel> {
public:
    static void Describe(PartFields&) {}

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _page, _isSelected, _select);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _isSelected.Set(Model()->Selected);
        _page.Set(Text(Concat(Model()->Index + 1)));
        Start(StorePosition());
    }
    void OnEnabled() override { Start(StorePosition()); }
    Routine StorePosition() {
        co_await EndOfFrame();  // by then the layout has placed the node
        if (Model()) Model()->Position = Rect()->anchoredPosition;
    }
    void Select() {
        if (Model()) Model()->SelectHandler(Model()->Index);
    }
    Observable<Text> _page;  // counted from 1
    Observable<bool> _isSelected;
    Observable<Action<>> _select{{this, &PageItemVM::Select}};
};

class PageListVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, PageListVM, _slideSource, _indexSource, PageCount, PageIndex);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _pages, _pageNext, _pageBack, _pageLast, _pageFirst, _isFirstSlide,
            _isLastSlide, _selectedPageItemPosition, _updateSelectedPagePip, _pageCount, _pageIndex);
    }
    void OnStarted() override {
        _pageCount.Set(PageCount);
        _pageIndex.Set(PageIndex);
        _pageTurned = _pageIndex.AddListener([this](int index) { ShowPage(index); });
        _slideSource.Bind<int>([this](int count) {
            _pageCount.Set(count);
            UpdatePages();
        });
        _slideSource.BindList([this](const ObservableListArgs<>& change) {
            _pageCount.Set(change.list->Count());
            UpdatePages();
        });
        _indexSource.Bind<int>([this](int index) { ShowPage(index); });
    }
    void OnEnabled() override { Start(UpdateSelectedPosition()); }

    void ShowPage(int index) {
        PageIndex = index;
        UpdatePages();
    }
    void UpdatePages() {
        int count = _pageCount;
        _pages.RemoveAll([&](auto& page) { return page->Index >= count; });
        while (_pages.Count() < count) {
            _pages.Add(Make<PageItemModel>(_pages.Count(), Action<int>(this, &PageListVM::PageTo)));
        }
        for (int i = 0; i < _pages.Count(); ++i) _pages[i]->SetSelected(i == PageIndex);
        _isFirstSlide.Set(PageIndex == 0);
        _isLastSlide.Set(PageIndex + 1 == count);
        Start(UpdateSelectedPosition());
    }
    Routine UpdateSelectedPosition() {
        co_await EndOfFrame();
        co_await EndOfFrame();  // by then the dots have stored their positions
        if (PageIndex < 0 || PageIndex >= _pages.Count()) co_return;
        _selectedPageItemPosition.Set(_pages[PageIndex]->Position.x);
        _updateSelectedPagePip.Raise();
    }

    // If _indexSource is linked, the owner of the pages turns them. The change of its value shows the page.
    void PageTo(int index) {
        if (index < 0 || index >= _pageCount) return;
        if (_indexSource.IsValue<int>()) {
            _indexSource.Set(index);
        } else {
            ShowPage(index);
        }
    }
    void PageNext() { PageTo(PageIndex + 1 == _pageCount ? 0 : PageIndex + 1); }
    void PageBack() { PageTo(PageIndex == 0 ? _pageCount - 1 : PageIndex - 1); }
    void PageFirst() { PageTo(0); }
    void PageLast() { PageTo(_pageCount - 1); }

    ObserverOf<int, IObservableList> _slideSource;  // the number of pages, or a list with an element for each
    ObserverOf<int> _indexSource;  // the page that is shown
    int PageCount = 0;  // the number of pages if _slideSource isn't linked
    int PageIndex = 0;
    ObservableList<Ref<PageItemModel>> _pages;
    Observable<Action<>> _pageNext{{this, &PageListVM::PageNext}}, _pageBack{{this, &PageListVM::PageBack}};
    Observable<Action<>> _pageLast{{this, &PageListVM::PageLast}}, _pageFirst{{this, &PageListVM::PageFirst}};
    Observable<bool> _isFirstSlide, _isLastSlide;
    Observable<float> _selectedPageItemPosition;
    ObservableEvent _updateSelectedPagePip;
    Observable<int> _pageCount, _pageIndex;  // screen files may also set _pageIndex, to turn the pages
    Connection _pageTurned;
};

}

void RegisterPageList() {
    REGISTER_PARTS(PageItemVM, PageListVM);
}

}
