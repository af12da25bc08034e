#pragma once

#include <functional>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

/// Lists of numbers or words in one stored text.
namespace ad::event {

/// The number at the start of the text, or its first word.
template <class T>
T string_to_type(const std::string& text) {
    T value{};
    std::istringstream(text) >> value;
    return value;
}

/// A separator at the very end adds no piece.
template <class T>
std::vector<T> string2Vector(const std::string& text, char separator) {
    std::vector<T> list;
    std::istringstream pieces(text);
    for (std::string piece; std::getline(pieces, piece, separator);)
        list.push_back(string_to_type<T>(piece));
    return list;
}

template <class List, class Projection = std::identity>
std::string vector2StringNoParen(const List& list, char separator, Projection project = {}) {
    std::ostringstream text;
    for (bool first = true; const auto& item : list) {
        if (!std::exchange(first, false))
            text << separator;
        text << std::invoke(project, item);
    }
    return text.str();
}

} // namespace ad::event
