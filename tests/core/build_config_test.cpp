/*
 * Checks that the server entry address counts as local for loopback hosts, with or without a
 * scheme, port or path, and not for others.
 */
#include "core/build_config.h"

#include <gtest/gtest.h>

namespace client {
namespace {

TEST(BuildConfigTest, KnowsAServiceOnThisMachine) {
    for (const auto& [url, isHere] : {std::pair("https://127.0.0.1:8443", true),
                                      {"localhost", true},
                                      {"https://[::1]/game", true},
                                      {"https://example.com", false},
                                      {"192.168.0.127", false}}) {
        BuildConfig::SetServerEntryUrl(url);
        EXPECT_EQ(BuildConfig::IsServiceHere(), isHere) << url;
    }
}

} // namespace
} // namespace client
