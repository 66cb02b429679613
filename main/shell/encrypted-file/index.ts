/** Private data on disk, encrypted for each user. Nothing stores such data yet: only tests call it so far. */
export { EncryptedUserJsonFile, type RunKeychainCall } from './encrypted-user-json-file.ts'
