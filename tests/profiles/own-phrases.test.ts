import { afterEach, beforeEach, expect, test } from 'vitest'
import type { Person } from '../../platform/cloud/testing/index.ts'
import { eventually, installSignedIn, type Norvanta } from '../harness/index.ts'

let norvanta: Norvanta
let person: Person

beforeEach(async () => {
  ;({ norvanta, person } = await installSignedIn())
  await norvanta.start()
})
afterEach(() => norvanta.uninstall())

test('Norvanta listens to the words that somebody chooses for opening programs', async () => {
  const page = await norvanta.window()
  await page.getByRole('menubar').getByRole('menuitem', { name: 'App Controls' }).click()
  await page.getByRole('link', { name: 'Global & Device Controls' }).click()
  await page.getByRole('button', { name: 'Open an app' }).click()
  const dialog = page.getByRole('dialog', { name: 'Open an app' })
  await dialog.getByRole('textbox').fill('bring me')
  await dialog.getByRole('button', { name: 'Save' }).click()
  await page.getByText("'bring me'").waitFor()
  const { data } = await person.controls.getUserAppInterfaceControls('en-us')
  expect(data?.controls.find(({ name }) => name === 'Open an app')?.commands).toEqual(['bring me'])

  const panel = await norvanta.window('/overlay/')
  await panel.getByRole('button', { name: 'Expand' }).click()
  await panel.getByRole('textbox').fill('bring me x term')
  await panel.getByRole('textbox').press('Enter')
  await eventually('A terminal', () =>
    norvanta.onScreen('xdotool', 'search', '--class', 'XTerm').catch(() => ''),
  )
})
