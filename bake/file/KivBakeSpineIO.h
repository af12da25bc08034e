#pragma once

#include "bake/model/KivAnimationBakeModel.h"

#include <optional>

/// By animation name.
using BakeModels = std::map<std::string, engine::RefPtr<KivAnimationBakeModel>>;

/// A stretch of a bake file, as the file itself claims it.
struct BakeRange {
    int64_t offset = 0;
    int64_t length = 0;

    /// None unless it lies inside the file.
    std::optional<std::span<const uint8_t>> within(std::span<const uint8_t> file) const;
};

/// Where each animation's record lies.
using BakeIndex = std::map<std::string, BakeRange>;

/// Converts between the bytes of bake files (see bake_info.proto) and the models. Reading needs no particular thread.
namespace spine::KivBakeSpineIO {

/// The index that the last eight bytes of a whole file point to.
std::optional<BakeIndex> findIndex(std::span<const uint8_t> file);
std::optional<BakeIndex> readIndex(std::span<const uint8_t> index);
/// Null when the record does not parse. What it holds is not checked: see `KivAnimationBakeModel::findFault`.
engine::RefPtr<KivAnimationBakeModel> readAnimationBakeModel(std::span<const uint8_t> record);

/// Equal models give equal bytes. Without any model no file is made.
void write(const std::string& path, const BakeModels& models);

} // namespace spine::KivBakeSpineIO
