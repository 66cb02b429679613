import { execFileSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { createClient, type XDisplay } from 'x11'
import type { OutputRequest } from '#shared/outputs'
import { eventually, installSignedIn, type Norvanta } from '../../tests/harness/index.ts'
import type { Measurement } from './measurement.ts'

const KILLS = 10

/** Gives how long each kill left keys down, in milliseconds. */
const measure = async (norvanta: Norvanta): Promise<number[]> => {
  await norvanta.start()
  const page = await norvanta.window()
  await page.getByRole('heading', { name: 'Workspace' }).first().waitFor()
  const { pid } = JSON.parse(readFileSync(join(norvanta.userData, 'host.json'), 'utf8'))
  const { client: x } = await new Promise<XDisplay>((resolve) =>
    createClient({ display: norvanta.screen.DISPLAY }, (_error, display) => resolve(display)),
  )
  const areKeysUp = () =>
    new Promise<boolean>((resolve) =>
      x.QueryKeymap((_error, bits) => resolve(bits.every((byte) => byte === 0))),
    )
  const press = () =>
    page.evaluate<boolean>(
      `norvanta.invoke('output-perform', ${JSON.stringify({
        type: 'press-keys',
        keys: ['ctrl', 'w'],
        holdTimeMilliseconds: 0,
        isLatch: true,
      } satisfies OutputRequest)})`,
    )
  const times: number[] = []
  for (let kill = 0; kill < KILLS; kill++) {
    await eventually('Keys that go down', press)
    const workers = execFileSync('pgrep', ['-P', String(pid), '-f', 'keyboardWorker'])
      .toString()
      .trim()
      .split('\n')
      .map(Number)
    // Whoever stands by to release the keys came after the first worker, and before the one that follows.
    process.kill(kill === 0 ? Math.min(...workers) : Math.max(...workers), 'SIGKILL')
    const began = performance.now()
    while (!(await areKeysUp())) await pause(5)
    times.push(performance.now() - began)
  }
  x.terminate()
  return times
}

export const killedWorker: Measurement = {
  name: 'killed-worker',
  about: `The longest that a key stays down after ${KILLS} kills of the keyboard worker`,
  unit: 'ms',
  goal: 1000,
  async run() {
    const { norvanta } = await installSignedIn()
    try {
      const times = (await measure(norvanta)).sort((one, other) => one - other)
      return {
        value: times.at(-1) ?? Number.NaN,
        baseline: `${times[KILLS / 2]?.toFixed(0)} ms in the middle`,
      }
    } finally {
      await norvanta.uninstall()
    }
  },
}
