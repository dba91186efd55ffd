/*
 * Reaches FTDI chips through libftdi. Count fills a linked list of devices, which the calls that
 * take an index walk through; before the first Count they find nothing. Open turns an entry into a
 * context of its own, and that is the handle for Read, Write, Purge and Close. The lock guards the
 * list, its context and the ids; calls on a handle don't take it, so a slow transfer doesn't keep
 * a search waiting.
 */
#include "common/platform/ftdi_driver.h"

#include <ftdi.h>
#include <libusb.h>
#include <mutex>

namespace {

constexpr int kTimeoutMs = 2000;
constexpr int kTransferSize = 576;

using Context = std::unique_ptr<ftdi_context, decltype(&ftdi_free)>;

Context MakeContext() {
    return Context(ftdi_new(), &ftdi_free);
}

class CLibFtdiDriver : public FtdiDriver {
public:
    explicit CLibFtdiDriver(Context listContext) : context(std::move(listContext)) {}
    // The list goes first, while the context that its devices came from still exists.
    ~CLibFtdiDriver() override { Forget(); }

    // The list at hand stays as it is; the new ids count from the next Count on.
    void SetProductId(quint16 newVendor, quint16 newProduct) override {
        const std::lock_guard<std::mutex> guard(lock);
        vendor = newVendor;
        product = newProduct;
    }

    // Frees the old list before the library overwrites the pointer to it, so an index means the
    // same device only until the next call. A failed search is negative and becomes 0.
    int Count() override {
        const std::lock_guard<std::mutex> guard(lock);
        Forget();
        return qMax(0, ftdi_usb_find_all(context.get(), &devices, vendor, product));
    }

    bool Info(int index, FtdiInfo &info) override {
        const std::lock_guard<std::mutex> guard(lock);
        libusb_device *device = At(index);
        // The library is told one byte less than there is, so the last one stays zero and ends the
        // text: at most 64 and 16 characters. On failure info is left untouched.
        char description[65] = {}, serial[17] = {};
        if (!device || ftdi_usb_get_strings(context.get(), device, nullptr, 0, description, sizeof description - 1,
                                            serial, sizeof serial - 1) < 0) {
            return false;
        }
        info.description = QString::fromLatin1(description);
        info.serial = QString::fromLatin1(serial);
        return true;
    }

    QString Place(int index) override {
        const std::lock_guard<std::mutex> guard(lock);
        libusb_device *device = At(index);
        return device ? QStringLiteral("%1/%2")
                            .arg(libusb_get_bus_number(device))
                            .arg(libusb_get_device_address(device))  // each plugging in has another one
                      : QString();
    }

    void *Open(int index) override {
        const std::lock_guard<std::mutex> guard(lock);
        libusb_device *device = At(index);
        if (!device) {
            return nullptr;
        }
        // Frees itself if opening fails. Once released below, it belongs to the caller until he
        // hands it to Close.
        Context opened = MakeContext();
        if (!opened || ftdi_usb_open_dev(opened.get(), device) < 0) {
            return nullptr;
        }
        opened->usb_read_timeout = kTimeoutMs;
        opened->usb_write_timeout = kTimeoutMs;
        ftdi_read_data_set_chunksize(opened.get(), kTransferSize);
        ftdi_write_data_set_chunksize(opened.get(), kTransferSize);
        return opened.release();
    }

    void Close(void *handle) override {
        // Takes the handle back, and frees it at the end of the scope, after the device was
        // closed.
        const Context closing(static_cast<ftdi_context *>(handle), &ftdi_free);
        ftdi_usb_close(closing.get());
    }

    int Read(void *handle, char *to, int room) override {
        return ftdi_read_data(static_cast<ftdi_context *>(handle), reinterpret_cast<unsigned char *>(to), room);
    }
    int Write(void *handle, const char *data, int length) override {
        return ftdi_write_data(static_cast<ftdi_context *>(handle), reinterpret_cast<const unsigned char *>(data),
                               length);
    }
    bool Purge(void *handle) override { return ftdi_tcioflush(static_cast<ftdi_context *>(handle)) >= 0; }

private:
    void Forget() {
        if (devices) {
            ftdi_list_free(&devices);
        }
        devices = nullptr;
    }

    // Follows index links: 2 leads to the third entry, or to null in a list of two. The caller
    // holds the lock.
    libusb_device *At(int index) const {
        const ftdi_device_list *entry = devices;
        while (entry && index-- > 0) {
            entry = entry->next;
        }
        return entry ? entry->dev : nullptr;
    }

    std::mutex lock;
    Context context;
    ftdi_device_list *devices = nullptr;
    int vendor = 0x0403;
    int product = 0x9321;
};

}  // namespace

// The context is made before the driver, so that a failure gives null and no driver without a
// context.
std::unique_ptr<FtdiDriver> MakeSystemFtdiDriver() {
    Context context = MakeContext();
    if (!context) {
        return nullptr;
    }
    return std::make_unique<CLibFtdiDriver>(std::move(context));
}
