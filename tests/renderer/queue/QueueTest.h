// Tests that queue render commands themselves, without nodes.
#pragma once
#include <functional>

#include "engine/director/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListenerCustom.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/gl.h"
#include "engine/renderer/queue/Renderer.h"
#include "tests/support/EngineTest.h"

class QueueTest : public EngineTest {
 protected:
  // One frame that draws what `queue` adds.
  void draw(const std::function<void()>& queue) {
    // The callback holds `queue` by reference, so the listener has to be removed before draw
    // returns; a later frame would otherwise call a function that no longer exists.
    auto listener = engine::EventListenerCustom::create(engine::Director::EVENT_AFTER_VISIT,
                                                        [&](engine::EventCustom*) { queue(); });
    director->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
    frame();
    director->getEventDispatcher()->removeEventListener(listener);
  }

  static unsigned whiteTexture() {
    // All bits set make each of the four channel bytes 255, in either byte order.
    unsigned name, white = ~0u;
    glGenTextures(1, &name);
    engine::GL::bindTexture2D(name);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &white);
    // The default minifying filter wants mipmaps; with the single level given here the texture
    // would count as incomplete and not be sampled.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    return name;
  }

  engine::Renderer* renderer = director->getRenderer();
};
