// Actions that run another interval action at a changing pace: each hands its time through a curve of TweenFunction.
#pragma once
#include "engine/actions/Created.h"
#include "engine/actions/TweenFunction.h"

namespace engine {

class Node;

class ActionEase : public ActionInterval {
 public:
  virtual ActionInterval* getInnerAction() const { return inner; }
  void startWithTarget(Node* node) override;
  void stop() override;
  void update(float time) override;

 protected:
  virtual float curve(float time) const { return time; }
  Inner<ActionInterval> inner;
};

template <class Self, class Base = ActionEase>
class CreatedEase : public Created<Self, Base> {
 protected:
  bool ready() { return this->initWithDuration(this->inner->getDuration()); }
};

// A curve without parameters, and the class of the reverse.
template <class Self, float (*function)(float), class Opposite = Self, class Base = ActionEase>
class Eased : public CreatedEase<Self, Base> {
 public:
  static Self* create(ActionInterval* action) { return Eased::with(action); }
  FiniteTimeAction* reverse() const override { return Opposite::create(reversed(this->inner)); }

 protected:
  auto fields() { return std::tie(this->inner); }
  float curve(float time) const override { return function(time); }
};

// ---- Sine, exponential, back, bounce: the reverse of "in" is "out" ----
// clang-format off
class EaseSineIn : public Eased<EaseSineIn, TweenFunction::sineEaseIn, class EaseSineOut> {};
class EaseSineOut : public Eased<EaseSineOut, TweenFunction::sineEaseOut, EaseSineIn> {};
class EaseSineInOut : public Eased<EaseSineInOut, TweenFunction::sineEaseInOut> {};
class EaseExponentialIn : public Eased<EaseExponentialIn, TweenFunction::expoEaseIn, class EaseExponentialOut> {};
class EaseExponentialOut : public Eased<EaseExponentialOut, TweenFunction::expoEaseOut, EaseExponentialIn> {};
class EaseExponentialInOut : public Eased<EaseExponentialInOut, TweenFunction::expoEaseInOut> {};
class EaseBackIn : public Eased<EaseBackIn, TweenFunction::backEaseIn, class EaseBackOut> {};
class EaseBackOut : public Eased<EaseBackOut, TweenFunction::backEaseOut, EaseBackIn> {};
class EaseBackInOut : public Eased<EaseBackInOut, TweenFunction::backEaseInOut> {};
class EaseBounce : public ActionEase {};
class EaseBounceIn : public Eased<EaseBounceIn, TweenFunction::bounceEaseIn, class EaseBounceOut, EaseBounce> {};
class EaseBounceOut : public Eased<EaseBounceOut, TweenFunction::bounceEaseOut, EaseBounceIn, EaseBounce> {};
class EaseBounceInOut : public Eased<EaseBounceInOut, TweenFunction::bounceEaseInOut, EaseBounceInOut, EaseBounce> {};

// ---- Powers and circle: the reverse has the same class ----
class EaseQuadraticActionIn : public Eased<EaseQuadraticActionIn, TweenFunction::quadEaseIn> {};
class EaseQuadraticActionOut : public Eased<EaseQuadraticActionOut, TweenFunction::quadEaseOut> {};
class EaseQuadraticActionInOut : public Eased<EaseQuadraticActionInOut, TweenFunction::quadEaseInOut> {};
class EaseCubicActionIn : public Eased<EaseCubicActionIn, TweenFunction::cubicEaseIn> {};
class EaseCubicActionOut : public Eased<EaseCubicActionOut, TweenFunction::cubicEaseOut> {};
class EaseCubicActionInOut : public Eased<EaseCubicActionInOut, TweenFunction::cubicEaseInOut> {};
class EaseQuarticActionIn : public Eased<EaseQuarticActionIn, TweenFunction::quartEaseIn> {};
class EaseQuarticActionOut : public Eased<EaseQuarticActionOut, TweenFunction::quartEaseOut> {};
class EaseQuarticActionInOut : public Eased<EaseQuarticActionInOut, TweenFunction::quartEaseInOut> {};
class EaseQuinticActionIn : public Eased<EaseQuinticActionIn, TweenFunction::quintEaseIn> {};
class EaseQuinticActionOut : public Eased<EaseQuinticActionOut, TweenFunction::quintEaseOut> {};
class EaseQuinticActionInOut : public Eased<EaseQuinticActionInOut, TweenFunction::quintEaseInOut> {};
class EaseCircleActionIn : public Eased<EaseCircleActionIn, TweenFunction::circEaseIn> {};
class EaseCircleActionOut : public Eased<EaseCircleActionOut, TweenFunction::circEaseOut> {};
class EaseCircleActionInOut : public Eased<EaseCircleActionInOut, TweenFunction::circEaseInOut> {};
// clang-format on

// ---- Any power: the rate is the exponent ----

class EaseRateAction : public ActionEase {
 public:
  void setRate(float value) { rate = value; }
  float getRate() const { return rate; }

