// The native movie control: it shows a movie in its frame, or alone in the view that it lies in. Its only button is
// itself: a tap pauses and resumes. In the background it pauses until the return. Without a movie all steering does
// nothing.
#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "kit/app.h"
#include "kit/movie.h"
#include "kit/view.h"

namespace kit {

class MovieView : public View {
 public:
  enum class Event { Playing, Paused, Stopped, Completed };  // Playing comes when the pictures really move

  MovieView();
  ~MovieView() override;

  // Posted, and never called for a movie that was closed meanwhile. They may end the view.
  std::function<void(Event)> onEvent;
  std::function<void(const std::string& reason)> onFailure;  // once; each play is then completed at once

  void open(Movie::Source source, const std::string& address);  // shows its first picture
  void close();

  // ---- Steering ----
  void play();  // after the end from the start
  void pause();
  void resume();  // only what is paused
  void stop();    // back to the first picture
  void seek(double seconds);
  bool isPaused() const { return wanted == Event::Paused; }

  // ---- Look ----
  void setPlace(const Rect& rect);  // the frame, unless it has the full screen
  void setKeepsRatio(bool keep) { keepsRatio = keep; }
  void setFullScreen(bool full);  // keeps the ratio; ends with the movie's closing
  bool isFullScreen() const { return fullScreen; }

  // ---- View ----
  const ViewPicture* picture() override;
  void touches(TouchPhase phase, std::span<const Touch> touches) override;

  void advance();  // for the run loop

 private:
  void rewind();
  void want(Event state);
  void tell(Event event);
  void postToOwner(std::function<void()> call);

  Movie::Source source = Movie::Source::File;
  std::string address;
  std::unique_ptr<Movie> movie;
  std::shared_ptr<bool> session;  // lives from opening to closing
  Event wanted = Event::Stopped;  // by the game or a tap; never Completed
  Event told = Event::Stopped;
  bool failureTold = false;

  Rect smallFrame;
  bool keepsRatio = false, fullScreen = false;
  ViewPicture shown;
  Signal<Life>::Listening listening;
};

}  // namespace kit
