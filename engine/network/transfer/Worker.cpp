/*
 * Runs work on threads of their own and brings the results to the main thread. A table owns the
 * workers by id: add() enters one, and the last function that run() hands to the scheduler takes
 * it out. Reports look their worker up by id when their turn comes, so after a cancel they do
 * nothing. The scheduler must run functions in the order in which it gets them.
 */
#include "engine/network/transfer/Worker.h"

#include <csignal>
#include <cstdlib>
#include <map>
#include <memory>
#include <system_error>

#include "engine/director/Director.h"
#include "engine/foundation/time/Scheduler.h"
#include "kit/app.h"

namespace engine::network {

struct Worker::All {
  std::map<Id, std::unique_ptr<Worker>> workers;
  Id lastId = 0;
  kit::Signal<kit::Life>::Listening listening;

  All() {
    Director::whenEnded(endAll);
    listening = kit::lifeNotices().listen([](kit::Life step) {
      if (step == kit::Life::WillTerminate) endAll();
    });
    std::atexit(joinAll);  // a script's os.exit: no time to end the owners, whose code may be running
  }
};

Worker::All& Worker::all() {
  static auto& all = *new All;  // the script state may close after static objects have ended
  return all;
}

// A std::thread that is destroyed while joinable ends the program. After run()'s last function the
// work has already returned, so this wait is short.
Worker::~Worker() {
  if (thread.joinable()) thread.join();
}

// ---- On the main thread ----

Worker* Worker::add(Ref* owner) {
  if (!Director::hasInstance()) return nullptr;
  auto worker = std::make_unique<Worker>();
  worker->id = ++all().lastId;
  worker->scheduler = Director::getInstance()->getScheduler();
  worker->owner = owner;
  return (all().workers[all().lastId] = std::move(worker)).get();
}

Worker* Worker::find(Id id) {
  const auto found = all().workers.find(id);
  return found == all().workers.end() ? nullptr : found->second.get();
}

Worker::Id Worker::start(Ref* owner, Work work) {
  Worker* worker = add(owner);
  if (!worker) return 0;
  // Shared, because the catch below still needs the work when no thread could be made.
  const auto shared = std::make_shared<Work>(std::move(work));
  try {
    worker->thread = std::thread([worker, shared] {
      sigset_t signals;  // a peer that hangs up must not end the program
      sigemptyset(&signals);
      sigaddset(&signals, SIGPIPE);
      pthread_sigmask(SIG_BLOCK, &signals, nullptr);
      worker->run(*shared);
    });
  } catch (const std::system_error&) {  // no thread is to be had: the work gives up at once, and reports that
    worker->cancelled = true;
    worker->run(*shared);
  }
  return worker->id;
}

Worker::Id Worker::runHere(Ref* owner, const Work& work) {
  Worker* worker = add(owner);
  if (!worker) return 0;
  worker->run(work);
  return worker->id;
}

void Worker::cancel(Id id) {
  if (Worker* worker = id ? find(id) : nullptr) worker->stop();
}

bool Worker::exists(Id id) { return find(id); }

// The flag is set before the lock is taken: a change under way is waited for, and the next one
// sees the flag. A waker set later is not called, so the work must look at isCancelled() after
// setting one.
void Worker::stop() {
  silenced = true;
  cancelled = true;
  std::lock_guard guard(cancelMutex);
  if (waker) waker();
}

void Worker::joinAll() {
  for (auto& [id, worker] : all().workers) worker->stop();
  for (auto& [id, worker] : all().workers)
    if (worker->thread.joinable()) worker->thread.join();
}

void Worker::endAll() {
  joinAll();
  std::exchange(all().workers, {});  // owners that end here look for their workers
}

// ---- Inside the work ----

void Worker::run(const Work& work) {
  work(*this);
  // extract() takes the entry out before the worker and its owner end, so an owner's destructor
  // that calls cancel() meets a table in order.
  scheduler->performFunctionInEngineThread([id = id] { all().workers.extract(id); });
}

void Worker::post(Report report) {
  scheduler->performFunctionInEngineThread([id = id, report = std::move(report)] {
    const Worker* worker = find(id);
    if (!worker || worker->silenced) return;
    const RefPtr<Ref> kept = worker->owner;
    report();
  });
}

// If 10, 11 and 12 percent arrive before the next frame, the first queues a function, the others
// only replace its report, and 12 is told.
void Worker::postLatest(std::size_t subject, Report report) {
  std::lock_guard guard(latestMutex);
  if (!latest.insert_or_assign(subject, std::move(report)).second) return;
  post([this, subject] {
    std::unique_lock lock(latestMutex);
    // Taken out under the lock but run without it: a report that ends all workers joins a thread
    // that may be waiting for this mutex.
    const auto waiting = latest.extract(subject);
    lock.unlock();
    waiting.mapped()();
  });
}

bool Worker::unlessCancelled(const std::function<bool()>& change) {
  std::lock_guard guard(cancelMutex);
  return !cancelled && change();
}

void Worker::setWaker(std::function<void()> function) {
  std::lock_guard guard(cancelMutex);
  waker = std::move(function);
}

}  // namespace engine::network
