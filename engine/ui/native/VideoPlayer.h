// A movie from a file or a URL, in the widget's rectangle. The device's player shows it above all that the scene draws,
// upright and unclipped, as long as the widget is visible and in the running scene. A tap pauses and resumes it.
// Events come in the next turn of the run loop, never from inside a call.
#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/ui/Widget.h"

namespace engine::experimental::ui {

class VideoPlayer : public engine::ui::Widget {
 public:
  enum class EventType { PLAYING, PAUSED, STOPPED, COMPLETED };
  using EventCallback = std::function<void(Ref* sender, EventType)>;

  static VideoPlayer* create();
  VideoPlayer();
  ~VideoPlayer() override;

  // ---- The movie: one that can't be played is one log line, and is completed as soon as it is played ----
  virtual void setFileName(const std::string& fileName) { choose(Source::FILE_NAME, fileName); }
  virtual const std::string& getFileName() const { return videoURL; }  // or the URL, if that was set last
  virtual void setURL(const std::string& url) { choose(Source::URL, url); }
  virtual const std::string& getURL() const { return videoURL; }

  // ---- Playing: nothing happens without a movie ----
  virtual void play();  // after the end from the start
  virtual void stop();
  virtual void seekTo(float seconds);
  void pause() override;   // the movie, in place of the node's actions and timers; also on leaving the scene
  void resume() override;  // also on entering it, if leaving has paused it
  virtual bool isPlaying() const { return playing; }  // by the last event

  // ---- Look ----
  virtual void setKeepAspectRatioEnabled(bool enabled);
  virtual bool isKeepAspectRatioEnabled() const { return keepAspectRatioEnabled; }
  virtual void setFullScreenEnabled(bool enabled);  // until another movie is chosen
  virtual bool isFullScreenEnabled() const;
  void onEnter() override;
  using Widget::draw;
  void draw(Renderer* renderer, const Mat4& transform, unsigned flags) override;

  // ---- Events ----
  virtual void addEventListener(const EventCallback& callback) { eventCallback = callback; }
  virtual void onPlayEvent(int event);

 protected:
  Widget* createCloneInstance() override { return create(); }
  void copyOwnProperties(Widget* model) override;

 private:
  enum class Source { FILE_NAME, URL };
  class Screen;
  void choose(Source source, const std::string& address);

  bool playing = false;
  bool pausedBefore = false;  // the last pause() was not the scene's, or found it paused
  bool entering = false;      // the next resume() is the scene's
  bool keepAspectRatioEnabled = false;
  std::string videoURL;
  std::string askedBy;  // the line of the script: opening fails later
  Source videoSource = Source::FILE_NAME;
  EventCallback eventCallback;
  std::unique_ptr<Screen> videoView;
};

}  // namespace engine::experimental::ui
