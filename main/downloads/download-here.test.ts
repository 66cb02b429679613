import { existsSync, mkdtempSync, readdirSync, readFileSync } from 'node:fs'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { HttpClient, longPatience } from '#main/downloadWorker'
import { removeFolder } from '#shared/lib/testing'
import { downloadModel, downloadWithResume } from './index.ts'
import { zip } from './testing/index.ts'

let folder: string
let server: Server
let url: string
let content: Buffer
/** The next answers break off after so many bytes. */
let breaks: number[]
let asked: number

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-download-'))
  breaks = []
  asked = 0
  server = createServer(({ headers }, response) => {
    asked++
    const from = Number(/bytes=(\d+)-/.exec(headers.range ?? '')?.[1] ?? 0)
    const end = breaks.shift()
    response.writeHead(from ? 206 : 200, { 'content-length': content.length - from, etag: '"1"' })
    if (end === undefined) response.end(content.subarray(from))
    else response.write(content.subarray(from, end), () => setTimeout(() => response.destroy(), 50))
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/file`
})
afterEach(() => {
  server.closeAllConnections()
  server.close()
  removeFolder(folder)
})

const tools = {
  client: new HttpClient(),
  newPatience: () => {
    const afterFailure = longPatience()
    return (error: Error) => ({ ...afterFailure(error), delayMs: 1 })
  },
}

test('a file that breaks off goes on where it was', async () => {
  content = Buffer.alloc(300_000, 'driver ')
  breaks = [100_000, 200_000]
  await downloadWithResume({ url, folder, fileName: 'driver.exe' }, undefined, tools)
  expect(readFileSync(join(folder, 'driver.exe')).equals(content)).toBe(true)
  expect([asked, readdirSync(folder)]).toEqual([3, ['driver.exe']])
})

test('a model is unpacked under its name, and isn’t fetched again', async () => {
  content = zip({ 'owl/owl.bin': { content: 'owl' } })
  const model = { url, folder: join(folder, 'models'), contentPath: 'owl/owl.bin' }
  await downloadModel(model, undefined, tools)
  await downloadModel(model, undefined, tools)
  expect([readFileSync(join(folder, 'models/owl/owl.bin'), 'utf8'), asked]).toEqual(['owl', 1])
  await expect(downloadModel({ url: '', folder })).rejects.toThrow('No model url')
})

test.each([
  ['../owl.bin', undefined, 'Unsafe zip entry: ../owl.bin'],
  ['owl.bin', '../other', 'leads out of its folder'],
])('nothing of an archive gets out of its folder', async (name, contentPath, message) => {
  content = zip({ [name]: { content: 'owl' } })
  const model = { url, folder: join(folder, 'models'), ...(contentPath && { contentPath }) }
  await expect(downloadModel(model, undefined, tools)).rejects.toThrow(message)
  expect([readdirSync(folder), existsSync(join(folder, '../owl.bin'))]).toEqual([[], false])
})

test('a network that is gone is waited for, a server that fails gets fewer tries', () => {
  const waitsFor = (error: Error) => {
    const afterFailure = longPatience()
    const waits: number[] = []
    for (;;) {
      const { attempt, attempts, delayMs } = afterFailure(error)
      if (attempt === attempts) return waits
      waits.push(delayMs / 1000)
    }
  }
  const longest = Array<number>(10).fill(30)
  expect(waitsFor(new Error('connect ECONNREFUSED'))).toEqual([5, 10, 15, 20, 25, ...longest])
  expect(waitsFor(new Error('HTTP 416'))).toEqual([3, 6, 12, 24, 48])
})
