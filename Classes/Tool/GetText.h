#pragma once

#include <string>
#include <unordered_map>

/// The game's own texts by their numeric ids, in the device's language.
class GetText {
public:
    static GetText* Shared();

    /// Chooses the language and loads its table.
    void updateSearchPaths();

    /// The text of the id; the id itself when there is none.
    std::string getStr(const std::string& id) const;

    // For callers outside this repository.
    const std::string& getLanguage() const { return _language; }

private:
    GetText() = default;

    std::unordered_map<std::string, std::string> _texts;
    std::string _language;
};
