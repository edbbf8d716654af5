/*
 * Checks which changes a list reports, in which order and with which indexes, and which models it
 * disposes. The tests attach a ChangeLog to a list, change the list, and compare the collected
 * text with the expected one. The cards are equal by id alone, so a second card with the same id
 * stands for a newer state of the first. An order of −1 shows that a card has been disposed.
 */
#include "framework/mvvm/observable_list.h"

#include <gtest/gtest.h>

#include "framework/mvvm/model_base.h"

using namespace Harbix;

namespace {

struct NamedCard : ModelBase {
    std::string id;
    int order;
    NamedCard(std::string id, int order = 0) : id(std::move(id)), order(order) {}
    bool Equals(const NamedCard& other) const { return id == other.id; }
    void Dispose() override {
        // Leaves a mark that the tests can read after the list has let go of the card.
        order = -1;
        ModelBase::Dispose();
    }
};
struct RankedCard : NamedCard {
    using NamedCard::NamedCard;
    // Looks only at the order, while Equals looks only at the id. So different cards can share a
    // rank, and equal cards can differ in rank.
    int CompareTo(const RankedCard& other) const { return order - other.order; }
};

// Notes the changes that a list reports, as text.
template <class T>
struct ChangeLog {
    explicit ChangeLog(ObservableList<Ref<T>>& list) : list(list) {}
    ObservableList<Ref<T>>& list;
    std::string changes;
    // Each change becomes text such as "INSERT A@0 ", or "CLEAR@0 " when there is no item.
    // Elements already in the list aren't noted, because autoAdd is false.
    Connection connection = list.AddListener(
        [this](const ObservableListArgs<Ref<T>>& args) {
            changes += Concat(
                EnumName(args.action).Str(), args.item ? ' ' + args.item->id : "", '@', args.index, ' ');
        },
        false);

    // Empties the log, so that the next check sees only what happened since this one.
    std::string ConsumeChanges() { return std::exchange(changes, ""); }
};

template <class T>
std::string NamesIn(const ObservableList<Ref<T>>& list) {
    std::string names;
    for (auto card : list) names += card->id;
    return names;
}

}

TEST(ObservableLists, AddingAnEqualElementReplacesTheOldOne) {
    ObservableList<Ref<NamedCard>> list;
    ChangeLog<NamedCard> log{list};
    list.AddRange({Make<NamedCard>("A"), Make<NamedCard>("B"), Make<NamedCard>("C")});
    EXPECT_EQ(log.ConsumeChanges(), "INSERT A@0 INSERT B@1 INSERT C@2 ");

    auto again = Make<NamedCard>("A");
    list.Add(again);
    // The old A leaves index 0, and the new one goes to the end of B, C.
    EXPECT_EQ(log.ConsumeChanges(), "MOVE A@2 ");
    EXPECT_EQ(list[2], again);

    list.Add(again, /*enableInsertRaise=*/false);
    // A was the last element already, so it returns to index 2. The replacement is reported
    // although inserts are silenced.
    EXPECT_EQ(log.ConsumeChanges(), "UPDATE A@2 ");

    list.Add(Make<NamedCard>("D"), /*enableInsertRaise=*/false);
    EXPECT_EQ(log.ConsumeChanges(), "");
    EXPECT_EQ(NamesIn(list), "BCAD");
}

