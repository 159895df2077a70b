#include "framework/general/settings/Deployment.h"

#include <gtest/gtest.h>

namespace Modules::General {

TEST(DeploymentTest, SecretsGoOutEncryptedOrStayOnThisMachine) {
    const std::pair<const char*, bool> addresses[] = {{"https://api.example", true},
        {"https://api.example:8443/v2?x=1", true}, {"http://127.0.0.1:80", true}, {"http://localhost:8080/api", true},
        {"http://localhost", true}, {"", false}, {"https://", false}, {"https:///api", false},
        {"http://api.example", false}, {"http://127.0.0.1:80@elsewhere.example/", false},
        {"http://localhost:80@elsewhere.example/", false}, {"http://127.0.0.1:80\\@elsewhere.example/", false},
        {"http://127.0.0.1.elsewhere.example/", false}, {"http://localhost:x/", false},
        {"https://api.example/\nHost: elsewhere", false}, {"file:///etc/passwd", false}};
    for (const auto& [address, isSecure] : addresses) {
        setenv("FACETS_PAPER_SERVER", address, 1);
        EXPECT_EQ(Deployment::GetSecureAddress("paper.server", "Paper"), isSecure ? address : "") << address;
    }
    setenv("FACETS_PAPER_SERVER", "https://api.example/v2/", 1);
    EXPECT_EQ(Deployment::GetSecureAddress("paper.server", "Paper"), "https://api.example/v2");
}

}
