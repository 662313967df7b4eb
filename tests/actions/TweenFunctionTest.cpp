#include "engine/actions/TweenFunction.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace engine::TweenFunction;

TEST(TweenFunction, CurvesPassTheirKnownPoints) {
  struct Case {
    TweenType type;
    float time, value;
  };
  const Case cases[] = {
      {Linear, 0.3f, 0.3f},
      {SineEaseIn, 0.5f, 0.29289323f},
      {SineEaseOut, 0.5f, 0.70710677f},
      {QuadEaseIn, 0.5f, 0.25f},
      {QuadEaseOut, 0.5f, 0.75f},
      {QuadEaseInOut, 0.75f, 0.875f},
      {CubicEaseIn, 0.5f, 0.125f},
      {CubicEaseOut, 0.5f, 0.875f},
      {CubicEaseInOut, 0.25f, 0.0625f},
      {CubicEaseInOut, 0.75f, 0.9375f},
      {QuartEaseIn, 0.5f, 0.0625f},
      {QuartEaseOut, 0.5f, 0.9375f},
      {QuartEaseInOut, 0.75f, 0.96875f},
      {QuintEaseIn, 0.5f, 0.03125f},
      {QuintEaseOut, 0.5f, 0.96875f},
      {QuintEaseInOut, 0.75f, 0.984375f},
      {ExpoEaseIn, 0, 0},
      {ExpoEaseIn, 1, 0.999f},
      {ExpoEaseOut, 0, 0},
      {ExpoEaseOut, 1, 1},
      {ExpoEaseInOut, 0, 0.00048828125f},
      {ExpoEaseInOut, 1, 0.99951171875f},
      {CircEaseIn, 0.6f, 0.2f},
      {CircEaseOut, 0.4f, 0.8f},
      {CircEaseInOut, 0.3f, 0.1f},
      {CircEaseInOut, 0.7f, 0.9f},
      {ElasticEaseIn, 0.5f, -0.015625f},
      {ElasticEaseOut, 0.5f, 1.015625f},
      {ElasticEaseInOut, 1, 1},
      {BackEaseIn, 0.5f, -0.0876975f},
      {BackEaseOut, 0.5f, 1.0876975f},
      {BackEaseInOut, 1, 1},
      {BounceEaseOut, 0.25f, 0.47265625f},
      {BounceEaseOut, 0.5f, 0.765625f},
      {BounceEaseOut, 0.75f, 0.97265625f},
      {BounceEaseOut, 1, 1},
      {BounceEaseIn, 0.25f, 1 - 0.97265625f},
      {CustomEasing, 0.3f, 0.3f},
  };
  for (const Case& c : cases)
    EXPECT_NEAR(tweenTo(c.time, c.type, nullptr), c.value, 1e-6f) << c.type << " at " << c.time;

  for (TweenType type : {SineEaseInOut, QuadEaseInOut, CubicEaseInOut, QuartEaseInOut, QuintEaseInOut, ExpoEaseInOut,
                         CircEaseInOut, ElasticEaseInOut, BackEaseInOut, BounceEaseInOut})
    EXPECT_NEAR(tweenTo(0.5f, type, nullptr), 0.5f, 1e-6f) << type;
}

TEST(TweenFunction, ParametersSetThePeriodAndTheCustomCurve) {
  const float parameters[] = {9, 0, 9, 0.25f, 9, 0.5f, 9, 1};
  EXPECT_FLOAT_EQ(tweenTo(0.5f, CustomEasing, parameters), 3 * 0.25f / 8 + 3 * 0.5f / 8 + 1 / 8.0f);
  const float period[] = {0.6f};
  EXPECT_FLOAT_EQ(tweenTo(0.33f, ElasticEaseIn, period), elasticEaseIn(0.33f, 0.6f));
  EXPECT_NE(tweenTo(0.33f, ElasticEaseIn, period), tweenTo(0.33f, ElasticEaseIn, nullptr));
  for (auto elastic : {elasticEaseIn, elasticEaseOut, elasticEaseInOut}) EXPECT_TRUE(std::isfinite(elastic(0.4f, 0)));
}

TEST(TweenFunction, AnUnknownTypeIsSineInOut) {
  for (int type : {31, -2, 10000}) EXPECT_EQ(tweenTo(0.2f, TweenType(type), nullptr), sineEaseInOut(0.2f)) << type;
}