TEST(ObservableLists, ComparableElementsAreKeptSorted) {
    ObservableList<Ref<RankedCard>> list(/*disableSorting=*/false, /*disableEquals=*/false,
        {Make<RankedCard>("C", 5), Make<RankedCard>("A", 1), Make<RankedCard>("B", 3)});
    ChangeLog<RankedCard> log{list};
    // Among the orders 1, 3, 5, the first that isn't below 3 is at index 1, so b comes before B.
    list.Add(Make<RankedCard>("b", 3));
    EXPECT_EQ(NamesIn(list), "AbBC");
    // Without the old A the orders are 3, 3, 5, so 4 belongs at index 2.
    list.Add(Make<RankedCard>("A", 4));
    EXPECT_EQ(log.ConsumeChanges(), "INSERT b@1 MOVE A@2 ");

    ObservableList<Ref<RankedCard>> unsorted(/*disableSorting=*/true, /*disableEquals=*/true);
    unsorted.AddRange({Make<RankedCard>("C", 5), Make<RankedCard>("A", 1), Make<RankedCard>("C", 2)});
    // Both cards named C stay, in the order in which they were added.
    EXPECT_EQ(NamesIn(unsorted), "CAC");

    ObservableList<int> numbers;
    // The second 1 equals the first and replaces it, which leaves three numbers.
    numbers.AddRange({3, 1, 2, 1});
    EXPECT_EQ(std::vector<int>({numbers[0], numbers[1], numbers[2]}), (std::vector{1, 2, 3}));
    EXPECT_EQ(numbers.Count(), 3);
}

TEST(ObservableLists, UpdateKeepsEqualElementsAndRemovesMissingOnes) {
    auto a = Make<NamedCard>("A");
    auto b = Make<NamedCard>("B");
    ObservableList<Ref<NamedCard>> list(/*disableSorting=*/false, /*disableEquals=*/false, {a, b});
    ChangeLog<NamedCard> log{list};

    list.Update({Make<NamedCard>("A"), Make<NamedCard>("C")}, /*disposeObjects=*/true);
    // C is appended at index 2 while B is still there. B is removed only after all the updates.
    EXPECT_EQ(log.ConsumeChanges(), "UPDATE A@0 INSERT C@2 REMOVE B@1 ");
    // The list keeps its own A, not the equal card passed to Update.
    EXPECT_EQ(list[0], a);
    EXPECT_EQ(b->order, -1);

    list.Update({}, /*disposeObjects=*/false);
    // Missing elements are removed from the back, so C goes before A.
    EXPECT_EQ(log.ConsumeChanges(), "REMOVE C@1 REMOVE A@0 ");
    EXPECT_EQ(a->order, 0);
}

TEST(ObservableLists, RemoveAtUsesThePositionAmongEqualElements) {
    auto first = Make<NamedCard>("A");
    auto second = Make<NamedCard>("A");
    ObservableList<Ref<NamedCard>> list(
        /*disableSorting=*/true, /*disableEquals=*/true, {first, Make<NamedCard>("B"), second});
    ChangeLog<NamedCard> log{list};

    // Both cards named A are equal, so a search would find the first. The index must pick the
    // second.
    list.RemoveAt(2);
    EXPECT_EQ(log.ConsumeChanges(), "REMOVE A@2 ");
    EXPECT_EQ(list[0], first);
    EXPECT_EQ(second->order, -1);

    EXPECT_EQ(list.RemoveAll([](auto& card) { return card->id == "A"; }), 1);
    EXPECT_FALSE(list.Remove(Make<NamedCard>("Z")));
    // Only B is left, so 1 is just past the end. The failed call adds nothing to the log.
    EXPECT_THROW(list.RemoveAt(1), OutOfRange);
    EXPECT_EQ(log.ConsumeChanges(), "REMOVE A@0 ");
}

