#include "kit/webview.h"

#include "kit/app.h"

namespace kit {

void WebView::load(const Request& request) {
  last = request;
  loading = std::make_shared<bool>();
  post([this, wanted = std::weak_ptr(loading), url = request.url.empty() ? "about:blank" : request.url] {
    if (!wanted.expired() && delegate.shouldStartLoad(url) && !wanted.expired()) delegate.didFailLoad(url);
  });
}

void WebView::reload() {
  if (!last.url.empty() || !last.data.empty()) load(last);
}

}  // namespace kit
