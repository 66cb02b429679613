import { useEffect } from 'react'
import { useGlobalCustomControlsStore } from '#renderer/controls/custom-controls'
import { useCurrentDeviceStore, useDeviceStore } from '#renderer/controls/devices'
import { useProfilesStore } from '#renderer/controls/profiles'
import { onRendererEvent, sendFromRenderer } from '#renderer/messaging'
import { useAuthStore } from '#renderer/session'
import type { UserDeviceProfile } from '#shared/devices'
import type { RemoteCommand } from '#shared/ipc'
import { together } from '#shared/lib'
import { loadWordings } from '#shared/wordings'
import { followSpeech } from './follow-speech.ts'
import { virtualController } from './virtual-controller.ts'

const tryCommand = (command: string, profile: UserDeviceProfile): boolean =>
  virtualController().tryCommand(command, profile)

const tryGlobalControl = (command: string): boolean => {
  const macro = useGlobalCustomControlsStore.getState().getFinalControlMacro(command)
  return macro !== null && virtualController().tryCommandMacro(command, macro, false)
}

/** Has the stores bring commands of face, head and buttons to this window's engine. */
const useStoreHandlers = (): void => {
  const isLoaded = useAuthStore((state) => state.isLoadingDataComplete)
  useEffect(() => {
    if (!isLoaded) return
    const devices = useDeviceStore.getState()
    const current = useCurrentDeviceStore.getState()
    devices.addTryCommandHandler(tryCommand)
    devices.addTryGlobalControlHandler(tryGlobalControl)
    current.clearListeners()
    current.addTryCommandHandler(tryCommand)
    return () => {
      devices.removeTryCommandHandler()
      devices.removeTryGlobalControlHandler()
      current.clearListeners()
    }
  }, [isLoaded])
}

/** Phrases can mean a control or a profile without being just its name. */
const useKnownMeanings = (): void => {
  const { global, device } = useGlobalCustomControlsStore((state) => state.currentDeviceControls)
  const profiles = useProfilesStore((state) => state.profiles)
  useEffect(() => virtualController().setCustomControls([...device, ...global]), [global, device])
  useEffect(() => virtualController().setProfiles(profiles), [profiles])
}

/** A device that sleeps or is out of reach takes no words: the panel keeps them. */
const runElsewhere = async ({ deviceId, command, macro, isDictated }: RemoteCommand): Promise<void> => {
  const isTaken = await useDeviceStore.getState().sendRemoteDeviceCommand(deviceId, command, macro)
  if (!isTaken && isDictated) sendFromRenderer('output-send', { type: 'keep-text', text: command })
}

const followMainProcess = () => {
  const { setInstalledAppNames, setLoadInstalledAppNamesHandler, loadInstalledAppNames } =
    useCurrentDeviceStore.getState()
  const { addThrottleWarningHandler, removeThrottleWarningHandlers } = useDeviceStore.getState()
  setLoadInstalledAppNamesHandler(() => sendFromRenderer('apps-send-installed'))
  addThrottleWarningHandler((warning) => sendFromRenderer('devices-throttle-warning', warning))
  const end = together(
    onRendererEvent('output-end-macros', (exceptRun) =>
      virtualController().endMacros(exceptRun ?? undefined),
    ),
    onRendererEvent('apps-installed', setInstalledAppNames),
    onRendererEvent('controls-remote-command', (command) => void runElsewhere(command)),
    removeThrottleWarningHandlers,
    () => setLoadInstalledAppNamesHandler(null),
  )
  loadInstalledAppNames()
  return end
}

/** Runs the commands that reach this window, from wherever they come. */
export const useCommandHandlers = (): void => {
  useStoreHandlers()
  useKnownMeanings()
  useEffect(followMainProcess, [])
  useEffect(followSpeech, [])
  // Whoever writes a number, or speaks to another device, has opened no microphone here.
  useEffect(() => void loadWordings(), [])
}