 protected:
  float rate = 1;
};

template <class Self, float (*function)(float, float)>
class EasedByRate : public CreatedEase<Self, EaseRateAction> {
 public:
  static Self* create(ActionInterval* action, float rate) { return EasedByRate::with(action, rate); }

 protected:
  auto fields() { return std::tie(this->inner, this->rate); }
  float curve(float time) const override { return function(time, this->rate); }
};

class EaseIn : public EasedByRate<EaseIn, TweenFunction::easeIn> {
 public:
  FiniteTimeAction* reverse() const override { return create(reversed(inner), 1 / rate); }
};
class EaseOut : public EasedByRate<EaseOut, TweenFunction::easeOut> {
 public:
  FiniteTimeAction* reverse() const override { return create(reversed(inner), 1 / rate); }
};
class EaseInOut : public EasedByRate<EaseInOut, TweenFunction::easeInOut> {
 public:
  FiniteTimeAction* reverse() const override { return create(reversed(inner), rate); }
};

// ---- Elastic: the period is the length of a swing ----

class EaseElastic : public ActionEase {
 public:
  void setPeriod(float value) { period = value; }
  float getPeriod() const { return period; }

 protected:
  float period = 0.3f;
};

template <class Self, float (*function)(float, float), class Opposite = Self>
class EasedByPeriod : public CreatedEase<Self, EaseElastic> {
 public:
  static Self* create(ActionInterval* action) { return create(action, 0.3f); }
  static Self* create(ActionInterval* action, float period) { return EasedByPeriod::with(action, period); }
  FiniteTimeAction* reverse() const override { return Opposite::create(reversed(this->inner), this->period); }

 protected:
  auto fields() { return std::tie(this->inner, this->period); }
  float curve(float time) const override { return function(time, this->period); }
};

class EaseElasticIn : public EasedByPeriod<EaseElasticIn, TweenFunction::elasticEaseIn, class EaseElasticOut> {};
class EaseElasticOut : public EasedByPeriod<EaseElasticOut, TweenFunction::elasticEaseOut, EaseElasticIn> {};
class EaseElasticInOut : public EasedByPeriod<EaseElasticInOut, TweenFunction::elasticEaseInOut> {};

// ---- A curve through four values ----

class EaseBezierAction : public CreatedEase<EaseBezierAction> {
 public:
  static EaseBezierAction* create(ActionInterval* action);
  virtual void setBezierParamer(float p0, float p1, float p2, float p3);
  FiniteTimeAction* reverse() const override;

 protected:
  auto fields() { return std::tie(inner, p0, p1, p2, p3); }
  float curve(float time) const override { return TweenFunction::cubicBezier(p0, p1, p2, p3, time); }

 private:
  float p0 = 0, p1 = 0, p2 = 0, p3 = 0;
};

}  // namespace engine
