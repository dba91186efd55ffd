/*
 * Runs the registered benchmarks and prints their results as a table in which each value stands
 * beside its limit. Benchmarks hand over their values and limits as counters, paired by name:
 * "figure X" belongs to "limit X", while a bare "limit" applies to the time of one iteration. A
 * value above its limit, or a benchmark that ended with an error, makes the program return 1.
 */
#include <benchmark/benchmark.h>

#include <QApplication>
#include <QRegularExpression>
#include <cstdio>

namespace {

/// "OpenAShow/scenes:50/iterations:1" as "Open a show (scenes: 50)".
std::string InWords(const benchmark::BenchmarkName &name) {
    QStringList cases = QString::fromStdString(name.function_name + '/' + name.args).split('/', Qt::SkipEmptyParts);
    // Finds the gaps between words without using up a letter: "StaticFadeOf255Pieces" becomes
    // "Static Fade Of 255 Pieces", then "Static fade of 255 pieces".
    static const QRegularExpression kBetweenWords("(?<=[a-z])(?=[A-Z0-9])|(?<=[A-Z0-9])(?=[A-Z][a-z])");
    QString words = cases.takeFirst().replace(kBetweenWords, " ").toLower();
    words[0] = words[0].toUpper();
    if (!cases.isEmpty()) {
        words += " (" + cases.join(", ").replace('_', ' ').replace(":", ": ") + ')';
    }
    return words.toStdString();
}

}  // namespace

/// Prints each figure with its limit, and remembers whether all held.
class CTable : public benchmark::BenchmarkReporter {
public:
    bool AllHold() const { return allHold; }

    // Prints nothing about the machine; returning false would keep the benchmarks from running.
    bool ReportContext(const Context &) override { return true; }

    void ReportRuns(const std::vector<Run> &runs) override {
        for (const Run &run : runs) {
            const std::string name = InWords(run.run_name);
            if (run.error_occurred) {
                printf("%-88s %s\n", name.c_str(), run.error_message.c_str());
                allHold = false;
                continue;
            }
            // Who declares figures of another kind alone isn't asked for its time.
            if (run.counters.count("limit") || run.counters.empty()) {
                // The accumulated time is in seconds and covers all iterations: 0.5 s over 100 of
                // them is 5 ms.
                const double milliseconds = 1000 * run.real_accumulated_time / double(run.iterations);
                PrintRow(name, milliseconds, "ms", run.counters, "limit");
            }
            for (const auto &[key, value] : run.counters) {
                if (key.rfind("figure ", 0) == 0) {
                    const std::string figure = key.substr(7);
                    PrintRow(name + ", " + figure, value, "", run.counters, "limit " + figure);
                }
            }
        }
        // Shows each result at once, even when the output goes to a pipe.
        fflush(stdout);
    }

private:
    void PrintRow(const std::string &name, double value, const char *unit, const benchmark::UserCounters &counters,
                  const std::string &limit) {
        const auto most = counters.find(limit);
        if (most == counters.end()) {
            printf("%-88s %12.4g %-2s %12s\n", name.c_str(), value, unit, "-");
            return;
        }
        // A value equal to its limit holds, which a limit of 0 depends on.
        const bool holds = value <= most->second;
        allHold = allHold && holds;
        printf("%-88s %12.4g %-2s %12.4g %-2s  %s\n", name.c_str(), value, unit, double(most->second), unit,
               holds ? "holds" : "DOES NOT HOLD");
    }

    bool allHold = true;
};

int main(int argc, char **argv) {
    // Takes the library's own flags out of the arguments before Qt sees them.
    benchmark::Initialize(&argc, argv);
    QApplication application(argc, argv);
    CTable table;
    benchmark::RunSpecifiedBenchmarks(&table);
    return table.AllHold() ? 0 : 1;
}
