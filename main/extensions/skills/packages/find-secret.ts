import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { filesBelow } from '../folders/index.ts'

/** What is always secret: the key of a certificate, and the token of somebody who is signed in. */
const secretTexts = /-----BEGIN [A-Z ]*PRIVATE KEY-----|\beyJ[\w-]{10,}\.eyJ[\w-]{10,}\.[\w-]{10,}/
/** Shorter ones, such as "team", stand in many a text. */
const SHORTEST_SECRET = 8

/** Finds a file of a skill that holds one of the person's secrets. */
export const findSecret = async (
  dirPath: string,
  secrets: readonly string[],
): Promise<string | undefined> => {
  const wanted = secrets
    .filter(({ length }) => length >= SHORTEST_SECRET)
    .map((secret) => Buffer.from(secret).toString('latin1'))
  for (const path of await filesBelow(dirPath)) {
    const content = await readFile(join(dirPath, path))
    // Programs of Windows write a zero behind each character of a text.
    const text = content.toString('latin1').replaceAll('\0', '')
    if (wanted.some((secret) => text.includes(secret)) || secretTexts.test(text)) return path
  }
  return undefined
}
