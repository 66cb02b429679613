import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { getUserIdFromAccessToken } from '#shared/session'
import { makeOrganization } from '../../platform/cloud/testing/index.ts'
import { chooseLargeGermanTexts } from '../design-system/large-german-texts.ts'
import { reduceMotion } from '../design-system/movements.ts'
import { expectRoomForEverybody } from '../design-system/room-for-everybody.ts'
import { writeHistory } from '../harness/history.ts'
import { installSignedIn, type Norvanta, serveModels } from '../harness/index.ts'

let norvanta: Norvanta
let page: Page

const firstPlace = () => page.getByRole('menubar').getByRole('menuitem').first()
const chooseInUserMenu = async (item: string) => {
  await page.locator('#user-menu').click()
  await page.getByRole('menu').getByRole('menuitem', { name: item }).click()
}

beforeAll(async () => {
  const machine = await installSignedIn()
  norvanta = machine.norvanta
  await machine.person.devices.registerDesktop({ hardwareId: '2', name: 'Laptop', platform: 'Windows' })
  await makeOrganization(norvanta.cloud, machine.person, 'Beratungsstelle für Unterstützte Kommunikation')
  serveModels(norvanta, [{ name: 'Feather', rules: [] }])
  const userId = getUserIdFromAccessToken(machine.person.accessToken) ?? ''
  const title = 'Drei Betreffzeilen für den Rundbrief der Arbeitsgemeinschaft'
  await writeHistory(norvanta, userId, [{ title, metadata: { schemaVersion: 1, taskType: 'generate' } }])
  await norvanta.start()
  page = await norvanta.window()
  await chooseLargeGermanTexts(page)
})
afterEach(async () => {
  norvanta.cloud.setHubReachable(true)
  await page.keyboard.press('Escape')
  const tour = page.getByRole('button', { name: 'Tour beenden' })
  if (await tour.isVisible()) await tour.click()
  await page.evaluate("location.hash = '/'")
  await firstPlace().click()
})
afterAll(() => norvanta.uninstall())

const openConnections = () =>
  page.getByRole('menubar').getByRole('menuitem', { name: 'Verbindungen' }).click()
const openOrganization = async (link: string) => {
  await page.getByRole('menubar').getByRole('menuitem', { name: 'Organisationen' }).click()
  await page
    .getByRole('main')
    .getByRole('link', { name: /^Beratungsstelle/ })
    .click()
  await page.getByRole('main').getByRole('link', { name: link }).click()
}
const openAppControls = async () => {
  await page.getByRole('menubar').getByRole('menuitem', { name: 'App-Steuerungen' }).click()
  await page.getByRole('heading', { name: 'App-Steuerungen' }).waitFor()
}
const openOwnControls = async (option: string) => {
  await openAppControls()
  await page
    .getByRole('main')
    .getByRole('link', { name: /\(Eigene\)/ })
    .first()
    .click()
  await page.getByRole('button', { name: 'Optionen' }).click()
  await page.getByRole('menuitem', { name: option }).click()
}

const openFeatures = async () => {
  await page.evaluate("location.hash = '/extensions/features'")
  await page.getByRole('heading', { name: 'Kamerasteuerung' }).waitFor()
}
const openFeature = async (name: string) => {
  await openFeatures()
  await page.getByRole('main').getByRole('button', { name, exact: true }).click()
  await page.getByRole('dialog', { name }).waitFor()
}

const openTasks = () => page.getByRole('menubar').getByRole('menuitem', { name: 'Geplante Aufgaben' }).click()
const openTask = async (name: string) => {
  await openTasks()
  await page.getByRole('main').getByRole('button', { name }).click()
}
const schedule = (name: string, when: object) =>
  page.evaluate(`norvanta.invoke('scheduled-tasks-create', {
    name: '${name}',
    input: { goal: '', context: null, attachments: [], selectedSkillIds: [], selectedMcpServerIds: [], mode: 'auto' },
    schedule: ${JSON.stringify(when)},
  })`)

