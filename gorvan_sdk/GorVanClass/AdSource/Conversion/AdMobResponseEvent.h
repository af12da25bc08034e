#pragma once

#include <functional>
#include <string>

enum S2SRESULT_TYPE : int { ATTRIBUTED_TYPE = 0, NOT_ATTRIBUTED_TYPE = 1, FAILED_TYPE = 2 };

/// What came of a conversion: the campaign that the ad network credits with it, none, or an error.
class AdMobResponseEvent {
public:
    explicit AdMobResponseEvent(S2SRESULT_TYPE result) : _result(result) {}
    AdMobResponseEvent(std::string channel, std::string subchannel, std::string material, std::string country,
                       float price, S2SRESULT_TYPE result)
        : _channel(std::move(channel)), _subchannel(std::move(subchannel)), _material(std::move(material)),
          _country(std::move(country)), _price(price), _result(result) {}

    static AdMobResponseEvent failure(std::string error);
    /// Reads the body of a reply with status 200.
    static AdMobResponseEvent fromReply(const std::string& body);

    const std::string& GetChannel() const { return _channel; }
    const std::string& GetSubchannel() const { return _subchannel; }
    const std::string& GetMaterial() const { return _material; }
    const std::string& GetCountry() const { return _country; }
    float GetPrice() const { return _price; }
    S2SRESULT_TYPE GetResultType() const { return _result; }
    void SetErrorMsg(std::string error) { _error = std::move(error); }

    // For callers outside this repository.
    const std::string& GetErrorMsg() const { return _error; }

private:
    std::string _channel;
    std::string _subchannel;
    std::string _material;
    std::string _country;
    float _price = 0;
    S2SRESULT_TYPE _result;
    std::string _error;
};

/// Runs on the main thread; the event lives only as long as the call. May be null.
using AdMobResultCallback = std::function<void(const AdMobResponseEvent* event)>;
