import { useCurrentDeviceStore } from '#renderer/controls'
import { isWorkflowUnavailableForRam, useModelsStore } from '#renderer/models/store'
import { getCursorFocusApp } from '#shared/accessibility'
import { LocalDeviceControlIds } from '#shared/commands'
import type { ControlResult } from '#shared/ipc'
import { i18n } from '#shared/localization'
import { isRemoteDevice } from '../device/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'
import { examplePhrases } from '../voice/index.ts'

const suggestCommands = (): string => {
  const phrases = examplePhrases(useCurrentDeviceStore.getState().currentProfile)
  return phrases
    ? i18n.t('common:appControlsPanel.tryPhrases', { phrases })
    : i18n.t('common:appControlsPanel.noCommandsFound')
}

/** The assistant takes any text, but not before there is a model that somebody agreed to. */
const isAssistantOffered = () =>
  useDesktopPanelStore.getState().panelMode === 'auto' &&
  !isRemoteDevice() &&
  !isWorkflowUnavailableForRam(useModelsStore.getState().workflowCapability)

/** Nothing knows the text, so here is what could be done instead. */
export const describeUnknownText = (): string => {
  if (!isAssistantOffered()) return suggestCommands()
  const mode = i18n.t('common:panel.phrase', { text: i18n.t('common:panel.modes.automate.label') })
  return `${suggestCommands()}\n${i18n.t('common:panel.offerAutomate', { mode })}`
}

export const isProgramOpen = (): boolean => {
  const { currentApp, previousApp } = useCurrentDeviceStore.getState()
  return getCursorFocusApp(currentApp, previousApp) !== null
}

export const describeCapturedText = (): string =>
  i18n.t(isProgramOpen() ? 'common:panel.keptWithoutField' : 'common:panel.keptWithoutProgram')

/** Controls that can fail in a way of their own have a text for it. */
export const describeFailure = ({ commandId, additionalText: value = '' }: ControlResult): string => {
  const own =
    commandId === LocalDeviceControlIds.NorvantaChangeProfile
      ? 'common:customControls.changeProfile.error'
      : `common:customControls.deviceControls.controls.${commandId}.error`
  return i18n.exists(own) ? i18n.t(own, { value }) : i18n.t('common:panel.commandFailed')
}

export const describeDisabledTexts = (): string => i18n.t('common:textGeneration.disabled.title')
