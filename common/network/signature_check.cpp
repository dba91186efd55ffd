/*
 * Wraps OpenSSL's verification in pieces: the constructor sets up key and digest, Add feeds the
 * data, and Matches ends it. state exists only if the key was read and the digest started; without
 * it Add does nothing and Matches is false.
 */
#include "common/network/signature_check.h"

#include <openssl/bio.h>
#include <openssl/evp.h>
#include <openssl/pem.h>

struct SignatureCheck::State {
    std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key{nullptr, EVP_PKEY_free};
    std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> digest{EVP_MD_CTX_new(), EVP_MD_CTX_free};
    bool isSound = true;
};

SignatureCheck::SignatureCheck(const QByteArray &publicKey) {
    // The BIO reads publicKey's bytes in place, which is enough as it ends with the constructor.
    const std::unique_ptr<BIO, decltype(&BIO_free)> text(BIO_new_mem_buf(publicKey.constData(), publicKey.size()),
                                                         BIO_free);
    auto fresh = std::make_unique<State>();
    fresh->key.reset(PEM_read_bio_PUBKEY(text.get(), nullptr, nullptr, nullptr));
    if (fresh->key &&
        EVP_DigestVerifyInit(fresh->digest.get(), nullptr, EVP_sha256(), nullptr, fresh->key.get()) == 1) {
        state = std::move(fresh);
    }
}

SignatureCheck::~SignatureCheck() = default;

void SignatureCheck::Add(const QByteArray &data) {
    if (state && EVP_DigestVerifyUpdate(state->digest.get(), data.constData(), size_t(data.size())) != 1) {
        // Add returns nothing, so a failed step is remembered for Matches.
        state->isSound = false;
    }
}

bool SignatureCheck::Matches(const QByteArray &signature) {
    return state && state->isSound &&
           EVP_DigestVerifyFinal(state->digest.get(), reinterpret_cast<const unsigned char *>(signature.constData()),
                                 size_t(signature.size())) == 1;
}
