#pragma once

#include <gtest/gtest.h>
#include <QSignalSpy>
#include <QTest>

#include "common/devices/device_manager.h"
#include "tests/common/devices/fake_usb_bus.h"
#include "tests/common/support/loopback.h"
#include "tests/standin/interface_rack.h"

/// For tests of a desk with a network full of interfaces. As loopback has no broadcast, its searches go to its own
/// address, where the rack hears them.
class NetworkInterfaces : public testing::Test {
protected:
    NetworkInterfaces() { EXPECT_TRUE(devices.OpenNetworkSocket(deskAddress)); }

    static QString AddressOf(int number) { return LoopbackAddress(number + 2); }

    void Add(int count) {
        for (int i = 0; i < count; ++i) {
            rack.Add(AddressOf(rack.Count()));
        }
    }

    /// All interfaces that are listed then, in the order of the rack.
    QList<DeviceRef> Search() { return Search(devices); }
    static QList<DeviceRef> Search(CDeviceManager &manager) {
        QSignalSpy finished(&manager, &CDeviceManager::searchFinished);
        manager.StartSearch({});
        EXPECT_TRUE(finished.wait(60000));
        return manager.OpenList();
    }

    template <class Work>
    auto Ask(const DeviceRef &record, Work work) {
        using Result = std::invoke_result_t<Work, CDeviceLink &>;
        QObject context;
        std::optional<Result> result;
        devices.Ask(record, work, &context, [&](const Result &answer) { result = answer; });
        EXPECT_TRUE(QTest::qWaitFor([&] { return result.has_value(); }, 20000));
        return result.value_or(Result());
    }

    void ExpectNoComplaints() {
        for (int i = 0; i < rack.Count(); ++i) {
            const QStringList complaints =
                rack.With(i, [](CWiredInterface &interface) { return interface.complaints; });
            EXPECT_TRUE(complaints.isEmpty()) << "interface " << i << ": " << complaints.join(", ").toStdString();
        }
    }

    static DeviceManagerOptions Options() {
        DeviceManagerOptions options = DeviceManagerOptions::ForDesk();
        options.reopenMs = 50;
        return options;
    }

    const QString deskAddress = LoopbackAddress();
    CInterfaceRack rack{deskAddress};
    CFakeUsbBus bus;
    CDeviceManager devices{Options(), TestDeviceKeys(), bus, nullptr};
};
