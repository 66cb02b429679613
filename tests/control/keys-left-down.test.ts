import { execFileSync, spawn } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { createClient, type XClient, type XDisplay } from 'x11'
import type { OutputRequest } from '#shared/outputs'
import { startScreen } from '../../platform/electron/start/virtual-screen.ts'
import { eventually, installSignedIn, type Norvanta } from '../harness/index.ts'

/** The number of keys that are down for every program of the screen. */
const keysDown = (x: XClient): Promise<number> =>
  new Promise((resolve) =>
    x.QueryKeymap((_error, bits) => resolve(bits.reduce((count, byte) => count + (byte ? 1 : 0), 0))),
  )
const connect = async (display: string): Promise<XClient> => {
  const { client } = await new Promise<XDisplay>((resolve) =>
    createClient({ display }, (_error, connected) => resolve(connected)),
  )
  return client
}
/** Those that press the keys, and while some are held one more that could release them. */
const workersOf = (norvanta: Norvanta, ...which: string[]): number[] => {
  const { pid } = JSON.parse(readFileSync(join(norvanta.userData, 'host.json'), 'utf8'))
  return execFileSync('pgrep', ['-P', String(pid), ...which, '-f', 'keyboardWorker'])
    .toString()
    .trim()
    .split('\n')
    .map(Number)
}
/** Also when nobody has asked for its exit code yet. */
const hasEnded = (pid: number): boolean => {
  try {
    return readFileSync(`/proc/${pid}/cmdline`, 'latin1') === ''
  } catch {
    return true
  }
}
/** As the interface asks for an output. */
const perform = (page: Page, request: OutputRequest): Promise<unknown> =>
  page.evaluate((asked) => window.norvanta?.invoke('output-perform', asked), request)

test('No key stays down when what presses the keys is killed, and it comes back', async () => {
  const { norvanta } = await installSignedIn()
  try {
    await norvanta.start()
    const page = await norvanta.window()
    await page.getByRole('heading', { name: 'Workspace' }).first().waitFor()
    const readyTimes = () => norvanta.output.split('Keyboard worker is ready').length - 1
    await eventually('The keyboard', () => readyTimes() === 1)
    const x = await connect(norvanta.screen.DISPLAY)
    const workers = () => workersOf(norvanta)
    const editor = spawn('xterm', ['-e', 'cat'], { env: { ...process.env, ...norvanta.screen } })
    await page.evaluate(() => window.norvanta?.send('accessibility-initialize'))
    await eventually('The editor in front', async () => {
      const app = await page.evaluate(() => window.norvanta?.invoke('accessibility-current-app'))
      return (app as { appName: string } | null)?.appName === 'XTerm'
    })

    for (const time of [1, 2]) {
      const keys = ['ctrl', 'shift', 'w']
      expect(await perform(page, { type: 'press-keys', keys, holdTimeMilliseconds: 0, isLatch: true })).toBe(
        true,
      )
      expect(await keysDown(x)).toBeGreaterThan(0)
      const typing = perform(page, {
        type: 'type-if-focused',
        text: 'Dear Ada,\n'.repeat(20_000),
        appliesDictationCorrections: false,
      })
      await eventually('Somebody who stands by', () => workers().length === 2)
      // Whoever stands by came after the first worker, and before the one that follows.
      const [worker = Number.NaN] = workersOf(norvanta, time === 1 ? '--oldest' : '--newest')
      process.kill(worker, 'SIGKILL')
      await eventually('Keys that are up', async () => (await keysDown(x)) === 0)
      expect(await typing, 'The panel keeps the text').toBe(true)
      await eventually('The keyboard again', () => readyTimes() === time + 1)
      // The next worker says so when it finds keys that are still down.
      expect(norvanta.output, 'Whoever stood by was first').not.toContain('Releasing keys stranded')
    }
    editor.kill()
    x.terminate()
  } finally {
    await norvanta.uninstall()
  }
})

test('Held keys go up when their worker hangs, and when all of Norvanta is killed', async () => {
  // It outlives the application, as the screen of a real computer does.
  const { display, bus } = await startScreen()
  const { norvanta } = await installSignedIn({ env: { DISPLAY: display, DBUS_SESSION_BUS_ADDRESS: bus } })
  const x = await connect(display)
  /** Starts Norvanta, and has it hold a key. */
  const hold = async (): Promise<Page> => {
    await norvanta.start()
    const page = await norvanta.window()
    const press = { type: 'press-keys', keys: ['ctrl'], holdTimeMilliseconds: 0, isLatch: true } as const
    await eventually('A key that is down', () => perform(page, press))
    expect(await keysDown(x)).toBeGreaterThan(0)
    return page
  }
  const areUp = async () => (await keysDown(x)) === 0
  try {
    const page = await hold()
    for (const worker of workersOf(norvanta)) process.kill(worker, 'SIGSTOP')
    await perform(page, { type: 'stop-all' })
    await eventually('Keys up after the stop', areUp)
    await norvanta.quit()

    await hold()
    await norvanta.quit('SIGKILL')
    await eventually('Keys up after the end', areUp)

    // Nobody is left who could release them.
    await hold()
    const workers = workersOf(norvanta)
    await eventually('A note of the key', () =>
      readFileSync(join(norvanta.userData, 'held-keys.json'), 'utf8').includes('ctrl'),
    )
    for (const worker of workers) process.kill(worker, 'SIGSTOP')
    await norvanta.quit('SIGKILL')
    await eventually('An end of all workers', () => workers.every(hasEnded))
    expect(await areUp()).toBe(false)
    await norvanta.start()
    await eventually('Keys up after the next start', areUp)
  } finally {
    x.terminate()
    await norvanta.uninstall()
  }
})
