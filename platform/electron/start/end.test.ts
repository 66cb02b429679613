import { expect, test } from 'vitest'
import { Driver } from '../fixture/driver.ts'
import { commandOf, familyOf, living } from '../fixture/processes.ts'
import { openWindow, TestStarts } from '../fixture/test-starts.ts'

const starts = new TestStarts()

test.each([
  ['the main process', (family: readonly number[]) => family[0]],
  [
    'the browser',
    (family: readonly number[]) => family.find((pid) => commandOf(pid).includes('--remote-debugging-pipe')),
  ],
  ['the screen', (family: readonly number[]) => family.find((pid) => commandOf(pid).startsWith('Xvfb'))],
])('when %s dies, everything else ends too', async (_name, pick) => {
  const app = await starts.startReady()
  await openWindow(app)
  await app.run(({ utilityProcess }) => {
    utilityProcess.fork(`${process.argv[1]}/worker.js`)
  })
  const family = familyOf(app.process.pid)
  const victim = pick(family)
  expect(victim).toBeGreaterThan(0)
  process.kill(victim ?? 0, 'SIGKILL')
  expect(await app.ended).not.toBe(0)
  await expect.poll(() => living(family)).toEqual([])
})

test('an application that starts for nothing leaves no screen behind', async () => {
  const first = await starts.startReady()
  const second = starts.start()
  let family = familyOf(second.process.pid)
  while (second.process.exitCode === null) {
    family = [...new Set([...family, ...familyOf(second.process.pid)])]
    await new Promise(setImmediate)
  }
  expect(first.process.exitCode).toBe(null)
  await expect.poll(() => living(family)).toEqual([])
})

test('the application ends with the program that listens to it', async () => {
  const app = await starts.startReady()
  app.process.disconnect()
  expect(await app.ended).toBe(1)
})

test('an application that can’t start says why and ends', async () => {
  // Those of tests that run beside this one have higher numbers.
  const failing = new Driver({ userData: starts.userData, display: ':50' })
  expect(await failing.ended).toBe(1)
  expect(failing.output).toContain("The display :50 can't be used")
})
