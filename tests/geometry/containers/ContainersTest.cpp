/*
 * Checks the pointer containers: arrays, queue, stack, heap, tree and hash table. They hold
 * addresses of the tests' own variables, so comparing addresses shows which of several equal items
 * came out. Many expectations concern order among equals and the treatment of empty containers or
 * impossible indices.
 */
#include "base/Random.h"
#include "base/RefCounter.h"
#include "geometry/containers/AVLTree.h"
#include "geometry/containers/HashTable.h"
#include "geometry/containers/Heap.h"
#include "geometry/containers/PtrArray.h"
#include "geometry/containers/PtrQueue.h"
#include "geometry/containers/PtrStack.h"
#include "geometry/containers/SortedPtrArray.h"

#include <gtest/gtest.h>

#include <climits>

namespace {

// The comparison a > b gives 1 or 0. Subtracting instead could overflow.
int compareInts(int a, int b)
{
    return a < b ? -1 : a > b;
}

// Null entries show as -1, so the tests keep to items that are not negative.
template <class List>
std::vector<int> values(const List &list)
{
    std::vector<int> result;
    for (const int *item : list)
        result.push_back(item ? *item : -1);
    return result;
}

using Ints = std::vector<int>;

} // namespace

TEST(PtrArrayTest, editsAnywhereAndRefusesImpossibleIndices)
{
    int n[] = {0, 1, 2, 3};
    PtrArray<int> array;
    array.append(&n[1]);
    EXPECT_TRUE(array.insertAt(0, &n[0]));
    // An index beyond the end appends, while a negative one is refused.
    EXPECT_TRUE(array.insertAt(99, &n[2]));
    EXPECT_FALSE(array.insertAt(-1, &n[3]));
    EXPECT_EQ(values(array), (Ints{0, 1, 2}));

    // Setting index 4 of three entries fills the gap at index 3 with null.
    array.setAt(4, &n[3]);
    EXPECT_EQ(values(array), (Ints{0, 1, 2, -1, 3}));
    EXPECT_FALSE(array.removeAt(5));
    EXPECT_TRUE(array.removeAt(3));
    EXPECT_EQ(array.at(4), nullptr);
    EXPECT_EQ(array.at(-1), nullptr);

    // The source grows while it is read here, and yet must be appended exactly once.
    array.appendAll(array);
    EXPECT_EQ(values(array), (Ints{0, 1, 2, 3, 0, 1, 2, 3}));
    array.sort([](const int *a, const int *b) { return compareInts(*b, *a); });
    EXPECT_EQ(values(array), (Ints{3, 3, 2, 2, 1, 1, 0, 0}));
}

TEST(PtrArrayTest, findsAndRemovesTheNthOccurrence)
{
    int p = 1, q = 2;
    PtrArray<int> array;
    for (int *item : {&p, &q, &p})
        array.append(item);
    // Occurrences count from 1, so 0 finds nothing. Removing a third p where there are two changes
    // nothing.
    EXPECT_EQ(array.indexOf(&p, 2), 2);
    EXPECT_EQ(array.indexOf(&p, 3), -1);
    EXPECT_EQ(array.indexOf(&p, 0), -1);
    array.remove(&p, 3);
    array.remove(&p, 2);
    EXPECT_EQ(values(array), (Ints{1, 2}));
}

TEST(PtrArrayTest, aListOfSharedObjectsHoldsAReferenceToEach)
{
    struct Shared : RefCounter
    {
        explicit Shared(int &alive) : alive(alive) { ++alive; }
        ~Shared() override { --alive; }
        int &alive;
    };
    int alive = 0;
    auto *kept = new Shared(alive), *given = new Shared(alive);
    PtrArray<Shared> array;
    array.appendRef(kept);
    array.append(given); // the list takes the creator's reference over
    array.append(nullptr);
    // Drops one reference from each entry and passes over null. kept had two, its creator's and
    // the list's, and lives on; given had one and is deleted.
    array.unrefAll();
    EXPECT_EQ(alive, 1);
    kept->unref();
    EXPECT_EQ(alive, 0);
}

TEST(SortedPtrArrayTest, putsANewEntryBeforeThoseOfTheSameKey)
{
    int n[] = {0, 1, 2, 3, 4, 5};
    SortedPtrArray<int> array;
    const double keys[] = {3, 1, 2, 2, 2, 9};
    for (int i = 0; i < 6; ++i)
        array.insertSorted(&n[i], keys[i]);
    Ints order;
    for (const auto &entry : array)
        order.push_back(*entry.item);
    // Keys ascend, and the three items of key 2 come out newest first: 4, 3, 2.
    EXPECT_EQ(order, (Ints{1, 4, 3, 2, 0, 5}));
}

TEST(WorkListTest, queueAndStackGiveNullWhenEmptyAndStartAnew)
{
    int n[] = {0, 1, 2};
    PtrQueue<int> queue;
    PtrStack<int> stack;
    // The second round shows that clear() leaves nothing behind: two items are still waiting when
    // it is called.
    for (int round = 0; round < 2; ++round) {
        for (int &item : n) {
            queue.append(&item);
            stack.push(&item);
        }
        EXPECT_EQ(queue.takeFirst(), &n[0]);
        EXPECT_EQ(stack.pop(), &n[2]);
        queue.clear();
        stack.clear();
        EXPECT_EQ(queue.takeFirst(), nullptr);
        EXPECT_EQ(stack.pop(), nullptr);
    }
}

