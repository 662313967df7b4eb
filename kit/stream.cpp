#include "kit/stream.h"

#include <algorithm>
#include <vector>

#include "kit/app.h"

namespace kit {

std::unique_ptr<SoundStream> SoundStream::open(const std::string& path, ALCcontext* context, ALuint source) {
  auto reader = PcmReader::open(path);
  if (!reader || reader->channels() > 2 || !context) return nullptr;
  std::unique_ptr<SoundStream> stream(new SoundStream);
  stream->reader = std::move(reader);
  stream->context = context;
  stream->source = source;
  {
    AudioOutput::Scope scope(context);
    alSourcei(source, AL_LOOPING, AL_FALSE);
    alGenBuffers(int(std::size(stream->buffers)), stream->buffers);
  }
  stream->idle.assign(std::begin(stream->buffers), std::end(stream->buffers));
  stream->work = AudioOutput::shared().addWork([raw = stream.get()] { raw->refill(); });
  return stream;
}

SoundStream::~SoundStream() {
  AudioOutput::shared().removeWork(work);
  AudioOutput::Scope scope(context);
  empty();
  alDeleteBuffers(int(std::size(buffers)), buffers);
}

void SoundStream::play() {
  std::lock_guard guard(lock);
  AudioOutput::Scope scope(context);
  if (done) {
    reader->seek(next = 0);
    done = ended = false;
  }
  wanted = true;
  goOn();
}

void SoundStream::pause() {
  std::lock_guard guard(lock);
  AudioOutput::Scope scope(context);
  if (wanted) goOn();  // it may have come to its end since the last refill
  wanted = false;
  alSourcePause(source);
}

void SoundStream::stop() {
  const double at = time();
  pause();
  setTime(at);
}

bool SoundStream::playing() const {
  std::lock_guard guard(lock);
  return wanted;
}

bool SoundStream::finished() const {
  std::lock_guard guard(lock);
  return done;
}

double SoundStream::time() const {
  std::lock_guard guard(lock);
  AudioOutput::Scope scope(context);
  return timeNow();
}

double SoundStream::timeNow() const {
  if (done) return duration();
  ALint offset = 0;  // within the whole queue
  alGetSourcei(source, AL_SAMPLE_OFFSET, &offset);
  std::int64_t frame = next;
  for (const Piece& piece : queue) {
    frame = piece.first + std::min<std::int64_t>(offset, piece.frames);
    if (offset < piece.frames) break;
    offset -= ALint(piece.frames);
  }
  const std::int64_t total = reader->frames();
  if (total > 0 && frame > total) frame = (frame - 1) % total + 1;  // this piece holds the end and the next beginning
  return double(frame) / reader->rate();
}

bool SoundStream::setTime(double seconds) {
  std::lock_guard guard(lock);
  if (!(seconds >= 0) || (reader->frames() > 0 && seconds > duration())) return false;
  AudioOutput::Scope scope(context);
  empty();
  next = std::int64_t(seconds * reader->rate());
  if (!reader->seek(next)) return false;
  ended = done = false;
  if (wanted) goOn();
  return true;
}

void SoundStream::setLoops(int more) {
  std::lock_guard guard(lock);
  loops = more;
  if (!more || !ended || done) return;
  ended = false;  // its last pieces still play: it goes on behind them
  AudioOutput::Scope scope(context);
  if (wanted) goOn();
}

// One tenth of a second. Where the file ends and starts again the two ends lie in one buffer, so no gap is heard.
bool SoundStream::fill(ALuint buffer) {
  const std::int64_t wish = std::max(reader->rate() / 10, 1);
  const int channels = reader->channels();
  std::vector<std::int16_t> samples(std::size_t(wish * channels));
  const std::int64_t first = next;
  std::int64_t got = 0;
  bool fresh = false;  // began again without getting anything since: the file is empty
  while (got < wish && !ended) {
    const auto count = reader->read(samples.data() + got * channels, wish - got);
    got += count;
    next += count;
    if (count > 0) {
      fresh = false;
    } else if (loops == 0 || fresh || !reader->seek(0)) {
      ended = true;
    } else {
      if (loops > 0) --loops;
      next = 0;
      fresh = true;
    }
  }
  if (!got) return false;
  alBufferData(buffer, channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
               int(got * channels * std::int64_t(sizeof samples[0])), reader->rate());
  alSourceQueueBuffers(source, 1, &buffer);
  queue.push_back({first, got});
  return true;
}

// Takes back what has been heard and queues what comes next, until there is nothing more.
void SoundStream::goOn() {
  ALint heard = 0;
  alGetSourcei(source, AL_BUFFERS_PROCESSED, &heard);
  for (; heard > 0 && !queue.empty(); --heard) {
    alSourceUnqueueBuffers(source, 1, &idle.emplace_back());
    queue.pop_front();
  }
  while (!idle.empty() && fill(idle.back())) idle.pop_back();
  if (queue.empty()) {
    wanted = false;
    done = true;
    return;
  }
  ALint state = 0;
  alGetSourcei(source, AL_SOURCE_STATE, &state);
  if (state != AL_PLAYING) alSourcePlay(source);  // one that plays would go back to the start of its queue
}

void SoundStream::empty() {
  alSourceStop(source);
  alSourcei(source, AL_BUFFER, 0);
  queue.clear();
  idle.assign(std::begin(buffers), std::end(buffers));
}

void SoundStream::refill() {
  std::lock_guard guard(lock);
  AudioOutput::Scope scope(context);
  if (wanted) goOn();
}

// ---- Music ----

std::unique_ptr<MusicPlayer> MusicPlayer::open(const std::string& path) {
  auto& output = AudioOutput::shared();
  std::unique_ptr<MusicPlayer> player(new MusicPlayer);
  player->context = output.newContext();
  if (!player->context) return nullptr;
  {
    AudioOutput::Scope scope(player->context);
    alGenSources(1, &player->source);
  }
  player->self = std::make_shared<MusicPlayer*>(player.get());
  player->stream = SoundStream::open(path, player->context, player->source);
  if (!player->stream) return nullptr;
  player->watch = output.addWork([raw = player.get()] {
    if (!raw->stream->finished() || raw->told.exchange(true)) return;
    post([self = raw->self] {
      if (!*self || !(*self)->told || !(*self)->onFinished) return;  // it may play again meanwhile
      std::function<void()>((*self)->onFinished)();
    });
  });
  return player;
}

MusicPlayer::~MusicPlayer() {
  if (!context) return;
  *self = nullptr;
  if (stream) AudioOutput::shared().removeWork(watch);
  stream.reset();
  {
    AudioOutput::Scope scope(context);
    alDeleteSources(1, &source);
  }
  AudioOutput::shared().drop(context);
}

void MusicPlayer::play() {
  stream->play();
  told = false;  // only now: until it plays, the last end would be told once more
}

void MusicPlayer::setVolume(float volume) {
  AudioOutput::Scope scope(context);
  alSourcef(source, AL_GAIN, std::max(volume, 0.f));
}

}  // namespace kit
