#pragma once

class MBubble;

/// Decides what the launcher loads next: the level's own queue while it lasts, then the loader's choice.
class MBubbleFactory {
public:
    static MBubbleFactory* getInstance();

    /// Every call uses up one entry of the level's queue.
    int getBubbleID();
    /// A plain bubble of the next id, whatever kind the id stands for.
    MBubble* getBubble();
    MBubble* create(int id);
};
