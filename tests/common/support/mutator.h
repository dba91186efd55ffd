#pragma once

#include <QByteArrayList>
#include <QDeadlineTimer>
#include <QJsonValue>
#include <functional>
#include <random>

/// Damages files and datagrams in a few places, so that most of them can still be read. The same seed does the same.
class CMutator {
public:
    explicit CMutator(unsigned seed) : random(seed) {}

    /// Of a text with one tag on each line: values, attributes and elements, now and then bytes.
    QByteArray Xml(const QByteArray &xml);
    /// Values, members and entries, now and then bytes.
    QByteArray Json(const QByteArray &json);
    /// Bytes and length; mostly near the beginning, where the heads of packets are.
    QByteArray Bytes(QByteArray bytes);

    int Below(int end) { return int(random() % unsigned(std::max(end, 1))); }
    template <class List>
    auto OneOf(const List &list) {
        return *(std::begin(list) + Below(int(std::size(list))));
    }

private:
    QByteArray Number(const QByteArray &old);
    void ChangeAttribute(QByteArray &tag);
    void ChangeElement(QByteArrayList &lines, int first);
    QJsonValue Changed(const QJsonValue &value);

    std::mt19937 random;
};

/// How far a test of mutants goes: MUTANTS, MUTANT_SEED and MUTANT_SECONDS of the environment.
struct MutantRun {
    explicit MutantRun(int usualCount);

    int count;
    unsigned seed;
    QDeadlineTimer end{QDeadlineTimer::Forever};
};

/// Gives `tryOne` a mutator for one seed after the other, until the test fails. It returns whether its mutant could be
/// opened, as most must. With MUTANTS set, each seed is printed first, so that the last one tells what crashed.
void TryMutants(int usualCount, const std::function<bool(CMutator &)> &tryOne);
