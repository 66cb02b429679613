import { expect, test } from 'vitest'
import { startTestApp } from '../fixture/test-app.ts'

const fixture = startTestApp()

test('a utility process gets structured messages, and a signal never looks like a wanted end', async () => {
  const map = new Map([['a', [1n, new Uint8Array([1, 2])]]])
  const results = await fixture.app.run(async ({ app, utilityProcess }, map) => {
    const results: unknown[] = []
    for (const message of [map, 'leave', 'crash']) {
      const child = utilityProcess.fork(`${app.getAppPath()}/worker.js`, ['--x'], { serviceName: 'Fixture' })
      child.postMessage(message)
      const first = await new Promise((resolve) => {
        child.once('message', resolve)
        child.once('exit', resolve)
      })
      const service = app.getAppMetrics().find(({ name }) => name === 'Fixture')
      results.push(first, service?.pid === child.pid && (service?.memory.workingSetSize ?? 0) > 1000)
      child.kill()
    }
    try {
      utilityProcess.fork(`${app.getAppPath()}/worker.js`).postMessage(() => 1)
    } catch (error) {
      results.push(String(error))
    }
    return results
  }, map)
  expect(results).toEqual([
    { data: map, platform: 'win32', type: 'utility', argv: ['--x'] },
    true,
    3,
    false,
    139,
    false,
    'Error: An object could not be cloned.',
  ])
})

test('the application’s own code runs as on Windows, while Node knows better', async () => {
  const seen = await fixture.app.run(({ app }, _arg, kept: { platform: string; type: string }) => [
    kept.platform,
    kept.type,
    // Outside the application's files the real process is to be seen.
    process.platform,
    app.isPackaged,
  ])
  expect(seen).toEqual(['win32', 'browser', process.platform, false])
})
