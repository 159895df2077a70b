#include "framework/general/device/DeviceInfo.h"

#include <gtest/gtest.h>

#include "framework/general/device/IAdvertisingIdentifier.h"
#include "framework/general/helpers/HashUtilities.h"
#include "framework/general/start/Services.h"
#include "framework/general/storage/StorageUtility.h"
#include "tests/engine/device/TemporaryFolder.h"

using namespace Modules::General;

namespace Street {

struct Postman : IAdvertisingIdentifier {
    std::vector<Callback> asked;
    void GetAdvertisingIdentifier(Callback callback, bool) override { asked.push_back(callback); }
    Engine::Task<std::string> GetAdvertisingIdentifierAsync(int, bool) override {
        return Engine::Task<std::string>::From("");
    }
    DESCRIBE(Postman, (IAdvertisingIdentifier))
};
DESCRIBED(Postman)

// Each test runs in a process of its own, as an installation does at its first start.
struct DeviceInfoTest : testing::Test {
    TemporaryFolder folder;
    std::shared_ptr<Postman> postman = std::make_shared<Postman>();
    std::vector<std::string> heard;
    std::function<void(const std::string&)> listener = [this](const std::string& id) { heard.push_back(id); };
    DeviceInfoTest() {
        setenv("FACETS_DEVICE_SALT", "0123456789abcdef0123456789abcdef", 1);
        Services::CreateServiceSingleton<IAdvertisingIdentifier, Postman>(postman);
    }
};

TEST_F(DeviceInfoTest, DerivesTheNameOnce) {
    Utilities::StorageUtility::Instance().Save("deviceIdKey", "");
    DeviceInfo::RequestDeviceId(listener);
    DeviceInfo::RequestDeviceId({});
    auto task = DeviceInfo::RequestDeviceIdAsync(1);
    ASSERT_EQ(postman->asked.size(), 3u);
    postman->asked[0]("38400000-8cf0-11bd-b23e-10b96e40000d");
    postman->asked[1]("another");
    std::string id = HashUtilities::Sha1Hash("38400000-8cf0-11bd-b23e-10b96e40000d0123456789abcdef0123456789abcdef");
    EXPECT_EQ(heard, std::vector{id});
    EXPECT_EQ(Utilities::StorageUtility::Instance().Load("deviceIdKey"), id);
    DeviceInfo::RequestDeviceId(listener);
    EXPECT_EQ(heard.size(), 2u);
    EXPECT_EQ(DeviceInfo::RequestDeviceIdAsync(1000).Result(), id);
    EXPECT_EQ(postman->asked.size(), 3u);
}

TEST_F(DeviceInfoTest, DevicesWithoutANumberDontShareAName) {
    DeviceInfo::RequestDeviceId(listener);
    postman->asked[0]("00000000-0000-0000-0000-000000000000");
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_EQ(heard[0].size(), 40u);
    EXPECT_NE(
        heard[0], HashUtilities::Sha1Hash("00000000-0000-0000-0000-0000000000000123456789abcdef0123456789abcdef"));
    EXPECT_EQ(Utilities::StorageUtility::Instance().Load("deviceIdKey"), heard[0]);
}

TEST_F(DeviceInfoTest, WithoutTheSaltNothingIsDerived) {
    unsetenv("FACETS_DEVICE_SALT");
    setenv("FACETS_DEPLOYMENT", "nowhere", 1);
    DeviceInfo::RequestDeviceId(listener);
    postman->asked[0]("38400000-8cf0-11bd-b23e-10b96e40000d");
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_NE(heard[0], HashUtilities::Sha1Hash("38400000-8cf0-11bd-b23e-10b96e40000d"));
}

TEST_F(DeviceInfoTest, KnowsTheStoredName) {
    Utilities::StorageUtility::Instance().Save("deviceIdKey", "stored");
    DeviceInfo::RequestDeviceId(listener);
    EXPECT_EQ(heard, std::vector<std::string>{"stored"});
    EXPECT_TRUE(postman->asked.empty());
    EXPECT_EQ(DeviceInfo::OperationSystemVersion(), "13");
}

}
