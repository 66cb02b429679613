// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useAlertsStore } from '#renderer/alerts'
import { ThemeContextLoader } from '#renderer/design-system'
import { FakeBridge } from '#renderer/testing'
import type { PathChoice } from '#shared/ipc'
import { i18n } from '#shared/localization'
import { AiNewFilesFolderSetting, documentTemplateSetting } from './subjects/path-settings.tsx'

setI18n(i18n)
const onChange = vi.fn()
let chosen: { path: string; isFolder: boolean }[]
let opened: string[]
let asked: PathChoice | undefined

beforeEach(() => {
  ;[chosen, opened] = [[], []]
  const main = new FakeBridge({
    'computer-choose-paths': (choice) => {
      asked = choice
      return chosen
    },
    'workflow-open-path': (path) => ({ ok: opened.push(path) === 1 }),
  })
  Object.assign(window, { norvanta: main })
  onChange.mockClear()
})
afterEach(cleanup)

const show = (value: unknown, Setting = AiNewFilesFolderSetting) => {
  const labelKey = 'common:appSettings.aiNewFiles.title'
  const definition = { id: 'folder', section: 'device', store: 'local', path: 'folder', labelKey } as const
  const props = { definition, value, onChange }
  render(<Setting {...props} />, { wrapper: ThemeContextLoader })
}
const press = (name: string) => act(async () => fireEvent.click(screen.getByRole('button', { name })))

test('a folder is chosen, opened and given back; a dialog that is closed changes nothing', async () => {
  show(null)
  await press('Select Folder')
  expect(onChange).not.toHaveBeenCalled()
  chosen = [{ path: '/home/mia/Work', isFolder: true }]
  await press('Select Folder')
  expect(onChange.mock.lastCall).toEqual(['/home/mia/Work', true])
  cleanup()

  show('/home/mia/Work')
  screen.getByText('New files are saved to: /home/mia/Work')
  await press('Open Folder')
  expect(useAlertsStore.getState().error).toBeNull()
  await press('Open Folder')
  expect(opened).toEqual(['/home/mia/Work', '/home/mia/Work'])
  expect(useAlertsStore.getState().error).toContain("Couldn't open the folder")
  await press('Use Default Folder')
  expect(onChange.mock.lastCall).toEqual([null, true])
})

test('a template is a document of its kind, and goes by its name', async () => {
  const Template = documentTemplateSetting('pptx')
  show(null, Template)
  screen.getByText('Using the built-in Norvanta default template with brand styling.')
  chosen = [{ path: 'C:\\Looks\\Club.pptx', isFolder: false }]
  await press('Choose File')
  expect(asked).toMatchObject({ kind: 'file', extensions: ['pptx'] })
  expect(onChange.mock.lastCall).toEqual(['C:\\Looks\\Club.pptx', true])
  cleanup()

  show('C:\\Looks\\Club.pptx', Template)
  screen.getByText('Club.pptx')
  await press('Use Norvanta Default')
  expect(onChange.mock.lastCall).toEqual([null, true])
})
