import { useEffect } from 'react'
import { useParams } from 'react-router'
import { selectOwnComputer, useDeviceStore } from '#renderer/controls'
import { onRendererEvent, sendFromRenderer } from '#renderer/messaging'
import { noDownload } from '#renderer/models'
import { useModelsStore } from '#renderer/models/store'
import { useCurrentUserStore } from '#renderer/session'
import { selectIsRunOpen, useWorkflowStore } from '#renderer/workflow/store'
import { assistantSettings, isAutoWarmModelEnabled } from '#shared/devices'
import { subscribe } from '#shared/events'
import { EnableMetrics } from '#shared/features'
import { createUUID, together } from '#shared/lib'
import { AI_INTRO_CHOICE } from '#shared/session'
import { WARM_UP_ID } from './apply-status.ts'

const setWarmed = (isWarmed: boolean) => useWorkflowStore.getState().setIsWorkflowWarmed(isWarmed)

/** Gets the assistant ready before the first run, if the person wants that and has been asked about models. */
const warmUp = (deviceId: string | undefined) => {
  const { virtualDeviceId, getLocalDevice } = useDeviceStore.getState()
  if (deviceId !== virtualDeviceId) return setWarmed(false)
  const device = getLocalDevice(deviceId)
  const store = useWorkflowStore.getState()
  const models = useModelsStore.getState()
  if (!device || store.isWorkflowWarmed || models.downloadState.isDownloading) return
  if (store.isInitialized || selectIsRunOpen(store)) return
  if (device.genAISettings?.disableTextGeneration || !models.isWorkflowPlatformSupported) return

  const isWanted = isAutoWarmModelEnabled(device)
  if (isWanted && localStorage.getItem(AI_INTRO_CHOICE) !== null)
    sendFromRenderer('workflow-warm', {
      requestId: `${WARM_UP_ID}${createUUID()}`,
      enableMetrics: useCurrentUserStore.getState().isFeatureFlagEnabled(EnableMetrics),
      verbose: store.verboseLogging,
      ...assistantSettings(device),
    })
  setWarmed(isWanted)
}

/** Keeps the assistant ready for as long as the panel is there. */
export const useWorkflowLifecycle = (): void => {
  const { deviceId } = useParams()
  const isSupported = useModelsStore((state) => state.isWorkflowPlatformSupported)
  const isDisabled = useDeviceStore(
    (state) => state.getLocalDevice(deviceId ?? null)?.genAISettings?.disableTextGeneration === true,
  )
  const disabledButtons = useDeviceStore(
    (state) => selectOwnComputer(state)?.genAISettings?.disableButtonNames,
  )
  // A run that is under way leaves them alone from now on.
  useEffect(() => {
    if (disabledButtons) sendFromRenderer('workflow-disabled-buttons-updated', disabledButtons)
  }, [disabledButtons])
  // biome-ignore lint/correctness/useExhaustiveDependencies: both decide whether there is something to warm up
  useEffect(() => warmUp(deviceId), [deviceId, isSupported, isDisabled])
  useEffect(() => {
    if (isDisabled) useWorkflowStore.setState({ isWorkflowWarmed: false, isInitialized: false })
  }, [isDisabled])
  useEffect(() => {
    return together(
      subscribe('userUpdated', () => warmUp(deviceId)),
      onRendererEvent('models-cache-cleared', () => {
        setWarmed(false)
        warmUp(deviceId)
      }),
      onRendererEvent('models-load-update', ({ status }) => {
        if (status !== 'ready') return
        setWarmed(false)
        warmUp(deviceId)
      }),
      onRendererEvent('models-deleted', () => {
        setWarmed(false)
        useModelsStore.getState().setDownloadState(noDownload)
      }),
    )
  }, [deviceId])
}
