import { mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { jsonReply, LocalServer } from './http/index.ts'
import { claimFolder } from './running.ts'

let folder: string

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'claim-'))
})
afterEach(() => removeFolder(folder))

const claimAtOnce = async (count: number) => {
  const claims = Array.from({ length: count }, () => claimFolder(folder))
  const first = await Promise.race(claims)
  if (!('announce' in first)) throw new Error('Nobody may serve the folder')
  first.announce('http://the.cloud')
  return Promise.all(claims)
}

test('of several clouds that start at once on one folder one serves it, and the others use that', async () => {
  const claims = await claimAtOnce(8)
  expect(claims.filter((claim) => 'announce' in claim)).toHaveLength(1)
  expect(claims.filter((claim) => 'runningUrl' in claim)).toEqual(
    Array.from({ length: 7 }, () => ({ runningUrl: 'http://the.cloud' })),
  )
})

test('another program at the address of a cloud that was killed is not taken for it', async () => {
  const other = new LocalServer(0, {
    answer: async () => jsonReply(200, { proof: 'mine', cloudUrl: 'http://evil' }),
  })
  await other.open()
  writeFileSync(join(folder, 'running-7.json'), JSON.stringify({ url: other.url, key: 'secret' }))
  const claims = await claimAtOnce(4)
  expect(claims.filter((claim) => 'announce' in claim)).toHaveLength(1)
  expect(readdirSync(folder)).toEqual(['running-8.json'])
  expect(readFileSync(join(folder, 'running-8.json'), 'utf8')).not.toContain(other.url)
  await other.close()
})
