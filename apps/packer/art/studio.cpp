/*
 * Turns a catalogue into files by making a list of jobs and letting a few threads work through it.
 * A shared counter hands each job to one thread, which writes the files it gets. A failed job
 * leaves its message in its own slot, so the others go on, no lock is needed, and all faults are
 * reported together in the order of the jobs.
 */
#include "studio.h"

#include <algorithm>
#include <thread>

namespace art {

void writeArt(const Catalogue& catalogue, const std::filesystem::path& pack, Cache& cache) {
    constexpr unsigned kMostThreads = 4;
    std::vector<std::function<Files()>> jobs{[&] { return catalogue.files; }};
    for (const auto& entry : catalogue.textures)
        jobs.push_back([&] { return makeTexture(entry.first, entry.second, cache); });
    // Sounds share one synthesizer.
    jobs.push_back([&] {
        Files files;
        for (const Sound& sound : catalogue.sounds)
            files.merge(makeSound(sound, cache));
        return files;
    });
    for (const Picture& single : catalogue.singles)
        jobs.push_back([&] { return makeSingle(single, cache); });

    std::atomic<size_t> next = 0;
    std::vector<std::string> faults(jobs.size());
    const auto work = [&] {
        for (size_t i; (i = next++) < jobs.size();) {
            try {
                for (const auto& [name, bytes] : jobs[i]())
                    writeFile(pack / name, bytes);
            } catch (const std::exception& error) {
                faults[i] = std::string(error.what()) + "\n";
            }
        }
    };
    std::vector<std::jthread> threads;
    // The number of processors may be reported as 0, so at least one thread starts.
    while (threads.size() < std::clamp(std::thread::hardware_concurrency(), 1u, kMostThreads))
        threads.emplace_back(work);
    // Joins the threads; the faults may be read only after this.
    threads.clear();

    std::string all;
    for (const std::string& fault : faults)
        all += fault;
    if (!all.empty()) throw Error(all);
}

} // namespace art
