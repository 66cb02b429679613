/** Skills that are made of what was done once. */
export { openWorkflowRecorder } from './open-workflow-recorder.ts'
export { useRecordCoachStore, useRecordCoachSync, useShowRecordCallout } from './record-coach-store.ts'
export { useIsRecording, useRecorderStore, useRecorderSync } from './recorder-store.ts'
export { useSkillGenerationStore } from './skill-generation-store.ts'
export { TeachAsSkillButton } from './teach-as-skill-button.tsx'
export { useTeaching } from './use-teaching.tsx'
