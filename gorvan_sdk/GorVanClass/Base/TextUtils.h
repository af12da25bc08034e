#pragma once

#include <string>
#include <vector>

/// printf into a string of at most 102399 characters.
[[gnu::format(printf, 1, 2)]] std::string GTFormat(const char* pattern, ...);

// An empty pattern leaves the text as it is.
/// Replaces every occurrence, from left to right.
std::string replaceString(const std::string& text, const std::string& pattern, const std::string& replacement);
/// For patterns of one character: of a longer one only the first is taken out.
std::string GTReplace(const std::string& text, const std::string& pattern, const std::string& replacement);
/// Removes the part until none is left, also where a removal has joined a new one.
std::string deleteSubString(const std::string& text, const std::string& part);

/// The pieces between any of the separator characters, empty ones included.
std::vector<std::string> split1(const std::string& text, const std::string& separators);

/// The number at the start of the text; 0 when there is none.
int string2Int(const std::string& text);
float string2Float(const std::string& text);
std::string int2String(int number);

/// Seconds since 1970.
int getTime();

// For callers outside this repository.
/// Appends what `split1` gives.
void rt_split(const std::string& text, const std::string& separators, std::vector<std::string>& pieces);
std::string long2String(long number);
/// Despite its name, it leaves only this one line in the file. Always 0.
int write_string_to_file_append(const std::string& path, const std::string& text);
/// The lines of a file on disk, joined without their breaks.
std::string readFileWithPath(const std::string& path);
