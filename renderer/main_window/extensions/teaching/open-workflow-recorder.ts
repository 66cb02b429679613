import { sendFromRenderer } from '#renderer/messaging'

/** Opens the panel, ready to be shown something. */
export const openWorkflowRecorder = ({ showCoach = false } = {}): void =>
  sendFromRenderer('panel-launch', { mode: 'automate', record: true, recordCoach: showCoach })
