import { execFileSync } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { ModelLoadUpdate } from '#shared/models'
import { practiceModel } from '../../platform/llama-server/practice-model.ts'
import { eventually, installSignedIn, type Norvanta, signOut } from '../harness/index.ts'

const SIZE = 6_000_000

/** The processes that fetch files for Norvanta. */
const workersOf = (norvanta: Norvanta): number[] => {
  const { pid } = JSON.parse(readFileSync(join(norvanta.userData, 'host.json'), 'utf8'))
  try {
    return execFileSync('pgrep', ['-P', String(pid), '-f', 'downloadWorker'])
      .toString()
      .trim()
      .split('\n')
      .map(Number)
  } catch {
    return []
  }
}

/** What the window has heard of models since it was last asked. */
const listen = (page: Page) =>
  page.evaluate(() => {
    const updates: unknown[] = []
    Object.assign(window, { updates })
    window.norvanta?.on('models-load-update', (update) => updates.push(update))
  })
const heard = (page: Page): Promise<readonly ModelLoadUpdate[]> =>
  page.evaluate(() => (window as unknown as { updates: ModelLoadUpdate[] }).updates.splice(0))

test('A model arrives whole, over a bad line and in spite of a killed worker, and a sign-out ends its way', async () => {
  const { norvanta } = await installSignedIn()
  try {
    const offer = (letter: string): Buffer => {
      const folder = join(norvanta.folder, 'cloud/models')
      const content = Buffer.concat([practiceModel({ name: 'owl', rules: [] }), Buffer.alloc(SIZE, letter)])
      mkdirSync(folder, { recursive: true })
      writeFileSync(join(folder, 'owl.gguf'), content)
      return content
    }
    const file = join(norvanta.userData, 'storage/models/owl/owl.gguf')
    const partialSize = () => statSync(`${file}.part`, { throwIfNoEntry: false })?.size ?? 0
    offer('a')

    let page!: Page
    const start = async () => {
      await norvanta.start()
      page = await norvanta.window()
      await page.getByRole('heading', { name: 'Workspace' }).waitFor()
      await listen(page)
    }
    await start()
    const ask = () => page.evaluate(() => window.norvanta?.send('models-download-for-texts'))
    const isDownloaded = () => page.evaluate(() => window.norvanta?.invoke('models-is-downloaded'))
    const outcome = () =>
      eventually('The end of the download', async () =>
        (await heard(page)).find(({ status }) => ['ready', 'cancelled', 'error'].includes(status)),
      )
    // Nobody has asked for a model.
    expect([await isDownloaded(), workersOf(norvanta)]).toEqual([false, []])

    norvanta.cloud.setDownloads({ bytesPerSecond: 2_000_000, breaksAfter: 2_500_000 })
    await ask()
    await eventually('The beginning', () => partialSize() > 0)
    // The next connection goes quiet, or all of it might be there before the worker is killed.
    norvanta.cloud.setDownloads({ stallsAfter: 500_000 })
    await eventually('More than one connection brought', () => partialSize() > 2_500_000)
    const [worker = Number.NaN] = workersOf(norvanta)
    process.kill(worker, 'SIGKILL')
    expect(await outcome()).toMatchObject({ status: 'error', failure: { reason: 'failed' } })
    expect([existsSync(file), await isDownloaded()]).toEqual([false, false])

    // Meanwhile the cloud has got another version.
    const latest = offer('b')
    norvanta.cloud.setDownloads({ breaksAfter: SIZE / 2 + 1000 })
    await ask()
    expect(await outcome()).toEqual({ status: 'ready', modelName: 'owl' })
    expect(readFileSync(file).equals(latest)).toBe(true)
    expect(await isDownloaded()).toBe(true)

    await norvanta.quit()
    await norvanta.cloud.setReachable(false)
    await start()
    await eventually('The model without the cloud', async () => {
      const names = await page.evaluate(() => window.norvanta?.invoke('models-downloaded-names'))
      return String(names) === 'owl'
    })

    await norvanta.cloud.setReachable(true)
    expect(await page.evaluate(() => window.norvanta?.invoke('models-delete', 'owl'))).toBe(true)
    norvanta.cloud.setDownloads({ bytesPerSecond: 100_000 })
    await ask()
    await eventually('Some of it', () => partialSize() > 0)
    await signOut(norvanta)
    await eventually('The end of the worker', () => workersOf(norvanta).length === 0)
    expect(existsSync(file)).toBe(false)
  } finally {
    await norvanta.uninstall()
  }
})
