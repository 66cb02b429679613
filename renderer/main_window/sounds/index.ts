/** What can be heard: the cues that the main process decides on, and texts that are read aloud. */
export { readAloud } from './read-aloud.ts'
export { SoundPlayerHost } from './sound-player-host.tsx'
export { useSpokenAnswers } from './use-spoken-answers.ts'
