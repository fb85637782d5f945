#pragma once

#include <cassert>
#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

namespace client {

// The map that battle logic walks. Its order is part of the game and the same on every client: entries stand
// in positions, a new one takes the most recently vacated position, or the end when none is vacant, and
// clearing forgets the vacant ones. Hashes only find entries and never order them.
//
// A walk goes by position, so entries may come and go under it; references to values last only until the next
// insertion.
template <typename K, typename V, typename Hash = std::hash<K>>
class OrderedMap {
    struct Slot {
        std::pair<K, V> entry{};
        int32_t next = NONE; // in the bucket's chain, or of the vacant positions
        bool isUsed = false;
    };

    template <typename Map, typename Entry>
    class Walk {
    public:
        Walk(Map* map, size_t position) : m_Map(map), m_Position(position) { SkipVacant(); }
        Entry& operator*() const { return m_Map->m_Slots[m_Position].entry; }
        Entry* operator->() const { return &**this; }
        Walk& operator++() {
            ++m_Position;
            SkipVacant();
            return *this;
        }
        // The end is wherever the positions end by now.
        bool operator==(const Walk& other) const {
            return m_Position == other.m_Position || (IsAtEnd() && other.IsAtEnd());
        }

    private:
        bool IsAtEnd() const { return m_Position >= m_Map->m_Slots.size(); }
        void SkipVacant() {
            while (!IsAtEnd() && !m_Map->m_Slots[m_Position].isUsed)
                ++m_Position;
        }
        Map* m_Map;
        size_t m_Position;
    };

public:
    using Iterator = Walk<OrderedMap, std::pair<K, V>>;
    using ConstIterator = Walk<const OrderedMap, const std::pair<K, V>>;

    size_t Size() const { return m_Count; }
    bool IsEmpty() const { return m_Count == 0; }
    bool Contains(const K& key) const { return Position(key) != NONE; }

    V* Find(const K& key) {
        int32_t position = Position(key);
        return position == NONE ? nullptr : &m_Slots[position].entry.second;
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
        return m_Slots[position == NONE ? Insert(key, V()) : position].entry.second;
    }

    bool Remove(const K& key) {
        if (m_Buckets.empty())
            return false;
        int32_t* link = &BucketOf(key);
        while (*link != NONE && !(m_Slots[*link].entry.first == key))
            link = &m_Slots[*link].next;
        if (*link == NONE)
            return false;
        int32_t position = *link;
        Slot& slot = m_Slots[position];
        *link = slot.next;
        slot.next = m_LastVacant;
        slot.isUsed = false;
        m_LastVacant = position;
        --m_Count;
        // Last, since dropping the value may call back into this map.
        [[maybe_unused]] std::pair<K, V> dropped = std::exchange(slot.entry, {});
        return true;
    }

    void Clear() {
        std::vector<Slot> dropped = std::move(m_Slots);
        m_Slots.clear();
        m_Buckets.clear();
        m_LastVacant = NONE;
        m_Count = 0;
    }

    void Reserve(size_t count) {
        m_Slots.reserve(count);
        if (count > m_Buckets.size())
            Rehash(count);
    }

    Iterator begin() { return Iterator(this, 0); }
    Iterator end() { return Iterator(this, SIZE_MAX); }
    ConstIterator begin() const { return ConstIterator(this, 0); }
    ConstIterator end() const { return ConstIterator(this, SIZE_MAX); }

private:
    static constexpr int32_t NONE = -1;

    // Spreads hashes that are the key itself; the number of buckets is a power of two.
    int32_t& BucketOf(const K& key) {
        uint64_t hash = static_cast<uint64_t>(Hash()(key)) * 0x9E3779B97F4A7C15u;
        return m_Buckets[(hash >> 32) & (m_Buckets.size() - 1)];
    }

    int32_t Position(const K& key) const {
        if (m_Buckets.empty())
            return NONE;
        int32_t position = const_cast<OrderedMap*>(this)->BucketOf(key);
        while (position != NONE && !(m_Slots[position].entry.first == key))
            position = m_Slots[position].next;
        return position;
    }

    int32_t Insert(K key, V value) {
        int32_t position = m_LastVacant;
        if (position == NONE) {
            position = static_cast<int32_t>(m_Slots.size());
            m_Slots.emplace_back();
            if (m_Slots.size() > m_Buckets.size())
                Rehash(m_Slots.size());
        } else {
            m_LastVacant = m_Slots[position].next;
        }
        Slot& slot = m_Slots[position];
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
        for (size_t i = 0; i < m_Slots.size(); ++i) {
            if (m_Slots[i].isUsed)
                m_Slots[i].next = std::exchange(BucketOf(m_Slots[i].entry.first), static_cast<int32_t>(i));
        }
    }

    std::vector<Slot> m_Slots;
    std::vector<int32_t> m_Buckets; // head of each chain
    int32_t m_LastVacant = NONE;
    size_t m_Count = 0;
};

} // namespace client
