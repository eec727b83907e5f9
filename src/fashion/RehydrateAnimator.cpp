/*
 * Saves an animator's states and parameters when the component is disabled and puts them back when
 * it is enabled. Nothing is saved or restored until WhenStarted has found the animator, or while
 * that has no controller. The saved lists are emptied after use, so one save serves one return.
 */
#include "fashion/RehydrateAnimator.h"

#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"

namespace game {

void RehydrateAnimator::Describe(engine::Describer<RehydrateAnimator>& type) {
    type.Base<Component>();
}

void RehydrateAnimator::WhenStarted() {
    _animator = GetComponent<engine::Animator>();
}

void RehydrateAnimator::WhenDisabled() {
    _stateInfoByLayer.clear();
    _parameterValues.clear();
    if (!_animator || !_animator->GetController())
        return;
    for (int layer = 0; layer < _animator->GetLayerCount(); ++layer) {
        const engine::AnimatorStateInfo state = _animator->GetCurrentState(layer);
        _stateInfoByLayer.push_back({state.shortNameHash, state.normalisedTime});
    }
    for (const engine::AnimatorParameter& parameter : _animator->GetController()->GetParameters())
        _parameterValues.push_back(_animator->GetFloat(parameter.hash));
}

void RehydrateAnimator::WhenEnabled() {
    if (!_animator || !_animator->GetController())
        return;
    const auto& parameters = _animator->GetController()->GetParameters();
    // The place in the list is the layer's number, so a layer without a saved state is skipped
    // here rather than left out when saving.
    for (size_t layer = 0; layer < _stateInfoByLayer.size(); ++layer)
        if (_stateInfoByLayer[layer].shortNameHash)
            _animator->Play(_stateInfoByLayer[layer].shortNameHash, int(layer), _stateInfoByLayer[layer].normalisedTime);
    // Values are matched by position, and the smaller count guards against a controller with fewer
    // parameters than before.
    for (size_t i = 0; i < std::min(parameters.size(), _parameterValues.size()); ++i)
        _animator->SetFloat(parameters[i].hash, _parameterValues[i]);
    _stateInfoByLayer.clear();
    _parameterValues.clear();
}

} // namespace game
