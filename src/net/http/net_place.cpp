/*
 * Sorts a socket address by how near it lies: on this machine, in a private network or out in the
 * world. IPv4 addresses are looked up in a table of ranges. IPv6 addresses have rules of their
 * own, but one that carries an IPv4 address is judged by that, with the same table.
 */
#include "net/http/net_place.h"

#include <algorithm>
#include <arpa/inet.h>
#include <cstring>
#include <iterator>

namespace client {

namespace {

// `first` is in host byte order. `bits` must be 1 to 32, as a shift by 32 is undefined.
struct Range {
    uint32_t first;
    int32_t bits; // that are alike in all of them
    NetPlace::Kind place;
};
constexpr Range RANGES[] = {
    {0x00000000, 8, NetPlace::MACHINE},  // 0.0.0.0
    {0x7f000000, 8, NetPlace::MACHINE},  // 127.0.0.0
    {0x0a000000, 8, NetPlace::NETWORK},  // 10.0.0.0
    {0x64400000, 10, NetPlace::NETWORK}, // 100.64.0.0
    {0xa9fe0000, 16, NetPlace::NETWORK}, // 169.254.0.0
    {0xac100000, 12, NetPlace::NETWORK}, // 172.16.0.0
    {0xc0a80000, 16, NetPlace::NETWORK}, // 192.168.0.0
};

NetPlace::Kind PlaceOf(uint32_t address) {
    const auto range = std::ranges::find_if(
        RANGES, [&](const Range& each) { return (address ^ each.first) >> (32 - each.bits) == 0; });
    return range == std::end(RANGES) ? NetPlace::WORLD : range->place;
}

NetPlace::Kind PlaceOf(const in6_addr& address) {
    constexpr uint8_t NAT64[12] = {0x00, 0x64, 0xff, 0x9b};
    const uint8_t* bytes = address.s6_addr;
    if (IN6_IS_ADDR_LOOPBACK(&address))
        return NetPlace::MACHINE;
    if (IN6_IS_ADDR_V4MAPPED(&address) || IN6_IS_ADDR_V4COMPAT(&address) ||
        IN6_IS_ADDR_UNSPECIFIED(&address) || std::equal(std::begin(NAT64), std::end(NAT64), bytes)) {
        uint32_t inside;
        std::memcpy(&inside, bytes + sizeof NAT64, sizeof inside);
        return PlaceOf(ntohl(inside));
    }
    const bool isLocal = (bytes[0] & 0xfe) == 0xfc || IN6_IS_ADDR_LINKLOCAL(&address);
    return isLocal ? NetPlace::NETWORK : NetPlace::WORLD;
}

} // namespace

NetPlace::Kind NetPlace::Of(const sockaddr& address) {
    if (address.sa_family == AF_INET6)
        return PlaceOf(reinterpret_cast<const sockaddr_in6&>(address).sin6_addr);
    if (address.sa_family == AF_INET)
        return PlaceOf(ntohl(reinterpret_cast<const sockaddr_in&>(address).sin_addr.s_addr));
    return MACHINE;
}

} // namespace client
