/*
 * Carries clips from float channels to files and back. Effects become 16-bit samples in
 * MakeSamples, go out through WriteSamples and return from ReadSamples as a view of mapped memory.
 * Music goes through Encode into one string, which a Stream decodes piece by piece while it is
 * played. A clip owns its memory through room, whereas a Stream only refers to the caller's
 * string.
 */
#include "engine/audio/Samples.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include <vorbis/vorbisenc.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <string>
#include <utility>

#include "engine/platform/Files.h"

namespace {

struct Head {  // of a file; its samples follow
  // count is of single values, not frames: 1000 stereo frames give 2000, and a file of 8 + 4000
  // bytes.
  uint32_t channels, count;
};

constexpr float kQuality = 0.5f;  // of -0.1 to 1; 160 kbit a second for music

// Vorbis data on its way into an Ogg stream, kept in memory.
class Encoder {
 public:
  explicit Encoder(int channels) {
    vorbis_info_init(&info_);
    vorbis_encode_init_vbr(&info_, channels, Samples::kRate, kQuality);
    vorbis_comment_init(&comment_);
    vorbis_analysis_init(&state_, &info_);
    vorbis_block_init(&state_, &block_);
    ogg_stream_init(&stream_, 1);
    ogg_packet head, comment, codebooks;
    vorbis_analysis_headerout(&state_, &comment_, &head, &comment, &codebooks);
    // A Vorbis stream opens with these three packets in this order. The flush ends their last
    // page, so that sound begins on a page of its own.
    for (ogg_packet* packet : {&head, &comment, &codebooks}) ogg_stream_packetin(&stream_, packet);
    while (ogg_stream_flush(&stream_, &page_)) KeepPage();
  }
  // In reverse order of the setup, as the block refers to the state and the state to info_, which
  // has to go last.
  ~Encoder() {
    ogg_stream_clear(&stream_);
    vorbis_block_clear(&block_);
    vorbis_dsp_clear(&state_);
    vorbis_comment_clear(&comment_);
    vorbis_info_clear(&info_);
  }
  // The library's structs point at one another, so a copy would point into the old object.
  Encoder(const Encoder&) = delete;

  std::string Encode(const std::vector<std::vector<float>>& channels) {
    // The first channel sets the length for all, so there must be at least one. 10000 frames go in
    // as 4096, 4096 and 1808.
    const size_t size = channels[0].size(), most = 4096;
    for (size_t at = 0; at < size; at += most) {
      const size_t count = std::min(most, size - at);
      float** room = vorbis_analysis_buffer(&state_, int(count));
      for (size_t c = 0; c < channels.size(); ++c) std::copy_n(&channels[c][at], count, room[c]);
      Push(int(count));
    }
    Push(0);  // the end
    // This empties out_ and the stream has ended, so an Encoder serves for one call.
    return std::move(out_);
  }

 private:
  vorbis_info info_;
  vorbis_comment comment_;
  vorbis_dsp_state state_;
  vorbis_block block_;
  ogg_stream_state stream_;
  ogg_page page_;
  std::string out_;

  void KeepPage() {
    out_.append(reinterpret_cast<char*>(page_.header), page_.header_len);
    out_.append(reinterpret_cast<char*>(page_.body), page_.body_len);
  }
  void Push(int count) {
    vorbis_analysis_wrote(&state_, count);
    ogg_packet packet;
    // The library gathers frames until a block is full, so one call may yield no packet or
    // several. After a count of 0 it gives out the rest and marks the last packet, which also
    // brings out the last page.
    while (vorbis_analysis_blockout(&state_, &block_) == 1) {
      vorbis_analysis(&block_, nullptr);
      vorbis_bitrate_addblock(&block_);
      while (vorbis_bitrate_flushpacket(&state_, &packet)) {
        ogg_stream_packetin(&stream_, &packet);
        while (ogg_stream_pageout(&stream_, &page_)) KeepPage();
      }
    }
  }
};

}  // namespace

Samples::Samples(int channels, std::vector<int16_t> values) : channels(channels) {
  // The vector is in its final place before the span is taken, since the span points into it.
  // Copies of the clip share it through room.
  const auto kept = std::make_shared<const std::vector<int16_t>>(std::move(values));
  samples = *kept;
  room = kept;
}

Samples MakeSamples(const std::vector<std::vector<float>>& channels) {
  if (channels.empty()) return {};
  std::vector<int16_t> values;
  values.reserve(channels.size() * channels[0].size());
  // Frame by frame, so that left and right alternate. The clamp keeps the cast in range: 1.5 ends
  // as 32767, -1 as -32767.
  for (size_t i = 0; i < channels[0].size(); ++i)
    for (const auto& channel : channels)
      values.push_back(int16_t(std::lround(std::clamp(channel[i], -1.f, 1.f) * 32767)));
  return {int(channels.size()), std::move(values)};
}

