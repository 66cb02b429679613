/** Private data on disk, encrypted for each user. */
export { EncryptedUserJsonFile, type RunKeychainCall } from './encrypted-user-json-file.ts'
