import { readFileSync, renameSync } from 'node:fs'
import { expect, test } from 'vitest'
import { replaceFile } from '../files/write/whole-files.ts'
import type { WorkflowWorkerMessage } from '../protocol.ts'
import { homeForTests } from '../testing/home.ts'
import { HostLink } from './host-link.ts'

const home = homeForTests()

test('a stop while the old file is on its way to the trash leaves its place to the new one', async () => {
  const path = home.write('thesis.txt', 'old')
  const stop = new AbortController()
  const link = new HostLink((message: WorkflowWorkerMessage) => {
    if (message.type !== 'call') return
    const { callbackId } = message
    setTimeout(() => stop.abort(new Error('Stopped')), 5)
    setTimeout(() => {
      renameSync(path, home.at('trash'))
      link.settleCall(callbackId, { success: true, result: true })
    }, 30)
  })
  const keepOld = async (file: string) =>
    void (await link.call({ signal: stop.signal }, 'put-into-trash', file))
  await replaceFile(path, 'new', keepOld)
  expect(readFileSync(path, 'utf8')).toBe('new')
})
