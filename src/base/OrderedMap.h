/*
 * Keeps entries in heap nodes that hang on two structures at once: a doubly linked chain in order
 * of arrival, which owns them and which iteration follows, and hash buckets, which exist only once
 * there are more than a handful of entries or room was reserved. A lookup hashes the key, then
 * scans either the whole chain or one bucket. Insert and Remove keep both structures and the count
 * in step. OrderedMap and OrderedSet add the form of an entry and the usual names, and KeyOf tells
 * the table where the key sits in it.
 */
#pragma once

#include "base/Error.h"

#include <functional>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <string>
#include <string_view>
#include <tuple>
#include <utility>
#include <vector>

namespace base {

// Another one in each run: whoever sends us keys must not know which of them share a bucket, or a few thousand of those
// would keep us busy for minutes.
size_t SecretHash(std::string_view text);

// Texts are looked up by anything that is a text, without making a std::string of it.
template <class Key>
struct LookupHash : std::hash<Key> {};
template <>
struct LookupHash<std::string> {
    size_t operator()(std::string_view text) const { return SecretHash(text); }
};

// The one table behind OrderedMap and OrderedSet: a hash table whose entries are also chained in the order in which
// they came. Entries never move, so references and iterators stay good until their own entry is erased.
template <class Key, class Entry, class KeyOf>
class OrderedTable {
    // Stays at one address from Insert to Remove. sameBucket means something only while there are
    // buckets; the stored hash spares Rehash and Remove from hashing the key again.
    struct Node {
        template <class... Args>
        explicit Node(size_t hash, Args&&... args) : hash(hash), entry(std::forward<Args>(args)...) {}
        Node* previous = nullptr;
        Node* next = nullptr;
        Node* sameBucket = nullptr;
        size_t hash;
        Entry entry;
    };

    // Holds the current node and what to step back to from the end: end() is a null node with the
    // last entry beside it. An end() taken before an insert still steps back to the entry that was
    // last then.
    template <class E, class N>
    class Walk {
    public:
        using iterator_category = std::bidirectional_iterator_tag;
        using value_type = std::remove_const_t<E>;
        using difference_type = std::ptrdiff_t;
        using pointer = E*;
        using reference = E&;

        Walk() = default;
        Walk(N* node, N* last) : _node(node), _last(last) {}
        operator Walk<const E, const N>() const { return {_node, _last}; }

        E& operator*() const { return _node->entry; }
        E* operator->() const { return &_node->entry; }
        Walk& operator++() {
            // Remembered so that -- works after stepping off the last entry.
            _last = _node;
            _node = _node->next;
            return *this;
        }
        Walk& operator--() {
            _node = _node ? _node->previous : _last;
            return *this;
        }
        Walk operator++(int) {
            auto old = *this;
            ++*this;
            return old;
        }
        Walk operator--(int) {
            auto old = *this;
            --*this;
            return old;
        }
        // Only the node counts, so two ends are equal whatever they remember as last.
        bool operator==(const Walk& other) const { return _node == other._node; }

    private:
        friend class OrderedTable;
        N* _node = nullptr;
        N* _last = nullptr;
    };

public:
    using key_type = Key;
    using value_type = Entry;
    using iterator = Walk<Entry, Node>;
    using const_iterator = Walk<const Entry, const Node>;

    OrderedTable() = default;
    OrderedTable(std::initializer_list<Entry> entries) {
        for (const auto& entry : entries) Insert(KeyOf{}(entry), entry);
    }
    // Inserts in the order of the other, so the copy is walked the same way with nodes and buckets
    // of its own.
    OrderedTable(const OrderedTable& other) {
        for (const auto& entry : other) Insert(KeyOf{}(entry), entry);
    }
    OrderedTable(OrderedTable&& other) noexcept { swap(other); }
    // Taken by value: the copy is complete before anything here changes, and the old entries go
    // with the parameter.
    OrderedTable& operator=(OrderedTable other) noexcept {
        swap(other);
        return *this;
    }
    ~OrderedTable() { clear(); }

