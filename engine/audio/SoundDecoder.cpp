/*
 * Opens a sound file held in memory and hands out its samples as floats, up to 4096 frames at a
 * time. libsndfile probes the bytes first: what it takes for MPEG goes to a new mpg123 reader,
 * WAVE and Ogg Vorbis with at most two channels stay with libsndfile, and the rest yields null.
 * Both libraries read through callbacks on a MemoryFile inside the decoder and keep its address,
 * so a decoder must not move once it is built.
 */
#include "engine/audio/SoundDecoder.h"

#include <mpg123.h>
#include <sndfile.h>

#include <algorithm>
#include <array>
#include <cstdio>

namespace engine {
namespace {

constexpr int kStereo = 2;
constexpr int kFramesAtOnce = 4096;

/// The bytes as the libraries read a file.
class MemoryFile {
public:
    explicit MemoryFile(std::span<const std::uint8_t> bytes) : _bytes(bytes) {}

    std::int64_t size() const { return std::ssize(_bytes); }
    std::int64_t tell() const { return _at; }
    std::int64_t seek(std::int64_t offset, int from) {
        // Any origin other than the start or the current position counts from the end. The result
        // is held within the file: in 100 bytes, 20 onward from 90 gives 100.
        const std::int64_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? _at : size();
        return _at = std::clamp<std::int64_t>(start + offset, 0, size());
    }
    std::int64_t read(void* target, std::int64_t count) {
        // Shortened at the end: at 90 of 100 bytes, a request for 4096 copies 10, and the next one
        // returns 0, which the libraries take as the end.
        count = std::min(count, size() - _at);
        std::copy_n(_bytes.begin() + _at, count, static_cast<std::uint8_t*>(target));
        _at += count;
        return count;
    }

private:
    std::span<const std::uint8_t> _bytes;
    std::int64_t _at = 0;
};

class WaveOrVorbis : public SoundDecoder {
public:
    explicit WaveOrVorbis(std::span<const std::uint8_t> bytes) : _bytes(bytes) {
        // The null is the write callback, which a file opened for reading does not need.
        SF_VIRTUAL_IO access{size, seek, read, nullptr, tell};
        _file.reset(sf_open_virtual(&access, SFM_READ, &_info, &_bytes));
    }

    bool isReadable() const {
        // Ogg is only a container and may hold other codecs, so its subtype is checked as well.
        const bool isVorbis = (_info.format & SF_FORMAT_SUBMASK) == SF_FORMAT_VORBIS;
        return _file && _info.channels <= kStereo &&
               (container() == SF_FORMAT_WAV || container() == SF_FORMAT_WAVEX ||
                (container() == SF_FORMAT_OGG && isVorbis));
    }
    bool isMp3() const { return _file && container() == SF_FORMAT_MPEG; }

    int channels() const override { return _info.channels; }
    int sampleRate() const override { return _info.samplerate; }
    bool rewind() override { return sf_seek(_file.get(), 0, SEEK_SET) == 0; }
    std::span<const float> next() override {
        // This counts frames, not samples: 4096 mono frames fill half the array. More than two
        // channels would overrun it, so isReadable() must have been true before.
        const auto frames = sf_readf_float(_file.get(), _samples.data(), kFramesAtOnce);
        // A negative count is treated as the end.
        return std::span(_samples).first(std::max<sf_count_t>(frames, 0) * _info.channels);
    }

private:
    struct Closer {
        void operator()(SNDFILE* file) const { sf_close(file); }
    };

    static MemoryFile& bytesOf(void* file) { return *static_cast<MemoryFile*>(file); }
    static sf_count_t size(void* file) { return bytesOf(file).size(); }
    static sf_count_t tell(void* file) { return bytesOf(file).tell(); }
    static sf_count_t seek(sf_count_t offset, int from, void* file) { return bytesOf(file).seek(offset, from); }
    static sf_count_t read(void* target, sf_count_t count, void* file) { return bytesOf(file).read(target, count); }

    int container() const { return _info.format & SF_FORMAT_TYPEMASK; }

    // Declared before _file and so destroyed after it, since the open file holds a pointer to it.
    MemoryFile _bytes;
    SF_INFO _info{};
    std::unique_ptr<SNDFILE, Closer> _file;
    std::array<float, kFramesAtOnce * kStereo> _samples;
};

/// libsndfile reads MP3 files too, but no further than to the length that it guesses from their first frame.
class Mp3 : public SoundDecoder {
public:
    explicit Mp3(std::span<const std::uint8_t> bytes) : _bytes(bytes), _file(mpg123_new(nullptr, nullptr)) {
        // With stereo and float forced, next() can hand out the buffer as it is and channels() is
        // constant, also for mono files.
        mpg123_param(_file.get(), MPG123_ADD_FLAGS,
                     MPG123_QUIET | MPG123_SKIP_ID3V2 | MPG123_FORCE_FLOAT | MPG123_FORCE_STEREO, 0);
        mpg123_param(_file.get(), MPG123_RESYNC_LIMIT, -1, 0); // Reads on after any damage.
        // The callbacks must be in place before the handle is opened, because opening starts to
        // use them.
        mpg123_replace_reader_handle(_file.get(), read, seek, nullptr);
        mpg123_open_handle(_file.get(), &_bytes);
        int channels, encoding;
        // Finding the format makes mpg123 read up to the first frame, whose rate is then kept for
        // the whole file.
        mpg123_getformat(_file.get(), &_sampleRate, &channels, &encoding);
        mpg123_param(_file.get(), MPG123_FORCE_RATE, _sampleRate, 0); // Also where the file changes it half-way.
    }

    int channels() const override { return kStereo; }
    int sampleRate() const override { return static_cast<int>(_sampleRate); }
    bool rewind() override { return mpg123_seek(_file.get(), 0, SEEK_SET) == 0; }
    std::span<const float> next() override {
        std::size_t bytes = 0;
        // The size goes in and comes out in bytes: a full buffer is 32768 bytes, or 8192 floats,
        // or 4096 stereo frames. No bytes means the end.
        mpg123_read(_file.get(), reinterpret_cast<unsigned char*>(_samples.data()), sizeof _samples, &bytes);
        return std::span(_samples).first(bytes / sizeof(float));
    }

private:
    struct Closer {
        void operator()(mpg123_handle* file) const { mpg123_delete(file); }
    };

    static ssize_t read(void* file, void* target, std::size_t count) {
        return static_cast<MemoryFile*>(file)->read(target, static_cast<std::int64_t>(count));
    }
    static off_t seek(void* file, off_t offset, int from) { return static_cast<MemoryFile*>(file)->seek(offset, from); }

    MemoryFile _bytes;
    std::unique_ptr<mpg123_handle, Closer> _file;
    // Stays 0 when no format is found, a rate that SoundFile turns down as too low.
    long _sampleRate = 0;
    std::array<float, kFramesAtOnce * kStereo> _samples;
};

} // namespace

std::unique_ptr<SoundDecoder> SoundDecoder::open(std::span<const std::uint8_t> bytes) {
    auto file = std::make_unique<WaveOrVorbis>(bytes);
    if (file->isMp3())
        return std::make_unique<Mp3>(bytes);
    return file->isReadable() ? std::move(file) : nullptr;
}

} // namespace engine
