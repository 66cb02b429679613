/**
 * The records of an account: its devices, their profiles, the macros in them and the custom controls.
 * The cloud owns them; everybody else passes them on whole, with the fields that they don't know. A
 * missing field and one that is null mean the same.
 *
 * For others:
 * - `isCommandInProfile`, `phrasesInProfile`: what a profile can be told
 * - `getKeyDisplayname`, `getKeyValue`: what people call a key, and what it is called in records
 * - `assistantSettings`: how the person wants the assistant of a device
 */
export * from './controls.ts'
export * from './device.ts'
export * from './interests.ts'
export * from './keys/index.ts'
export * from './macro.ts'
export * from './profile.ts'
export * from './settings.ts'
export * from './throttle-rules.ts'
