import { afterAll, beforeAll, expect, test } from 'vitest'
import { Driver } from './fixture/driver.ts'

let app: Driver
beforeAll(async () => {
  app = new Driver()
  await app.told('ready')
}, 20_000)
afterAll(() => app.end())

test('a utility process gets structured messages, and a signal never looks like a wanted end', async () => {
  const results = await app.run(async ({ utilityProcess }) => {
    const results: unknown[] = []
    for (const message of [new Map([['a', [1n, new Uint8Array([1, 2])]]]), 'leave', 'crash']) {
      const child = utilityProcess.fork(`${process.cwd()}/platform/electron/fixture/worker.js`, ['--x'])
      child.postMessage(message)
      results.push(
        await new Promise((resolve) => {
          child.once('message', resolve)
          child.once('exit', resolve)
        }),
      )
      child.kill()
    }
    return results
  })
  expect(results).toEqual([
    {
      data: new Map([['a', [1n, new Uint8Array([1, 2])]]]),
      platform: 'win32',
      type: 'utility',
      argv: ['--x'],
    },
    3,
    139,
  ])
})
