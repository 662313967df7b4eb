// The native web control of a device that has no browser engine: it asks its delegate whether a page may load, and then
// reports that loading failed. So it never has a page, a history or a script to run, and it shows nothing.
#pragma once
#include <memory>
#include <string>

#include "kit/view.h"

namespace kit {

class WebView : public View {
 public:
  // Each may end the view.
  struct Delegate {
    virtual bool shouldStartLoad(const std::string& url) = 0;
    virtual void didFinishLoad(const std::string& url) = 0;
    virtual void didFailLoad(const std::string& url) = 0;

   protected:
    ~Delegate() = default;
  };

  // What is to be shown. With `data` the URL is only the base of its links.
  struct Request {
    std::string url;
    std::string data{}, type{}, encoding{};
  };

  explicit WebView(Delegate& delegate) : View({}), delegate(delegate) {}

  void load(const Request& request);  // in place of one under way; the delegate hears in the next turn
  void reload();                      // the last request
  void stopLoading() { loading.reset(); }
  const Request& lastRequest() const { return last; }

  // ---- These need a page ----
  bool canGo(int /*steps in the history*/) const { return false; }
  void go(int /*steps*/) {}
  void evaluate(const std::string& /*script*/) {}
  bool scalesPageToFit = false;

 private:
  Delegate& delegate;
  Request last;
  std::shared_ptr<bool> loading;  // lives as long as the request under way
};

}  // namespace kit
