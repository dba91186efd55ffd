#include "common/devices/link/aes128.h"

#include <openssl/evp.h>

struct Aes128::Contexts {
    using Context = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

    static Context Make(const quint8 *key, bool encrypt) {
        Context context(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
        EVP_CipherInit_ex(context.get(), EVP_aes_128_ecb(), nullptr, key, nullptr, encrypt ? 1 : 0);
        EVP_CIPHER_CTX_set_padding(context.get(), 0);
        return context;
    }

    explicit Contexts(const quint8 *key) : encrypt(Make(key, true)), decrypt(Make(key, false)) {}

    Context encrypt, decrypt;
};

namespace {

void Apply(EVP_CIPHER_CTX *context, char *data, int length) {
    const int whole = length / Aes128::kBlock * Aes128::kBlock;
    if (whole <= 0) {
        return;
    }
    auto *bytes = reinterpret_cast<unsigned char *>(data);
    int written = 0;
    EVP_CipherUpdate(context, bytes, &written, bytes, whole);
}

}  // namespace

Aes128::Aes128(const quint8 key[kBlock]) : contexts(std::make_unique<Contexts>(key)) {}

Aes128::~Aes128() = default;

void Aes128::Encrypt(char *data, int length) const {
    Apply(contexts->encrypt.get(), data, length);
}

void Aes128::Decrypt(char *data, int length) const {
    Apply(contexts->decrypt.get(), data, length);
}
