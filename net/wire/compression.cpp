#include "net/wire/compression.h"

#include <zip.h>

#include <algorithm>
#include <memory>

#include "logic/core/text.h"

namespace {

struct ZipEnd {
  void operator()(zip_source_t* source) const { zip_source_free(source); }
  void operator()(zip_t* archive) const { zip_discard(archive); }
  void operator()(zip_file_t* file) const { zip_fclose(file); }
};
template <class Handle> using Zip = std::unique_ptr<Handle, ZipEnd>;

/// An archive in memory. What it writes can be read from the source, which it keeps.
struct Archive {
  Zip<zip_source_t> m_source;
  Zip<zip_t> m_archive;

  Archive(std::span<const uint8_t> bytes, int flags)
      : m_source(zip_source_buffer_create(bytes.data(), bytes.size(), 0, nullptr)),
        m_archive(zip_open_from_source(m_source.get(), flags, nullptr)) {
    if (!m_archive) throw DataError("damaged archive");
    zip_source_keep(m_source.get());
  }
};

}  // namespace

std::vector<uint8_t> Compression::Compress(std::span<const uint8_t> input) {
  Archive zip({}, ZIP_CREATE | ZIP_TRUNCATE);
  zip_t* archive = zip.m_archive.get();
  const auto entry = zip_file_add(archive, "entry", zip_source_buffer(archive, input.data(), input.size(), 0), 0);
  if (entry < 0 || zip_set_file_compression(archive, entry, ZIP_CM_DEFLATE, 9) != 0 || zip_close(archive) != 0)
    throw DataError("the data could not be packed: ", zip_strerror(archive));
  zip.m_archive.release();

  zip_stat_t size;
  zip_source_stat(zip.m_source.get(), &size);
  std::vector<uint8_t> output(size.size);
  zip_source_open(zip.m_source.get());
  zip_source_read(zip.m_source.get(), output.data(), output.size());
  zip_source_close(zip.m_source.get());
  return output;
}

bool Compression::IsArchive(std::span<const uint8_t> input) {
  constexpr uint8_t begin[] = {'P', 'K', 3, 4};
  return input.size() >= 4 && std::ranges::equal(input.first(4), begin);
}

std::vector<uint8_t> Compression::Decompress(std::span<const uint8_t> input, size_t maxSize) {
  const Archive zip(input, ZIP_RDONLY);
  const Zip<zip_file_t> file(zip_fopen_index(zip.m_archive.get(), 0, 0));
  if (!file) throw DataError("the archive has no readable entry");
  // The size that an entry declares may be false, so the output grows with what is really there.
  std::vector<uint8_t> output;
  for (size_t length = 0;;) {
    output.resize(length + 65536);
    const auto count = zip_fread(file.get(), output.data() + length, 65536);
    if (count < 0) throw DataError("damaged archive entry");
    output.resize(length += count);
    if (length > maxSize) throw DataError("the archive's content is too large");
    if (count == 0) return output;
  }
}
