#pragma once

#include <map>
#include <string>
#include <vector>

namespace gtuser2 {

/// The numbers are stored and sent.
enum class LevelEnd { None = 0, Won = 1, Failed = 2, Replayed = 3, Quit = 4 };

/// One day of the user's record. It is stored and sent as a line of fourteen fields.
class GTDataDay {
public:
    struct Level {
        int number = 0;
        LevelEnd end = LevelEnd::None;
        int seconds = 0;
    };

    struct AdPlacement {
        int shouldDisplay = 0;
        int shouldDisplayOnline = 0;
        int displays = 0;
        int clicks = 0;
        int houseAdDisplays = 0;
    };

    struct Figures {
        int gameSeconds = 0;
        int uses = 0;
        int starts = 0;
        int wins = 0;
        int fails = 0;
        int replays = 0;
        int quits = 0;
        float paid = 0;
        int purchases = 0;
        int gemsSpent = 0;
        std::vector<Level> levels;
        std::map<std::string, AdPlacement> placements;
        /// For each use, the last level that was started before it; without seconds.
        std::vector<Level> interruptedLevels;
    };

    GTDataDay() = default;
    /// A text with another number of fields gives a fresh day.
    explicit GTDataDay(const std::string& text);

    /// The line; empty for a day on which the user did not log in.
    std::string toJsonString() const;

    bool hasLogin() const { return _hasLogin; }
    const Figures& figures() const { return _figures; }
    /// Marks the day as used, and lets the caller change its figures.
    Figures& loginGame();

    void shouldDisplayPlacement(const std::string& name);
    void netShouldDisplayPlacement(const std::string& name);
    void cancelDisplayPlacement(const std::string& name);
    void hasDisplayPlacement(const std::string& name);
    void clickPlacement(const std::string& name);
    void gorvanDisplayPlacement(const std::string& name);

private:
    AdPlacement& placement(const std::string& name);

    bool _hasLogin = false;
    Figures _figures;
};

} // namespace gtuser2
