/** Files and folders of this computer: where they are, and how they are written so that nothing gets lost. */
export { decodeForEditing, decodeText } from './decode-text.ts'
export { getFreeSpaceMb } from './free-space.ts'
export { JsonFile } from './json-file.ts'
export { localComputer } from './local-computer.ts'
export { renamePatiently } from './rename-patiently.ts'
export { cleanupStaleStagingDirs, STAGING_SUFFIX } from './staging-folders.ts'
export { ANONYMOUS_BUCKET, type UserId, userBucket } from './user-bucket.ts'
export { removeFile, writeFileAtomic } from './write-file-atomic.ts'
