/*
 * Changes an observer list from inside its own call, then checks who hears which text and that one
 * observer's edit of its text doesn't reach the next.
 */
#include "runtimes/ObserverList.h"

#include <gtest/gtest.h>

#include <thread>

TEST(ObserverList, CallsInOrderWithOwnCopiesAndHearsChangesFromTheNextCallOn) {
    runtimes::ObserverList<std::string> list;
    std::string heard;
    runtimes::ObserverList<std::string>::Handle first = 0;
    first = list.append([&](std::string text) {
        list.remove(first);
        // The join would hang if a call kept a lock that append needs.
        std::thread([&] { list.append([&](std::string late) { heard += "3" + late; }); }).join();
        heard += text.insert(0, "1");
    });
    list.append([&](std::string text) { heard += "2" + text; });
    list("a");
    list("b");
    EXPECT_EQ(heard, "1a2a2b3b");
    EXPECT_FALSE(list.remove(first));
}