/** Each opens a page or dialog from the first page, and names the part that is looked at. */
const places: Record<string, () => Promise<string>> = {
  'The first page': async () => 'body',
  'The first page without the cloud': async () => {
    norvanta.cloud.setHubReachable(false)
    await page.getByRole('main').getByRole('button', { name: 'Neu verbinden' }).waitFor()
    return 'body'
  },
  'The first page with work to go on with': async () => {
    await page.evaluate(
      "norvanta.invoke('projects-create', { name: 'Öffentlichkeitsarbeit der Beratungsstelle' })",
    )
    await schedule('Fotos auf die andere Festplatte sichern', { kind: 'once', runAt: 0 })
    await page.getByRole('button', { name: 'Verschieben' }).first().waitFor()
    await page.getByRole('link', { name: /^Öffentlichkeitsarbeit/ }).waitFor()
    await page.getByRole('link', { name: /^Drei Betreffzeilen/ }).waitFor()
    return 'body'
  },
  'The first page with the invitation to teach a task': async () => {
    await openFeatures()
    await page.getByRole('main').getByText('Einschalten', { exact: true }).last().click()
    await page.getByRole('main').getByRole('switch').last().and(page.locator(':checked')).waitFor()
    await firstPlace().click()
    await page.getByRole('button', { name: 'Nicht jetzt' }).waitFor()
    return 'body'
  },
  'Everything that is suggested': async () => {
    await page.getByRole('button', { name: 'Mehr ansehen' }).last().click()
    await page.getByRole('dialog').waitFor()
    return '[role=dialog]'
  },
  'The features of Norvanta': async () => {
    await openFeatures()
    return 'body'
  },
  'The feature that leads to the app for phones': async () => {
    await openFeature('Norvanta für das Telefon')
    return '[role=dialog]'
  },
  'The feature that leads to the pages for developers': async () => {
    await openFeature('Eigene Erweiterungen entwickeln')
    return '[role=dialog]'
  },
  'The feature that tells about recordings': async () => {
    await openFeature('Einen Ablauf aufzeichnen')
    return '[role=dialog]'
  },
  'The camera among the features': async () => {
    await openFeature('Kamerasteuerung')
    return '[role=dialog]'
  },
  'The examples of what people do': async () => {
    await page.getByRole('menubar').getByRole('menuitem', { name: 'Erkunden' }).click()
    await page.getByRole('article').first().waitFor()
    return 'body'
  },
  'A tour that goes on in the panel': async () => {
    await page.evaluate("location.hash = '/use-cases'")
    await page.getByRole('button', { name: 'Gleich ausprobieren' }).first().click()
    await page.getByRole('dialog').waitFor()
    return '[role=dialog]'
  },
  ...Object.fromEntries(
    ['introduction', 'my-interests', 'my-capabilities', 'see-me'].map((path) => [
      `The introduction's page "${path}"`,
      async () => {
        await page.evaluate(`location.hash = '/${path}'`)
        await page
          .getByRole('button', { name: /^(Los|Weiter|Sehen|Einrichtung)/ })
          .last()
          .waitFor()
        return 'body'
      },
    ]),
  ),
  'The page of notifications': async () => {
    await chooseInUserMenu('Benachrichtigungen')
    await page.getByRole('heading', { name: 'Benachrichtigung' }).waitFor()
    return 'body'
  },
  'The list of app controls': async () => {
    await openAppControls()
    return 'body'
  },
  'The page of controls that always work': async () => {
    await openAppControls()
    await page.getByRole('link', { name: 'Globale Steuerungen und Gerätesteuerungen' }).click()
    await page.getByRole('heading', { name: 'Gerätesteuerungen', exact: true }).waitFor()
    return 'body'
  },
  'The phrases of a control that always works': async () => {
    await openAppControls()
    await page.getByRole('link', { name: 'Globale Steuerungen und Gerätesteuerungen' }).click()
    await page.getByRole('heading', { name: 'Gerätesteuerungen', exact: true }).waitFor()
    await page.getByRole('main').getByRole('button').first().click()
    await page.getByRole('dialog').waitFor()
    return '[role=dialog]'
  },
  'The keys of app controls': async () => {
    await openOwnControls('Erweiterte')
    await page.getByRole('link', { name: 'Tasten und Knöpfe bearbeiten' }).click()
    await page.getByRole('button', { name: 'Enter', exact: true }).click()
    return 'body'
  },
  'The page of app controls for everybody': async () => {
    await openAppControls()
    await page.getByRole('link', { name: 'App-Steuerungen erstellen' }).click()
    await page.getByRole('link', { name: /^E-mail$/i }).waitFor()
    return 'body'
  },
  'The page that has app controls written': async () => {
    await openAppControls()
    await page.getByRole('link', { name: 'App-Steuerungen erstellen' }).click()
    await page.getByRole('link', { name: 'Steuerungen erstellen lassen' }).click()
    await page.getByRole('combobox').waitFor()
    return 'body'
  },
  'The page that shows app controls before they are taken': async () => {
    await openAppControls()
    await page.getByRole('link', { name: 'App-Steuerungen erstellen' }).click()
    await page.getByRole('link', { name: /^E-mail$/i }).click()
    await page.getByRole('button', { name: 'App-Steuerungen anpassen' }).waitFor()
    return 'body'
  },
  'The page that shares app controls': async () => {
    await openOwnControls('App-Steuerungen teilen')
    await page.getByRole('button', { name: 'Freigabelink erstellen' }).waitFor()
    return 'body'
  },
  'The summary of app controls': async () => {
    await openOwnControls('Übersicht der App-Steuerungen')
    await page.getByRole('searchbox').waitFor()
    return 'body'
  },
  'The members of an organization': async () => {
    await openOrganization('Mitglieder ansehen')
    await page.getByRole('heading', { name: 'ada@example.com' }).waitFor()
    return 'body'
  },
  'An invitation to an organization': async () => {
    await openOrganization('Alle Einladungen ansehen')
    await page.getByRole('button', { name: 'Mitglied hinzufügen' }).first().click()
    await page.getByRole('button', { name: 'Einladung senden' }).click()
    await page.getByRole('dialog').getByRole('alert').waitFor()
    return '[role=dialog]'
  },
  'The settings of an organization': async () => {
    await openOrganization('Einstellungen')
    await page.getByLabel('Name der Organisation').waitFor()
    return 'body'
  },
  'Scheduled tasks': async () => {
    await schedule('Belege der Woche ablegen und die Summe nennen', { kind: 'once', runAt: 0 })
    await schedule('Wochenplan', {
      kind: 'recurring',
      startAt: 0,
      endAt: 4_000_000_000_000,
      recurrence: { frequency: 'weekly', interval: 2, daysOfWeek: [1, 5] },
    })
    await openTasks()
    await page.getByRole('button', { name: 'Verschieben' }).first().waitFor()
    return 'body'
  },
  'The runs of a task': async () => {
    await openTask('Belege')
    await page.getByRole('heading', { name: 'Bisherige Läufe' }).waitFor()
    return 'body'
  },
  'The schedule of a task': async () => {
    await openTask('Wochenplan')
    await page.getByRole('button', { name: 'Freitag' }).waitFor()
    return 'body'
  },
  'The list of connections': async () => {
    await openConnections()
    await page.getByRole('button', { name: 'Laptop' }).waitFor()
    return 'body'
  },
  'The page of what can be added': async () => {
    await openConnections()
    await page.getByRole('link', { name: 'Hinzufügen' }).click()
    await page.getByRole('link', { name: 'Übungsspiel' }).waitFor()
    return 'body'
  },
  'The page of one thing that can be added': async () => {
    await openConnections()
    await page.getByRole('link', { name: 'Hinzufügen' }).click()
    await page.getByRole('link', { name: 'Ein weiterer Computer' }).click()
    await page.getByRole('link', { name: 'Weiter', exact: true }).waitFor()
    return 'body'
  },
  'The support page': async () => {
    await page.getByRole('menubar').getByRole('menuitem', { name: 'Hilfe' }).click()
    await page.getByRole('button', { name: 'Alle Hilfethemen ansehen' }).click()
    await page.getByRole('button', { name: /^Alle Touren ansehen/ }).click()
    await page.getByRole('link', { name: 'Texte diktieren' }).waitFor()
    return 'body'
  },
  'An article of the help center': async () => {
    await page.getByRole('menubar').getByRole('menuitem', { name: 'Hilfe' }).click()
    await page.getByRole('searchbox').fill('Wie funktioniert das Diktieren?')
    await page.getByRole('link', { name: 'Texte diktieren' }).click()
    await page.getByRole('heading', { name: 'Texte diktieren', level: 1 }).waitFor()
    return 'body'
  },
  'The settings': async () => {
    await page.getByRole('menubar').getByRole('menuitem', { name: 'Einstellungen' }).click()
    await page.getByRole('dialog').getByRole('switch').last().waitFor()
    return '[role=dialog]'
  },
  'The dialog for languages': async () => {
    await chooseInUserMenu('Sprache')
    await page.getByRole('dialog').waitFor()
    return '[role=dialog]'
  },
}
const promise = 'has room for large German texts, can be used by everybody and stands still'

