import { z } from 'zod'
import { statSafe } from '../access/index.ts'
import { defineFileTool } from '../define-file-tool.ts'
import { reading } from '../reading.ts'
import { fuzzyNote, notFoundMessage, smartResolve } from '../smart-resolve.ts'

/** "2026-12-30 22:51", in the time of the person. */
const shownTime = (time: Date): string => time.toLocaleString('sv-SE').slice(0, 16)

export const getFileInfo = defineFileTool({
  name: 'get_file_info',
  isGathering: true,
  input: z.object({ path: z.string() }),
  brings: 'private',
  acts: reading('file', ({ path }) => path),
  run: async ({ path: asked }, files) => {
    const found = await smartResolve(files, asked, { kind: 'file' })
    const status = found.exists ? await statSafe(found.path) : null
    if (!status) return notFoundMessage('get_file_info', asked, found)
    await files.assertAllowed(found.path, 'read')
    return [
      `${fuzzyNote(asked, found)}${found.path}`,
      `Type: ${status.isDirectory() ? 'folder' : status.isFile() ? 'file' : 'special file'}`,
      ...(status.isFile() ? [`Size: ${status.size} bytes`] : []),
      `Created: ${shownTime(status.birthtime)}`,
      `Modified: ${shownTime(status.mtime)}`,
    ].join('\n')
  },
})
