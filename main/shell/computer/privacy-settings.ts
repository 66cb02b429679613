import { createLogger } from '#main/node'
import type { PrivacyPane } from '#shared/ipc'
import type { System } from './system.ts'

const logger = createLogger('[Computer]:')

const anchors: Readonly<Record<PrivacyPane, string>> = {
  accessibility: 'Privacy_Accessibility',
  inputMonitoring: 'Privacy_ListenEvent',
  filesAndFolders: 'Privacy_FilesAndFolders',
  fullDiskAccess: 'Privacy_AllFiles',
  camera: 'Privacy_Camera',
  microphone: 'Privacy_Microphone',
  screenRecording: 'Privacy_ScreenCapture',
}

const macPrivacySettingsUrl = (pane: PrivacyPane): string =>
  `x-apple.systempreferences:com.apple.preference.security?${anchors[pane]}`

/** Only macOS has these pages, and only the ones in the table are opened. */
export const openPrivacySettings = async (
  { platform, run }: Pick<System, 'platform' | 'run'>,
  pane: PrivacyPane,
): Promise<void> => {
  if (platform !== 'darwin' || !Object.hasOwn(anchors, pane)) return
  await run('open', [macPrivacySettingsUrl(pane)]).catch((error: unknown) => {
    logger.error("The system's privacy settings could not be opened", error)
  })
}
