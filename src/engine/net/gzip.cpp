/*
 * Packs and unpacks gzip data in memory with zlib. Gzip does it in one call into a buffer of
 * sufficient size, while Gunzip goes block by block so that it can stop at a size limit.
 */
#include "engine/net/gzip.h"

#define ZLIB_CONST
#include <zlib.h>

#include <new>

namespace engine {
namespace {

constexpr int kGzipWindow = MAX_WBITS + 16;  // the 16 asks for gzip's header and checksum
constexpr int kMemoryLevel = 8;
constexpr size_t kBufferBytes = 4096;

z_stream StreamOver(std::string_view bytes) {
  // The fields left out are zero, which makes zlib use its own allocator.
  return {.next_in = reinterpret_cast<const Bytef*>(bytes.data()),
          .avail_in = static_cast<uInt>(bytes.size())};
}

}  // namespace

std::string Gzip(std::string_view bytes) {
  z_stream stream = StreamOver(bytes);
  if (deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, kGzipWindow, kMemoryLevel, Z_DEFAULT_STRATEGY) !=
      Z_OK)
    throw std::bad_alloc();
  // Room for the worst case, so a single call with Z_FINISH completes the stream.
  std::string packed(deflateBound(&stream, bytes.size()), '\0');
  stream.next_out = reinterpret_cast<Bytef*>(packed.data());
  stream.avail_out = packed.size();
  deflate(&stream, Z_FINISH);
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  return packed;
}

std::optional<std::string> Gunzip(std::string_view bytes, size_t maxBytes) {
  z_stream stream = StreamOver(bytes);
  std::string plain;
  int result = inflateInit2(&stream, kGzipWindow);
  // Input that is cut short ends the loop too: inflate reports an error once it can make no more
  // progress. The text may pass `maxBytes` by at most one buffer before the loop stops.
  while (result == Z_OK && plain.size() <= maxBytes) {
    char buffer[kBufferBytes];
    stream.next_out = reinterpret_cast<Bytef*>(buffer);
    stream.avail_out = sizeof buffer;
    result = inflate(&stream, Z_NO_FLUSH);
    plain.append(buffer, sizeof buffer - stream.avail_out);
  }
  inflateEnd(&stream);
  if (result != Z_STREAM_END || plain.size() > maxBytes) return std::nullopt;
  return plain;
}

}  // namespace engine
