import { useCurrentDeviceStore, useDeviceStore } from '#renderer/controls'
import type { UserDevice } from '#shared/devices'
import type { WorkflowDeviceSettings } from '#shared/workflow'

/** Runs start on this computer only. */
export const findOwnComputer = (): UserDevice | undefined => {
  const { virtualDeviceId, getLocalDevice } = useDeviceStore.getState()
  return getLocalDevice(virtualDeviceId)
}

export const isOtherDeviceControlled = (): boolean => {
  const { id } = useCurrentDeviceStore.getState()
  return id !== undefined && id !== useDeviceStore.getState().virtualDeviceId
}

/** How the person wants the assistant of this device. */
export const assistantSettings = ({ genAISettings }: UserDevice): WorkflowDeviceSettings => {
  const { additionalWorkflowPrompt, workflowThinkingLevel, disableButtonNames, preferredModelName } =
    genAISettings ?? {}
  return {
    additionalWorkflowPrompt: additionalWorkflowPrompt || '',
    ...(workflowThinkingLevel && { thinkingLevel: workflowThinkingLevel }),
    ...(disableButtonNames && { disableButtonNames }),
    ...(preferredModelName && { preferredModelName }),
  }
}
