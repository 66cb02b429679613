// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ThemeContextLoader } from '#renderer/design-system'
import { FakeBridge } from '#renderer/testing'
import { i18n } from '#shared/localization'
import type { DictationModelChoices, DictationModelDownloadEvent, WhisperModelId } from '#shared/speech'
import { DictationModelSetting } from './subjects/dictation-model-setting.tsx'

setI18n(i18n)
let main: FakeBridge
let downloaded: WhisperModelId[]
let runnable: WhisperModelId[]
const onChange = vi.fn()

beforeEach(() => {
  downloaded = ['whisper-base-q5_1']
  runnable = ['whisper-tiny-q5_1', 'whisper-base-q5_1', 'whisper-small-q5_1']
  const choices = (): DictationModelChoices => ({
    defaultModelId: 'whisper-base-q5_1',
    models: runnable.map((id, index) => ({ id, sizeMb: 10 * index, downloaded: downloaded.includes(id) })),
  })
  main = new FakeBridge({ 'whisper-models': choices })
  Object.assign(window, { norvanta: main })
  onChange.mockClear()
})
afterEach(cleanup)

const show = (value: unknown) =>
  act(async () =>
    render(
      <ThemeContextLoader>
        <DictationModelSetting
          definition={{
            id: 'model',
            section: 'device',
            store: 'local',
            path: 'dictationModel',
            labelKey: 'common:dictation.model.title',
          }}
          value={value}
          onChange={onChange}
        />
      </ThemeContextLoader>,
    ),
  )
const hear = (event: DictationModelDownloadEvent) =>
  act(async () => main.emit('whisper-model-download', event))
const press = async (name: string) => {
  const button = await screen.findByRole('button', { name })
  await act(async () => fireEvent.click(button))
}

test('a model is chosen by its size, and the usual one needs no word about its download', async () => {
  await show('auto')
  expect(screen.queryByRole('status')).toBeNull()
  await press('Dictation model')
  expect(screen.getAllByRole('option').map(({ textContent }) => textContent)).toEqual([
    'Norvanta Dictation M — Default (10 MB)',
    'Norvanta Dictation S — Smaller and faster (0 MB)',
    'Norvanta Dictation L — More accurate (20 MB)',
  ])
  await act(async () => fireEvent.click(screen.getByRole('option', { name: /More accurate/ })))
  expect(onChange).toHaveBeenCalledWith('whisper-small-q5_1', true)
})

test('the download of a chosen model is told, ended and begun again', async () => {
  const modelId = 'whisper-small-q5_1'
  await show(modelId)
  screen.getByText(/isn't downloaded yet/)
  await press('Download')
  screen.getByText('Downloading…')
  await hear({ modelId, status: 'progress', progress: 57.8 })
  await hear({ modelId: 'whisper-tiny-q5_1', status: 'error' })
  await hear({ modelId, status: 'progress', progress: 57.8 })
  screen.getByText('57%')
  await press('Cancel')
  screen.getByText(/isn't downloaded yet/)
  await hear({ modelId, status: 'error' })
  screen.getByText(/^Couldn't download this model/)
  downloaded.push(modelId)
  await hear({ modelId, status: 'ready' })
  await hear({ modelId: 'whisper-tiny-q5_1', status: 'cancelled' })
  screen.getByText('Downloaded and in use')
  expect(main.sent.map(({ channel, args }) => [channel, ...args])).toEqual([
    ['whisper-download-model'],
    ['whisper-cancel-download', modelId],
  ])
})

test('where there is only one model, there is nothing to choose', async () => {
  runnable = ['whisper-tiny-q5_1']
  await show('auto')
  expect(document.body.textContent).toBe('')
})
