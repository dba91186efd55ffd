#pragma once

#include <QByteArray>
#include <memory>

/// Checks data that arrives piece by piece against a signature (SHA-256 with an RSA or elliptic-curve key).
class SignatureCheck {
public:
    /// The public key as PEM text.
    explicit SignatureCheck(const QByteArray &publicKey);
    ~SignatureCheck();

    bool HasKey() const { return state != nullptr; }
    void Add(const QByteArray &data);
    /// Once, at the end. False whenever anything is wrong.
    bool Matches(const QByteArray &signature);

private:
    struct State;
    std::unique_ptr<State> state;
};
