import { readdir, readFile } from 'node:fs/promises'
import { hostname, platform } from 'node:os'
import type { Clipboard, SystemPreferences } from 'electron'
import { runTool } from '#main/node'
import { handleIpcInvoke, onIpcEvent } from '#main/shell/ipc'
import type { SystemInfo } from '#shared/ipc'
import { getComputerName, getGraphicsMemory, getHardwareId } from './identity.ts'
import { openPrivacySettings } from './privacy-settings.ts'
import type { System } from './system.ts'
import { detectSystemInfo } from './system-info.ts'

const thisComputer = (): System => ({
  platform: platform(),
  env: process.env,
  hostName: hostname(),
  run: runTool,
  readText: (path) => readFile(path, 'utf8'),
  listFolder: (path) => readdir(path),
})

/** Tells windows about the computer that they run on; they can't look themselves. */
export const registerComputerRequests = (
  clipboard: Pick<Clipboard, 'writeText' | 'readText'>,
  systemPreferences: Pick<SystemPreferences, 'getMediaAccessStatus'>,
  system: System = thisComputer(),
): void => {
  // It takes seconds on some systems, and hardly anything of it changes while the application runs.
  let info: Promise<SystemInfo> | undefined
  handleIpcInvoke(
    'computer-allows-device',
    (_event, device) => !['denied', 'restricted'].includes(systemPreferences.getMediaAccessStatus(device)),
  )
  handleIpcInvoke('computer-get-hardware-id', () => getHardwareId(system))
  handleIpcInvoke('computer-get-name', () => getComputerName(system))
  handleIpcInvoke('computer-get-system-info', (_event, force = false) => {
    if (force || !info) info = detectSystemInfo(system)
    return info
  })
  handleIpcInvoke('computer-get-graphics-memory', () => getGraphicsMemory(system))
  handleIpcInvoke('computer-copy-text', (_event, text) => clipboard.writeText(text))
  handleIpcInvoke('computer-read-text', () => clipboard.readText())
  onIpcEvent('computer-open-privacy-settings', (_event, pane) => void openPrivacySettings(system, pane))
}
