#include "kparticle/data/ParticleSystemParticles.h"

namespace KKP {
namespace {

using Set = ParticleSystemParticles;
using Record = ParticleSystemParticle;

static_assert(Set::GetParticleSize() == 84);

/// Visits each array that the set uses, with the record's member of the same meaning.
void forEachArray(const Set& set, auto visit) {
    visit(&Set::position, &Record::position);
    visit(&Set::velocity, &Record::velocity);
    visit(&Set::addedVelocity, &Record::addedVelocity);
    visit(&Set::rotation, &Record::rotation);
    if (set.usesRotationalSpeed)
        visit(&Set::rotationalSpeed, &Record::rotationalSpeed);
    visit(&Set::size, &Record::size);
    visit(&Set::color, &Record::color);
    visit(&Set::randomSeed, &Record::randomSeed);
    visit(&Set::remainingLifetime, &Record::remainingLifetime);
    visit(&Set::startLifetime, &Record::startLifetime);
    if (set.usesAxisOfRotation)
        visit(&Set::axisOfRotation, &Record::axisOfRotation);
    if (set.numEmitAccumulators > 0)
        visit(&Set::emitAccumulator0, &Record::emitAccumulator0);
    if (set.numEmitAccumulators > 1)
        visit(&Set::emitAccumulator1, &Record::emitAccumulator1);
}

} // namespace

void ParticleSystemParticles::SetUsesAxisOfRotation() {
    usesAxisOfRotation = true;
    axisOfRotation.assign(array_size(), kUnitY);
}

void ParticleSystemParticles::SetUsesRotationalSpeed() {
    usesRotationalSpeed = true;
    rotationalSpeed.assign(array_size(), 0);
}

void ParticleSystemParticles::SetUsesEmitAccumulator(int count) {
    count = std::clamp(count, 0, kMostEmitAccumulators);
    for (int i = numEmitAccumulators; i < count; ++i)
        InitializeEmitAccumulator(emitAccumulator(i), array_size());
    numEmitAccumulators = count;
}

void ParticleSystemParticles::array_resize(size_t count) {
    forEachArray(*this, [&](auto array, auto) { (this->*array).resize(count); });
}

void ParticleSystemParticles::element_swap(size_t i, size_t j) {
    forEachArray(*this, [&](auto array, auto) { std::swap((this->*array)[i], (this->*array)[j]); });
}

void ParticleSystemParticles::element_assign(size_t target, size_t source) {
    forEachArray(*this, [&](auto array, auto) { (this->*array)[target] = (this->*array)[source]; });
}

void ParticleSystemParticles::array_assign(const ParticleSystemParticles& other) {
    array_resize(other.array_size());
    array_merge_preallocated(other, 0);
}

void ParticleSystemParticles::array_assign_external(void* buffer, size_t count) {
    forEachArray(*this, [&]<class T>(dynamic_array<T> Set::*array, auto) {
        T* const first = static_cast<T*>(buffer);
        (this->*array).assign_external({first, count});
        buffer = first + count;
    });
}

void ParticleSystemParticles::array_merge_preallocated(const ParticleSystemParticles& source, size_t offset) {
    const size_t count = source.array_size();
    assert(offset + count <= array_size());
    forEachArray(*this, [&]<class T>(dynamic_array<T> Set::*array, auto) {
        T* const target = (this->*array).data() + offset;
        if ((source.*array).size() == count)
            std::ranges::copy(source.*array, target);
        else
            std::fill_n(target, count, T{});
    });
}

void ParticleSystemParticles::array_lerp(Set& target, const Set& a, const Set& b, float t) {
    target.array_resize(a.array_size());
    const auto blend = [&](auto array) {
        for (size_t i = 0; i < a.array_size(); ++i)
            (target.*array)[i] = LerpV((a.*array)[i], (b.*array)[i], t);
    };
    blend(&Set::position);
    blend(&Set::velocity);
    blend(&Set::addedVelocity);
    blend(&Set::rotation);
    blend(&Set::remainingLifetime);
    if (target.usesRotationalSpeed && a.usesRotationalSpeed && b.usesRotationalSpeed)
        blend(&Set::rotationalSpeed);
}

ParticleSystemParticle ParticleSystemParticles::get(size_t i) const {
    Record particle;
    forEachArray(*this, [&](auto array, auto member) { particle.*member = (this->*array)[i]; });
    return particle;
}

void ParticleSystemParticles::set(size_t i, const ParticleSystemParticle& particle) {
    forEachArray(*this, [&](auto array, auto member) { (this->*array)[i] = particle.*member; });
}

void ParticleSystemParticles::AddParticle(ParticleSystemParticle particle) {
    particle.addedVelocity = {};
    particle.emitAccumulator0 = particle.emitAccumulator1 = 0;
    array_resize(array_size() + 1);
    set(array_size() - 1, particle);
}

void ParticleSystemParticles::CopyFromArrayAOS(std::span<const ParticleSystemParticle> records) {
    for (size_t i = 0; i < records.size(); ++i)
        set(i, records[i]);
}

void ParticleSystemParticles::CopyToArrayAOS(std::span<ParticleSystemParticle> records) const {
    for (size_t i = 0; i < records.size(); ++i)
        records[i] = get(i);
}

void ParticleSystemParticlesTempData::element_swap(size_t i, size_t j) {
    std::swap(color[i], color[j]);
    std::swap(size[i], size[j]);
    if (!sheetFrame.empty())
        std::swap(sheetFrame[i], sheetFrame[j]);
}

} // namespace KKP
