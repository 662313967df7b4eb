/*
 * Clears a GL surface, presents it and reads a corner pixel back, at its first size and after a
 * resize, then starts the test program again to run the picture tests under OpenGL ES 2.
 */
#include "kit/surface.h"

#include <GLES2/gl2.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <string>

#include "kit/drive.h"

using Pixel = std::array<std::uint8_t, 4>;

TEST(Surface, DrawsWithoutADisplayAndFollowsItsSize) {
  auto surface = kit::Surface::open({480, 320});
  ASSERT_TRUE(surface);
  ASSERT_TRUE(surface->makeCurrent());
  EXPECT_EQ(surface->pixelWidth(), 480);
  glClearColor(1, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  surface->present();
  EXPECT_EQ(kit::drive::readPixel(479, 319), (Pixel{255, 0, 0, 255}));

  GLuint texture;
  glGenTextures(1, &texture);
  // glGenTextures only reserves a name; binding it makes the object that glIsTexture looks for
  // after the resize.
  glBindTexture(GL_TEXTURE_2D, texture);
  surface->resize({700, 500});
  EXPECT_EQ(surface->pixelWidth(), 700);
  EXPECT_EQ(surface->pixelHeight(), 500);
  EXPECT_TRUE(glIsTexture(texture)) << "what was loaded stays";
  glViewport(0, 0, 700, 500);
  glClearColor(0, 0, 1, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  surface->present();
  EXPECT_EQ(kit::drive::readPixel(699, 499), (Pixel{0, 0, 255, 255})) << "the new area can be drawn into";
  EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
}

// The driver is told its version once in a process, so this runs other tests in one of their own: what they draw stands
// partly in buffers and partly in memory.
TEST(Surface, WithOpenGLES2OnlyThePicturesAreTheSame) {
  // Resolved here, because in the shell that system() starts /proc/self/exe would lead to another
  // program.
  const std::string self = std::filesystem::read_symlink("/proc/self/exe");
  // Without the shard variables the child runs the whole filter and not one shard of it.
  const std::string settings =
      "-u GTEST_TOTAL_SHARDS -u GTEST_SHARD_INDEX MESA_GLES_VERSION_OVERRIDE=2.0 mesa_glthread=true "
      "mesa_glthread_app_profile=1 ASAN_OPTIONS=detect_leaks=0 ";
  // This test is outside the filter, so the child does not start it again. The quotes keep the
  // shell from expanding the stars.
  const std::string tests = " --gtest_brief=1 --gtest_filter='PictureTest.*:NodeGridTest.*'";
  EXPECT_EQ(std::system(("env " + settings + "'" + self + "'" + tests).c_str()), 0);
}
