import { createHash } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { filesBelow, parseSkillMd, SKILL_MD } from '../folders/index.ts'

const digestOf = (content: string | Buffer): string => createHash('sha256').update(content).digest('hex')

/** Another one as soon as somebody changes the skill's words or files; its name and how it is used don't count. */
export const skillFingerprint = async (dirPath: string): Promise<string> => {
  const { description, keywords = [], extraFrontmatter, body } = await parseSkillMd(dirPath)
  const paths = (await filesBelow(dirPath)).filter((path) => path !== SKILL_MD).sort()
  const files = await Promise.all(
    paths.map(async (path) => [path, digestOf(await readFile(join(dirPath, path)))]),
  )
  return digestOf(JSON.stringify([description, keywords, extraFrontmatter, body.trim(), files]))
}
