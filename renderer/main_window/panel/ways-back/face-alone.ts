import { useAlertsStore } from '#renderer/alerts'
import { useCurrentDeviceStore } from '#renderer/controls'
import { pressedBy } from '#renderer/controls/commands'
import { sendFromRenderer } from '#renderer/messaging'
import { selectIsDeaf, useVoiceCommandsStore } from '#renderer/speech'
import type { UserDevice } from '#shared/devices'
import { i18n } from '#shared/localization'
import { changeDevice } from '../device/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'

/** What was changed in the main window is saved first, and only then heard of here. */
export const LATE_NEWS_MS = 10_000
const TOLD_MS = 20_000

/** There long enough for somebody who has to look away from what they do. */
export const tell = (name: string, values: Record<string, string> = {}): void =>
  useAlertsStore.getState().showWarning(i18n.t(`common:waysBack.${name}`, values), TOLD_MS)

/** For what nobody could switch on again who has switched it off without a hand. */
export const tellStaysOn = (): void => tell('staysOn')

/** Whether somebody has just pressed something with their face whom nobody hears. */
export const isFaceAlone = (withinMs?: number): boolean => {
  const isHeard =
    useDesktopPanelStore.getState().isVoiceRunning && !selectIsDeaf(useVoiceCommandsStore.getState())
  return !isHeard && pressedBy(withinMs) === 'face'
}

/** Turns the camera controls on again if a face alone has turned them off. False when somebody else has. */
export const keepCameraControls = (): boolean => {
  if (!isFaceAlone(LATE_NEWS_MS)) return false
  sendFromRenderer('panel-enable-camera-controls')
  tellStaysOn()
  return true
}

const movesPointer = (device: UserDevice) => (device.expressionSettings?.mouseMoveMode ?? 'Off') !== 'Off'

/**
 * The same for the pointer that a head moves. Whoever wants their microphone or camera no longer to start by itself can
 * still take that back, and is told. The result ends it.
 */
export const followOwnSettings = (): (() => void) =>
  useCurrentDeviceStore.subscribe(({ device }, { device: before }) => {
    if (!device || !before || device.id !== before.id) return
    const isFace = isFaceAlone(LATE_NEWS_MS)
    const { expressionSettings } = before
    if (isFace && expressionSettings && movesPointer(before) && !movesPointer(device)) {
      changeDevice({ deviceId: device.id, update: { expressionSettings } })
      tellStaysOn()
    }
    const hearsNobody = before.isAutoListen && !device.isAutoListen && pressedBy(LATE_NEWS_MS) === 'voice'
    const seesNobody = isFace && expressionSettings?.isAutoStart && !device.expressionSettings?.isAutoStart
    if (hearsNobody || seesNobody) tell('nextStart')
  })
