import { homedir } from 'node:os'
import { join, relative } from 'node:path'
import { type Act, type FileFacts, placeActs, readingActs, writingActs } from '#shared/consent'
import type { ToolContext } from '../tools/index.ts'
import { factsOf, realPathOf, type UserFiles } from './access/index.ts'
import { smartResolve } from './smart-resolve.ts'

/** Where links lead, or null without any. The home folder may be one itself. */
const behindLinks = async ({ paths }: UserFiles, path: string): Promise<string | null> => {
  const [real, home] = await Promise.all([realPathOf(path), realPathOf(homedir())])
  const shown = paths.isPathInside(real, home) ? join(homedir(), relative(home, real)) : real
  return shown === path ? null : shown
}

/** A link may lead to what programs keep for themselves, to another computer, or to a program. */
export const actsBehind = async (
  files: UserFiles,
  path: string,
  actsOf: (file: FileFacts) => readonly Act[] = placeActs,
): Promise<readonly Act[]> => {
  const real = await behindLinks(files, path)
  return real === null ? [] : actsOf({ path: files.paths.describePath(real) })
}

/** Says what writing at this path would do where a link leads elsewhere. */
export const writingBehind = async (
  files: UserFiles,
  path: string,
  context: Pick<ToolContext, 'hasReadForeign'>,
): Promise<readonly Act[]> => {
  const real = await behindLinks(files, path)
  return real === null ? [] : writingActs(await factsOf(files, real, context))
}

/** Programs keep their own things there. Whoever looks through the folders around it leaves it out. */
export const isGuarded = ({ paths }: UserFiles, path: string): boolean =>
  placeActs({ path: paths.describePath(path) }).length > 0

/** Says what reading this file or folder would do. */
export const actsOfReading = async (files: UserFiles, path: string): Promise<readonly Act[]> => [
  ...readingActs({ path: files.paths.describePath(path) }),
  ...(await actsBehind(files, path)),
]

/** For tools that only read what they are given: where it is, or nothing for what they have to look for. */
export const reading =
  <Input>(kind: 'file' | 'directory', pathOf: (input: Input, files: UserFiles) => string | undefined) =>
  async (input: Input, files: UserFiles): Promise<readonly Act[]> => {
    const path = pathOf(input, files)
    if (!path?.trim()) return []
    const found = await smartResolve(files, path, { kind })
    return found.exists ? actsOfReading(files, found.path) : []
  }
