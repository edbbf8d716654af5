// Maps and sets that keep the order of insertion. They find keys by hash once they have more than a few
// entries.
#pragma once
#include "base/exception.h"

namespace Base {

// How keys are hashed and compared. The default is std::hash and ==. For other rules, declare the functions
// `size_t HashOf(const K&)` and `bool SameKey(const K&, const K&)` beside the key's type.
template <class K>
size_t HashKey(const K& key) {
    if constexpr (requires { HashOf(key); }) {
        return HashOf(key);
    } else {
        return std::hash<K>()(key);
    }
}

template <class K>
bool EqualKeys(const K& a, const K& b) {
    if constexpr (requires { SameKey(a, b); }) {
        return SameKey(a, b);
    } else {
        return a == b;
    }
}

namespace Detail {

// A hash table with open addressing, which finds an entry's position in Table. It has either all entries or
// none.
class Index {
public:
    template <class Same>
    int Find(size_t hash, const Same& same) const {
        for (size_t i = Start(hash);; i = (i + 1) & (_slots.size() - 1)) {
            if (_slots[i] == Free) return -1;
            if (_slots[i] != Erased && same(_slots[i])) return _slots[i];
        }
    }
    void Add(size_t hash, int position) {
        size_t i = Start(hash);
        while (_slots[i] != Free) i = (i + 1) & (_slots.size() - 1);
        _slots[i] = position;
        ++_used;
    }
    // The entries behind the erased one move up by one position.
    void Erase(int position) {
        for (int& slot : _slots) {
            if (slot == position) {
                slot = Erased;
            } else if (slot > position) {
                --slot;
            }
        }
    }
    bool Empty() const { return _slots.empty(); }
    bool HasRoom() const { return _used * 2 < _slots.size(); }
    void Reset(size_t entries) {
        _slots.assign(std::bit_ceil(entries * 4), Free);
        _used = 0;
    }
    void Clear() { _slots.clear(); }

private:
    size_t Start(size_t hash) const { return (hash * 0x9E3779B97F4A7C15ull >> 20) & (_slots.size() - 1); }
    static constexpr int Free = -1;
    static constexpr int Erased = -2;  // unlike Free, it doesn't end a search
    std::vector<int> _slots;
    size_t _used = 0;
};

template <class Entry, class Key, const Key& (*KeyOf)(const Entry&)>
class Table {
    static constexpr size_t MaxUnindexed = 8;

public:
    int PositionOf(const Key& key) const {  // or −1
        if (_index.Empty()) {
            for (size_t i = 0; i < entries.size(); ++i) {
                if (EqualKeys(KeyOf(entries[i]), key)) return int(i);
            }
            return -1;
        }
        return _index.Find(HashKey(key), [&](int i) { return EqualKeys(KeyOf(entries[i]), key); });
    }
    void Append(Entry entry) {
        entries.push_back(std::move(entry));
        if (!_index.Empty() && _index.HasRoom()) {
            _index.Add(HashKey(KeyOf(entries.back())), int(entries.size()) - 1);
        } else if (entries.size() > MaxUnindexed) {
            // Done here and not by the first look-up, because several threads may read the same map.
            _index.Reset(entries.size());
            for (size_t i = 0; i < entries.size(); ++i) _index.Add(HashKey(KeyOf(entries[i])), int(i));
        } else {
            _index.Clear();
        }
    }
    void Erase(int position) {
        entries.erase(entries.begin() + position);
        _index.Erase(position);
    }
    void Clear() {
        entries.clear();
        _index.Clear();
    }

    std::vector<Entry> entries;

private:
    Index _index;
};

}

// `for (auto& [key, value] : map)` goes through the entries in order; the keys must not be changed. A
// reference to a value is valid only until a key is added or removed. So never write `map[a] = map[b]`, but
// map.Set(a, map.Get(b)).
template <class K, class V>
class OrderedMap {
    using Entry = std::pair<K, V>;
    static const K& KeyOf(const Entry& e) { return e.first; }
    Detail::Table<Entry, K, &KeyOf> _table;

public:
    using key_type = K;
    using mapped_type = V;
    using value_type = Entry;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<Entry> entries) {
        for (auto& [k, v] : entries) Set(k, v);
    }

