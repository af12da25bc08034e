#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>

namespace nimbrel {

/// What one scene may take with all that it embeds: a few small files that embed each other could ask for any amount of
/// memory, and a long chain of them for more than the stack.
class SceneBudget {
public:
    /// A node that is being read, with all that it holds.
    class Level {
    public:
        explicit Level(SceneBudget& budget) : _budget(budget), _lettersAround(std::exchange(budget._letters, 0)) {
            _budget._room -= kRoomOfNode;
            ++_budget._depth;
        }
        ~Level() {
            --_budget._depth;
            _budget._letters += _lettersAround;
        }
        Level(const Level&) = delete;
        Level& operator=(const Level&) = delete;

    private:
        SceneBudget& _budget;
        const std::int64_t _lettersAround;
    };

    void takeParticles(int count) { _room -= count * kRoomOfParticle; }
    void takeFile(std::size_t size) { _room -= static_cast<std::int64_t>(size) * kRoomOfFileByte; }
    /// Many nodes may have copies of one long name.
    void takeName(std::size_t size) { _room -= static_cast<std::int64_t>(size) * kRoomOfNameByte; }
    /// Each label lays out its letters anew, however many show one text.
    void takeText(std::size_t size) {
        _letters += static_cast<std::int64_t>(size);
        _room -= static_cast<std::int64_t>(size) * kRoomOfLetter;
    }
    /// Its node may lay out anew all texts that it has so far.
    void takeProperty() { _room -= _letters * kRoomOfLetter; }
    bool isSpent() const { return _room < 0 || _depth > kDeepestNode; }

private:
    // Rough bytes of memory.
    static constexpr std::int64_t kRoomOfScene = 256 << 20;
    static constexpr std::int64_t kRoomOfParticle = 200;
    static constexpr std::int64_t kRoomOfNode = 2 << 10;
    static constexpr std::int64_t kRoomOfFileByte = 32;
    static constexpr std::int64_t kRoomOfNameByte = 8;
    static constexpr std::int64_t kRoomOfLetter = 512;
    static constexpr int kDeepestNode = 200;

    std::int64_t _room = kRoomOfScene;
    std::int64_t _letters = 0; ///< Of the node that is being read.
    int _depth = 0;
};

} // namespace nimbrel
