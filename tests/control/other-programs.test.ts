import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import type { AccessibilityApp } from '#shared/accessibility'
import type { Bridge } from '#shared/ipc'
import { eventually, installSignedIn, type Norvanta } from '../harness/index.ts'

/** The page as its scripts see it. */
declare const window: { readonly norvanta: Bridge; programsInFront: unknown[] }

/** Opens a program beside Norvanta and gives its exit code when it ends. */
const open = (norvanta: Norvanta, program: string, ...args: string[]) => {
  const child = spawn(program, args, { env: { ...process.env, ...norvanta.screen }, stdio: 'ignore' })
  return { child, ended: once(child, 'exit').then(([code]) => code as number | null) }
}

test('Other programs are followed and clicked by name, also after the worker has crashed', async () => {
  const { norvanta } = await installSignedIn()
  try {
    await norvanta.start()
    const { pid: host } = JSON.parse(readFileSync(join(norvanta.userData, 'host.json'), 'utf8'))
    const page = await norvanta.window()
    await page.evaluate(() => {
      window.programsInFront = []
      window.norvanta.on('foreground-app', (name) => window.programsInFront.push(name))
      window.norvanta.send('accessibility-initialize')
    })
    const inFront = (appName: string) =>
      eventually(`${appName} in front`, async () => {
        const app = await page.evaluate(() => window.norvanta.invoke('accessibility-current-app'))
        return (app as AccessibilityApp | null)?.appName === appName
      })
    const click = (name: string) =>
      page.evaluate((name) => {
        window.norvanta.send('accessibility-click', { names: [name], highlightOnConflict: true })
      }, name)
    const ask = (...buttons: string[]) => open(norvanta, 'zenity', '--question', '--text=Save?', ...buttons)
    await inFront('Norvanta')

    const question = ask('--ok-label=Save', '--cancel-label=Discard')
    await inFront('Zenity')
    await click('discard')
    expect(await question.ended).toBe(1)
    await inFront('Norvanta')

    const twins = ask('--ok-label=Save', '--cancel-label=Save')
    await inFront('Zenity')
    const marks = (count: number) =>
      eventually(`${count} marks`, async () => (await norvanta.marks()).length === count)
    await click('Save')
    await marks(2)
    // Whoever takes the mouse instead clicks through the window that the marks are in.
    const asking = await norvanta.onScreen('xdotool', 'getactivewindow')
    await norvanta.onScreen('xdotool', 'mousemove', '--window', asking, '100', '20', 'click', '1')
    await marks(0)
    await click('Save')
    await marks(2)
    await click('2')
    expect(await twins.ended).toBe(0)
    await marks(0)
    await inFront('Norvanta')

    const worker = () =>
      norvanta.onScreen('pgrep', '-P', `${host}`, '-f', 'accessibilityWorker').catch(() => '')
    const crashed = await worker()
    process.kill(Number(crashed), 'SIGKILL')
    await eventually('Another worker', async () => {
      const next = await worker()
      return next !== '' && next !== crashed
    })
    const last = ask('--ok-label=Save', '--cancel-label=Discard')
    await inFront('Zenity')
    await click('Save')
    expect(await last.ended).toBe(0)
    await inFront('Norvanta')
    // Between two windows there may be none for a moment.
    expect(await page.evaluate(() => window.programsInFront.filter(Boolean))).toEqual([
      'norvanta',
      ...['zenity', 'norvanta', 'zenity', 'norvanta', 'zenity', 'norvanta'],
    ])
  } finally {
    await norvanta.uninstall()
  }
})
