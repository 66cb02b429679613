/** Prepares one run of the tests as a whole. */
import { rmSync } from 'node:fs'
import { join } from 'node:path'
import { useOwnTemporaryFolder } from '../../scripts/lib/temporary-folder.mjs'

export default (): void => {
  useOwnTemporaryFolder()
  // What the last run left there would explain nothing of this one.
  rmSync(join(import.meta.dirname, '../../.cache/failures'), { recursive: true, force: true, maxRetries: 10 })
  // Whoever started us may be killed.
  process.once('disconnect', () => process.exit(1))
  process.channel?.unref()
}