test.each(Object.entries(places))(`%s ${promise}`, async (_name, open) => {
  const movements = await reduceMotion(page)
  const part = await open()
  await expectRoomForEverybody(page, part)
  expect(await movements()).toEqual([])
})

test(`Everything that opens on the first page ${promise}`, async () => {
  const movements = await reduceMotion(page)
  await firstPlace().waitFor()
  const openers = await page.locator('[aria-haspopup]:not(nav *, [aria-haspopup=dialog])').all()
  expect(openers.length).toBeGreaterThan(0)
  for (const opener of openers) {
    await opener.click()
    await page.locator('[data-placement]').waitFor()
    await expectRoomForEverybody(page, '[data-placement]')
    await page.keyboard.press('Escape')
  }
  expect(await movements()).toEqual([])
})

test(`An answer of the help center in the panel ${promise}`, async () => {
  const panel = await norvanta.window('/panel')
  const movements = await reduceMotion(panel)
  await panel.getByRole('button').first().press('Enter')
  await panel.getByRole('textbox').waitFor()
  await panel.locator('#panel-composer-input').fill('Wie schalte ich das Diktieren ein?')
  await panel.locator('#panel-composer-input').press('Enter')
  await panel.getByRole('heading', { name: 'Texte diktieren' }).waitFor()
  await expectRoomForEverybody(panel)
  await panel.getByRole('button', { name: 'Antwort schließen' }).press('Enter')
  await panel.getByRole('heading', { name: 'Texte diktieren' }).waitFor({ state: 'hidden' })
  await panel.keyboard.press('Escape')
  expect(await movements()).toEqual([])
})

test(`The panel, folded and open, ${promise}`, async () => {
  const panel = await norvanta.window('/panel')
  const movements = await reduceMotion(panel)
  await expectRoomForEverybody(panel)
  await panel.getByRole('button').first().press('Enter')
  await panel.getByRole('textbox').waitFor()
  for (const tab of await panel.getByRole('tab').all()) {
    // The open one would close.
    if ((await tab.getAttribute('aria-selected')) !== 'true') await tab.press('Enter')
    await tab.and(panel.locator('[aria-selected=true]')).waitFor()
    await expectRoomForEverybody(panel)
  }
  for (const opener of await panel.locator('[aria-haspopup]:enabled').all()) {
    const isDialog = (await opener.getAttribute('aria-haspopup')) === 'dialog'
    const opened = isDialog ? '[role=dialog]' : '[data-placement]'
    await opener.press('Enter')
    await panel.locator(opened).waitFor()
    await expectRoomForEverybody(panel, opened)
    await panel.keyboard.press('Escape')
    await panel.locator(opened).waitFor({ state: 'detached' })
  }
  expect(await movements()).toEqual([])
})
