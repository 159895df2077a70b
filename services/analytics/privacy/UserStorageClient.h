#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/Callback.h"
#include "framework/container/http/HttpClient.h"

namespace Modules::Privacy {

// The maker's server that knows what players have agreed to. It is told each player's answer and, unless he has
// refused, the numbers by which advertisers know him, again and again until it accepts them, and says whether he has
// changed his mind elsewhere or has asked for his data to be deleted. For the main thread; without its deployment
// settings nothing is sent.
class UserStorageClient : public std::enable_shared_from_this<UserStorageClient> {
public:
    void FetchDeviceId();
    void FetchAdvertisingId(Engine::Action callback);
    // Tells the server when the device is known by other numbers than before.
    void RefreshIds();

    // Sends the player's answer. Nothing is sent without a network, nor while an earlier answer is still on its way.
    void SendAgreement();
    // Stores what the server says, then calls back. With a limited wait it calls back after half a second at the
    // latest.
    enum class Wait { Limited, Whole };
    void CheckUserState(Engine::Action callback, Wait wait);
    // The address of the terms, with the player's own token when the server knows him.
    void GetTermsAndPolicyURI(std::function<void(bool, const std::string&)> callback);

private:
    using Response = Halvex::Http::HttpResponse;
    void Ask(const std::shared_ptr<Halvex::Http::HttpRequest>& request, std::function<void(const Response&)> answer);
    // Repeats the whole message, with the values of that time, until the server takes it. An answer that `accept` can't
    // read isn't asked for again before the next occasion.
    void Post(const std::string& path, const std::string& message, bool& isPending,
        std::function<void(const std::string&)> accept, void (UserStorageClient::*repeat)());
    // It is confirmed when the server has said so in an earlier run or an hour ago as well: one odd answer, or two,
    // cost nobody what he has.
    void StoreDeletion(bool isWanted);
    void PostAgreement();
    void PostAdvertisingId();

    std::string advertisingId, deviceId;
    bool isAgreementPending = false, isAdvertisingIdPending = false;
    std::optional<float> deletionHeard; // the first time in this run, in real seconds
};

}
