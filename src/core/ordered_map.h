#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <iterator>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

namespace client {

// The map that battle logic walks. Its order is part of the game and the same on every client: entries stand
// in positions, a new one takes the most recently vacated position, or the end when none is vacant, and
// clearing forgets the vacant ones. Hashes only find entries and never order them.
//
// Entries may come and go under a walk, which goes on by position. They never move: a reference to a removed
// one stays readable, and names what takes its position next.
template <typename K, typename V, typename Hash = std::hash<K>>
class OrderedMap {
    using Entry = std::pair<K, V>;

    struct Slot {
        Entry entry{};
        int32_t next = NONE; // in the bucket's chain, or of the vacant positions
        bool isUsed = false;
    };

    template <typename Map, typename E>
    class Walk {
    public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = Entry;
        using difference_type = ptrdiff_t;
        using pointer = E*;
        using reference = E&;

        Walk(Map* map, int32_t position) : m_Map(map), m_Position(position) { SkipVacant(); }
        E& operator*() const { return m_At->entry; }
        E* operator->() const { return &m_At->entry; }
        Walk& operator++() {
            ++m_Position;
            ++m_At;
            SkipVacant();
            return *this;
        }
        // The end is wherever the positions end by now.
        bool operator==(const Walk& other) const {
            return m_Position == other.m_Position || (IsAtEnd() && other.IsAtEnd());
        }

    private:
        bool IsAtEnd() const { return m_Position >= m_Map->m_End; }
        void SkipVacant() {
            for (; !IsAtEnd(); ++m_Position, ++m_At) {
                if (m_Position % BLOCK_SIZE == 0)
                    m_At = &m_Map->At(m_Position);
                if (m_At->isUsed)
                    return;
            }
        }
        Map* m_Map;
        int32_t m_Position;
        Slot* m_At = nullptr;
    };

public:
    using Iterator = Walk<OrderedMap, Entry>;
    using ConstIterator = Walk<const OrderedMap, const Entry>;

    OrderedMap() = default;
    OrderedMap(const OrderedMap& other) { *this = other; }
    OrderedMap(OrderedMap&& other) noexcept { Swap(other); }
    OrderedMap& operator=(const OrderedMap& other) {
        if (this == &other)
            return *this;
        Clear();
        MakeRoom(other.m_End);
        for (int32_t i = 0; i < other.m_End; ++i)
            At(i) = other.At(i);
        m_Buckets = other.m_Buckets;
        m_End = other.m_End;
        m_LastVacant = other.m_LastVacant;
        m_Count = other.m_Count;
        return *this;
    }
    OrderedMap& operator=(OrderedMap&& other) noexcept {
        OrderedMap taken(std::move(other));
        Swap(taken);
        return *this;
    }

    size_t Size() const { return m_Count; }
    bool IsEmpty() const { return m_Count == 0; }
    bool Contains(const K& key) const { return Position(key) != NONE; }

    V* Find(const K& key) {
        int32_t position = Position(key);
        return position == NONE ? nullptr : &At(position).entry.second;
    }
    const V* Find(const K& key) const { return const_cast<OrderedMap*>(this)->Find(key); }

    // False, and nothing changes, when the key is present.
    bool Add(K key, V value) {
        if (Contains(key))
            return false;
        Insert(std::move(key), std::move(value));
        return true;
    }

    // The value of the key, made by default when it is absent.
    V& operator[](const K& key) {
        int32_t position = Position(key);
        return At(position == NONE ? Insert(key, V()) : position).entry.second;
    }

    bool Remove(const K& key) {
        if (m_Buckets.empty())
            return false;
        int32_t* link = &BucketOf(key);
        while (*link != NONE && !(At(*link).entry.first == key))
            link = &At(*link).next;
        if (*link == NONE)
            return false;
        int32_t position = *link;
        Slot& slot = At(position);
        *link = slot.next;
        slot.next = m_LastVacant;
        slot.isUsed = false;
        m_LastVacant = position;
        --m_Count;
        // Last, since dropping the value may call back into this map.
        if constexpr (!std::is_trivially_destructible_v<Entry>) [[maybe_unused]]
            Entry dropped = std::exchange(slot.entry, {});
        return true;
    }

