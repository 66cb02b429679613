import { pageValues } from '#renderer/messaging'
import type { PrivacyPane } from '#shared/ipc'

/** From this version on macOS calls the page of its settings by another name. */
const RENAMED_IN = 27

/** How macOS calls the page of its settings where this permission is given. */
export const macPrivacyPaneNameKey = (pane: PrivacyPane): string =>
  pane === 'accessibility' && (pageValues().macOSMajorVersion ?? 0) >= RENAMED_IN
    ? 'common:macPermissions.pane.deviceControl'
    : `common:macPermissions.pane.${pane}`
