/*
 * Times a small change to a large save through engine::Saves, next to writing a complete JSON file
 * and waiting for the disk. Both sides start with the same 200 lists of numbers, then change the
 * gold and one list per round. The engine's side either flushes each time or only ends the frame,
 * while the plain side syncs its file either way.
 */
#include <fcntl.h>
#include <nlohmann/json.hpp>
#include <unistd.h>

#include "bench.h"
#include "engine/storage/saves.h"

namespace {

using engine::Saves;

// 200 * 143 * 7 gives 200,200 bytes, as 123456 and its comma take seven.
constexpr int kKeys = 200;
constexpr int kNumbersPerKey = 143;  // with seven bytes per number, the save has 200 kB

// Times saving a purchase, which changes two values of a save of 200 kB. The simplest implementation writes
// the whole JSON immediately.
void Save200kB(benchmark::State& state, bool waitsForTheDisk) {
  BenchGame bench;
  nlohmann::json plain;
  const std::vector<int> numbers(kNumbersPerKey, 123456);
  for (int key = 0; key < kKeys; ++key) {
    Saves::Document("House").Set(Concat("group ", key), numbers);
    plain[Concat("group ", key)] = numbers;
  }
  Saves::Flush();
  state.counters["kB"] = std::filesystem::file_size(bench.dataFolder / "save.json") / 1000.0;

  const std::filesystem::path sideFile = bench.dataFolder / "plain.next";
  std::vector<int> changed = numbers;
  Compare(
      state,
      [&] {
        // A new value in each round, so that there is a real change to save.
        ++changed[0];
        Saves::Player().Set("gold", changed[0]);
        Saves::Document("House").Set("group 7", changed);
        if (waitsForTheDisk) {
          Saves::Flush();
        } else {
          Saves::EndFrame();
        }
      },
      [&] {
        plain["gold"] = changed[0];
        plain["group 7"] = changed;
        const std::string text = plain.dump();
        const int file = open(sideFile.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
        // The sync comes before the rename, or else the final name could refer to an incomplete
        // file after a crash.
        if (write(file, text.data(), text.size()) < 0 || fsync(file) != 0)
          state.SkipWithError("cannot write");
        close(file);
        std::filesystem::rename(sideFile, bench.dataFolder / "plain.json");
      });
}
BENCHMARK_CAPTURE(Save200kB, InTheFrame, false)->Iterations(200);
BENCHMARK_CAPTURE(Save200kB, UntilOnTheDisk, true)->Iterations(200);

}  // namespace
