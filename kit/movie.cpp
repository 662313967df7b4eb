/*
 * Plays a movie with GStreamer's playbin, whose pictures end in an appsink that advance takes them
 * from. On its own clock, GStreamer times pictures and sound, and advance takes what is there
 * without waiting. Driven by the held clock, the sink keeps each picture until it is taken, and
 * advance waits for the one that fits the counted seconds. Steering mainly notes what is wanted,
 * and a later advance carries it out once the player has settled. The first failure stays in
 * reason and stops all further work.
 */
#include "kit/movie.h"

#include <gst/gst.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <filesystem>

#include "kit/clock.h"
#include "kit/files.h"
#include "kit/library.h"

namespace kit {

namespace {

void choosePlugins() {
  const std::string folder = pluginFolder("gstreamer");
  if (folder.empty()) return;
  setenv("GST_PLUGIN_SYSTEM_PATH_1_0", folder.c_str(), 1);
  // A list of plugins of its own, so that the bundle's do not mix with those that the machine's
  // programs have noted.
  setenv("GST_REGISTRY", (cachesFolder() + "/gstreamer.registry").c_str(), 1);
  setenv("GST_REGISTRY_FORK", "no", 1);  // the program that it would start is the machine's
  setenv("GIO_MODULE_DIR", pluginFolder("gio").c_str(), 1);
}

// Its inline functions call it by name, so they are of no use here.
struct GStreamer : Library {
  GStreamer() : Library("libgstreamer-1.0.so.0") {
    // Before gst_init_check, which reads these variables.
    choosePlugins();
    // Set here and not at its declaration: by now the members below have looked up their
    // functions, so isComplete speaks for all of them, and no null one is called.
    ready = isComplete() && gst_init_check(nullptr, nullptr, nullptr);
  }
  bool ready;
  LIBRARY_FUNCTION(gst_init_check);
  LIBRARY_FUNCTION(gst_buffer_extract);
  LIBRARY_FUNCTION(gst_bus_pop);
  LIBRARY_FUNCTION(gst_caps_from_string);
  LIBRARY_FUNCTION(gst_caps_get_structure);
  LIBRARY_FUNCTION(gst_element_factory_make);
  LIBRARY_FUNCTION(gst_element_get_state);
  LIBRARY_FUNCTION(gst_element_query_duration);
  LIBRARY_FUNCTION(gst_element_seek_simple);
  LIBRARY_FUNCTION(gst_element_set_state);
  LIBRARY_FUNCTION(gst_filename_to_uri);
  LIBRARY_FUNCTION(gst_message_has_name);
  LIBRARY_FUNCTION(gst_message_parse_error);
  LIBRARY_FUNCTION(gst_mini_object_unref);
  LIBRARY_FUNCTION(gst_sample_get_buffer);
  LIBRARY_FUNCTION(gst_sample_get_caps);
  LIBRARY_FUNCTION(gst_sample_get_segment);
  LIBRARY_FUNCTION(gst_segment_to_running_time);
  LIBRARY_FUNCTION(gst_structure_get_int);
  LIBRARY_FUNCTION(gst_uri_is_valid);
};

const GStreamer& gst() {
  // Loaded once, at the first call. A failure is kept too and not tried again.
  static const GStreamer library;
  return library;
}

constexpr GstClockTime wait = 20 * GST_MSECOND;  // between two looks for an error
constexpr double patience = 20;                  // real seconds that a held clock waits for one picture
constexpr double rounding = 0.001;               // of the times in a file
constexpr double latest = 1e9;                   // seconds that still fit GStreamer's numbers
constexpr const char* noDecoder = "its decoder is missing (H.264 and AAC need the package gstreamer1.0-libav)";

void release(void* miniObject) { gst().gst_mini_object_unref(static_cast<GstMiniObject*>(miniObject)); }

GstElement* makeElement(const char* kind) {
  GstElement* element = gst().gst_element_factory_make(kind, nullptr);
  // A new element's reference is floating. Sinking it makes it ours, to be given back by Release,
  // while the player takes one of its own.
  return element ? static_cast<GstElement*>(g_object_ref_sink(element)) : nullptr;
}

double realSeconds() { return double(g_get_monotonic_time()) / G_USEC_PER_SEC; }
// An unknown time is the highest number there is, not zero, so it has to be caught before the
// division.
double toSeconds(GstClockTime time) { return GST_CLOCK_TIME_IS_VALID(time) ? double(time) / GST_SECOND : 0; }

double startOf(GstSample* sample) {
  // After a flushing seek this time starts at 0 again, as elapsed does: after a seek to 60 s the
  // picture at 60.5 s gives 0.5.
  return toSeconds(gst().gst_segment_to_running_time(gst().gst_sample_get_segment(sample), GST_FORMAT_TIME,
                                                     gst().gst_sample_get_buffer(sample)->pts));
}

bool copyPicture(GstSample* sample, Bitmap& picture) {
  const GstStructure* format = gst().gst_caps_get_structure(gst().gst_sample_get_caps(sample), 0);
  int width, height;
  if (!gst().gst_structure_get_int(format, "width", &width) || !gst().gst_structure_get_int(format, "height", &height))
    return false;
  picture.width = width;
  picture.height = height;
  // Four bytes for each RGBA pixel: 640 by 360 make 921,600. The cast comes first so that the
  // product is not counted in int.
  picture.pixels.resize(std::size_t(width) * height * 4);
  gst().gst_buffer_extract(gst().gst_sample_get_buffer(sample), 0, picture.pixels.data(), picture.pixels.size());
  return true;
}

}  // namespace

void Movie::Release::operator()(GstElement* element) const { g_object_unref(element); }
void Movie::Release::operator()(GstSample* sample) const { release(sample); }

// ---- Opening ----

Movie::Movie(Source source, const std::string& address) : driven(isClockHeld()) {
  std::error_code error;
  if (source == Source::File && !std::filesystem::is_regular_file(address, error)) {
    reason = "there is no such file";
  } else if (!gst().ready) {
    reason = "GStreamer is not installed";
  } else if (source == Source::URL) {
    open(address);
  } else {
    const std::unique_ptr<char, decltype(&g_free)> uri(gst().gst_filename_to_uri(address.c_str(), nullptr), g_free);
    open(uri ? uri.get() : "");
  }
}

Movie::~Movie() {
  // An element must be in this state before its last reference goes, and the members give up
  // theirs only after this body.
  if (player) gst().gst_element_set_state(player.get(), GST_STATE_NULL);  // joins its threads
}

void Movie::open(const std::string& uri) {
  if (!gst().gst_uri_is_valid(uri.c_str())) {
    reason = "that is no URL";
    return;
  }
  player.reset(makeElement("playbin"));
  sink.reset(makeElement("appsink"));
  if (!player || !sink) {
    // With a reason set, advance does not get as far as the missing elements, and setRunning
    // leaves them alone because moving stays false.
    reason = "the package gstreamer1.0-plugins-base is not installed";
    return;
  }
  // With square pixels, width and height alone give the ratio in which the picture is to be shown.
  GstCaps* format = gst().gst_caps_from_string("video/x-raw, format=RGBA, pixel-aspect-ratio=1/1");
  // Driven, it always plays, as fast as its pictures are taken.
  g_object_set(sink.get(), "caps", format, "max-buffers", 1u, "sync", gboolean(!driven), "drop", gboolean(!driven),
               nullptr);
  release(format);
  g_object_set(player.get(), "uri", uri.c_str(), "video-sink", sink.get(), nullptr);
  // The temporary gives back its reference after the call; the player has its own by then.
  if (driven) g_object_set(player.get(), "audio-sink", Element(makeElement("fakesink")).get(), nullptr);
  // Paused, it decodes up to the first picture and stands there. Driven, the full sink holds it
  // back instead, and elapsed decides what is shown.
  gst().gst_element_set_state(player.get(), driven ? GST_STATE_PLAYING : GST_STATE_PAUSED);
}

// ---- Steering ----

void Movie::setRunning(bool value) {
  // Before the change, so that the time up to now counts by the old state: running from 10 to 12
  // adds 2 even when it stops now.
  countTime();
  running = value;
  if (running) return;
  if (moving && !driven) gst().gst_element_set_state(player.get(), GST_STATE_PAUSED);  // the sound stops at once
  moving = false;
}

void Movie::seek(double seconds) {
  // Moves countedUntil to now. Otherwise the time before the seek would be added to the new count.
  countTime();
  // Negative numbers and NaN fail the comparison and become 0. Of several seeks before an advance
  // the last one wins.
  seekTarget = seconds > 0 ? std::min(seconds, latest) : 0;
  elapsed = 0;
  ended = false;
}

// Expects a settled player. A source that can't seek goes on where it is.
void Movie::startSeek() {
  const double all = duration();
  const double target = all > 0 ? std::min(*seekTarget, all) : *seekTarget;
  // Cleared even if the seek then fails, or a source that can't seek would be asked again at every
  // advance.
  seekTarget.reset();
  coming.reset();  // first: the sink writes to its sample again after a seek
  if (!gst().gst_element_seek_simple(player.get(), GST_FORMAT_TIME,
                                     GstSeekFlags(GST_SEEK_FLAG_FLUSH | GST_SEEK_FLAG_ACCURATE),
                                     gint64(target * GST_SECOND)))
    return;
  origin = target;
  // Zero means that no picture was taken since the seek, which makes the next one due at once.
  length = 0;
}

// ---- What the player tells ----

// There is no loop of GLib that would bring them.
void Movie::readMessages() {
  while (GstMessage* message = gst().gst_bus_pop(player->bus)) {
    if (message->type == GST_MESSAGE_ELEMENT && gst().gst_message_has_name(message, "missing-plugin"))
      lacksDecoder = true;
    // With a seek waiting, this end belongs to the place that it leaves. Driven, followHeldClock
    // works out the end itself.
    if (message->type == GST_MESSAGE_EOS && !driven && !seekTarget) ended = true;
    if (message->type == GST_MESSAGE_ERROR && reason.empty()) {  // more follow from the first
      GError* error = nullptr;
      gst().gst_message_parse_error(message, &error, nullptr);
      // The text is copied into reason, so the error can be freed after it.
      reason = lacksDecoder && !std::strstr(error->message, "URI") ? noDecoder : error->message;
      g_error_free(error);
    }
    release(message);
  }
}

// It has its first picture, and no change of state and no seek is under way.
bool Movie::isSettled(bool waits) {
  for (const double since = realSeconds(); reason.empty(); checkPatience(since)) {
    // It waits in slices of 20 ms, so that errors are read and the patience is checked in between.
    const GstStateChangeReturn change = gst().gst_element_get_state(player.get(), nullptr, nullptr, waits ? wait : 0);
    readMessages();
    // Live sources answer with NO_PREROLL: they give no picture while paused and would never reach
    // SUCCESS there.
    const bool settled = change == GST_STATE_CHANGE_SUCCESS || change == GST_STATE_CHANGE_NO_PREROLL;
    if (settled && lacksDecoder && reason.empty() && !hasPictures()) reason = noDecoder;  // it would play the sound
    if (settled || !waits) return settled && reason.empty();
  }
  return false;
}

void Movie::checkPatience(double since) {
  if (reason.empty() && realSeconds() - since > patience) reason = "no picture comes";
}

bool Movie::hasPictures() const {
  int streams = 0;
  g_object_get(player.get(), "n-video", &streams, nullptr);
  return streams > 0;
}

double Movie::duration() const {  // 0 when it is not known
  gint64 time = 0;
  return gst().gst_element_query_duration(player.get(), GST_FORMAT_TIME, &time) ? toSeconds(GstClockTime(time)) : 0;
}

// ---- Pictures ----

bool Movie::advance(Bitmap& picture) {
  if (!reason.empty()) return false;
  const Sample due = driven ? followHeldClock() : followOwnClock();
  return due && copyPicture(due.get(), picture);
}

// By signals: the functions of that name are in another library.
Movie::Sample Movie::pull(const char* signal, bool waits) const {
  GstSample* sample = nullptr;
  g_signal_emit_by_name(sink.get(), signal, waits ? wait : GstClockTime(0), &sample);
  return Sample(sample);
}

Movie::Sample Movie::followOwnClock() {
  if (isSettled(false)) {
    GstState state = GST_STATE_NULL;
    gst().gst_element_get_state(player.get(), &state, nullptr, 0);
    const GstState wanted = running ? GST_STATE_PLAYING : GST_STATE_PAUSED;
    // One step for each call, since a seek or a change of state unsettles the player: first the
    // seek, then the state, and moving only when that state is reached.
    if (seekTarget)
      startSeek();
    else if (state != wanted)
      gst().gst_element_set_state(player.get(), wanted);
    else
      moving = running;
  }
  return pull(moving ? "try-pull-sample" : "try-pull-preroll", false);  // the first would drop what the second gives
}

Movie::Sample Movie::followHeldClock() {
  countTime();
  // The seek unsettles the player, so the next line waits again, for the picture at the new place.
  if (seekTarget && isSettled(true)) startSeek();
  if (!isSettled(true)) return nullptr;
  moving = running;

  Sample due;
  // Without a video stream there is nothing to take, and only the time counts.
  gboolean drained = !hasPictures();
  for (double since = realSeconds(); !drained && reason.empty(); checkPatience(since)) {
    if (!coming) coming = pull("try-pull-sample", true);
    if (!coming) {
      g_object_get(sink.get(), "eos", &drained, nullptr);
      readMessages();
      continue;
    }
    const double start = startOf(coming.get());
    // At 25 pictures a second and 0.1 s elapsed, those at 0, 0.04 and 0.08 are taken and the last
    // is returned. The one at 0.12 stays in coming for a later call.
    if (length > 0 && start > elapsed + rounding) break;  // the first one is always due
    // The end of this picture. An unknown duration counts as 0.001, which keeps length above 0.
    length = start + std::max(toSeconds(gst().gst_sample_get_buffer(coming.get())->duration), rounding);
    due = std::move(coming);
    // The patience is for one picture, so a long way to the due one does not use it up.
    since = realSeconds();
  }
  // The sound may outlast the pictures. After a seek to 50 s in a movie of 60 s, with pictures up
  // to 58, length is 8, but the end comes at 10.
  ended = drained && elapsed + rounding >= std::max(length, duration() - origin);
  return due;
}

void Movie::countTime() {
  const double now = monotonicSeconds();
  if (running) elapsed += now - countedUntil;
  // Also while it stands, so that a pause is not counted later.
  countedUntil = now;
}

}  // namespace kit
