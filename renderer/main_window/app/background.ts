/** What runs in every window without being seen. */
export { SoundPlayerHost } from '#renderer/sounds'
