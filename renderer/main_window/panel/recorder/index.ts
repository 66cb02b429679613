/** What people show Norvanta: the panel's side of a recording. */
export { openRecorder } from './open-recorder.ts'
export { findRecorderControls } from './pressed-anywhere.ts'
export { RecordWorkflowPanel } from './record-workflow-panel.tsx'
export { RecordingHost } from './recording-host.tsx'
export { useIsRecorderOpen } from './use-is-recorder-open.ts'
