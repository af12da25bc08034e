#include "runtimes/tree/TickBudget.h"

namespace behaviac {
namespace {

int depth = 0;
int stepsLeft = 0;

} // namespace

TickBudget::TickBudget() {
    if (depth++ == 0)
        stepsLeft = kSteps;
    --stepsLeft;
}

TickBudget::~TickBudget() {
    --depth;
}

bool TickBudget::hasRoom() {
    return depth == 0 || (depth < kDeepest && stepsLeft > 0);
}

bool TickBudget::takeStep() {
    if (stepsLeft <= 0)
        return false;
    --stepsLeft;
    return true;
}

} // namespace behaviac
