import { z } from 'zod'
import { count, failed, flag } from '../../tools/index.ts'
import { statSafe } from '../access/index.ts'
import { defineFileTool } from '../define-file-tool.ts'
import { reading } from '../reading.ts'
import { fuzzyNote, notFoundMessage, smartResolve } from '../smart-resolve.ts'
import { listEntries } from './walk.ts'

const USUAL_DEPTH = 3
const MAX_DEPTH = 8

export const listDirectory = defineFileTool({
  name: 'list_directory',
  isGathering: true,
  input: z.object({
    dirPath: z.string().optional().describe('The working folder when left out'),
    recursive: flag(),
    maxDepth: count(),
  }),
  brings: 'private',
  acts: reading('directory', ({ dirPath }) => dirPath),
  run: async ({ dirPath, recursive = false, maxDepth = 0 }, files, { signal }) => {
    const asked = dirPath?.trim() || files.paths.getDefaultCwd(files.scope)
    const found = await smartResolve(files, asked, { kind: 'directory' })
    if (!found.exists) return notFoundMessage('list_directory', asked, found)
    const { path } = found
    await files.assertAllowed(path, 'read')
    if (!(await statSafe(path))?.isDirectory())
      return failed(`Error: "${path}" is not a directory. Use read_user_file or get_file_info instead.`)

    const depth = recursive ? Math.min(maxDepth || USUAL_DEPTH, MAX_DEPTH) : 1
    const { entries, left } = await listEntries({ files, signal }, path, depth)
    const note = fuzzyNote(asked, found)
    if (entries.length === 0) return `${note}(Directory "${path}" is empty.)`
    const lines = entries.map(({ relative, isDir, size }) =>
      isDir ? `[dir] ${relative}/` : `      ${relative} (${size} bytes)`,
    )
    const more = left > 0 ? [`... and ${left} more entries (truncated).`] : []
    return [`${note}Contents of ${path}:`, ...lines, ...more].join('\n')
  },
})