    size_t Count() const { return _table.entries.size(); }
    bool Empty() const { return _table.entries.empty(); }
    bool Contains(const K& key) const { return _table.PositionOf(key) >= 0; }

    V* Find(const K& key) {
        int i = _table.PositionOf(key);
        return i < 0 ? nullptr : &_table.entries[i].second;
    }
    const V* Find(const K& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    V Get(const K& key, V otherwise = {}) const {
        const V* found = Find(key);
        return found ? *found : otherwise;
    }
    const V& At(const K& key) const {
        if (const V* found = Find(key)) return *found;
        throw KeyNotFound();
    }

    V& operator[](const K& key) {
        if (V* found = Find(key)) return *found;
        _table.Append({key, V{}});
        return _table.entries.back().second;
    }
    void Set(const K& key, V value) { (*this)[key] = std::move(value); }
    bool TryAdd(const K& key, V value) {
        if (Contains(key)) return false;
        _table.Append({key, std::move(value)});
        return true;
    }
    void Add(const K& key, V value) {
        if (!TryAdd(key, std::move(value))) throw InvalidArgument("The key is there already");
    }
    bool Remove(const K& key) {
        int i = _table.PositionOf(key);
        if (i >= 0) _table.Erase(i);
        return i >= 0;
    }
    void Clear() { _table.Clear(); }

    auto begin() { return _table.entries.begin(); }
    auto end() { return _table.entries.end(); }
    auto begin() const { return _table.entries.begin(); }
    auto end() const { return _table.entries.end(); }
    Entry& EntryAt(size_t i) { return _table.entries[i]; }
    const Entry& EntryAt(size_t i) const { return _table.entries[i]; }

    std::vector<K> Keys() const {
        std::vector<K> keys;
        for (auto& [k, v] : *this) keys.push_back(k);
        return keys;
    }
    std::vector<V> Values() const {
        std::vector<V> values;
        for (auto& [k, v] : *this) values.push_back(v);
        return values;
    }

    // True if both have the same keys with the same values, in any order.
    friend bool operator==(const OrderedMap& a, const OrderedMap& b) {
        return a.Count() == b.Count() && std::ranges::all_of(a, [&](auto& entry) {
            const V* other = b.Find(entry.first);
            return other && *other == entry.second;
        });
    }
};

template <class T>
class OrderedSet {
    static const T& KeyOf(const T& e) { return e; }
    Detail::Table<T, T, &KeyOf> _table;

public:
    using value_type = T;

    OrderedSet() = default;
    OrderedSet(std::initializer_list<T> elements) {
        for (auto& e : elements) Add(e);
    }
    template <std::input_iterator I>
    OrderedSet(I from, I to) {
        for (; from != to; ++from) Add(*from);
    }

    size_t Count() const { return _table.entries.size(); }
    bool Empty() const { return _table.entries.empty(); }
    bool Contains(const T& e) const { return _table.PositionOf(e) >= 0; }
    // Returns false if the set has it already.
    bool Add(T e) {
        if (Contains(e)) return false;
        _table.Append(std::move(e));
        return true;
    }
    bool Remove(const T& e) {
        int i = _table.PositionOf(e);
        if (i >= 0) _table.Erase(i);
        return i >= 0;
    }
    void Clear() { _table.Clear(); }

    auto begin() const { return _table.entries.begin(); }
    auto end() const { return _table.entries.end(); }
    const T& At(size_t i) const { return _table.entries.at(i); }

    friend bool operator==(const OrderedSet& a, const OrderedSet& b) {
        return a.Count() == b.Count() && std::ranges::all_of(a, [&](auto& e) { return b.Contains(e); });
    }
};

}
