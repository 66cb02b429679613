/** Private data on disk, encrypted for each user. */
export { EncryptedUserJsonFile } from './encrypted-user-json-file.ts'
export { EncryptedUserRecords } from './encrypted-user-records.ts'
export type { RunKeychainCall } from './user-keys.ts'
