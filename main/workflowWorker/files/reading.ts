import { type Act, placeActs, readingActs } from '#shared/consent'
import { realPathOf, type UserFiles } from './access/index.ts'
import { smartResolve } from './smart-resolve.ts'

/** A link may lead to what programs keep for themselves, or to another computer. */
export const actsBehind = async ({ paths }: UserFiles, path: string): Promise<readonly Act[]> => {
  const real = await realPathOf(path)
  return real === path ? [] : placeActs({ path: paths.describePath(real) })
}

/** Programs keep their own things there. Whoever looks through the folders around it leaves it out. */
export const isGuarded = ({ paths }: UserFiles, path: string): boolean =>
  placeActs({ path: paths.describePath(path) }).length > 0

/** What it means to read this file or folder. */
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
