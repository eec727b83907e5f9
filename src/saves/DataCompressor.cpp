/*
 * Packs and unpacks whole buffers in memory with zlib. Compress needs a single call, while
 * Decompress doesn't know the final size and grows its buffer up to the caller's limit.
 */
#include "saves/DataCompressor.h"

#include <algorithm>
#include <new>
#include <zlib.h>

namespace game {

namespace {

// Adding 16 to the window bits makes zlib write, and accept, the gzip wrapper instead of its own.
constexpr int kGzip = 16 + MAX_WBITS;

z_stream MakeStream(std::string_view input) {
    z_stream stream{};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(input.data())); // it is only read
    stream.avail_in = uInt(input.size());
    return stream;
}

} // namespace

std::string Compress(std::string_view bytes) {
    z_stream stream = MakeStream(bytes);
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, kGzip, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    // deflateBound gives the largest possible size, so one call with Z_FINISH is enough.
    std::string result(deflateBound(&stream, uLong(bytes.size())), '\0');
    stream.next_out = reinterpret_cast<Bytef*>(result.data());
    stream.avail_out = uInt(result.size());
    deflate(&stream, Z_FINISH);
    result.resize(stream.total_out);
    deflateEnd(&stream);
    return result;
}

std::optional<std::string> Decompress(std::string_view bytes, size_t longest) {
    z_stream stream = MakeStream(bytes);
    if (inflateInit2(&stream, kGzip) != Z_OK)
        throw std::bad_alloc();
    std::string result;
    int status = Z_OK;
    while (status == Z_OK && stream.total_out < longest) {
        // With 100 bytes of input and a limit of 1000, the buffer grows to 400, 800 and 1000.
        result.resize(std::min(longest, std::max(bytes.size() * 4, result.size() * 2)));
        // Resizing may move the buffer, so the output position is worked out anew from total_out.
        stream.next_out = reinterpret_cast<Bytef*>(result.data()) + stream.total_out;
        stream.avail_out = uInt(result.size() - stream.total_out);
        status = inflate(&stream, Z_NO_FLUSH);
    }
    result.resize(stream.total_out);
    inflateEnd(&stream);
    // zlib reports the end only after the checksum and length in the trailer have matched.
    return status == Z_STREAM_END ? std::optional(std::move(result)) : std::nullopt;
}

} // namespace game