    // The nodes stay where they are, so an iterator to an entry follows it into the other table.
    void swap(OrderedTable& other) noexcept {
        std::swap(_first, other._first);
        std::swap(_last, other._last);
        std::swap(_size, other._size);
        _buckets.swap(other._buckets);
    }

    iterator begin() { return {_first, nullptr}; }
    iterator end() { return {nullptr, _last}; }
    const_iterator begin() const { return {_first, nullptr}; }
    const_iterator end() const { return {nullptr, _last}; }
    size_t size() const { return _size; }
    bool empty() const { return _size == 0; }

    template <class K>
    iterator find(const K& key) {
        return {FindNode(key), _last};
    }
    template <class K>
    const_iterator find(const K& key) const {
        return {FindNode(key), _last};
    }
    template <class K>
    bool contains(const K& key) const {
        return FindNode(key) != nullptr;
    }

    // The constraint keeps iterators out of this overload. As a template it would win over the
    // conversion to const_iterator and take the iterator for a key.
    template <class K>
        requires(!std::is_convertible_v<const K&, const_iterator>)
    size_t erase(const K& key) {
        Node* node = FindNode(key);
        if (!node) return 0;
        Remove(node);
        return 1;
    }
    iterator erase(const_iterator at) {
        auto* node = const_cast<Node*>(at._node);
        // Both neighbours are read before the node is deleted; the previous one lets the result
        // step back even when it is the end. The argument must stand on an entry, not at the end.
        iterator next{node->next, node->previous};
        Remove(node);
        return next;
    }
    void clear() {
        // Moves on before deleting, as the next pointer goes with the node.
        for (Node* node = _first; node;) delete std::exchange(node, node->next);
        _first = _last = nullptr;
        _size = 0;
        // Without buckets the table is back to searching the chain.
        _buckets.clear();
    }
    void reserve(size_t count) {
        // Makes buckets ahead of the entries: reserve(100) gives 128, and from then on even a few
        // entries are found through them.
        if (count > SmallSize) Rehash(count);
    }

    // Equal when the same entries stand in the same order.
    bool operator==(const OrderedTable& other) const {
        // The sizes are compared first, as std::equal would run past the end of a shorter table.
        return _size == other._size && std::equal(begin(), end(), other.begin());
    }

protected:
    // The args build an entry only when the key is new; otherwise they stay untouched, and the
    // result is the old entry with false. The key may be part of what the args move from, so it is
    // not read again once the node is being built.
    template <class K, class... Args>
    std::pair<iterator, bool> Insert(const K& key, Args&&... args) {
        size_t hash = LookupHash<Key>{}(key);
        if (Node* node = FindNode(key, hash)) return {{node, _last}, false};
        Node* node = new Node(hash, std::forward<Args>(args)...);
        node->previous = _last;
        (_last ? _last->next : _first) = node;
        _last = node;
        _size++;
        // Keeps at most one entry per bucket on average. Without a reserve, the ninth entry asks
        // for 18 buckets and gets 32, and the 33rd asks for 66 and gets 128. Rehash walks the
        // chain and so places the new node too, which is why the node is linked first.
        if (_size > SmallSize && _size > _buckets.size()) {
            Rehash(_size * 2);
        } else if (!_buckets.empty()) {
            PutInBucket(node);
        }
        return {{node, _last}, true};
    }

private:
    // Most maps of the game hold a handful of entries: those are searched in order, without buckets.
    static constexpr size_t SmallSize = 8;

    template <class K>
    Node* FindNode(const K& key) const {
        return _size == 0 ? nullptr : FindNode(key, LookupHash<Key>{}(key));
    }
    template <class K>
    Node* FindNode(const K& key, size_t hash) const {
        bool small = _buckets.empty();
        Node* node = small ? _first : _buckets[Bucket(hash)];
        // The stored hash is compared first, so keys are compared only when their hashes agree.
        while (node && !(node->hash == hash && KeyOf{}(node->entry) == key))
            node = small ? node->next : node->sameBucket;
        return node;
    }

