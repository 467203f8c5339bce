#include <gtest/gtest.h>

#include "core/containers/CircularBuffer.h"
#include "core/containers/Hash.h"
#include "core/containers/Pool.h"

namespace {

template <typename Call>
std::string ErrorOf(Call call) {
    try {
        call();
    } catch (const std::exception& error) {
        return error.what();
    }
    return "no error";
}

using Items = std::vector<char>;

TEST(CircularBuffer, DropsTheOtherEndWhenFull) {
    CircularBuffer<char> pushedBack(3, Items{'a', 'b', 'c'});
    pushedBack.PushBack('d');
    EXPECT_EQ(pushedBack.ToArray(), (Items{'b', 'c', 'd'}));

    CircularBuffer<char> pushedFront(3);
    for (char item : {'a', 'b', 'c', 'd'}) pushedFront.PushFront(item);
    EXPECT_EQ(pushedFront.ToArray(), (Items{'d', 'c', 'b'}));
    EXPECT_EQ(pushedFront.Front(), 'd');
    EXPECT_EQ(pushedFront.Back(), 'b');

    CircularBuffer<char> single(1);
    single.PushBack('x');
    single.PushFront('y');
    EXPECT_EQ(single.ToArray(), Items{'y'});
}

TEST(CircularBuffer, StaysInOrderAcrossItsLastSlot) {
    CircularBuffer<int> ring(4);
    std::deque<int> expected;
    for (int i = 0; i < 100; ++i) {
        if (i % 3 == 0) {
            ring.PushFront(i);
            expected.push_front(i);
            if (expected.size() > 4) expected.pop_back();
        } else {
            ring.PushBack(i);
            expected.push_back(i);
            if (expected.size() > 4) expected.pop_front();
        }
        if (i % 5 == 0) ring.PopFront(), expected.pop_front();
        if (i % 7 == 0 && !expected.empty()) ring.PopBack(), expected.pop_back();
        ASSERT_EQ(ring.ToArray(), std::vector<int>(expected.begin(), expected.end())) << "after step " << i;
    }
}

TEST(CircularBuffer, TellsWhatWasWrong) {
    CircularBuffer<int> ring(2);
    EXPECT_EQ(ErrorOf([&] { ring[0]; }), "Cannot access index 0. Buffer is empty");
    EXPECT_EQ(ErrorOf([&] { ring.Back(); }), "Cannot access an empty buffer.");
    EXPECT_EQ(ErrorOf([&] { ring.PopFront(); }), "Cannot take elements from an empty buffer.");
    ring.PushBack(1);
    EXPECT_EQ(ErrorOf([&] { ring[-1]; }), "Cannot access index -1. Buffer size is 1");
    EXPECT_EQ(ErrorOf([] { CircularBuffer<int>(0); }), "Circular buffer cannot have negative or zero capacity.");
    EXPECT_EQ(ErrorOf([] { CircularBuffer<int>(1, std::vector{1, 2}); }), "Too many items to fit circular buffer");
}

TEST(Hash, FindsTheNewestOfAKeyFirst) {
    KDT::Core::Hash<int> hash;
    hash.Add(5, 100);
    EXPECT_EQ(hash.BucketCount(), 10);
    hash.Add(5, 200);
    for (int i = 2; i < 50; ++i) hash.Add(1000 + i, i);

    KDT::Core::Hash<int>::Iterator it;
    ASSERT_TRUE(hash.GetFirst(5, it));
    EXPECT_EQ(it.GetValue(), 200);
    bool foundOlder = false;
    while (hash.GetNext(it)) foundOlder |= it.GetValue() == 100;  // entries of other keys may lie between
    EXPECT_TRUE(foundOlder);
    EXPECT_EQ(hash[0], 100);
    EXPECT_FALSE(hash.GetFirst(6, it));
    EXPECT_EQ(it.index, -1);
    EXPECT_THROW(hash[50], std::out_of_range);
}

TEST(Pools, RecycleBeforeTheyAllocate) {
    struct Line {
        int uses = 0;
    };
    using Lines = Pool<Line>;
    int made = 0;
    auto make = [&made] {
        ++made;
        return std::make_shared<Line>();
    };
    EXPECT_EQ(ErrorOf([] { Lines::GetInstance(); }), "On GetInstance :: Pool is not registered");
    EXPECT_EQ(ErrorOf([] { Lines::Register(nullptr, 4); }), "Func<T> allocator can't be null");

    Lines::Register(make, 4);
    Lines::Register([] { return std::shared_ptr<Line>(); }, 4);  // the first one stays
    auto first = Lines::GetInstance();
    Lines::RecycleInstance(first);
    Lines::RecycleInstance(nullptr);
    EXPECT_EQ(Lines::GetInstance([](Line& line) { ++line.uses; }), first);
    EXPECT_EQ(first->uses, 1);
    EXPECT_EQ(made, 1);

    Lines::RecycleInstance(first);
    int dropped = 0;
    Lines::DeRegister([&](Line&) { ++dropped; });
    EXPECT_EQ(dropped, 1);
    EXPECT_FALSE(Lines::IsRegistered());

    ConcurrentPool<Line>::Register(make);
    ConcurrentPool<Line>::RecycleInstance(first);
    ConcurrentPool<Line>::RecycleInstance(first);  // already free
    EXPECT_EQ(ConcurrentPool<Line>::GetInstance(), first);
    EXPECT_NE(ConcurrentPool<Line>::GetInstance(), first);
    ConcurrentPool<Line>::DeRegister();
}

}  // namespace
