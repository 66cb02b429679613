import { execFile } from 'node:child_process'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { expect, test } from 'vitest'

const bench = join(import.meta.dirname, '../../scripts/bench.mjs')

test('What is measured starts outside Electron, although it is made of the product’s own code', async () => {
  await expect(promisify(execFile)(process.execPath, [bench, 'nothing'])).rejects.toMatchObject({
    stderr: expect.stringMatching(/No measurement "nothing"\. There are: .*matching/),
  })
})
