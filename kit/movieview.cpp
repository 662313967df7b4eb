/*
 * Shows the pictures of a Movie in a view and tells the game how it goes. The view keeps the state
 * that is wanted and the one last told: want starts or halts the movie, and advance, called for
 * each living view through a shared list, fetches the picture and tells when it really moves or is
 * over. Calls to the game are posted and tied to a session, which ends with close or the view.
 */
#include "kit/movieview.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "kit/internal.h"

namespace kit {

namespace {

std::vector<MovieView*>& allViews() {
  static auto& views = *new std::vector<MovieView*>;  // views may outlive static objects
  return views;
}

}  // namespace

void internal::advanceMovies() {
  // Handlers are posted, not called from here, so they can't change the list during this loop.
  for (MovieView* view : allViews()) view->advance();
}

MovieView::MovieView() : View({}) {
  allViews().push_back(this);
  // The wish stays as it is; only whether it may run in the background or not is looked at again.
  listening = lifeNotices().listen([this](Life) { want(wanted); });
}

MovieView::~MovieView() { std::erase(allViews(), this); }

void MovieView::open(Movie::Source newSource, const std::string& newAddress) {
  close();
  source = newSource;
  address = newAddress;
  session = std::make_shared<bool>();
  rewind();
}

void MovieView::close() {
  setFullScreen(false);
  movie.reset();
  session.reset();
  wanted = told = Event::Stopped;
  failureTold = false;
  shown.bitmap = {};
}

// Opens it anew, since not every source can seek.
void MovieView::rewind() {
  // A failure is for good, so the failed movie is kept and a new play completes at once.
  if (movie && !movie->failure().empty()) return;
  // First, so that the old movie's threads have ended before the new one opens.
  movie.reset();
  movie = std::make_unique<Movie>(source, address);
}

// ---- Steering ----

void MovieView::play() {
  if (!movie) return;
  if (movie->hasEnded() && wanted == Event::Stopped) rewind();
  want(Event::Playing);
}

void MovieView::pause() {
  if (wanted == Event::Playing) want(Event::Paused);
}

void MovieView::resume() {
  if (wanted == Event::Paused) want(Event::Playing);
}

void MovieView::stop() {
  if (!movie) return;
  if (wanted != Event::Stopped) tell(Event::Stopped);
  rewind();
  want(Event::Stopped);
}

void MovieView::seek(double seconds) {
  if (movie) movie->seek(seconds);
}

void MovieView::want(Event state) {
  if (!movie) return;
  wanted = state;
  const bool runs = wanted == Event::Playing && !internal::inBackground();
  movie->setRunning(runs);
  // In the background wanted stays Playing while Paused is told. After the return, advance tells
  // Playing again.
  if (!runs && wanted != Event::Stopped && told != Event::Paused) tell(Event::Paused);
}

// ---- Events ----

void MovieView::advance() {
  if (!movie) return;
  if (movie->advance(shown.bitmap)) shown.markChanged();
  const bool failed = !movie->failure().empty();
  if (failed && !std::exchange(failureTold, true))
    postToOwner([call = onFailure, reason = movie->failure()] {
      if (call) call(reason);
    });
  if (wanted != Event::Playing) return;
  if (!failed && movie->isMoving() && told != Event::Playing) tell(Event::Playing);
  if (!failed && !movie->hasEnded()) return;
  // This wish tells nothing by itself, so Completed is the only event of the end.
  want(Event::Stopped);
  tell(Event::Completed);
}

void MovieView::tell(Event event) {
  told = event;
  postToOwner([this, event] {
    // A copy, since the handler may end the view and onEvent with it.
    if (const auto call = onEvent) call(event);
  });
}

void MovieView::postToOwner(std::function<void()> call) {
  // Only the view owns the session, so a call still waiting after its end is dropped before it
  // touches the view.
  post([session = std::weak_ptr(session), call = std::move(call)] {
    if (!session.expired()) call();
  });
}

// ---- Look ----

void MovieView::setPlace(const Rect& rect) {
  smallFrame = rect;
  setFrame(fullScreen && superview() ? superview()->bounds() : rect);
}

void MovieView::setFullScreen(bool full) {
  fullScreen = full && movie;
  if (fullScreen && superview()) superview()->addSubview(this);  // above the others
  setPlace(smallFrame);
}

const ViewPicture* MovieView::picture() {
  const Bitmap& bitmap = shown.bitmap;
  if (bitmap.pixels.empty()) return nullptr;
  shown.coversAll = fullScreen;
  shown.place = bounds();
  if (keepsRatio || fullScreen) {
    // The smaller scale fits both ways: 1920 by 1080 in 800 by 600 becomes 800 by 450, with 75
    // free above and below.
    const double scale = std::min(frame().width / bitmap.width, frame().height / bitmap.height);
    const double width = bitmap.width * scale, height = bitmap.height * scale;
    shown.place = {(frame().width - width) / 2, (frame().height - height) / 2, width, height};
  }
  return &shown;
}

void MovieView::touches(TouchPhase phase, std::span<const Touch> touches) {
  if (phase != TouchPhase::Ended || !bounds().contains(touches.front().position)) return;
  // A stopped movie is not started by a tap, since resume needs a paused one.
  wanted == Event::Playing ? pause() : resume();
}

}  // namespace kit
