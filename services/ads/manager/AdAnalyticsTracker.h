#pragma once

#include <map>

#include "services/ads/manager/ModuleImplementors.h"

namespace Modules::Advertising {

// Turns what happens to advertisements into analytics events. Banners tell only shows, clicks and revenue.
class AdAnalyticsTracker {
public:
    using Intervals = std::map<AdModule, float>;

    void SendAdRequested(const ModuleImplementor& ads, const AdReport& report) const;
    void SendAdRespond(const ModuleImplementor& ads, const AdReport& report) const;
    void SendImpressionDataReceive(
        const ModuleImplementor& ads, const AdReport& report, const std::string& json, float revenue) const;
    void SendAdShow(const ModuleImplementor& ads, const AdReport& report, const std::string& placement) const;
    void SendAdClick(const ModuleImplementor& ads, const AdReport& report, const std::string& placement) const;
    void SendAdExpire(const ModuleImplementor& ads, const AdReport& report) const;

    // Every decision asks for one of these, so each placement sends it only once in the module's seconds, also over
    // restarts. Modules without such a time send none.
    void SendAdAvailabilityCheck(const ModuleImplementor& ads, bool isAvailable, const std::string& placement) const;
    void SetAdvertisingAvailabilityEventInfo(std::shared_ptr<const Intervals> value) {
        advertisingAvailabilityEventInfo = std::move(value);
    }

private:
    std::shared_ptr<const Intervals> advertisingAvailabilityEventInfo;
};

}
