#include <gtest/gtest.h>

#include "common/platform/ftdi_driver.h"
#include "common/platform/usb_bus.h"

TEST(Usb, AMachineWithoutInterfacesIsOrdinary) {
    int productId = 0;
    QString text;
    EXPECT_GE(SystemUsbBus().CountAll(), 0);
    EXPECT_EQ(SystemUsbBus().Open(0, 0xFFFF, 0xFFFF, productId, text), nullptr);

    const std::unique_ptr<FtdiDriver> driver = MakeSystemFtdiDriver();
    if (!driver) {
        return;
    }
    driver->SetProductId(0xFFFF, 0xFFFF);
    FtdiInfo info;
    EXPECT_EQ(driver->Count(), 0);
    EXPECT_FALSE(driver->Info(0, info));
    EXPECT_EQ(driver->Open(0), nullptr);
}
