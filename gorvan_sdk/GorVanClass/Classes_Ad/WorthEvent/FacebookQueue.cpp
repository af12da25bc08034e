/*
 * Holds the waiting events in a deque and mirrors it into three stored texts: indices, values and
 * names. Position i in the three lists describes one event, so adding and sending both end in a
 * save that rewrites them together. `read` has to run before the first `add`, or that add's save
 * replaces what an earlier run left.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/FacebookQueue.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/TextLists.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

using gorvan::Setting;

namespace ad::event {
namespace {

// Three lists side by side.
const Setting<std::string> kIndices{"eventIndexVectorSaveKey_list"};
const Setting<std::string> kValues{"eventSendWorthFloatSaveKey_list"};
const Setting<std::string> kNames{"eventCustomEventName_list"};
constexpr char kSeparator = '*';

// Marks an entry added by name: `sendFirst` then goes by the name, so no indexed event may use
// this number.
constexpr int kNamedIndex = 999;
constexpr const char* kNoName = " ";

} // namespace

void FacebookQueue::read() {
    const auto indices = string2Vector<int>(kIndices.get(), kSeparator);
    const auto values = string2Vector<float>(kValues.get(), kSeparator);
    const auto names = string2Vector<std::string>(kNames.get(), kSeparator);

    // Older versions kept no names, and values only for purchases.
    const bool everyEntryHasAValue = values.size() == indices.size();
    _entries.clear();
    // `value` moves on only when an entry takes one. With indices "3*8*5" and values "2.5", the
    // counts differ, so 8 gets 2.5 while 3 and 5 get 0.
    for (auto value = values.begin(); const int index : indices) {
        const bool hasValue = (everyEntryHasAValue || index == kPurchaseIndex) && value != values.end();
        _entries.push_back(
            {index, hasValue ? *value++ : 0, _entries.size() < names.size() ? names[_entries.size()] : kNoName});
    }
    if (!everyEntryHasAValue || names.size() != indices.size())
        save();
}

void FacebookQueue::add(int index, float value) {
    _entries.push_back({index, value, kNoName});
    save();
}

void FacebookQueue::add(const std::string& name, float value) {
    _entries.push_back({kNamedIndex, value, name});
    save();
}

void FacebookQueue::sendFirst() {
    if (_entries.empty())
        return;
    const Entry& entry = _entries.front();
    if (entry.index != kNamedIndex)
        GorvanPlatform::UserAdWorthEventAllIn1(entry.index, entry.value);
    else if (entry.name == "FACEBOOK_IAA_EVENT")
        GorvanPlatform::sendFacebookIAAEvent(entry.value);
    else
        GorvanPlatform::UserLogCustomerEvent(entry.name, entry.value, {});
    // `entry` refers into the deque, so it may go only after its last use.
    _entries.pop_front();
    save();
}

void FacebookQueue::save() const {
    engine::Settings::getInstance()->setTogether(
        {kIndices.to(vector2StringNoParen(_entries, kSeparator, &Entry::index)),
         kValues.to(vector2StringNoParen(_entries, kSeparator, &Entry::value)),
         kNames.to(vector2StringNoParen(_entries, kSeparator, &Entry::name))});
}

} // namespace ad::event
