/*
 * Gives scripts their variables and named lists. Global values are read and written through the
 * BTManger singleton, while the lists live in this manager's own map. The float getters take the
 * text from the string getter and convert it. List calls that take an index go through findEntry,
 * which checks the range and fills in the error, so a bad index leaves the list as it was.
 */
#include "engine/base/Strings.h"
#include "nimbrel/script/host/BTManger.h"
#include "nimbrel/script/host/ScriptNumbers.h"
#include "nimbrel/script/host/TrovikKivManager.h"

#include <algorithm>

using engine::format;

namespace nimbrel {

std::string TrovikKivManager::getGlobalString(Text name, Error error) {
    return BTManger::getInstance()->getGlobalDataVar(name, error);
}

float TrovikKivManager::getGlobalFloat(Text name, Error error) {
    return stringToFloat(getGlobalString(name, error));
}

void TrovikKivManager::setGlobalDataVar(Text name, Text value) {
    BTManger::getInstance()->setGlobalDataVar(name, value);
}

float TrovikKivManager::getCoderFloat(Text name, Error error) const {
    return stringToFloat(getCoderString(name, error));
}

float TrovikKivManager::getCustomFloat(Text name, Error error) const {
    return stringToFloat(getCustomString(name, error));
}

std::string TrovikKivManager::readVariable(const Variables& variables, Text name, Error error) const {
    if (const auto found = variables.find(name); found != variables.end())
        return found->second;
    // An empty string also comes back for a variable that is stored empty, so only the error tells
    // the two apart.
    error = TrovikErrorInfo::ofHost(format("[%s]中的没有找到[%s]变量", _id.c_str(), name.c_str()));
    return {};
}

const TrovikKivManager::List& TrovikKivManager::listOf(Text name) const {
    // Unknown names share this one list. It is never deleted, so the returned reference stays
    // valid, and a mere lookup adds nothing to the map.
    static const auto* empty = new List;
    const auto found = _lists.find(name);
    return found == _lists.end() ? *empty : found->second;
}

/// `purpose` is how the error text begins.
std::optional<TrovikKivManager::List::iterator> TrovikKivManager::findEntry(Text name, int index, const char* purpose,
                                                                            Error error) {
    // With three entries 0 to 2 pass and 3 is refused, and an empty or unknown list refuses every
    // index. The subscript below therefore never creates a list.
    if (index >= 0 && index < std::ssize(listOf(name)))
        return _lists[name].begin() + index;
    error = TrovikErrorInfo::ofHost(
        format("%s下标【%d】超出的全局数组【%s】的上限【%zu】", purpose, index, name.c_str(), listOf(name).size()));
    return {};
}

void TrovikKivManager::listVarDeleteOne(Text name, int index, Error error) {
    if (const auto entry = findEntry(name, index, "删除的", error))
        _lists[name].erase(*entry);
}

std::string TrovikKivManager::listVarIndexValue(Text name, int index, Error error) {
    const auto entry = findEntry(name, index, "取值时", error);
    return entry ? **entry : "";
}

void TrovikKivManager::listVarInsertBefore(Text name, int index, Text value, Error error) {
    // The index must name an existing entry, so this cannot append.
    if (const auto entry = findEntry(name, index, "插入时，", error))
        _lists[name].insert(*entry, value);
}

void TrovikKivManager::listVarReplace(Text name, int index, Text value, Error error) {
    if (const auto entry = findEntry(name, index, "替换时，", error))
        **entry = value;
}

bool TrovikKivManager::listVarHasValue(Text name, Text value) const {
    return std::ranges::count(listOf(name), value) > 0;
}

float TrovikKivManager::listVarFindValueID(Text name, Text value, Error error) const {
    const List& list = listOf(name);
    if (const auto found = std::ranges::find(list, value); found != list.end())
        return static_cast<float>(found - list.begin());
    // The 0 returned here is also the index of a first entry, so callers must look at the error.
    error = TrovikErrorInfo::ofHost(format("数组【%s】中没有找到【%s】", name.c_str(), value.c_str()));
    return 0;
}

} // namespace nimbrel
