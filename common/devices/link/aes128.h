#pragma once

#include <QtGlobal>
#include <memory>

/// The cipher of the interface packets: AES with a 128-bit key, block by block. One thread at a time may use an object.
class Aes128 {
public:
    static constexpr int kBlock = 16;

    explicit Aes128(const quint8 key[kBlock]);
    ~Aes128();
    Aes128(const Aes128 &) = delete;
    Aes128 &operator=(const Aes128 &) = delete;

    /// Change the whole blocks in place; what follows the last whole block stays as it is.
    void Encrypt(char *data, int length) const;
    void Decrypt(char *data, int length) const;

private:
    struct Contexts;
    std::unique_ptr<Contexts> contexts;
};
