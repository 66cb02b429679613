/** Prepares one run of the tests as a whole. */

import { join } from 'node:path'
import { removeFolder } from '#shared/lib/testing'
import { useOwnTemporaryFolder } from '../../../scripts/lib/temporary-folder.mjs'

export default (): void => {
  useOwnTemporaryFolder()
  // What the last run left there would explain nothing of this one.
  removeFolder(join(import.meta.dirname, '../../../.cache/failures'))
  // Whoever started us may be killed.
  process.once('disconnect', () => process.exit(1))
  process.channel?.unref()
}