    void Clear() {
        if (m_End == 0)
            return;
        std::vector<Entry> dropped; // as above
        if constexpr (!std::is_trivially_destructible_v<Entry>) {
            for (Entry& entry : *this)
                dropped.push_back(std::exchange(entry, {}));
        }
        std::fill(m_Buckets.begin(), m_Buckets.end(), NONE);
        m_End = 0;
        m_LastVacant = NONE;
        m_Count = 0;
    }

    void Reserve(size_t count) {
        MakeRoom(static_cast<int32_t>(count));
        if (count > m_Buckets.size())
            Rehash(count);
    }

    Iterator begin() { return Iterator(this, 0); }
    Iterator end() { return Iterator(this, INT32_MAX); }
    ConstIterator begin() const { return ConstIterator(this, 0); }
    ConstIterator end() const { return ConstIterator(this, INT32_MAX); }

private:
    static constexpr int32_t NONE = -1;
    static constexpr int32_t BLOCK_SIZE = 16;

    Slot& At(int32_t position) const {
        uint32_t index = static_cast<uint32_t>(position);
        return m_Blocks[index / BLOCK_SIZE][index % BLOCK_SIZE];
    }

    void MakeRoom(int32_t positions) {
        while (static_cast<int32_t>(m_Blocks.size()) * BLOCK_SIZE < positions)
            m_Blocks.push_back(std::make_unique<Slot[]>(BLOCK_SIZE));
    }

    void Swap(OrderedMap& other) {
        std::swap(m_Blocks, other.m_Blocks);
        std::swap(m_Buckets, other.m_Buckets);
        std::swap(m_End, other.m_End);
        std::swap(m_LastVacant, other.m_LastVacant);
        std::swap(m_Count, other.m_Count);
    }

    // Spreads hashes that are the key itself; the number of buckets is a power of two.
    int32_t& BucketOf(const K& key) {
        uint64_t hash = static_cast<uint64_t>(Hash()(key)) * 0x9E3779B97F4A7C15u;
        return m_Buckets[(hash >> 32) & (m_Buckets.size() - 1)];
    }

    int32_t Position(const K& key) const {
        if (m_Buckets.empty())
            return NONE;
        int32_t position = const_cast<OrderedMap*>(this)->BucketOf(key);
        while (position != NONE && !(At(position).entry.first == key))
            position = At(position).next;
        return position;
    }

    int32_t Insert(K key, V value) {
        int32_t position = m_LastVacant;
        if (position == NONE) {
            MakeRoom(m_End + 1);
            if (static_cast<size_t>(m_End) >= m_Buckets.size())
                Rehash(m_Buckets.size() + 1);
            position = m_End++;
        } else {
            m_LastVacant = At(position).next;
        }
        Slot& slot = At(position);
        int32_t& bucket = BucketOf(key);
        slot.next = std::exchange(bucket, position);
        slot.isUsed = true;
        slot.entry = {std::move(key), std::move(value)};
        ++m_Count;
        return position;
    }

    void Rehash(size_t count) {
        size_t size = 8;
        while (size < count)
            size *= 2;
        m_Buckets.assign(size, NONE);
        for (int32_t i = 0; i < m_End; ++i) {
            if (At(i).isUsed)
                At(i).next = std::exchange(BucketOf(At(i).entry.first), i);
        }
    }

    std::vector<std::unique_ptr<Slot[]>> m_Blocks;
    std::vector<int32_t> m_Buckets; // head of each chain
    int32_t m_End = 0;              // the positions in use, vacant ones among them
    int32_t m_LastVacant = NONE;
    size_t m_Count = 0;
};

} // namespace client
