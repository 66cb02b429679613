import { useCurrentDeviceStore } from '#renderer/controls'
import { isWorkflowUnavailableForRam, useModelsStore } from '#renderer/models/store'
import { getCursorFocusApp } from '#shared/accessibility'
import { isTerminal } from '#shared/app-names'
import { LocalDeviceControlIds } from '#shared/commands'
import type { ControlResult } from '#shared/ipc'
import { i18n } from '#shared/localization'
import type { CapturedText } from '#shared/outputs'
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

const programInFront = (): string | null => {
  const { currentApp, previousApp } = useCurrentDeviceStore.getState()
  return getCursorFocusApp(currentApp, previousApp)
}

export const isProgramOpen = (): boolean => programInFront() !== null

export const describeCapturedText = ({ text, isRest }: CapturedText): string => {
  if (isRest) return i18n.t('common:panel.keptRest')
  const appName = programInFront()
  if (appName === null) return i18n.t('common:panel.keptWithoutProgram')
  const hasLines = /[\r\n]/.test(text.trim())
  return i18n.t(
    hasLines && isTerminal({ appName }) ? 'common:panel.keptFromTerminal' : 'common:panel.keptWithoutField',
  )
}

/** Controls that can fail in a way of their own have a text for it. */
export const describeFailure = ({ commandId, additionalText: value = '' }: ControlResult): string => {
  const own =
    commandId === LocalDeviceControlIds.NorvantaChangeProfile
      ? 'common:customControls.changeProfile.error'
      : `common:customControls.deviceControls.controls.${commandId}.error`
  return i18n.exists(own) ? i18n.t(own, { value }) : i18n.t('common:panel.commandFailed')
}

export const describePause = (): string => i18n.t('common:panel.waitsForPause')

export const describeDisabledTexts = (): string => i18n.t('common:textGeneration.disabled.title')
