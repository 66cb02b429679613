/**
 * Private data on disk, encrypted for each user.
 *
 * For others:
 * - `EncryptedUserRecords`: many records of which a change touches one
 * - `EncryptedUserJsonFile`: a single value, however large
 * - `EncryptedUserList`: such records in a list that is kept in memory, and follows who is signed in
 */

export { openDataFile, readIfThere, setAside, writeDataFile } from './data-file.ts'
export { EncryptedUserJsonFile } from './encrypted-user-json-file.ts'
export { EncryptedUserList } from './encrypted-user-list.ts'
export { EncryptedUserRecords } from './encrypted-user-records.ts'
export { type KeyParts, LockedKeychainError, type RunKeychainCall, UserKeys } from './user-keys.ts'
