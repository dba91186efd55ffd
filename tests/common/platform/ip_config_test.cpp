#include "common/platform/ip_config.h"

#include <gtest/gtest.h>

TEST(IpConfig, TheGatewayIsThatOfTheDefaultRoute) {
    const QByteArray routes =
        "Iface\tDestination\tGateway \tFlags\tRefCnt\tUse\tMetric\tMask\t\tMTU\tWindow\tIRTT\n"
        "eth0\t0001A8C0\t00000000\t0001\t0\t0\t100\t00FFFFFF\t0\t0\t0\n"
        "eth0\t00000000\t0101A8C0\t0003\t0\t0\t100\t00000000\t0\t0\t0\n"
        "wlan0\t0002A8C0\t00000000\t0001\t0\t0\t100\t00FFFFFF\t0\t0\t0\n"
        "broken\n";
    EXPECT_EQ(GatewayFromRoutes(routes, "eth0"), "192.168.1.1");
    EXPECT_EQ(GatewayFromRoutes(routes, "wlan0"), "");
    EXPECT_EQ(GatewayFromRoutes("", "eth0"), "");
}

TEST(IpConfig, AnUnknownInterfaceChangesNothing) {
    bool dhcp = true;
    QString gateway = "as it was";
    EXPECT_FALSE(SystemIpConfig().Query("no such thing", dhcp, gateway));
    EXPECT_TRUE(SystemIpConfig().Query("lo", dhcp, gateway));
    EXPECT_FALSE(dhcp);
    EXPECT_EQ(gateway, "as it was");
}
