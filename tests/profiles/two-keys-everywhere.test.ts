import { expect, test } from 'vitest'
import { makeOrganization } from '../../platform/cloud/testing/index.ts'
import { installSignedIn } from '../harness/index.ts'
import { pressEverywhere } from '../harness/two-keys-everywhere.ts'

test('Whoever has only Tab and Enter gets to every button of app controls, devices and organizations', async () => {
  const { norvanta, person } = await installSignedIn()
  await makeOrganization(norvanta.cloud, person, 'Friends')
  try {
    await norvanta.start()
    const page = await norvanta.window()
    await page.getByRole('heading', { name: 'Workspace' }).waitFor()
    const isWanted = (path: string) =>
      /^\/(?:custom-controls|devices|org|profiles|public-profiles)/.test(path)
    const paths = await pressEverywhere(page, ['/profiles', '/devices', '/org'], isWanted)
    expect(paths.length).toBeGreaterThan(20)
  } finally {
    await norvanta.uninstall()
  }
})
