/** Private data on disk, encrypted for each user. */
export { openDataFile, readIfThere, setAside, writeDataFile } from './data-file.ts'
export { EncryptedUserJsonFile } from './encrypted-user-json-file.ts'
export { EncryptedUserRecords } from './encrypted-user-records.ts'
export { type KeyParts, type RunKeychainCall, UserKeys } from './user-keys.ts'