    size_t Bucket(size_t hash) const {
        // Whole numbers hash to themselves: spread them, then take the highest bits that are needed.
        return (hash * 0x9E3779B97F4A7C15ull >> 32) & (_buckets.size() - 1);
    }
    void PutInBucket(Node* node) {
        Node*& bucket = _buckets[Bucket(node->hash)];
        node->sameBucket = bucket;
        bucket = node;
    }
    void Rehash(size_t count) {
        // A power of two, since Bucket masks with the size minus one.
        size_t size = 16;
        while (size < count) size *= 2;
        if (size <= _buckets.size()) return;
        _buckets.assign(size, nullptr);
        // Old sameBucket links need no clearing: each is overwritten here, starting from empty
        // buckets.
        for (Node* node = _first; node; node = node->next) PutInBucket(node);
    }
    void Remove(Node* node) {
        if (!_buckets.empty()) {
            // Looks for the link that points to the node, be it the bucket itself or the
            // sameBucket of another node, so that both are unhooked alike.
            Node** link = &_buckets[Bucket(node->hash)];
            while (*link != node) link = &(*link)->sameBucket;
            *link = node->sameBucket;
        }
        (node->previous ? node->previous->next : _first) = node->next;
        (node->next ? node->next->previous : _last) = node->previous;
        _size--;
        delete node;
    }

    Node* _first = nullptr;
    Node* _last = nullptr;
    size_t _size = 0;
    std::vector<Node*> _buckets;
};

struct FirstOfPair {
    template <class P>
    const auto& operator()(const P& pair) const {
        return pair.first;
    }
};

// A hash map that is walked in the order in which its keys first came. Named and used like std::unordered_map.
template <class Key, class Value>
class OrderedMap : public OrderedTable<Key, std::pair<const Key, Value>, FirstOfPair> {
    using Table = OrderedTable<Key, std::pair<const Key, Value>, FirstOfPair>;

public:
    using mapped_type = Value;
    using Table::Table;

    template <class K>
    Value& operator[](K&& key) {
        // A missing key is added at the end of the order with a Value made from no arguments.
        return try_emplace(std::forward<K>(key)).first->second;
    }
    template <class K>
    Value& at(const K& key) {
        if (Value* value = Find(key)) return *value;
        throw NotFound("no such key in the map");
    }
    template <class K>
    const Value& at(const K& key) const {
        return const_cast<OrderedMap*>(this)->at(key);
    }
    // The value, or null.
    template <class K>
    Value* Find(const K& key) {
        auto found = this->find(key);
        return found == this->end() ? nullptr : &found->second;
    }
    template <class K>
    const Value* Find(const K& key) const {
        return const_cast<OrderedMap*>(this)->Find(key);
    }

    template <class K, class... Args>
    auto try_emplace(K&& key, Args&&... args) {
        // Key and value are built in place inside the node, so a Value that can be neither copied
        // nor moved will do.
        return this->Insert(key, std::piecewise_construct, std::forward_as_tuple(std::forward<K>(key)),
                            std::forward_as_tuple(std::forward<Args>(args)...));
    }
    template <class K, class V>
    auto emplace(K&& key, V&& value) {
        return try_emplace(std::forward<K>(key), std::forward<V>(value));
    }
    auto insert(std::pair<const Key, Value> entry) { return this->Insert(entry.first, std::move(entry)); }
    template <class K, class V>
    auto insert_or_assign(K&& key, V&& value) {
        // A new key first gets a Value made from no arguments and then assigned over, so Value
        // needs a default constructor. A known key keeps its place in the order.
        auto result = try_emplace(std::forward<K>(key));
        result.first->second = std::forward<V>(value);
        return result;
    }
};

// A hash set that is walked in the order in which its items first came.
template <class Item>
class OrderedSet : public OrderedTable<Item, const Item, std::identity> {
    using Table = OrderedTable<Item, const Item, std::identity>;

public:
    using Table::Table;

    auto insert(Item item) { return this->Insert(item, std::move(item)); }
};

}  // namespace base
