import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import type { ProfileUpdateModel } from '#shared/devices'
import type { Person } from '../../platform/cloud/testing/index.ts'
import { chooseLargeGermanTexts } from '../design-system/large-german-texts.ts'
import { reduceMotion } from '../design-system/movements.ts'
import { expectRoomForEverybody } from '../design-system/room-for-everybody.ts'
import { installSignedIn, type Norvanta } from '../harness/index.ts'

let norvanta: Norvanta
let person: Person
let page: Page

beforeAll(async () => {
  ;({ norvanta, person } = await installSignedIn())
  await norvanta.start()
  page = await norvanta.window()
  await chooseLargeGermanTexts(page)
})
afterAll(() => norvanta.uninstall())

const go = (route: string) =>
  page.evaluate((to) => {
    location.hash = to
  }, route)
const leavePage = () => page.getByRole('menubar').getByRole('menuitem', { name: 'Arbeitsbereich' }).click()
const button = (name: string) => page.getByRole('button', { name, exact: true })
const heading = (name: string) => page.getByRole('heading', { name, exact: true })
const question = (name: string) => page.getByRole('dialog', { name })

afterEach(async () => {
  await page.keyboard.press('Escape')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await leavePage()
  const leave = button('Ohne Speichern verlassen')
  const first = page.getByRole('heading', { name: 'Arbeitsbereich', level: 1 })
  await first.or(leave).waitFor()
  if (await leave.isVisible()) await leave.click()
  await first.waitFor()
})

const ownProfile = async () => {
  const [profile] = (await person.profiles.getDeviceProfiles()).data ?? []
  if (!profile?.id) throw new Error('Ada has no profile')
  return { id: profile.id, profile: profile as ProfileUpdateModel }
}
/** Opens a page of Ada's own app controls. */
const open = async (route: string, title: string) => {
  const { id } = await ownProfile()
  await go(`/profiles/edit/${id}${route}`)
  await heading(title).waitFor()
}
const openControls = () => open('', 'My first controls')
const changeFirstControl = async () => {
  await openControls()
  await button('Write a greeting').click()
  await button('Bearbeiten').click()
  await button('Bearbeitung beenden').waitFor()
}
const choose = async (option: string) => {
  await openControls()
  await button('Optionen').click()
  await page.getByRole('menuitem', { name: option }).click()
  await page.getByRole('dialog').waitFor()
}

/** Each opens a page or dialog from the first page, and names the part that is looked at. */
const places: Record<string, () => Promise<string>> = {
  'A control that is changed': async () => {
    await changeFirstControl()
    return 'body'
  },
  'The choice of another input': async () => {
    await changeFirstControl()
    await button('Weitere Eingabe hinzufügen').click()
    await question('Art der Eingabe').waitFor()
    return '[role=dialog]'
  },
  'The page of a new control': async () => {
    await open('/controls/new', 'Neue Steuerung erstellen')
    return 'body'
  },
  'The page of new app controls': async () => {
    await go('/profiles/create')
    await page.getByRole('textbox', { name: 'App-Name' }).waitFor()
    return 'body'
  },
  'The list of further settings': async () => {
    await open('/advanced', 'Erweiterte Steuerungsoptionen')
    return 'body'
  },
  'The page of quick actions': async () => {
    await open('/advanced/hotkeys', 'Schnellaktion')
    return 'body'
  },
  'The page of dictation': async () => {
    await open('/advanced/dictation', 'Diktierphrasen bearbeiten')
    return 'body'
  },
  'The page of prompts': async () => {
    await open('/advanced/suggested-prompts', 'Vorschläge bearbeiten')
    await button('Vorschlag zum Erstellen hinzufügen').click()
    return 'body'
  },
  'The page of spoken answers': async () => {
    await open('/talkback', 'Sprachantwort')
    return 'body'
  },
  'The question whether keys are reset': async () => {
    await open('/advanced/keybindings', 'Taste oder Knopf')
    await button('Tastenbelegung zurücksetzen').click()
    await question('Alle Tastenbelegungen zurücksetzen?').waitFor()
    return '[role=dialog]'
  },
  'The question whether app controls are copied': async () => {
    await choose('App-Steuerungen kopieren')
    return '[role=dialog]'
  },
  'The question whether app controls are deleted': async () => {
    await choose('App-Steuerungen löschen')
    return '[role=dialog]'
  },
  'The reasons why app controls are not saved': async () => {
    await changeFirstControl()
    await page.getByRole('textbox', { name: 'Sprachsteuerung' }).first().fill('say thanks')
    await button('Speichern und abschließen').click()
    await page.getByText('Gleiche Eingaben').waitFor()
    return 'body'
  },
  'The question whether edits are lost': async () => {
    await openControls()
    await page.getByRole('textbox', { name: 'App-Name' }).fill('Briefe')
    await leavePage()
    await question('Sie haben nicht gespeicherte Änderungen.').waitFor()
    return '[role=dialog]'
  },
  'The question whose version stays': async () => {
    await openControls()
    await page.getByRole('textbox', { name: 'App-Name' }).fill('Briefe')
    const { id, profile } = await ownProfile()
    await person.profiles.updateProfile(id, { ...profile, description: 'For letters' })
    // Nobody is asked about a version that this computer doesn't know yet.
    await expect
      .poll(() => page.evaluate(() => localStorage.getItem('DEVICE_PROFILES')))
      .toContain('For letters')
    await button('Speichern und abschließen').click()
    await question('Auf einem anderen Gerät geändert').waitFor()
    return '[role=dialog]'
  },
}

test.each(Object.entries(places))(
  '%s has room for large German texts, can be used by everybody and stands still',
  async (_name, visit) => {
    const movements = await reduceMotion(page)
    const part = await visit()
    await expectRoomForEverybody(page, part)
    expect(await movements()).toEqual([])
  },
)
