import { readFileSync } from 'node:fs'
import { connect } from 'node:net'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { expect, test } from 'vitest'
import { eventually, Norvanta } from '../harness/norvanta.ts'

test('The tray brings the workspace back and ends the application', async () => {
  const norvanta = await Norvanta.install()
  /** The virtual screen has no tray; this does what the pointer would do to its icon. */
  const onTray = async (request: object) => {
    const { tray } = JSON.parse(readFileSync(join(norvanta.userData, 'host.json'), 'utf8'))
    return JSON.parse(await text(connect(tray).end(JSON.stringify(request))))
  }
  const choose = (item: string) => onTray({ do: 'choose', item: [item] })
  const windowsInSight = () =>
    norvanta.onScreen('xdotool', 'search', '--onlyvisible', '--name', 'Norvanta').catch(() => '')
  try {
    await norvanta.start()
    await (await norvanta.window()).getByRole('link', { name: 'Create Account' }).waitFor()
    // It can be seen a moment before it is the active one.
    await eventually('The main window in front', async () => {
      const name = norvanta.onScreen('xdotool', 'getactivewindow', 'getwindowname')
      return (await name.catch(() => '')).includes('Norvanta')
    })
    await norvanta.onScreen('xdotool', 'getactivewindow', 'windowminimize')
    await eventually('A minimised window', async () => (await windowsInSight()) === '')

    await choose('Show Workspace')
    await eventually('The window again', windowsInSight)

    await choose('Quit Norvanta')
    await eventually('The end of the application', () => !norvanta.isRunning)
  } finally {
    await norvanta.uninstall()
  }
  expect(norvanta.output).not.toMatch(/Problem/)
})