TEST(HeapTest, givesTheLargestFirstAndItsOrderIsThatOfStoredMeshes)
{
    Heap<int> heap(compareInts);
    int n[] = {5, 3, 9, 7};
    for (int &item : n)
        heap.push(&item);
    EXPECT_EQ(*heap.top(), 9);
    for (int expected : {9, 7, 5, 3})
        EXPECT_EQ(*heap.pop(), expected);
    EXPECT_EQ(heap.pop(), nullptr);
    EXPECT_EQ(heap.top(), nullptr);

    // Of equal items the newest rises above the others.
    int equal[] = {1, 1, 1};
    for (int &item : equal)
        heap.push(&item);
    for (int expected : {2, 1, 0})
        EXPECT_EQ(heap.pop(), &equal[expected]);
}

TEST(HeapTest, sortsManyItems)
{
    Random random;
    // Sized at once and never grown, because the heap keeps pointers to the elements.
    Ints numbers(1000);
    Heap<int> heap(compareInts);
    for (int &number : numbers) {
        number = random.next() % 300;
        heap.push(&number);
    }
    Ints popped;
    while (const int *item = heap.pop())
        popped.push_back(*item);
    // Sorting moves the values under the heap's pointers, so it has to wait until the heap is
    // empty.
    std::sort(numbers.rbegin(), numbers.rend());
    EXPECT_EQ(popped, numbers);
}

TEST(AVLTreeTest, keepsOneOfEqualItemsInOrder)
{
    int n[] = {5, 2, 8, 2};
    AVLTree<int> tree(compareInts);
    for (int &item : n)
        tree.insert(&item);
    // The second 2 is not taken in, and the first one, &n[1], stays. Removing 7, which is not
    // there, changes nothing.
    EXPECT_EQ(tree.count(), 3);
    EXPECT_EQ(tree.first(), &n[1]);
    EXPECT_EQ(tree.find(8), &n[2]);
    EXPECT_EQ(tree.find(7), nullptr);
    tree.remove(2);
    tree.remove(7);
    EXPECT_EQ(tree.first(), &n[0]);
    EXPECT_EQ(tree.count(), 2);
}

TEST(HashTableTest, hasTheBucketsThatStoredTablesRelyOn)
{
    // The jumps sit at exact counts: 400 gives 401 but 401 gives 503, and 39900 already gives
    // 151813. At 150000 the count itself is the answer.
    const int cases[][2] = {
        {-5, 3},         {0, 3},          {3, 3},           {4, 5},           {5, 7},
        {397, 401},      {400, 401},      {401, 503},       {1000, 1103},     {39899, 39901},
        {39900, 151813}, {40000, 151813}, {149999, 151813}, {150000, 150000},
    };
    for (const auto &[items, buckets] : cases)
        EXPECT_EQ(hashBucketCount(items), buckets) << items;
}

TEST(HashTableTest, findsTheOppositeEdgeWhateverTheHash)
{
    struct Edge
    {
        int from, to;
    };
    // The first function is the hash, the second tells edges of the same start apart. INT_MIN for
    // 0 is the hardest hash to bring into range, as its absolute value does not fit into an int.
    HashTable<Edge> table([](const Edge &e) -> std::int32_t { return e.from ? e.from : INT_MIN; },
                          [](const Edge &e) -> std::intptr_t { return e.to; }, 10);
    Edge edges[] = {{0, 1}, {1, 0}, {-7, 3}, {-7, 3}};
    for (Edge &edge : edges)
        table.insert(&edge);
    EXPECT_EQ(table.find({1, 0}), &edges[1]);
    EXPECT_EQ(table.find({0, 1}), &edges[0]);
    EXPECT_EQ(table.find({3, -7}), nullptr);
    EXPECT_EQ(table.find({-7, 3}), &edges[3]); // the newest

    // remove() goes by address, not by value: the equal edges[3] stays, and a second call finds
    // nothing to remove.
    EXPECT_EQ(table.remove(&edges[2]), &edges[2]);
    EXPECT_EQ(table.remove(&edges[2]), nullptr);
    EXPECT_EQ(table.find({-7, 3}), &edges[3]);
    EXPECT_EQ(table.count(), 3);
}

TEST(HashTableTest, staysWholeWhenItsSizeChanges)
{
    HashTable<int> table([](const int &n) -> std::int32_t { return n; }, nullptr, 3);
    Ints numbers(500);
    for (int i = 0; i < 500; ++i) {
        // Each value from 0 to 249 occurs twice, at i and at i + 250. find() must give the later
        // one after every change of size, so moving items to new buckets must keep the order of
        // equals.
        numbers[i] = i % 250;
        table.insert(&numbers[i]);
    }
    for (int size : {2000, 5, 0}) {
        table.setSize(size);
        EXPECT_EQ(table.count(), 500);
        for (int i = 0; i < 250; ++i)
            ASSERT_EQ(table.find(i), &numbers[i + 250]);
    }
    // Taking exactly 500 items and then null shows that none was lost or doubled.
    for (int i = 0; i < 500; ++i)
        ASSERT_NE(table.takeAny(), nullptr);
    EXPECT_EQ(table.takeAny(), nullptr);
    EXPECT_EQ(table.find(1), nullptr);
}
