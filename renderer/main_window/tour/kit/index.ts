/** What a window shows of a tour. It is loaded with the first step. */
export { TourHost } from './tour-host.tsx'
export { TourStatusDialog } from './tour-status-dialog.tsx'
