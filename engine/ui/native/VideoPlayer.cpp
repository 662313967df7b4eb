#include "engine/ui/native/VideoPlayer.h"

#include <utility>

#include "engine/foundation/base/make.h"
#include "engine/foundation/base/numbers.h"
#include "engine/foundation/base/tellMistake.h"
#include "engine/platform/EAGLView.h"
#include "engine/platform/files/FileUtils.h"
#include "kit/movieview.h"

namespace engine::experimental::ui {

// It asks, since a node does not hear when one above it is hidden.
class VideoPlayer::Screen : public kit::MovieView {
 public:
  explicit Screen(const VideoPlayer& owner) : owner(owner) {}

  bool isHidden() const override {
    for (const Node* node = &owner; node; node = node->getParent())
      if (!node->isVisible()) return true;
    return !owner.isRunning() || owner.videoURL.empty();
  }

 private:
  const VideoPlayer& owner;
};

VideoPlayer* VideoPlayer::create() { return make<VideoPlayer>(); }

VideoPlayer::VideoPlayer() : videoView(std::make_unique<Screen>(*this)) {
  videoView->onEvent = [this](kit::MovieView::Event event) { onPlayEvent(int(event)); };
  videoView->onFailure = [this](const std::string& reason) {
    const OnBehalfOf script(askedBy);
    tellMistake("VideoPlayer: \"" + videoURL + "\" can't be played: " + reason);
  };
}

VideoPlayer::~VideoPlayer() = default;

// ---- The movie ----

void VideoPlayer::choose(Source source, const std::string& address) {
  videoURL = address;
  videoSource = source;
  askedBy = callingLine();
  playing = false;
  if (videoURL.empty())
    videoView->close();
  else if (source == Source::URL)
    videoView->open(kit::Movie::Source::URL, videoURL);
  else
    videoView->open(kit::Movie::Source::File, FileUtils::getInstance()->fullPathForFilename(videoURL));
}

// ---- Playing ----

void VideoPlayer::play() { videoView->play(); }
void VideoPlayer::stop() { videoView->stop(); }
void VideoPlayer::seekTo(float seconds) { videoView->seek(seconds); }

void VideoPlayer::pause() {
  pausedBefore = videoView->isPaused() || !isRunning();
  videoView->pause();
}

void VideoPlayer::resume() {
  const bool byScene = std::exchange(entering, false);
  if (!byScene || !pausedBefore) videoView->resume();
}

void VideoPlayer::onEnter() {
  entering = true;
  Widget::onEnter();
}

// ---- Look ----

void VideoPlayer::setKeepAspectRatioEnabled(bool value) {
  keepAspectRatioEnabled = value;
  videoView->setKeepsRatio(value);
}

void VideoPlayer::setFullScreenEnabled(bool value) { videoView->setFullScreen(value); }
bool VideoPlayer::isFullScreenEnabled() const { return videoView->isFullScreen(); }

// In every frame: the flags don't tell of a resized window.
void VideoPlayer::draw(Renderer* renderer, const Mat4& transform, unsigned flags) {
  Widget::draw(renderer, transform, flags);
  EAGLView* surface = EAGLView::current();
  if (!surface) return;
  if (videoView->superview() != surface) surface->addSubview(videoView.get());
  const kit::Rect frame = surface->frameOf(*this);
  const auto whole = [](double points) { return double(toInt(points + 0.001)); };  // 199.99999 is meant as 200
  videoView->setPlace({whole(frame.x), whole(frame.y), whole(frame.width), whole(frame.height)});
}

// ---- Events ----

void VideoPlayer::onPlayEvent(int event) {
  playing = EventType(event) == EventType::PLAYING;
  emit(eventCallback, EventType(event));
}

// The copy has the same movie, and stands at its start.
void VideoPlayer::copyOwnProperties(Widget* widget) {
  auto* model = dynamic_cast<VideoPlayer*>(widget);
  if (!model) return;
  choose(model->videoSource, model->videoURL);
  setKeepAspectRatioEnabled(model->keepAspectRatioEnabled);
  eventCallback = model->eventCallback;
}

}  // namespace engine::experimental::ui
