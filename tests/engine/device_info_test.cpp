/*
 * Feeds DeviceInfo::Read with a made-up tree of the text files in which Linux describes its
 * hardware. Each test writes what it needs below its own root, reads it back through that root and
 * compares the fields; files that aren't there leave a value for unknown.
 */
#include "engine/platform/device_info.h"

#include <fstream>
#include <gtest/gtest.h>

namespace client {

class DeviceInfoTest : public testing::Test {
protected:
    // The test's name is part of the path, so tests don't meet in one directory.
    std::filesystem::path root = std::filesystem::path(testing::TempDir()) /
                                 testing::UnitTest::GetInstance()->current_test_info()->name();
    void SetUp() override { std::filesystem::remove_all(root); }
    void TearDown() override { std::filesystem::remove_all(root); }
    void Write(const std::string& path, const std::string& text) {
        // The directories must exist first, since opening a stream creates just the file.
        std::filesystem::create_directories((root / path).parent_path());
        std::ofstream(root / path) << text << "\n";
    }
};

TEST_F(DeviceInfoTest, ReadsAPhone) {
    Write("proc/cpuinfo", "processor\t: 0\nBogoMIPS\t: 38.40\n\nprocessor\t: 1\n\nHardware\t: Some Chip 845");
    Write("sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq", "1766400");
    Write("sys/devices/system/cpu/cpu1/cpufreq/cpuinfo_max_freq", "2803200");
    Write("proc/meminfo", "MemTotal:        5842932 kB\nMemFree: 1 kB");
    Write("sys/class/power_supply/battery/type", "Battery");
    Write("sys/class/power_supply/battery/capacity", "42");
    Write("sys/class/power_supply/battery/status", "Discharging");
    Write("sys/class/power_supply/usb/type", "USB");
    Write("proc/net/route", "Iface\tDestination\nrmnet0\t000200C0\t0\nrmnet0\t00000000\t010200C0");
    DeviceInfo info = DeviceInfo::Read(root);
    EXPECT_EQ(info.processorType, "Some Chip 845");
    EXPECT_EQ(info.processorCount, 2);
    // The fastest core counts, from kHz to MHz: 2803200 / 1000 = 2803.
    EXPECT_EQ(info.processorFrequency, 2803);
    // From kB to MB, rounded down: 5842932 / 1024 = 5705.99.
    EXPECT_EQ(info.systemMemorySize, 5705);
    EXPECT_FLOAT_EQ(info.batteryLevel, 0.42f);
    EXPECT_EQ(info.batteryStatus, BatteryStatus::DISCHARGING);
    // Only the second route, with the destination 00000000, is the default one, and rmnet0 is a
    // carrier's interface.
    EXPECT_EQ(info.network, NetworkReachability::CARRIER_DATA);
}

TEST_F(DeviceInfoTest, ClaimsNothingItCantKnow) {
    // SetUp removed the root, so there is no file at all to read.
    DeviceInfo info = DeviceInfo::Read(root);
    EXPECT_EQ(info.processorFrequency, 0);
    EXPECT_EQ(info.batteryLevel, -1);
    EXPECT_EQ(info.network, NetworkReachability::NOT_REACHABLE);
    // Both lines are default routes, but lo leads back to the device itself, so eth0 decides.
    Write("proc/net/ipv6_route", "00000000000000000000000000000000 00 x 00 x 1 2 3 4       lo\n"
                                 "00000000000000000000000000000000 00 x 00 x 1 2 3 4     eth0");
    EXPECT_EQ(DeviceInfo::Read(root).network, NetworkReachability::LOCAL_AREA);
}

} // namespace client
