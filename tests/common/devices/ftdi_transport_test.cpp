#include <gtest/gtest.h>

#include <vector>

#include "common/devices/transport/ftdi_transport.h"

namespace {

class FakeFtdi : public FtdiDriver {
public:
    void SetProductId(quint16 vendor, quint16 product) override { ids = {vendor, product}; }
    int Count() override { return int(chips.size()); }
    bool Info(int index, FtdiInfo &info) override {
        if (index >= Count()) {
            return false;
        }
        info = chips[size_t(index)];
        return true;
    }
    QString Place(int index) override { return index < Count() ? chips[size_t(index)].serial : QString(); }
    void *Open(int index) override { return &chips[size_t(index)]; }
    void Close(void *) override { closed++; }
    int Read(void *, char *, int room) override { return readResult > room ? room + 1 : readResult; }
    int Write(void *, const char *, int length) override { return length - missing; }
    bool Purge(void *) override { return true; }

    std::vector<FtdiInfo> chips = {{"S1", "USB serial"}, {"S2", "The OL DMX512 interface"}, {"S3", "OL DMX512"}};
    std::vector<quint16> ids;
    int closed = 0, readResult = 0, missing = 0;
};

}  // namespace

TEST(FtdiTransport, OpensInterfacesAndStaysWithItsOwn) {
    FakeFtdi driver;
    CFtdiTransport transport(driver);
    int slept = 0;
    transport.sleep = [&](int ms) {
        slept += ms;
        return true;
    };
    EXPECT_EQ(transport.Count(), 3);
    EXPECT_EQ(driver.ids, (std::vector<quint16>{0x0403, 0x9321}));
    EXPECT_FALSE(transport.Open(0)) << "no DMX interface";
    ASSERT_TRUE(transport.Open(1));
    EXPECT_EQ(slept, 2000);
    EXPECT_FALSE(transport.Open(2)) << "another chip";
    EXPECT_EQ(driver.closed, 1);
    EXPECT_FALSE(transport.Open(3));
    driver.chips.erase(driver.chips.begin());
    ASSERT_TRUE(transport.Open(0));

    driver.missing = 1;
    EXPECT_FALSE(transport.Write("packet", true));
    char bytes[4];
    driver.readResult = -5;
    EXPECT_EQ(transport.Read(bytes, 4), 0);
    driver.readResult = 100;
    EXPECT_EQ(transport.Read(bytes, 4), 4);
}
