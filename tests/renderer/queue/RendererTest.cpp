/*
 * Runs real frames and checks what the renderer draws, in which order and in how many draw calls.
 * Work is queued inside the function given to draw, and most results are checked once the frame is
 * over. Custom commands append their number to `drawn`, which shows the order, while squares are
 * checked by reading pixels back. Tests that need several renderings in one frame call render()
 * themselves and read the pixels at once.
 */
#include "engine/renderer/queue/Renderer.h"

#include <cmath>
#include <functional>
#include <memory>

#include "engine/renderer/gl/GLProgramState.h"
#include "engine/renderer/gl/GLStateCache.h"
#include "engine/renderer/gl/gl.h"
#include "engine/renderer/queue/CustomCommand.h"
#include "engine/renderer/queue/GroupCommand.h"
#include "engine/renderer/queue/QuadCommand.h"
#include "engine/renderer/queue/TrianglesCommand.h"
#include "engine/renderer/texture/Texture2D.h"
#include "tests/renderer/queue/QueueTest.h"

using namespace engine;

namespace {

class RendererTest : public QueueTest {
 protected:
  static RefPtr<Texture2D> white() {
    auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData("\xff\xff\xff\xff", 4, PixelFormat::RGBA8888, 1, 1);
    return texture;
  }
  // The corners stand in the order top left, bottom left, top right, bottom right. Positions grow
  // upwards but the texture's second coordinate grows downwards, so the upper corners have 0
  // there.
  static PositionColorTexQuad square(float x, float y, float size, const Color4B& color) {
    return {{{x, y + size, 0}, color, {0, 0}},
            {{x, y, 0}, color, {0, 1}},
            {{x + size, y + size, 0}, color, {1, 0}},
            {{x + size, y, 0}, color, {1, 1}}};
  }
  // addQuads returns room for one quad inside the queue, and the quad is written straight into it.
  void addSquare(float order, const PositionColorTexQuad& quad, Texture2D* shown) {
    *renderer->addQuads(order, state, shown, BlendFunc::ALPHA_PREMULTIPLIED, 1) = quad;
  }
  void addSquare(float order, const PositionColorTexQuad& quad) { addSquare(order, quad, texture); }

  // A command that writes down when it is drawn.
  std::unique_ptr<CustomCommand> note(float order, int number) {
    auto command = std::make_unique<CustomCommand>();
    command->init(order);
    // The command belongs to the caller and the function refers to the fixture; a command
    // destroyed before its turn leaves no number behind.
    command->func = [this, number] { drawn.push_back(number); };
    return command;
  }

