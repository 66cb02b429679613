/** Plays the cues that the main process decides on. */
export { SoundPlayerHost } from './sound-player-host.tsx'
