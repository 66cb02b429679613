import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { startTestApp } from '../fixture/test-app.ts'

const fixture = startTestApp()

test('a page learns where dropped files and folders lie, while it handles the drop', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'norvanta-drop-'))
  const files = [join(folder, 'résumé.txt'), join(folder, 'Bills')]
  writeFileSync(files[0] ?? '', 'text')
  mkdirSync(files[1] ?? '')
  const told = await fixture.app.run(async ({ BrowserWindow }, files) => {
    const window = new BrowserWindow({ webPreferences: { preload: `${process.argv[1]}/preload.cjs` } })
    await window.loadURL('fixture://main/')
    const page = window.webContents
    const dropped = page.executeJavaScript(`new Promise((resolve) => {
      addEventListener('dragover', (event) => event.preventDefault())
      addEventListener('drop', (event) => {
        event.preventDefault()
        resolve([event.dataTransfer.types, [...event.dataTransfer.files].map(bridge.pathOf), event.clientX])
      })
    })`)
    const data = { items: [], files, dragOperationsMask: 1 }
    const { command } = page as unknown as { command(method: string, params: object): Promise<unknown> }
    for (const type of ['dragEnter', 'dragOver', 'drop'])
      await command.call(page, 'Input.dispatchDragEvent', { type, x: 20, y: 20, data })
    return dropped
  }, files)
  expect(told).toEqual([['Files'], files, 20])
  removeFolder(folder)
})
