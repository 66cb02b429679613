/** What people most probably mean when they don't say a command word for word. */
export { ProfileIntents } from './profile-intents.ts'
