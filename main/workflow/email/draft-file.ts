import { rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { makeTemporaryFolder } from '#main/node'
import type { EmailDraft } from '#shared/email'

/** Hands a draft to a script as a file: inside a command line it could become a part of the command. */
export const withDraftFile = async <Result>(
  draft: EmailDraft,
  use: (path: string) => Promise<Result>,
): Promise<Result> => {
  const folder = await makeTemporaryFolder('email')
  try {
    const path = join(folder, 'draft.json')
    await writeFile(path, JSON.stringify(draft), { mode: 0o600 })
    return await use(path)
  } finally {
    await rm(folder, { recursive: true, force: true }).catch(() => undefined)
  }
}
