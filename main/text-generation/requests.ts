import type { ModelDownloadManager } from '#main/model-library'
import { handleIpcInvoke, onIpcEvent } from '#main/shell/ipc'
import type { InferenceChannel } from './inference-channel.ts'
import type { InferenceEngine } from './inference-engine.ts'

type Models = Pick<ModelDownloadManager, 'getPreferredModelName' | 'setPreferredModelName'>

/** Takes from windows what a model is to write, and how they are done with it. */
export const registerTextTaskRequests = (
  channel: InferenceChannel,
  engine: InferenceEngine,
  models: Models,
): void => {
  handleIpcInvoke('text-tasks-status', () => channel.state)
  onIpcEvent('text-tasks-generate', (_event, request) => channel.generate(request))
  onIpcEvent('text-tasks-stop', () => void channel.stop())
  onIpcEvent('text-tasks-load', (_event, modelName) => {
    if (!modelName) channel.warmUp()
    else if (modelName === models.getPreferredModelName()) void channel.load()
    else {
      models.setPreferredModelName(modelName)
      void channel.changeModel()
    }
  })
  onIpcEvent('text-tasks-terminate', () => void channel.terminateProcess())
  onIpcEvent('usage-metrics-switched', (_event, isOn) => {
    engine.metricsEnabled = isOn
  })
  onIpcEvent('models-stop', () => void channel.stopAll())
}
