import { afterAll, expect, test } from 'vitest'
import type { MacroEvent } from '#shared/devices'
import { signUp } from '../../platform/cloud/testing/index.ts'
import { eventually, goToItem, installSignedIn, type Norvanta, signIn, signOut } from '../harness/index.ts'

let norvanta: Norvanta | undefined
afterAll(() => norvanta?.uninstall())

// Three people sign in, one after another.
const timeout = 400_000

test('App controls go to another person by a link for a single use, who sees every step before they take them', {
  timeout,
}, async () => {
  const ada = await installSignedIn()
  norvanta = ada.norvanta
  const { cloud } = norvanta
  const [shared] = (await ada.person.profiles.getDeviceProfiles()).data ?? []
  if (!shared?.id) throw new Error('Ada has no app controls')
  const steps: MacroEvent[] = [
    { eventType: 'Type', typedPhrase: 'Jo Winter,\n12 Harbour Lane' },
    { eventType: 'KeyPress', keys: ['enter'] },
  ]
  await ada.person.profiles.updateProfile(shared.id, {
    name: 'Letters',
    description: 'For offices and family',
    profileType: 'Default',
    defaultLocale: 'en-us',
    platform: 'generic',
    interests: [],
    configuration: {
      ...shared.configuration,
      macros: [
        {
          name: 'My address',
          commands: ['my address'],
          events: steps,
        },
      ],
      hotkeys: [],
    },
  })
  await norvanta.start()
  const page = await norvanta.window()

  await page.getByRole('menuitem', { name: 'App Controls' }).click()
  await page.getByRole('link', { name: 'Letters (Custom)' }).click()
  await page.getByRole('button', { name: 'Options' }).press('Enter')
  await page.getByRole('menuitem', { name: 'View Advanced Options' }).and(page.locator(':focus')).waitFor()
  await goToItem(page.getByRole('menuitem', { name: 'Share App Controls' }), 'Share')
  await page.keyboard.press('Enter')
  await page.getByText('Only allow one use').click()
  await page.getByRole('button', { name: 'Create a Share Link' }).click()
  const link = await page.getByRole('textbox', { name: 'Share Link' }).inputValue()
  await signOut(norvanta)

  // What Ben finds in his browser leads into the application, where he has to sign in first.
  const way = /href="([a-z]+:\/\/profileshare[^"]+)"/.exec(await (await fetch(link)).text())?.[1] ?? ''
  await norvanta.openLink(way)
  await eventually('The link waits for a sign-in', () =>
    page.evaluate("sessionStorage.getItem('followedLink')"),
  )
  const ben = await signUp(cloud, 'ben@example.com')
  await signIn(norvanta, { email: 'ben@example.com', password: 'correct horse' })
  await page.getByRole('heading', { name: 'Letters', exact: true }).waitFor()
  await page.getByRole('listitem').filter({ hasText: 'Type Jo Winter,\n12 Harbour Lane' }).waitFor()
  await page.getByRole('listitem').filter({ hasText: 'Tap Enter' }).waitFor()

  await page.getByRole('button', { name: 'Customize App Controls' }).click()
  await page.getByLabel('App Name').fill('Letters of Ben')
  await page.getByRole('button', { name: 'My address' }).click()
  await page.getByRole('button', { name: 'Edit', exact: true }).click()
  await page.getByRole('button', { name: /Jo Winter/ }).click()
  await page.getByRole('textbox', { name: 'Text', exact: true }).fill('Ben Frost')
  await page.getByRole('button', { name: 'Save and Finish' }).click()
  const own = await eventually('Ben has them', async () =>
    (await ben.profiles.getDeviceProfiles()).data?.find(({ name }) => name === 'Letters of Ben'),
  )
  expect(own.configuration.macros).toMatchObject([
    { name: 'My address', events: [{ ...steps[0], typedPhrase: 'Ben Frost' }, steps[1]] },
  ])
  await signOut(norvanta)

  await signUp(cloud, 'cleo@example.com')
  await signIn(norvanta, { email: 'cleo@example.com', password: 'correct horse' })
  await page.getByRole('button', { name: 'User Menu' }).waitFor()
  await norvanta.openLink(way)
  await page.getByRole('alert').getByText("These app controls can't be opened.").waitFor()
  expect(await page.getByText('Harbour Lane').count()).toBe(0)
})
