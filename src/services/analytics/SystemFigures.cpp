/*
 * Gathers figures on the processor, storage, memory and battery from procfs, sysfs and system
 * calls, and hands them over as analytics parameters. Small helpers return an empty optional when
 * a file is missing or does not parse; the readers then leave the key out or put a fixed fallback
 * in its place. Apart from the bogomips value, which is kept after its first reading, the calls
 * share no state and need no order.
 */
#include "services/analytics/SystemFigures.h"

#include "core/device/MemoryTracker.h"

#include <fmt/core.h>
#include <sys/sysinfo.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <ctime>
#include <fstream>
#include <optional>

namespace Zelk::SystemFigures {

namespace {

constexpr int64_t megabyte = 1 << 20;

// Parses with operator>>, so a missing file, an empty one and one that does not begin with a T all
// end as nullopt. A string stops at the first blank.
template <class T>
std::optional<T> FirstValueOf(const std::filesystem::path& file) {
    T value{};
    return std::ifstream(file) >> value ? std::optional(value) : std::nullopt;
}

// The kernel gives kilohertz; the integer division cuts off the rest, so 2803200 becomes 2803.
std::optional<int> Megahertz(int core, const char* name) {
    const auto kilohertz = FirstValueOf<int>(fmt::format("/sys/devices/system/cpu/cpu{}/cpufreq/{}", core, name));
    return kilohertz ? std::optional(*kilohertz / 1000) : std::nullopt;
}

std::optional<double> BogoMips() {
    // Scanned on the first call and kept, even when nothing was found.
    static const std::optional<double> known = []() -> std::optional<double> {
        std::ifstream info("/proc/cpuinfo");
        std::string colon;
        double value = 0;
        for (std::string word; info >> word;) {
            // The colon stands as a word of its own, as in "bogomips : 5600.00", so it has to be
            // read away before the number.
            if ((word == "bogomips" || word == "BogoMIPS") && info >> colon >> value) return value;
        }
        return std::nullopt;
    }();
    return known;
}

// How near each core runs to its highest frequency, in percent.
std::string CoreUsages() {
    std::string usages;
    for (int core = 0; core < get_nprocs(); core++) {
        const auto now = Megahertz(core, "scaling_cur_freq"), highest = Megahertz(core, "cpuinfo_max_freq");
        // Stopping at the first unreadable core keeps a value's position in the list equal to its
        // core number. The check for 0 also guards the division below: 1800 of 2400 MHz gives 75.
        if (!now || highest.value_or(0) == 0) break;
        usages += fmt::format("{}{}", usages.empty() ? "" : ", ", *now * 100 / *highest);
    }
    return usages;
}

void AddBattery(AnalyticsParameters& figures) {
    const std::filesystem::path battery = "/sys/class/power_supply/BAT0";
    const std::string status = FirstValueOf<std::string>(battery / "status").value_or("Unknown");
    // The kernel writes "Not charging", of which the reading above keeps just the first word.
    figures.Set("battery_status", status == "Not" ? "NotCharging" : status);
    // An unreadable capacity is still sent, as -100, which cannot be mistaken for a real
    // percentage.
    figures.Set("battery_level", FirstValueOf<double>(battery / "capacity").value_or(-100));
    // The kernel counts in tenths of a degree: 315 becomes 31.
    if (const auto tenths = FirstValueOf<int>(battery / "temp")) figures.Set("battery_temperature", *tenths / 10);
}

// Never throws for an unreadable folder: a failing start or step turns the iterator into the end,
// and the sum so far is returned. Entries without a readable size have an error code of their own
// and are skipped.
int64_t SizeOf(const std::filesystem::path& folder) {
    std::error_code error, unreadable;
    int64_t bytes = 0;
    for (std::filesystem::recursive_directory_iterator entry(folder, error), end; entry != end;
         entry.increment(error)) {
        const auto size = entry->file_size(unreadable);
        if (!unreadable) bytes += int64_t(size);
    }
    return bytes;
}

double SecondsOf(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

}  // namespace

AnalyticsParameters ReadProcessorFacts() {
    AnalyticsParameters facts{{"cpu_cores_count", get_nprocs()}, {"cpu_64bit", sizeof(void*) == 8}};
    for (const auto& [key, file] : {std::pair("cpu_min_frequency", "cpuinfo_min_freq"),
                                    {"cpu_max_frequency", "cpuinfo_max_freq"},
                                    {"cpu_min_scaling_frequency", "scaling_min_freq"},
                                    {"cpu_max_scaling_frequency", "scaling_max_freq"}}) {
        if (const auto frequency = Megahertz(0, file)) facts.Set(key, *frequency);
    }
    if (utsname system{}; uname(&system) == 0) facts.Set("cpu_supported_abis", std::string(system.machine));
    return facts;
}

AnalyticsParameters ReadStorage(const std::filesystem::path& writableFolder, const std::filesystem::path& dataFolder) {
    std::error_code error;
    const auto disk = std::filesystem::space(writableFolder, error);
    const int64_t used = error ? 0 : int64_t(disk.capacity - disk.free);
    // This call overwrites the error of the disk query, so the used space must be worked out
    // before it.
    const auto program = std::filesystem::file_size("/proc/self/exe", error);
    const int64_t application = SizeOf(dataFolder) + (error ? 0 : int64_t(program));
    return {{"storage_used", used / megabyte}, {"application_size_on_disk", application / megabyte}};
}

AnalyticsParameters ReadClocksAndBattery() {
    AnalyticsParameters figures;
    if (const auto speed = BogoMips()) figures.Set("cpu_bogo_mips", *speed);
    if (const auto frequency = Megahertz(0, "scaling_cur_freq")) figures.Set("cpu_clock_speed", *frequency);
    if (const std::string usages = CoreUsages(); !usages.empty()) figures.Set("cpu_all_cores_usages", usages);
    figures.Set("rigwell_ram_usage", MemoryTracker::HeapInUse() / megabyte);
    AddBattery(figures);
    return figures;
}

AnalyticsParameters ReadMemory() {
    AnalyticsParameters figures;
    if (int64_t all = 0, resident = 0; std::ifstream("/proc/self/statm") >> all >> resident) {
        // The file counts in pages: 51200 resident pages of 4096 bytes are 200 MB.
        figures.Set("real_ram_usage", resident * getpagesize() / megabyte);
    }
    if (struct sysinfo system{}; sysinfo(&system) == 0) {
        figures.Set("free_ram", int64_t(system.freeram) * system.mem_unit / megabyte);
    }
    return figures;
}

ProcessorTimes ReadProcessorTimes() {
    // The second clock belongs to the calling thread, so two readings can be compared only if the
    // same thread took both.
    return {SecondsOf(CLOCK_MONOTONIC), SecondsOf(CLOCK_THREAD_CPUTIME_ID), SecondsOf(CLOCK_PROCESS_CPUTIME_ID)};
}

}  // namespace Zelk::SystemFigures
