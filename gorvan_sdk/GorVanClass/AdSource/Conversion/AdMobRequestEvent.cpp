#include "gorvan_sdk/GorVanClass/AdSource/Conversion/AdMobRequestEvent.h"

#include "gorvan_sdk/GorVanClass/Base/NameTable.h"

namespace {

const gorvan::NameTable<S2SEVENT_TYPE> kStandardNames{
    {"first_open", FIRST_OPEN_TYPE},
    {"in_app_purchase", IN_APP_PURCHASE},
    {"view_item_list", VIEW_ITEM_LIST},
    {"view_item", VIEW_ITEM},
    {"add_to_cart", ADD_TO_CART},
    {"session_start", SESSION_START},
    {"view_search_results", VIEW_SEARCH_RESULTS},
    {"ecommerce_purchase", ECOMMERCE_PURCHASE},
};

} // namespace

AdMobRequestEvent::AdMobRequestEvent(S2SEVENT_TYPE type, const char* name) {
    SetEventType(type);
    SetEventName(name);
}

void AdMobRequestEvent::SetEventType(S2SEVENT_TYPE type) {
    _type = type;
    if (const std::string_view standard = kStandardNames.nameOf(type); !standard.empty())
        _name = standard;
}

void AdMobRequestEvent::SetEventName(const char* name) {
    if (name)
        _name = name;
}
