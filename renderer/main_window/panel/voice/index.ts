/** What people say to the panel, and how it shows that it listens. */
export { useHoldToDictateSession } from './hold/use-hold-to-dictate-session.ts'
export { useVoiceControls } from './use-voice-controls.ts'
export { useWhisperDictation } from './use-whisper-dictation.ts'
export { VoiceCommandPill } from './voice-command-pill.tsx'
export { VoiceLifecycleHost } from './voice-lifecycle-host.tsx'
export { VoiceRing } from './voice-ring.tsx'
export { VoiceStatusBar } from './voice-status-bar.tsx'
export { VoiceToggleButton } from './voice-toggle-button.tsx'
