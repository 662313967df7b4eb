/*
 * Builds small skeletons from texts and compares the places, axes, vertices and slots that result
 * with values worked out by hand. make() gives a figure in its setup pose; apply() lays an
 * animation over whatever pose it has and computes the bones again. Several tests therefore apply
 * animations in a row, or reset bones and slots in between, and the order of these calls is part
 * of what they check.
 */
#include "tests/kit/skeleton/Rig.h"

using namespace kit::skeleton;

namespace {

class SkeletonPose : public Rig {
 protected:
  Point tip(int bone) const { return figure->bones[bone].matrix * Point{figure->bones[bone].data->length, 0}; }
  Point place(int bone) const { return figure->bones[bone].world.position; }
};

TEST_F(SkeletonPose, AChildInheritsWhatItsFlagsSayAndIsNeverSheared) {
  // Scale is inherited axis by axis and not through a product of matrices. With scaleX 2 above a
  // child turned by 90 degrees, the child's own x axis becomes 2 long and its y axis stays 3; a
  // product would give 1 and 6. Without inherited scale the child's place is still scaled: 100 + 2
  // * 10.
  const struct {
    std::string parent, child;
    Points placeAndAxes;
  } cases[] = {
      {"'rotation':90", "'rotation':90", {{100, 10}, {-1, 0}, {0, -1}}},
      {"'rotation':90", "'inheritRotation':false", {{100, 10}, {1, 0}, {0, 1}}},
      {"'scaleX':2", "'rotation':90,'scaleY':3", {{120, 0}, {0, 2}, {-3, 0}}},
      {"'scaleX':2", "'inheritScale':false", {{120, 0}, {1, 0}, {0, 1}}},
      {"'flipX':true", "'rotation':90", {{90, 0}, {0, 1}, {1, 0}}},
      {"'flipX':true", "'flipX':true,'flipY':true", {{90, 0}, {1, 0}, {0, -1}}},
  };
  for (const auto& [parent, child, expected] : cases) {
    const Matrix& matrix =
        make("'bones':[{'name':'p','x':100," + parent + "},{'name':'c','parent':'p','x':10," + child + "}]")
            .bones[1]
            .matrix;
    EXPECT_TRUE(near(expected, {matrix.origin, matrix.xAxis, matrix.yAxis})) << parent << " " << child;
  }
}

TEST_F(SkeletonPose, ALimbReachesForItsTarget) {
  // The upper bone reaches 30 to the lower one, which is 40 long, so a target 50 away makes a
  // right triangle. At -500 the limb is merely straight, 70 long. With a mix of 0.5 the lower bone
  // turns by 45 of its 90 degrees, and the tip gets to 30 + 40 * cos 45 = 58.284.
  const struct {
    std::string root, lower, target, constraint;
    Point knee, tip;
  } cases[] = {
      {"", "'x':30", "'x':30,'y':40", "", {30, 0}, {30, 40}},
      {"", "'x':30", "'x':40,'y':30", ",'bendPositive':false", {0, 30}, {40, 30}},
      {"", "'y':30", "'x':30,'y':40", "", {30, 0}, {30, 40}},  // beside its parent's axis
      {"", "'x':30,'inheritRotation':false", "'x':-40,'y':30", "", {0, 30}, {-40, 30}},
      {"", "'x':30", "'y':-500", "", {0, -30}, {0, -70}},
      {",'rotation':70,'scaleX':2,'scaleY':2", "'x':30", "'x':60,'y':80", "", {60, 0}, {60, 80}},
      {",'flipX':true", "'x':30", "'x':-30,'y':40", "", {-30, 0}, {-30, 40}},
      {"", "'x':0", "'y':5", "", {0, 0}, {0, 40}},
      {"", "'x':30", "'x':30,'y':40", ",'mix':0.5", {30, 0}, {58.284, 28.284}},
  };
  for (const auto& each : cases) {
    Skeleton& skeleton = make("'bones':[{'name':'root'" + each.root + "},{'name':'upper','parent':'root'}," +
                              "{'name':'lower','parent':'upper','length':40," + each.lower + "},{'name':'goal'," +
                              each.target + "},{'name':'foot','parent':'lower','x':40}]," +
                              "'ik':[{'name':'leg','bones':['upper','lower'],'target':'goal'" + each.constraint + "}]");
    skeleton.pose();  // a second time: nothing creeps
    // foot sits at the tip of the lower bone and shows that children follow a constrained bone.
    EXPECT_TRUE(near({each.knee, each.tip, each.tip}, {place(2), tip(2), place(4)})) << json;
  }
}

TEST_F(SkeletonPose, OneBoneIsAimedTheShortWayByTheAnimatedMix) {
  // In the world, eye points to 135 degrees and goal lies at 225. The second key leaves out its
  // mix, which means 1, so at one second the mix is 0.5 and the bone points to 180; the long way
  // round would lead to 0.
  Skeleton& skeleton = make(
      "'bones':[{'name':'root','rotation':45},{'name':'eye','parent':'root','rotation':90,'length':10},"
      "{'name':'goal','x':-5,'y':-5}],'ik':[{'name':'look','bones':['eye'],'target':'goal'}],"
      "'animations':{'a':{'ik':{'look':[{'time':0,'mix':0,'bendPositive':false},{'time':2}]}}}");
  apply("a", 1);
  EXPECT_TRUE(near({{-10, 0}}, {tip(1)}));
  EXPECT_FALSE(skeleton.pulls[0].bendPositive);
  // This resets the constraints too, so the full mix aims the bone at goal.
  skeleton.setBonesToSetupPose();
  skeleton.pose();
  EXPECT_TRUE(near({{-7.071, -7.071}}, {tip(1)}));
  EXPECT_TRUE(skeleton.pulls[0].bendPositive);
}

TEST_F(SkeletonPose, KeysAreInterpolatedAlongTheirCurves) {
  // The setup place is 10 after scaling, and the keys add 20 and 120. For [0,1,0,1] time 1.25 is
  // 0.125 of the way; the curve gets there at parameter 0.5, where its height is 0.875, so x is 30
  // + 87.5. The last curve rises to 2.375 and is not held at 1.
  const struct {
    std::string curve;
    float time, weight, x;
  } cases[] = {
      {"null", 0.5, 1, 10}, {"null", 1, 1, 30},        {"'linear'", 1.5, 1, 55},      {"null", 9, 1, 130},
      {"null", 9, 0.5, 70}, {"'stepped'", 2.9, 1, 30}, {"[0,1,0,1]", 1.25, 1, 117.5}, {"[0.5,3,0.5,3]", 2, 1, 267.5},
  };
  for (const auto& [curve, time, weight, x] : cases) {
    make("'bones':[{'name':'b','x':5}],'animations':{'a':{'bones':{'b':{'translate':[{'time':1,'x':10,'curve':" +
             curve + "},{'time':3,'x':60}]}}}}",
         2);
    apply("a", time, weight);
    EXPECT_NEAR(x, place(0).x, 0.01) << curve << " at " << time;
  }
}

TEST_F(SkeletonPose, EachTimelineChangesItsValueUntilTheSetupPoseReturns) {
  Skeleton& skeleton = make(
      "'bones':[{'name':'b','rotation':10,'scaleX':2}],'skins':{'default':{'s':{'a':{}}}},'slots':[{'name':'s','bone':"
      "'b','attachment':'a'},{'name':'t','bone':'b'},{'name':'u','bone':'b'},{'name':'v','bone':'b'}],"
      "'animations':{'a':{'bones':{'b':{'rotate':[{'time':0,'angle':10},{'time':2,'angle':290}],"
      "'scale':[{'time':0},{'time':2,'x':5}],'flipY':[{'time':1,'y':true}]}},"
      "'slots':{'s':{'color':[{'time':0,'color':'00ff00ff','curve':[0.5,9,0.5,9]},{'time':2,'color':'ff0000ff'}],"
      "'attachment':[{'time':0.5,'name':null}]}},"
      "'draworder':[{'time':0,'offsets':[{'slot':'v','offset':-3},{'slot':'s','offset':2}]},{'time':4}]}}");
  const Placement& bone = skeleton.bones[0].own;
  const Slot& slot = skeleton.slots[0];
  EXPECT_EQ(4, data->findAnimation("a")->duration);
  apply("a", 1, 0.5);
  // From 10 to 290 the short way is -80, so the key value at one second is -30, and half the
  // weight adds -15 to the setup angle. The scale factor is 3 there, so x goes halfway from 2 to
  // 6.
  EXPECT_FLOAT_EQ(-5, bone.rotation);
  EXPECT_FLOAT_EQ(4, bone.scale.x);
  EXPECT_TRUE(bone.flipY && !bone.flipX && !slot.attachment);
  // The curve overshoots to 6.875. Green is first mixed with the white of the setup and then
  // limited to 0; limited before mixing, it would be 0.5.
  EXPECT_TRUE(near({{1, 0}, {0.5, 1}}, {{slot.color.r, slot.color.g}, {slot.color.b, slot.color.a}}));
  // v goes from place 3 to 0 and s from 0 to 2; t and u fill the free places 1 and 3 in their old
  // order.
  EXPECT_EQ((std::vector{3, 1, 0, 2}), skeleton.drawOrder);

  skeleton.setSlotsToSetupPose();
  EXPECT_TRUE(slot.attachment && slot.color.g == 1 && bone.flipY);
  EXPECT_EQ((std::vector{0, 1, 2, 3}), skeleton.drawOrder);
  skeleton.setBonesToSetupPose();
  EXPECT_TRUE(bone.rotation == 10 && bone.scale.x == 2 && !bone.flipY);
}

TEST_F(SkeletonPose, MeshesFollowTheirBonesAndKeepTheirShiftsOnlyWhileTheyAreShown) {
  make(
      "'bones':[{'name':'p','x':100},{'name':'q','rotation':90}],"
      "'slots':[{'name':'s','bone':'q','attachment':'m'},{'name':'t','bone':'q','attachment':'k'}],'skins':{'default':{"
      "'s':{'a':{},'m':{'type':'mesh','path':'a','uvs':[0,0,1,1],'vertices':[1,0,0,2],'triangles':[]}},"
      "'t':{'k':{'type':'skinnedmesh','path':'a','uvs':[0,0,1,1],'triangles':[],"
      "'vertices':[1,0,1,2,1, 2,0,0,0,0.25,1,8,0,0.75]}}}},"
      "'animations':{'bend':{'ffd':{'default':{'s':{'m':[{'time':0},{'time':2,'offset':1,'vertices':[8,4]}]},"
      "'t':{'k':[{'time':0,'offset':4,'vertices':[8]}]}}}},"
      "'swap':{'slots':{'s':{'attachment':[{'time':0,'name':'a'},{'time':1,'name':'m'}]}}}}");
  // The second vertex is 0.25 * (100, 0) + 0.75 * (0, 8), since q turns its 8, 0 upwards.
  EXPECT_TRUE(near({{101, 2}, {25, 6}}, vertices(1)));
  apply("bend", 1, 0.5);
  apply("swap", 1);
  // Offset 1 makes the shifts 0, 8, 4, 0, of which half the time and half the weight leave 0, 2,
  // 1, 0. Both vertices become 1, 2, turned by q to -2, 1. swap names the mesh that is already
  // shown, so the shifts stay.
  EXPECT_TRUE(near({{-2, 1}, {-2, 1}}, vertices(0)));
  // Shifts count per bone of a vertex, so offset 4 is the x of the third pair: 0.75 * (8 + 4) = 9.
  EXPECT_TRUE(near({{101, 2}, {25, 9}}, vertices(1)));

  apply("swap", 0);
  // The slot shows a region now, so its mesh gets no shifts from this and comes back plain below.
  apply("bend", 2);
  EXPECT_TRUE(near({{16, -16}, {-16, -16}, {-16, 16}, {16, 16}}, vertices(0)));
  apply("swap", 1);
  EXPECT_TRUE(near({{0, 1}, {-2, 0}}, vertices(0)));
}

TEST_F(SkeletonPose, ASkinReplacesWhatTheOneBeforeShowed) {
  // The width is twice the number, so the upper right corner, points[2], has the number as its x
  // and all() can print it.
  const auto shown = [](int number) { return "{'k':{'path':'a','width':" + std::to_string(2 * number) + "}}"; };
  Skeleton& skeleton = make(
      "'bones':[{'name':'b'}],'slots':[{'name':'s','bone':'b','attachment':'k'},{'name':'t','bone':'b','attachment':"
      "'k'},{'name':'u','bone':'b','attachment':'k'}],'skins':{'default':{'s':" +
      shown(1) + "},'red':{'t':" + shown(2) + ",'u':" + shown(3) + "},'blue':{'s':" + shown(4) + ",'t':" + shown(5) +
      "}}");
  const auto all = [&] {
    std::string numbers;
    for (const Slot& slot : skeleton.slots) numbers += slot.attachment ? '0' + int(slot.attachment->points[2].x) : '-';
    return numbers;
  };
  EXPECT_FALSE(skeleton.setSkin("") || skeleton.setSkin("green"));
  EXPECT_EQ("1--", all());
  EXPECT_TRUE(skeleton.setSkin("red"));
  EXPECT_EQ("123", all());
  skeleton.setSkin("blue");
  // Only what red showed is exchanged: t gets 5, while s keeps the 1 of the default skin. blue has
  // nothing for u, which keeps 3.
  EXPECT_EQ("153", all());
  skeleton.setSlotsToSetupPose();
  // The reset looks each name up again, in blue before the default skin; u is in neither.
  EXPECT_EQ("45-", all());
}

}  // namespace