TEST(ObservableLists, ABatchIsReportedAsOneChange) {
    auto a = Make<NamedCard>("A", 1);
    auto b = Make<NamedCard>("B", 1);
    ObservableList<Ref<NamedCard>> list(/*disableSorting=*/false, /*disableEquals=*/false, {a, b});
    ChangeLog<NamedCard> log{list};

    list.CleanAndAddRange({});
    list.AddRangeInBatch({});
    EXPECT_EQ(log.ConsumeChanges(), "");

    // The card a is missing from the new elements, so it is disposed.
    list.CleanAndAddRange({b, Make<NamedCard>("C")});
    EXPECT_EQ(a->order, -1);
    EXPECT_EQ(b->order, 1);  // not disposed, because the new elements contain it, too
    // The list is B, C before this call. D is added silently, then the new B takes the old one's
    // place in the list and lands at index 2 after C, D. That MOVE comes before the report of the
    // batch.
    list.InsertRangeInBatch({Make<NamedCard>("D"), Make<NamedCard>("B")});
    EXPECT_EQ(log.ConsumeChanges(), "CLEAR_AND_ADD_RANGE@0 MOVE B@2 INSERT_RANGE@0 ");

    list.Clear();
    // Clearing an empty list is still reported.
    list.Clear();
    EXPECT_EQ(log.ConsumeChanges(), "CLEAR@0 CLEAR@0 ");
}

TEST(ObservableLists, ViewsHearOfChangesBeforeOtherListeners) {
    ObservableList<Ref<NamedCard>> list(
        /*disableSorting=*/false, /*disableEquals=*/false, {Make<NamedCard>("A")});
    IObservableList& face = list;
    std::string calls;
    Connections c;
    // Connected before the view on purpose: the replay gives "list0", but for the later Add the
    // view is still called first.
    c += list.AddListener([&](auto& args) { calls += "list" + std::to_string(args.index) + ' '; }, true);
    c += face.Bind([&](auto& args) { calls += "view" + std::to_string(args.list->Count()) + ' '; }, true);

    list.Add(Make<NamedCard>("B"));
    EXPECT_EQ(calls, "list0 view1 view2 list1 ");

    // A new card is enough for the search, because the ids are compared. The boxed number below is
    // turned away by its type before any comparison.
    EXPECT_EQ(face.GetIndex(Make<NamedCard>("B")), 1);
    EXPECT_EQ(face.GetIndex(Make<Boxed<int>>(1)), -1);
    EXPECT_TRUE(face.ModelEquals(Make<NamedCard>("X"), Make<NamedCard>("X")));
}

TEST(ObservableLists, ABoundListCopiesItsSource) {
    auto a = Make<RankedCard>("A", 2);
    ObservableList<Ref<RankedCard>> source(
        /*disableSorting=*/true, /*disableEquals=*/false, {a, Make<RankedCard>("B", 1)});
    ObservableList<Ref<RankedCard>> copy;
    Observable<bool> any;
    ObservableCountAdapter::Bind(any, source, 1);
    ObservableListAdapter::Bind(copy, source);
    // Attached after the binding, so the elements copied at the start aren't in the log.
    ChangeLog<RankedCard> log{copy};
    EXPECT_EQ(NamesIn(copy), "BA");  // the copy is sorted, the source isn't

    // The unsorted source puts C last, but the copy puts it first, because its order is 0.
    source.Add(Make<RankedCard>("C", 0));
    // D stays out of the copy, which doesn't follow batches.
    source.AddRangeInBatch({Make<RankedCard>("D", 9)});
    // The card a is at index 0 in the source, but at index 2 in the copy's C, B, A, and the log
    // shows the copy's index.
    source.Remove(a, /*disposeObject=*/false);
    EXPECT_EQ(NamesIn(copy), "CB");

    source.Clear(/*disposeChildren=*/false);
    EXPECT_EQ(log.ConsumeChanges(), "INSERT C@0 REMOVE A@2 CLEAR@0 ");
    EXPECT_EQ(a->order, 2);
    EXPECT_FALSE(any);

    source.Add(a);
    EXPECT_TRUE(any);
    // The copy follows another list now, which is empty. Its old elements aren't disposed.
    ObservableList<Ref<RankedCard>> other;
    ObservableListAdapter::Bind(copy, other);
    // The copy no longer listens to this source, so E doesn't reach it.
    source.Add(Make<RankedCard>("E"));
    EXPECT_EQ(NamesIn(copy), "");
    EXPECT_EQ(a->order, 2);
}