bool WriteSamples(const std::filesystem::path& path, const Samples& clip) {
  const Head head{uint32_t(clip.channels), uint32_t(clip.samples.size())};
  std::string file(reinterpret_cast<const char*>(&head), sizeof head);
  file.append(reinterpret_cast<const char*>(clip.samples.data()), clip.samples.size_bytes());
  return WriteFile(path, file);
}

std::optional<Samples> ReadSamples(const std::filesystem::path& path) {
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return {};
  Head head{};
  struct stat about;
  // The size must match the head exactly. Reading a mapping beyond the end of a file that was cut
  // short would kill the process.
  const bool isWhole = pread(file, &head, sizeof head, 0) == sizeof head &&
                       fstat(file, &about) == 0 && (head.channels == 1 || head.channels == 2) &&
                       size_t(about.st_size) == sizeof head + head.count * sizeof(int16_t);
  void* const at =
      isWhole ? mmap(nullptr, size_t(about.st_size), PROT_READ, MAP_PRIVATE, file, 0) : MAP_FAILED;
  // A mapping outlives its descriptor, so this is right for success and failure alike.
  close(file);
  if (at == MAP_FAILED) return {};
  Samples clip;
  clip.channels = int(head.channels);
  clip.samples = {reinterpret_cast<const int16_t*>(static_cast<const Head*>(at) + 1), head.count};
  // The last copy of the clip unmaps the whole file, head included, so the size is kept here.
  clip.room = {at, [size = size_t(about.st_size)](void* at) { munmap(at, size); }};
  return clip;
}

std::string Encode(const std::vector<std::vector<float>>& channels) {
  return Encoder(int(channels.size())).Encode(channels);
}

// The callbacks get the address of this object, so it must not move; Stream holds it by pointer.
struct Stream::Decoder {
  const std::string& file;
  const bool loop;
  size_t at = 0;  // what the library has read
  OggVorbis_File vorbis{};
  float** decoded = nullptr;
  long count = 0, next = 0;  // frames of them; none: it is over
  int right = 0;             // channel

  Decoder(const std::string& file, bool loop, double from) : file(file), loop(loop) {
    const ov_callbacks memory{Read, Seek, nullptr, Tell};
    // On failure count stays 0, which IsOver reports as the end.
    if (ov_open_callbacks(this, &vorbis, nullptr, 0, memory) != 0) return;
    if (from > 0) ov_pcm_seek(&vorbis, ogg_int64_t(from * Samples::kRate));
    // For mono this is 0, so both ears get the one channel.
    right = ov_info(&vorbis, -1)->channels - 1;
    Decode();
  }
  ~Decoder() { ov_clear(&vorbis); }

  void Decode() {
    // An error is negative and counts as the end, like 0.
    const auto more = [&] { return (count = ov_read_float(&vorbis, &decoded, 4096, nullptr)) > 0; };
    next = 0;
    // A loop goes back to the very start, not to where `from` began. If that yields nothing
    // either, the stream is over.
    if (!more() && loop && ov_pcm_seek(&vorbis, 0) == 0) more();
  }

  static size_t Read(void* to, size_t size, size_t times, void* self) {
    Decoder& own = *static_cast<Decoder*>(self);
    const size_t bytes = std::min(size * times, own.file.size() - own.at);
    std::memcpy(to, own.file.data() + own.at, bytes);
    own.at += bytes;
    return bytes / size;
  }
  // The end itself is a valid place, as the library goes there to learn the length. A refused seek
  // leaves `at` alone.
  static int Seek(void* self, ogg_int64_t offset, int from) {
    Decoder& own = *static_cast<Decoder*>(self);
    const size_t start = from == SEEK_CUR ? own.at : from == SEEK_END ? own.file.size() : 0;
    const ogg_int64_t wanted = ogg_int64_t(start) + offset;
    if (wanted < 0 || wanted > ogg_int64_t(own.file.size())) return -1;
    own.at = size_t(wanted);
    return 0;
  }
  static long Tell(void* self) { return long(static_cast<Decoder*>(self)->at); }
};

Stream::Stream(const std::string& file, bool loop, double from)
    : decoder_(std::make_unique<Decoder>(file, loop, from)) {}
Stream::~Stream() = default;
bool Stream::IsOver() const { return decoder_->count <= 0; }

// Only to be called while IsOver is false, as there is nothing decoded otherwise. The frame is
// copied before Decode replaces the buffer, and decoding right after the last one lets IsOver tell
// the end at once.
Stream::Frame Stream::Next() {
  Decoder& d = *decoder_;
  const Frame frame{d.decoded[0][d.next] * 32768, d.decoded[d.right][d.next] * 32768};
  if (++d.next == d.count) d.Decode();
  return frame;
}
