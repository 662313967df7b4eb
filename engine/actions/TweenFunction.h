// Easing curves: each maps a normalised time (0 to 1) to a progress, which may leave that range on the way.
#pragma once

namespace engine::TweenFunction {

enum TweenType : int {
  CustomEasing = -1,
  Linear,
  SineEaseIn,
  SineEaseOut,
  SineEaseInOut,
  QuadEaseIn,
  QuadEaseOut,
  QuadEaseInOut,
  CubicEaseIn,
  CubicEaseOut,
  CubicEaseInOut,
  QuartEaseIn,
  QuartEaseOut,
  QuartEaseInOut,
  QuintEaseIn,
  QuintEaseOut,
  QuintEaseInOut,
  ExpoEaseIn,
  ExpoEaseOut,
  ExpoEaseInOut,
  CircEaseIn,
  CircEaseOut,
  CircEaseInOut,
  ElasticEaseIn,
  ElasticEaseOut,
  ElasticEaseInOut,
  BackEaseIn,
  BackEaseOut,
  BackEaseInOut,
  BounceEaseIn,
  BounceEaseOut,
  BounceEaseInOut,
  TweenTypeEnd = 10000
};

// The curve of a type; sine in-out for a type that is none. The parameters, which may be null, are the period of an
// elastic curve, or four control points (x, y) of a custom one.
float tweenTo(float time, TweenType type, const float* easingParams);

float linear(float time);
float sineEaseIn(float time);
float sineEaseOut(float time);
float sineEaseInOut(float time);
float quadEaseIn(float time);
float quadEaseOut(float time);
float quadEaseInOut(float time);
float cubicEaseIn(float time);
float cubicEaseOut(float time);
float cubicEaseInOut(float time);
float quartEaseIn(float time);
float quartEaseOut(float time);
float quartEaseInOut(float time);
float quintEaseIn(float time);
float quintEaseOut(float time);
float quintEaseInOut(float time);
float expoEaseIn(float time);  // ends at 0.999
float expoEaseOut(float time);
float expoEaseInOut(float time);
float circEaseIn(float time);
float circEaseOut(float time);
float circEaseInOut(float time);
float elasticEaseIn(float time, float period);
float elasticEaseOut(float time, float period);
float elasticEaseInOut(float time, float period);
float backEaseIn(float time);
float backEaseOut(float time);
float backEaseInOut(float time);
float bounceEaseIn(float time);
float bounceEaseOut(float time);
float bounceEaseInOut(float time);
float bounceTime(float time);
float customEase(float time, const float* easingParams);  // only the y of the control points counts

float easeIn(float time, float rate);
float easeOut(float time, float rate);
float easeInOut(float time, float rate);
float cubicBezier(float a, float b, float c, float d, float time);

}  // namespace engine::TweenFunction
