import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { serveInstaller } from './installer-start.ts'

const folder = join('C:', 'Norvanta')
const execPath = join(folder, 'app-4.6.1', 'Norvanta.exe')
const start = (argument: string, platform: NodeJS.Platform = 'win32') => {
  const runTool = vi.fn(async () => '')
  const served = serveInstaller({ platform, execPath, argv: [execPath, argument] }, runTool)
  return { served, runTool }
}

test.each([
  ['--squirrel-install', '--createShortcut=Norvanta.exe'],
  ['--squirrel-updated', '--createShortcut=Norvanta.exe'],
  ['--squirrel-uninstall', '--removeShortcut=Norvanta.exe'],
])('the installer’s start %s cares for the shortcuts', async (argument, order) => {
  const { served, runTool } = start(argument)
  await served
  expect(runTool).toHaveBeenCalledExactlyOnceWith(join(folder, 'Update.exe'), [order])
})

test('a replaced version only ends, and every other start opens the application', () => {
  const obsolete = start('--squirrel-obsolete')
  expect(obsolete.served).toBeInstanceOf(Promise)
  expect(obsolete.runTool).not.toHaveBeenCalled()
  for (const { served } of [
    start('--squirrel-firstrun'),
    start('norvanta://settings'),
    start('constructor'),
    start('--squirrel-install', 'darwin'),
  ])
    expect(served).toBe(null)
})
