/**
 * The assistant's tools for the person's files.
 *
 * For those in here: `replaceFile` and `createFile` (`write/whole-files.ts`) write people's own files, which are
 * there whole or not at all and keep their rights and links.
 */

import { getFileInfo } from './read/get-file-info.ts'
import { listDirectory } from './read/list-directory.ts'
import { readUserFile } from './read/read-user-file.ts'
import { searchFiles } from './read/search-files.ts'
import { searchInFiles } from './read/search-in-files.ts'
import { appendToFile } from './write/append-to-file.ts'
import { editUserFile } from './write/edit-user-file.ts'
import { copyPath, createDirectory, deletePath, movePath } from './write/entries.ts'
import { openPath } from './write/open-path.ts'
import { writeUserFile } from './write/write-user-file.ts'

export const fileTools = [
  readUserFile,
  listDirectory,
  searchFiles,
  searchInFiles,
  getFileInfo,
  writeUserFile,
  editUserFile,
  appendToFile,
  createDirectory,
  copyPath,
  movePath,
  deletePath,
  openPath,
]

export { resolveSkillFile, statSafe, UserFiles } from './access/index.ts'
export { defineFileTool } from './define-file-tool.ts'
export { lastTableOf } from './last-table.ts'
export { alreadyReadMessage } from './read/already-read.ts'
export { reading } from './reading.ts'
export { fuzzyNote, notFoundMessage, smartResolve } from './smart-resolve.ts'
export { getWorkspaceScopeGuidance } from './workspace-guidance.ts'
