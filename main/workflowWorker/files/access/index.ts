/** Which of the person's files the assistant may reach, wherever their paths really lead. */

export { factsOf, versionOf } from './file-facts.ts'
export { FilesystemDenied } from './file-permission.ts'
export { realEntryOf, realPathOf } from './real-path.ts'
export { resolveSkillFile } from './skill-file.ts'
export { statSafe, UserFiles } from './user-files.ts'
