import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { roleWithAll } from '#shared/cloud'
import type { ProfileUpdateModel } from '#shared/devices'
import { joinOrganization, makeOrganization, signUp } from '../../platform/cloud/testing/index.ts'
import { chooseLargeGermanTexts } from '../design-system/large-german-texts.ts'
import { expectRoomForEverybody } from '../design-system/room-for-everybody.ts'
import { connectedComputer, installSignedIn, type Norvanta } from '../harness/index.ts'

let norvanta: Norvanta | undefined
afterAll(() => norvanta?.uninstall())

const addressOf = (page: Page) => new URL(page.url()).hash

test('Somebody makes app controls for their organization, in two languages, as long as they may', async () => {
  const { norvanta: machine, person: ada } = await installSignedIn()
  norvanta = machine
  const admin = await signUp(norvanta.cloud, 'admin@example.com')
  const { organizationId } = await makeOrganization(norvanta.cloud, admin, 'Riverside')
  const role = { ...roleWithAll(false), canEditOrganizationProfiles: true }
  const { id: memberId } = await joinOrganization(norvanta.cloud, admin, organizationId, ada, role)
  const controls: ProfileUpdateModel = {
    name: 'Reception',
    description: 'Greets people',
    profileType: 'Default',
    configuration: { macros: [] },
    defaultLocale: 'en-us',
    platform: 'generic',
    interests: [],
    organizationId,
    deviceProfileGroupId: 'reception',
  }
  await admin.profiles.createProfile(controls)
  await admin.profiles.createProfile({ ...controls, name: 'Empfang', defaultLocale: 'de' })

  await norvanta.start()
  const page = await norvanta.window()
  await connectedComputer(ada)
  await page.getByRole('menuitem', { name: 'Organizations' }).click()
  await page.getByRole('link', { name: 'Riverside' }).click()
  await page.getByRole('link', { name: 'Organization App Controls' }).click()
  await page.getByRole('link', { name: 'Reception' }).waitFor()
  expect(await page.getByText('Empfang').count()).toBe(0)

  await page.getByRole('link', { name: 'Create App Controls' }).click()
  await page.getByLabel('Name').first().fill('Till')
  await page.getByRole('button', { name: /^Save/ }).last().click()
  await expect.poll(() => addressOf(page)).toMatch(new RegExp(`^#/org/${organizationId}/profiles/edit/`))
  const made = (await admin.profiles.getDeviceProfiles()).data?.find(({ name }) => name === 'Till')
  expect(made?.organizationId).toBe(organizationId)

  await page.getByRole('link', { name: 'Organization App Controls' }).click()
  await page.getByRole('link', { name: 'Reception' }).click()
  await page.getByRole('button', { name: 'Variants' }).click()
  await page.getByRole('radio', { name: /German/ }).press('Space')
  await page.getByRole('dialog').getByRole('button', { name: 'Save' }).click()
  await page.getByRole('heading', { name: /Empfang/ }).waitFor()

  // The admin takes the right away, first to change them, then to see them.
  await page.getByRole('link', { name: 'Organization App Controls' }).click()
  const seeing = { ...roleWithAll(false), canAccessOrganizationProfiles: true }
  await admin.organizations.updateMemberRole(organizationId, memberId, seeing)
  await page.getByRole('button', { name: 'Reception' }).waitFor()
  expect((await ada.profiles.updateProfile(made?.id ?? '', controls)).resultType).toBe('Invalid')
  await admin.organizations.updateMemberRole(organizationId, memberId, roleWithAll(false))
  await page.getByText('Access Denied.').waitFor()
  expect(await page.getByText('Reception').count()).toBe(0)
  await admin.organizations.updateMemberRole(organizationId, memberId, role)
  await chooseLargeGermanTexts(page)
  await page.getByRole('link', { name: 'Reception' }).waitFor()
  await expectRoomForEverybody(page)
  await page.getByRole('link', { name: 'Reception' }).click()
  await page.getByRole('button', { name: 'Varianten' }).click()
  await expectRoomForEverybody(page, '[role=dialog]')
})
