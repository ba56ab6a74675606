#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <deque>
#include <vector>

/// How many buckets a hash table for \a n items gets: a prime number for up to 150,000 of them.
/// Stored tables rely on it.
int hashBucketCount(int n);

/// A hash table of pointers to objects that others own. Up to three keys, each computed by a
/// function of the item, tell whether two items are equal; a function left out counts as 0. Equal
/// items may be there side by side, the newest is found first.
template <class T>
class HashTable
{
public:
    using HashFn = std::int32_t (*)(const T &);
    using KeyFn = std::intptr_t (*)(const T &);

    /// More buckets than this are never made, whatever a file asks for.
    static constexpr int maxSize = 1 << 24;

    explicit HashTable(int expectedCount) { setSize(expectedCount); }
    HashTable(HashFn hashFn, KeyFn keyFn, int expectedCount, HashFn key3Fn = nullptr)
        : m_hashFn(hashFn), m_keyFn(keyFn), m_key3Fn(key3Fn)
    {
        setSize(expectedCount);
    }
    HashTable(const HashTable &) = delete;
    HashTable &operator=(const HashTable &) = delete;

    int count() const { return m_count; }

    void insert(T *item)
    {
        Node *node = newNode();
        node->item = item;
        node->keys = keysOf(*item);
        link(node);
    }

    T *find(const T &probe) const ///< null when there is none
    {
        const Keys keys = keysOf(probe);
        for (const Node *node = m_buckets[bucketOf(keys)]; node; node = node->next) {
            if (node->keys == keys)
                return node->item;
        }
        return nullptr;
    }

    /// Takes this very item out; null when it is not there.
    T *remove(T *item)
    {
        const Keys keys = keysOf(*item);
        for (Node **link = &m_buckets[bucketOf(keys)]; *link; link = &(*link)->next) {
            if ((*link)->item == item && (*link)->keys == keys)
                return unlink(link);
        }
        return nullptr;
    }

    /// Takes some item out; null when the table is empty.
    T *takeAny()
    {
        const auto used = std::find_if(m_buckets.begin(), m_buckets.end(),
                                       [](const Node *first) { return first != nullptr; });
        return used == m_buckets.end() ? nullptr : unlink(&*used);
    }

    void clear()
    {
        std::fill(m_buckets.begin(), m_buckets.end(), nullptr);
        m_nodes.clear();
        m_free = nullptr;
        m_count = 0;
    }

    /// Makes buckets for \a n items; what the table holds stays in it.
    void setSize(int n)
    {
        std::vector<Node *> nodes;
        for (Node *node : m_buckets) {
            for (; node; node = node->next)
                nodes.push_back(node);
        }
        m_buckets.assign(std::min(hashBucketCount(n), maxSize), nullptr);
        m_count = 0;
        for (auto node = nodes.rbegin(); node != nodes.rend(); ++node)
            link(*node);
    }

private:
    struct Keys
    {
        std::int32_t hash = 0;
        std::intptr_t key = 0;
        std::int32_t key3 = 0;

        bool operator==(const Keys &o) const
        {
            return hash == o.hash && key == o.key && key3 == o.key3;
        }
    };

    struct Node
    {
        T *item = nullptr;
        Node *next = nullptr;
        Keys keys;
    };

    Node *newNode()
    {
        if (!m_free)
            return &m_nodes.emplace_back();
        Node *node = m_free;
        m_free = node->next;
        return node;
    }
    void link(Node *node)
    {
        Node *&first = m_buckets[bucketOf(node->keys)];
        node->next = first;
        first = node;
        ++m_count;
    }
    Keys keysOf(const T &item) const
    {
        return {m_hashFn ? m_hashFn(item) : 0, m_keyFn ? m_keyFn(item) : 0,
                m_key3Fn ? m_key3Fn(item) : 0};
    }
    int bucketOf(const Keys &keys) const
    {
        return int(std::abs(std::int64_t(keys.hash)) % std::int64_t(m_buckets.size()));
    }
    T *unlink(Node **link)
    {
        Node *node = *link;
        *link = node->next;
        node->next = m_free;
        m_free = node;
        --m_count;
        return node->item;
    }

    HashFn m_hashFn = nullptr;
    KeyFn m_keyFn = nullptr;
    HashFn m_key3Fn = nullptr;
    std::vector<Node *> m_buckets;
    std::deque<Node> m_nodes;
    Node *m_free = nullptr; ///< nodes to use again
    int m_count = 0;
};
