import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { filesBelow } from './skill-folder.ts'

/** What is always secret: the key of a certificate, and the token of somebody who is signed in. */
const secretTexts = /-----BEGIN [A-Z ]*PRIVATE KEY-----|\beyJ[\w-]{10,}\.eyJ[\w-]{10,}\.[\w-]{10,}/
/** Shorter ones, such as "team", stand in many a text. */
const SHORTEST_SECRET = 8

/** Finds a file of a skill that holds one of the person's secrets. */
export const findSecret = async (
  dirPath: string,
  secrets: readonly string[],
): Promise<string | undefined> => {
  const wanted = secrets.filter(({ length }) => length >= SHORTEST_SECRET)
  for (const path of await filesBelow(dirPath)) {
    const content = await readFile(join(dirPath, path))
    if (wanted.some((secret) => content.includes(secret)) || secretTexts.test(content.toString('latin1')))
      return path
  }
  return undefined
}
