/** Whether this computer and the user's other devices reach each other, and what to do when they don't. */
export { ConnectionRestrictedBanner } from './connection-restricted-banner.tsx'
export { followHubAbsence, useHubAbsence } from './hub-absence.ts'
export { HubStatusPopover } from './hub-status-popover.tsx'
export { RemoteLinkStatus } from './remote-link-status.tsx'
