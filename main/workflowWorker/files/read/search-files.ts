import { z } from 'zod'
import { fuzzyNameScore } from '#shared/path-scope'
import { count, failed } from '../../tools/index.ts'
import { defineFileTool } from '../define-file-tool.ts'
import { reading } from '../reading.ts'
import { notFoundMessage, smartResolve } from '../smart-resolve.ts'
import { globMatcher } from './glob.ts'
import { cutNote, searchDirectory, type Walk } from './walk.ts'

const USUAL_RESULTS = 20
const MAX_RESULTS = 100
const SEARCH_DEPTH = 8
/** From here on a name is what somebody may have meant. */
const MIN_SCORE = 300

const scorerFor = (query: string): ((name: string) => number) => {
  if (!/[*?]/.test(query)) return (name) => fuzzyNameScore(query, name)
  const fits = globMatcher(query)
  return (name) => (fits(name) ? MIN_SCORE : 0)
}

export const searchFiles = defineFileTool({
  name: 'search_files',
  isGathering: true,
  input: z.object({
    query: z.string().describe('Name or part of it, or a pattern such as *.pdf'),
    directory: z.string().optional().describe('The working folder when left out'),
    maxResults: count(),
  }),
  brings: 'private',
  acts: reading('directory', ({ directory }) => directory),
  run: async ({ query, directory, maxResults }, files, { signal }) => {
    if (!query.trim()) return failed('Error: A file name is required.')
    const asked = directory?.trim() || files.paths.getDefaultCwd(files.scope)
    const found = await smartResolve(files, asked, { kind: 'directory' })
    if (!found.exists) return notFoundMessage('search_files', asked, found)
    await files.assertAllowed(found.path, 'read')

    const scoreOf = scorerFor(query.trim())
    const matches: { readonly path: string; readonly score: number }[] = []
    const walk: Walk = { files, signal }
    for await (const { path, name, isDir } of searchDirectory(walk, found.path, SEARCH_DEPTH)) {
      const score = scoreOf(name)
      if (score >= MIN_SCORE) matches.push({ path: isDir ? `${path}/` : path, score })
    }
    if (matches.length === 0) return `No file or folder named "${query}" under ${found.path}.${cutNote(walk)}`
    // Those that are nearest to the folder came first, and stay first among equals.
    const best = matches.sort((one, other) => other.score - one.score)
    const limit = Math.min(maxResults || USUAL_RESULTS, MAX_RESULTS)
    const left = best.length - limit
    const lines = best.slice(0, limit).map(({ path }) => path)
    const list = [
      `Found ${best.length} under ${found.path}:`,
      ...lines,
      ...(left > 0 ? [`... and ${left} more.`] : []),
    ].join('\n')
    return `${list}${cutNote(walk)}`
  },
})
