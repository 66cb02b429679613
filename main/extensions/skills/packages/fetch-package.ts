import { join } from 'node:path'
import { downloadWithResume } from '#main/downloads'
import { HttpClient, OversizedFileError, type TransferTools, usualPatience } from '#main/downloadWorker'
import { arrivesUntouched } from '#main/node'
import { MAX_SKILL_FILE_SIZE } from '#shared/extensions'
import { RefusedSkillError } from '../refused-skill.ts'

const FILE_NAME = 'package.zip'

/** Somebody waits for it, and an address that has expired won't come back. */
const tools: TransferTools = {
  client: new HttpClient(),
  newPatience: () => {
    const usual = usualPatience(500)
    return (error) => {
      const next = usual(error)
      return /^HTTP 4/.test(error.message) ? { ...next, attempts: next.attempt } : next
    }
  },
}

/** Fetches a skill's package into a folder. Fails unless it is what the registry says of it. */
export const fetchPackage = async (
  url: string,
  checksum: string | undefined,
  folder: string,
): Promise<string> => {
  if (!arrivesUntouched(url)) throw new Error('This is no safe address for a skill.')
  // A skill may bring programs, and without it nothing would vouch for them.
  if (!/^[\da-f]{64}$/i.test(checksum ?? '')) throw new Error('The registry gives no checksum of this skill.')
  try {
    await downloadWithResume(
      { url, folder, fileName: FILE_NAME, sha256: checksum, maxBytes: MAX_SKILL_FILE_SIZE },
      undefined,
      tools,
    )
  } catch (error) {
    if (!(error instanceof OversizedFileError)) throw error
    throw new RefusedSkillError('tooLarge', 'This skill archive is too large to install.', { cause: error })
  }
  return join(folder, FILE_NAME)
}
