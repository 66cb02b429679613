import { z } from 'zod'
import { type FileFacts, openingActs } from '#shared/consent'
import { statSafe } from '../access/index.ts'
import { defineFileTool } from '../define-file-tool.ts'
import { actsBehind } from '../reading.ts'
import { fuzzyNote, notFoundMessage, smartResolve } from '../smart-resolve.ts'

export const openPath = defineFileTool({
  name: 'open_path',
  input: z.object({ path: z.string() }),
  brings: 'nothing',
  acts: async ({ path: asked }, files) => {
    const { path, exists } = await smartResolve(files, asked, { kind: 'file' })
    if (!exists) return []
    const status = await statSafe(path)
    const opening = ({ path }: FileFacts) => openingActs({ path, isFolder: status?.isDirectory() ?? false })
    const behind = await actsBehind(files, path, opening)
    return [...opening({ path: files.paths.describePath(path) }), ...behind]
  },
  run: async ({ path: asked }, files, context) => {
    const found = await smartResolve(files, asked, { kind: 'file' })
    if (!found.exists) return notFoundMessage('open_path', asked, found)
    await files.assertAllowed(found.path, 'read')
    // Programs are refused there: one that a tool has just written would run without anybody's consent.
    await context.callHost('open-path', found.path)
    return `${fuzzyNote(asked, found)}Opened "${found.path}".`
  },
})
