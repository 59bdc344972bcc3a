/*
 * Runs jobs on several threads, each after the jobs whose parts it needs, and skips a job when the
 * memory has a whole result for the same key. Run builds a Plan and starts the threads; each Work
 * loop takes a ready job, lets Do handle it without holding the lock, and then frees the jobs that
 * waited for it. The plan's mutex guards the queue and also made, changed and _parts. These belong
 * to Workers, so a later Run can use parts from an earlier one.
 */
#include "content/Workers.h"

#include "content/Files.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace content {

struct Workers::Plan {
    const std::vector<Job>& jobs;
    std::vector<size_t> waitsFor;             // how many jobs before this one are not done
    std::vector<std::vector<size_t>> before;  // the jobs that need this one's parts
    std::map<size_t, std::vector<std::string>> mistakes;

    std::mutex mutex;
    std::condition_variable turn;
    std::deque<size_t> ready;
    std::vector<size_t> running;  // the longest first
    size_t done = 0;

    explicit Plan(const std::vector<Job>& all) : jobs(all), waitsFor(all.size()), before(all.size()) {
        std::map<std::string, size_t> makers;
        for (size_t i = 0; i < all.size(); ++i) {
            for (const std::string& part : all[i].task.keeps) makers[part] = i;
        }
        for (size_t i = 0; i < all.size(); ++i) {
            for (const std::string& part : all[i].task.parts) {
                const auto maker = makers.find(part);
                if (maker == makers.end()) continue;  // made in an earlier run of these workers
                // A job that needs two parts of the same maker is listed twice here and counted
                // twice in waitsFor, so the two decrements in Work bring it to 0.
                before[maker->second].push_back(i);
                ++waitsFor[i];
            }
            if (waitsFor[i] > 0) continue;
            // Long jobs go to the front: with a and b ready, a long c gives c, a, b. Jobs that are
            // freed later join at the back.
            if (all[i].task.isLong) {
                ready.push_front(i);
            } else {
                ready.push_back(i);
            }
        }
    }
    // Jobs that still wait do not count. Once nothing is ready or running, nobody is left to free
    // them, so those behind a failed job do not hold up the end.
    bool IsOver() const { return ready.empty() && running.empty(); }
};

// Who has told the build to leave some to others means this too.
static size_t Cores() {
    const char* told = std::getenv("CMAKE_BUILD_PARALLEL_LEVEL");
    // Text that is no number gives 0, and hardware_concurrency may give 0 too; both become one
    // thread.
    return size_t(std::max(1, told ? std::atoi(told) : int(std::thread::hardware_concurrency())));
}

void Workers::Run(const std::vector<Job>& jobs) {
    Plan plan(jobs);
    std::vector<std::jthread> threads;
    const size_t count = std::min<size_t>(jobs.size(), Cores());
    for (size_t i = 0; i < count; ++i) threads.emplace_back([&] { Work(plan); });

    std::unique_lock lock(plan.mutex);
    // The lock is free while waiting but held again when progress is called, so a slow callback
    // holds up the workers. A wake-up before the end only checks the condition again; progress
    // comes when 100 ms are over.
    while (!plan.turn.wait_for(lock, std::chrono::milliseconds(100), [&] { return plan.IsOver(); })) {
        if (progress && !plan.running.empty()) progress(plan.done, jobs.size(), jobs[plan.running[0]].task.name);
    }
    // The workers need the lock to notice the end, and clear() joins them. Unlocking has to come
    // first, and after the join plan.mistakes can be read without the lock.
    lock.unlock();
    threads.clear();
    // The map is sorted by the job's index, so mistakes come in the order of the jobs, whichever
    // thread was first.
    for (const auto& [job, texts] : plan.mistakes) mistakes.insert(mistakes.end(), texts.begin(), texts.end());
}

void Workers::Work(Plan& plan) {
    std::unique_lock lock(plan.mutex);
    while (true) {
        plan.turn.wait(lock, [&] { return !plan.ready.empty() || plan.IsOver(); });
        if (plan.ready.empty()) return;
        const size_t job = plan.ready.front();
        plan.ready.pop_front();
        plan.running.push_back(job);
        lock.unlock();
        Do(plan, job);
        lock.lock();
        std::erase(plan.running, job);
        ++plan.done;
        // Jobs that need something from a failed one stay where they are: their turn never comes.
        if (!plan.mistakes.contains(job)) {
            for (const size_t next : plan.before[job]) {
                if (--plan.waitsFor[next] == 0) plan.ready.push_back(next);
            }
        }
        // Run and the idle workers wait on the same condition, so all are woken: some may find a
        // job, and after the last one everybody has to leave.
        plan.turn.notify_all();
    }
}

// Called without the lock, so that tasks run side by side; the lock is taken only to read part
// hashes and to store the result. Exceptions derived from std::exception become mistakes here,
// after those that the task had already reported.
void Workers::Do(Plan& plan, size_t index) {
    const Job& job = plan.jobs[index];
    const std::string& name = job.task.name;
    Output output(_work);
    std::vector<std::string> wrong;
    std::optional<Made> known;
    try {
        const std::string key = KeyOf(plan, job);
        known = _memory.Recall(name, key);
        if (known && !IsWhole(*known)) known.reset();
        if (!known) {
            // Its files are about to change, so what was known about them no longer holds, even if this fails.
            _memory.Forget(name);
            job.task.run(output);
            wrong = output.Mistakes();
            if (wrong.empty()) _memory.Remember(name, key, output.Result());
        }
    } catch (const base::BadData& mistake) {
        wrong = output.Mistakes();
        wrong.push_back(mistake.what());
    } catch (const std::exception& error) {
        wrong = output.Mistakes();
        wrong.push_back(name + ": " + error.what());
    }

    std::lock_guard lock(plan.mutex);
    // Counts whatever did not come from the memory, failed jobs too.
    changed += !known;
    if (!wrong.empty()) {
        plan.mistakes[index] = wrong;
        return;
    }
    const Made& result = made[name] = known ? *known : output.Result();
    // Has to be done before Work frees the waiting jobs, because KeyOf looks these hashes up with
    // at(), which throws for an unknown part.
    _parts.insert(result.parts.begin(), result.parts.end());
}

// Joins all that the result depends on. For parts it takes the hash of their bytes, not the key of
// their maker, so a maker that ran again with the same outcome does not make its users run again.
std::string Workers::KeyOf(Plan& plan, const Job& job) {
    std::string all = job.version + '\n' + job.task.settings;
    for (const auto& file : job.task.reads) all += '\n' + file.string() + ' ' + _memory.HashOf(file);
    std::lock_guard lock(plan.mutex);
    for (const std::string& part : job.task.parts) all += '\n' + part + ' ' + _parts.at(part);
    return Hash(all);
}

// A missing file counts as not whole, so deleting something from the work folder makes its task
// run again.
bool Workers::IsWhole(const Made& made) const {
    // A file newer than the memory was written by a run that was killed.
    const auto isGood = [&](const char* folder, const std::string& file) {
        std::error_code missing;
        const auto date = std::filesystem::last_write_time(_work / folder / file, missing);
        return !missing && date <= _memory.Date();
    };
    return std::ranges::all_of(made.files, [&](const std::string& file) { return isGood("data", file); }) &&
           std::ranges::all_of(made.parts, [&](const auto& part) { return isGood("parts", part.first); });
}

}  // namespace content
