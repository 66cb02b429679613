import { onRendererEvent } from '#renderer/messaging'
import { describeDownloadFailure, followDownload, noDownload } from '#renderer/models'
import { together } from '#shared/lib'
import type { DownloadProgress, ModelLoadUpdate } from '#shared/models'
import type { InferenceStatusUpdate, TextTaskResult } from '#shared/text-tasks'
import { usePhiStore } from './phi-store.ts'

const isPreparing = ({ status }: InferenceStatusUpdate) =>
  status === 'initializing' || status === 'processing'

const followStatus = (update: InferenceStatusUpdate) =>
  usePhiStore.setState({ preparingPhiModel: isPreparing(update) })

const keepResult = ({ text, rest, problem }: TextTaskResult) =>
  usePhiStore.setState({
    isRunning: false,
    generatingText: false,
    preparingPhiModel: false,
    skipTyping: false,
    chunkProgress: null,
    lastGeneratedText: rest ?? text,
    isRest: rest !== undefined,
    error: problem ?? null,
  })

const showDownload = (update: DownloadProgress) =>
  usePhiStore.setState(({ downloadInfo }) => ({
    isLoadingPhiModel: true,
    error: null,
    downloadInfo: followDownload(downloadInfo, update),
  }))
const hideDownload = () => usePhiStore.setState({ isLoadingPhiModel: false, downloadInfo: noDownload })

const followModel = (update: ModelLoadUpdate) => {
  if (update.status === 'ready' || update.status === 'cancelled') hideDownload()
  else if (update.status !== 'error') showDownload(update)
  else {
    hideDownload()
    // A text may go on meanwhile with another model.
    usePhiStore.setState({ error: describeDownloadFailure(update.failure) })
  }
}

/** Keeps this window in step with the texts that are written and the models that are fetched for them. */
export const followTextTasks = (): (() => void) => {
  const { terminateRenderStates, setSkipTyping } = usePhiStore.getState()
  return together(
    onRendererEvent('text-tasks-status-changed', followStatus),
    onRendererEvent('text-tasks-started', () =>
      usePhiStore.setState({ isRunning: true, generatingText: true, preparingPhiModel: false }),
    ),
    onRendererEvent('text-tasks-chunk-progress', (chunkProgress) => usePhiStore.setState({ chunkProgress })),
    onRendererEvent('text-tasks-typing-stopped', () => setSkipTyping(true)),
    onRendererEvent('text-tasks-result', keepResult),
    onRendererEvent('text-tasks-stopped', () => terminateRenderStates()),
    onRendererEvent('text-tasks-failed', terminateRenderStates),
    onRendererEvent('models-load-update', followModel),
    onRendererEvent('models-build-update', (update) =>
      update.status === 'ready' ? hideDownload() : showDownload(update),
    ),
  )
}
