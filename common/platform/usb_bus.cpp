/*
 * Finds USB devices and talks to them through libusb. Searching, opening and closing hold one
 * mutex, since they use the library's device list and the set of names in use; transfers don't
 * take it, so a slow one holds up no search. Open gives out a pointer to an Opened, which the
 * transfers unwrap and Close deletes. Only CountAll refreshes the list here, so it has to run
 * before Place or Open can find a device that was just plugged in.
 */
#include "common/platform/usb_bus.h"

#include <usb.h>
#include <mutex>
#include <set>
#include <string>

namespace {

using UsbDevice = struct usb_device;  // a function has the same name

constexpr int kTimeoutMs = 5000;
constexpr int kConfiguration = 1;
constexpr int kInterface = 0;
constexpr int kOut = 0x02;
// The bit 0x80 means towards the computer, so this is endpoint 1, while kOut is endpoint 2.
constexpr int kIn = 0x81;
constexpr int kVendorRequestIn = 0xC1;

class CLibUsbBus : public UsbBus {
public:
    CLibUsbBus() { usb_init(); }

    int CountAll() override {
        const std::lock_guard<std::mutex> guard(lock);
        Rescan();
        int count = 0;
        ForEach([&](UsbDevice *) {
            count++;
            return false;
        });
        return count;
    }

    QString Place(int nthMatch, quint16 vendor, quint16 product) override {
        const std::lock_guard<std::mutex> guard(lock);
        const UsbDevice *found = Find(nthMatch, vendor, product);
        return found ? QString::fromStdString(NameOf(found)) : QString();
    }

    void *Open(int nthMatch, quint16 vendor, quint16 product, int &productId, QString &productText) override {
        const std::lock_guard<std::mutex> guard(lock);
        UsbDevice *found = Find(nthMatch, vendor, product);
        // A second Open of the same device ends here, before it could disturb the one that is in
        // use.
        if (!found || inUse.count(NameOf(found))) {
            return nullptr;
        }

        usb_dev_handle *handle = usb_open(found);
        if (!handle) {
            return nullptr;
        }
        // The configuration has to be set before an interface is claimed. When either fails, the
        // handle must be closed here, as nobody else knows it yet.
        if (usb_set_configuration(handle, kConfiguration) < 0 || usb_claim_interface(handle, kInterface) < 0) {
            usb_close(handle);
            return nullptr;
        }
        productId = found->descriptor.idProduct;
        char text[256] = {};
        // A device without a readable text still opens; its description is empty then.
        const int length = usb_get_string_simple(handle, found->descriptor.iProduct, text, sizeof text);
        productText = length > 0 ? QString::fromLatin1(text, length) : QString();
        qDebug("Description =%s", qPrintable(productText));
        // The name is stored because Close has to erase the very same one, and a rescan in between
        // may have dropped the device from the list.
        auto *opened = new Opened{handle, NameOf(found)};
        inUse.insert(opened->name);
        return opened;
    }

    void Close(void *handle) override {
        // The handle must come from Open and is gone afterwards. No transfer may still run on it,
        // since nothing here waits for one.
        const std::unique_ptr<Opened> opened(static_cast<Opened *>(handle));
        const std::lock_guard<std::mutex> guard(lock);
        usb_release_interface(opened->handle, kInterface);
        usb_close(opened->handle);
        inUse.erase(opened->name);
    }

    int Control(void *handle, int request, int index, char *to, int length) override {
        // The value field of the request is always 0; callers choose only request and index.
        return usb_control_msg(HandleOf(handle), kVendorRequestIn, request, 0, index, to, length, kTimeoutMs);
    }
    int BulkWrite(void *handle, const char *data, int length) override {
        return usb_bulk_write(HandleOf(handle), kOut, data, length, kTimeoutMs);
    }
    int BulkRead(void *handle, char *to, int length) override {
        return usb_bulk_read(HandleOf(handle), kIn, to, length, kTimeoutMs);
    }
    QString LastError() override { return QString::fromLocal8Bit(usb_strerror()); }

private:
    struct Opened {
        usb_dev_handle *handle;
        std::string name;
    };

    static usb_dev_handle *HandleOf(void *handle) { return static_cast<Opened *>(handle)->handle; }
    /// Each plugging in has another one.
    static std::string NameOf(const UsbDevice *device) {
        // Bus and device file, for example "001/004".
        return std::string(device->bus->dirname) + '/' + device->filename;
    }

    // Both calls answer a negative count on a machine without a USB bus.
    static void Rescan() {
        // The busses come first, as devices are looked for on the busses already known.
        usb_find_busses();
        usb_find_devices();
    }

    // Until the visitor says true.
    template <class Visitor>
    static void ForEach(Visitor visit) {
        for (struct usb_bus *bus = usb_get_busses(); bus; bus = bus->next) {
            for (UsbDevice *device = bus->devices; device; device = device->next) {
                if (visit(device)) {
                    return;
                }
            }
        }
    }

    static UsbDevice *Find(int nthMatch, quint16 vendor, quint16 product) {
        UsbDevice *found = nullptr;
        ForEach([&](UsbDevice *device) {
            // The order of the tests matters: the count goes down only at devices that match. It
            // starts at 0, so with 1 the first match lowers it to 0 and the second one is taken.
            if (device->descriptor.idVendor == vendor && device->descriptor.idProduct == product && nthMatch-- == 0) {
                found = device;
            }
            return found != nullptr;
        });
        return found;
    }

    std::mutex lock;  // the library keeps one list for all
    std::set<std::string> inUse;
};

}  // namespace

UsbBus &SystemUsbBus() {
    // Made at the first call, so usb_init has run before any search.
    static CLibUsbBus bus;
    return bus;
}