  GLProgramState* state = GLProgramState::getOrCreateWithGLProgramName("ShaderPositionTextureColor_noMVP");
  // The two look alike but are separate textures, so only their identity can keep quads from
  // merging.
  RefPtr<Texture2D> texture = white(), otherTexture = white();
  std::vector<int> drawn;
};

TEST_F(RendererTest, CommandsAreDrawnByOrderThenArrivalAndWithoutANumberLast) {
  // By index: 6 (-2) and 3 (-1) come first, then 1, 4 and 7, because -0.0f equals 0 and arrival
  // decides. Next are 0 and 5 with order 1, and the NaN at 2 is last. NaN compares false with
  // everything, so sorting by a plain less-than would have no valid order.
  const float orders[] = {1, 0, std::nanf(""), -1, 0, 1, -2, -0.0f};
  std::vector<std::unique_ptr<CustomCommand>> commands;
  for (int i = 0; i < 8; ++i) commands.push_back(note(orders[i], i));
  draw([&] {
    for (auto& command : commands) renderer->addCommand(command.get());
  });
  EXPECT_EQ(drawn, (std::vector{6, 3, 1, 4, 7, 0, 5, 2}));
}

TEST_F(RendererTest, GroupsAreDrawnWhole) {
  // Orders inside the group count only there: 3 (-5) precedes 2 (5), but both stay between 1 and
  // 4, at the place of the group's own order 0.
  auto before = note(0, 1), inside = note(5, 2), insideToo = note(-5, 3), after = note(0, 4);
  GroupCommand group;
  draw([&] {
    renderer->addCommand(before.get());
    group.init(0);
    renderer->addCommand(&group);
    renderer->pushGroup(group.getQueueId());
    renderer->addCommand(inside.get());
    renderer->addCommand(insideToo.get());
    renderer->popGroup();
    renderer->addCommand(after.get());
  });
  EXPECT_EQ(drawn, (std::vector{1, 3, 2, 4}));
}

TEST_F(RendererTest, AGroupOfAnEarlierFrameHasNoQueueOfItsOwn) {
  GroupCommand group;
  // Only this frame calls init; the next one uses the group with the id left from here. What is
  // queued under that old id must still be drawn, and exactly once.
  draw([&] { group.init(0); });
  auto command = note(0, 1);
  draw([&] {
    renderer->addCommand(&group);
    renderer->pushGroup(group.getQueueId());
    renderer->addCommand(command.get());
    addSquare(0, square(100, 100, 50, Color4B::GREEN));
    renderer->popGroup();
    renderer->popGroup();  // one too many
  });
  EXPECT_EQ(drawn, std::vector{1});
  EXPECT_COLOR(Color4B::GREEN, pixel(120, 120));
}

TEST_F(RendererTest, TransparentCommandsComeLastFromTheHighestOrderDownWithDepthTest) {
  // The opaque command has the highest order, yet it is drawn first; the transparent ones follow
  // as 2, then 1.
  auto low = note(1, 1), high = note(2, 2), opaque = note(9, 3);
  low->setTransparent(true);
  high->setTransparent(true);
  bool depthTest = false;
  // The depth test is read while the command is drawn, because it is off again once the frame is
  // over.
  high->func = [&] {
    depthTest = glIsEnabled(GL_DEPTH_TEST);
    drawn.push_back(2);
  };
  draw([&] {
    for (auto command : {low.get(), high.get(), opaque.get()}) renderer->addCommand(command);
  });
  EXPECT_EQ(drawn, (std::vector{3, 2, 1}));
  EXPECT_TRUE(depthTest);
  EXPECT_FALSE(glIsEnabled(GL_DEPTH_TEST));
}

// ---- Quads ----

TEST_F(RendererTest, NeighboursOfOneMaterialAreOneDrawCall) {
  auto green = Color4B::GREEN;
  auto between = note(0, 0);
  // A quad counts as two triangles, so six vertices: two quads give 12, three give 18 and six give
  // 36.
  struct Case {
    const char* name;
    std::function<void()> queue;
    int drawCalls, vertices;
  };
  QuadCommand command;
  PositionColorTexQuad quads[] = {square(0, 0, 9, green), square(10, 0, 9, green)};
  const Case cases[] = {
      {"nothing", [] {}, 0, 0},
      {"the same material",
       [&] {
         addSquare(0, quads[0]);
         addSquare(0, quads[1]);
       },
       1, 12},
      {"another texture",
       [&] {
         addSquare(0, quads[0]);
         addSquare(0, quads[1], otherTexture);
       },
       2, 12},
      {"a command between",
       [&] {
         addSquare(0, quads[0]);
         // The custom command runs code of its own at this point, so the quads around it cannot be
         // joined. It adds no draw call to the count itself.
         renderer->addCommand(between.get());
         addSquare(0, quads[1]);
       },
       2, 12},
      {"sorted side by side",
       [&] {
         // Texture and order alternate together, so sorting puts three quads of each texture side
         // by side and two draw calls are enough.
         for (float order : {0, 1, 0, 1, 0, 1}) addSquare(order, quads[0], order ? otherTexture : texture);
       },
       2, 36},
      {"with a quad command",
       [&] {
         addSquare(0, quads[0]);
         command.init(0, texture->getName(), state, BlendFunc::ALPHA_PREMULTIPLIED, quads, 2, Mat4::IDENTITY);
         renderer->addCommand(&command);
       },
       1, 18},
  };
  for (auto& [name, queue, drawCalls, vertices] : cases) {
    SCOPED_TRACE(name);
    draw(queue);
    EXPECT_EQ(renderer->getBatchCount(), drawCalls);
    EXPECT_EQ(renderer->getVertexCount(), vertices);
  }
}

TEST_F(RendererTest, LaterAndHigherQuadsCoverTheOthers) {
  QuadCommand command;
  PositionColorTexQuad unit = square(0, 0, 1, Color4B::BLUE);
  draw([&] {
    // Here the order beats arrival: red with order 2 comes first but covers the green of order 1
    // where they overlap, at x 325 to 350. In the pair with order 0, the later green wins.
    addSquare(2, square(300, 100, 50, Color4B::RED));
    addSquare(0, square(100, 100, 50, Color4B::RED));
    addSquare(0, square(125, 100, 50, Color4B::GREEN));
    addSquare(1, square(325, 100, 50, Color4B::GREEN));
    // The unit square is scaled first and then moved, so it covers 200 to 240 both ways; x = 245
    // is just outside and stays black.
    Mat4 transform;
    transform.translate(200, 200, 0);
    transform.scale({40, 40, 1});
    command.init(0, texture->getName(), state, BlendFunc::ALPHA_PREMULTIPLIED, &unit, 1, transform);
    renderer->addCommand(&command);
    unit = square(0, 0, 0, Color4B::RED);  // the queue has its own copy
  });
  EXPECT_COLOR(Color4B::RED, pixel(110, 110));
  EXPECT_COLOR(Color4B::GREEN, pixel(140, 110));
  EXPECT_COLOR(Color4B::RED, pixel(340, 110));
  EXPECT_COLOR(Color4B::GREEN, pixel(360, 110));
  EXPECT_COLOR(Color4B::BLUE, pixel(220, 220));
  EXPECT_COLOR(Color4B(0, 0, 0, 255), pixel(245, 220));
}

TEST_F(RendererTest, WhatIsNotSentAgainIsStillWhatWasQueued) {
  const Color4B red = Color4B::RED, green = Color4B::GREEN, nothing(0, 0, 0, 255);
  draw([&] {
    // The colours go through the same quad twice, a change, an empty rendering between equal quads
    // and one between different quads. If the renderer skips sending vertices it believes the
    // buffer still holds, a wrong belief shows the previous colour.
    for (const Color4B& color : {red, red, green, nothing, red, green, green, nothing, nothing, green, red}) {
      glClear(GL_COLOR_BUFFER_BIT);
      // `nothing` is the colour the window is expected to have after the clear, so no quad is
      // queued for it.
      if (color != nothing) addSquare(0, square(0, 0, 50, color));
      renderer->render();
      EXPECT_COLOR(color, pixel(25, 25));
    }
  });
}

TEST_F(RendererTest, AFrameThatChangesNothingSendsNothing) {
  Color4B color = Color4B::GREEN;
  // The extra render() splits the frame into two renderings, and the count of sent vertices covers
  // both.
  const auto twoCameras = [&] {
    addSquare(0, square(0, 0, 50, Color4B::RED));
    renderer->render();
    addSquare(0, square(100, 0, 50, color));
  };
  // Two quads have 8 corners, which the first frame must send. Sent vertices are counted by
  // corner, unlike the six per quad of getVertexCount.
  for (int sent : {8, 0, 0}) {
    draw(twoCameras);
    EXPECT_EQ(renderer->getSentVertexCount(), sent);
  }
  color = Color4B::BLUE;
  draw(twoCameras);
  // Only the second quad changed, so its 4 corners are sent and the red ones are reused.
  EXPECT_EQ(renderer->getSentVertexCount(), 4);
  EXPECT_COLOR(Color4B::RED, pixel(25, 25));
  EXPECT_COLOR(Color4B::BLUE, pixel(125, 25));
}

TEST_F(RendererTest, FramesOfChangingSizesEachShowTheirOwnQuads) {
  int number = 0;
  // Sizes jump up and down and each is repeated, so that a buffer still holding another frame's
  // quads would be noticed.
  for (int count : {1, 171, 3, 3000, 12000, 340})
    for (int again = 0; again < (count < 200 ? 30 : 4); ++again) {
      // The factor 37 is odd, so its multiples repeat modulo 256 only after 256 frames. The 102
      // frames here therefore all differ in red, and a leftover quad cannot pass for a current
      // one.
      const Color4B color(std::uint8_t(++number * 37), 100, 0, 255);
      draw([&] {
        // There are 120 squares to a row, 4 apart, in rows 3 high. The last of 12000 starts at
        // (476, 297).
        for (int i = count; i--;) addSquare(0, square(float(i % 120 * 4), float(i / 120 * 3), 3, color));
      });
      for (int i : {0, count / 2, count - 1})
        ASSERT_TRUE(isColor(color, pixel(float(i % 120 * 4 + 1), float(i / 120 * 3 + 1)))) << i << " of " << count;
    }
}

TEST_F(RendererTest, AnyNumberOfQuadsIsOneDrawCall) {
  draw([&] {
    // With the green one there are 20001 quads and 80004 corners, more than a 16-bit index can
    // reach. The green square is queued last, so it would be lost if indices wrapped around.
    for (int i = 0; i < 20000; ++i) addSquare(0, square(0, 0, 1, Color4B::RED));
    addSquare(0, square(100, 100, 50, Color4B::GREEN));
  });
  EXPECT_EQ(renderer->getBatchCount(), 1);
  EXPECT_EQ(renderer->getVertexCount(), 20001 * 6);
  EXPECT_COLOR(Color4B::GREEN, pixel(120, 120));
}

TEST_F(RendererTest, TrianglesAreTransformedAndMerged) {
  PositionColorTexQuad corners = square(0, 0, 50, Color4B::GREEN);
  // The first three corners make the upper left half of the square: offset (10, 40) is green and
  // (40, 10) stays black. Index 4 is one past the four vertices, so the third command must draw
  // nothing there, while the batch count stays 1.
  const std::uint16_t indices[] = {0, 1, 2}, wrong[] = {0, 1, 4};
  TrianglesCommand commands[3];
  draw([&] {
    for (int i = 0; i < 3; ++i) {
      Mat4 transform;
      transform.translate(float(100 + i * 100), 100, 0);
      commands[i].init(0, texture->getName(), state, BlendFunc::DISABLE,
                       {&corners.topLeft, i == 2 ? wrong : indices, 4, 3}, transform);
      renderer->addCommand(&commands[i]);
    }
  });
  EXPECT_EQ(renderer->getBatchCount(), 1);
  EXPECT_COLOR(Color4B::GREEN, pixel(210, 140));
  EXPECT_COLOR(Color4B(0, 0, 0, 255), pixel(240, 110));
  EXPECT_COLOR(Color4B(0, 0, 0, 255), pixel(310, 140));  // an index without a vertex
}

// ---- Lifetimes ----

TEST_F(RendererTest, CommandsThatEndWhileTheyAreQueuedAreNotDrawn) {
  // By order the sequence is 1, 4, 2, 3. Number 1 is destroyed before drawing starts, and number 4
  // destroys number 2 just before its turn, which leaves 4 and 3.
  auto ends = note(0, 1), victim = note(3, 2), last = note(4, 3), first = note(2, 4);
  first->func = [&] {
    victim.reset();
    // The line after this still uses what the function captured, so the running function has to
    // outlive its command.
    first.reset();
    drawn.push_back(4);
  };  // ends itself too
  draw([&] {
    for (auto command : {last.get(), ends.get(), victim.get(), first.get()}) renderer->addCommand(command);
    ends.reset();
  });
  EXPECT_EQ(drawn, (std::vector{4, 3}));
}

TEST_F(RendererTest, ACommandThatIsUsedTwiceInAFrameIsDrawnTwice) {
  auto command = note(1, 1);
  draw([&] {
    renderer->addCommand(command.get());
    // The use already queued keeps order 1 and the old function; init and the new function apply
    // to the second use, which is drawn first with order 0.
    command->init(0);
    command->func = [this] { drawn.push_back(2); };
    renderer->addCommand(command.get());
  });
  EXPECT_EQ(drawn, (std::vector{2, 1}));
}

TEST_F(RendererTest, ACommandThatEndsTakesItsEarlierUsesAlong) {
  auto command = note(0, 1), other = note(0, 2);
  draw([&] {
    // The same command is queued three times, and destroying it must withdraw all three entries,
    // not just the latest.
    for (int i = 0; i < 3; ++i) {
      renderer->addCommand(command.get());
      command->init(0);
    }
    renderer->addCommand(other.get());
    command.reset();  // what its functions call may be gone as well
  });
  EXPECT_EQ(drawn, std::vector{2});
}

TEST_F(RendererTest, WhatIsQueuedWhileDrawingWaitsForTheNextRendering) {
  auto outer = note(0, 1), inner = note(0, 2);
  outer->func = [&] {
    // This goes into the queue while it is being drawn; the plain frame() further down, which
    // queues nothing through draw, is what brings `inner` out.
    renderer->addCommand(inner.get());
    renderer->render();  // refused
    drawn.push_back(1);
  };
  draw([&] { renderer->addCommand(outer.get()); });
  EXPECT_EQ(drawn, std::vector{1});
  frame();
  EXPECT_EQ(drawn, (std::vector{1, 2}));
}

}  // namespace
