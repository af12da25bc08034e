#pragma once

#include <string>

enum S2SEVENT_TYPE : int {
    FIRST_OPEN_TYPE = 1,
    IN_APP_PURCHASE = 2,
    VIEW_ITEM_LIST = 3,
    VIEW_ITEM = 4,
    ADD_TO_CART = 5,
    SESSION_START = 6,
    VIEW_SEARCH_RESULTS = 7,
    ECOMMERCE_PURCHASE = 8,
    CUSTOME_TYPE = 9,
};

/// One conversion to report. A standard type brings its name along; a custom one has the caller's.
class AdMobRequestEvent {
public:
    AdMobRequestEvent() = default;
    explicit AdMobRequestEvent(S2SEVENT_TYPE type, const char* name = nullptr);

    S2SEVENT_TYPE GetEventType() const { return _type; }
    const std::string& GetEventName() const { return _name; }
    /// A purchase's value in US dollars.
    float GetEventParam1Float() const { return _value; }

    void SetEventType(S2SEVENT_TYPE type);
    void SetEventName(const char* name);
    void SetEventParam1Float(float value) { _value = value; }

private:
    S2SEVENT_TYPE _type{};
    std::string _name;
    float _value = 0;
};
