// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useAlertsStore } from '#renderer/alerts'
import { ThemeContextLoader } from '#renderer/design-system'
import { FakeBridge } from '#renderer/testing'
import { i18n } from '#shared/localization'
import { AiNewFilesFolderSetting } from './subjects/folder-settings.tsx'

setI18n(i18n)
const onChange = vi.fn()
let chosen: { path: string; isFolder: boolean }[]
let opened: string[]

beforeEach(() => {
  ;[chosen, opened] = [[], []]
  const main = new FakeBridge({
    'computer-choose-paths': () => chosen,
    'workflow-open-path': (path) => ({ ok: opened.push(path) === 1 }),
  })
  Object.assign(window, { norvanta: main })
  onChange.mockClear()
})
afterEach(cleanup)

const show = (value: unknown) => {
  const labelKey = 'common:appSettings.aiNewFiles.title'
  const definition = { id: 'folder', section: 'device', store: 'local', path: 'folder', labelKey } as const
  const props = { definition, value, onChange }
  render(<AiNewFilesFolderSetting {...props} />, { wrapper: ThemeContextLoader })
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
