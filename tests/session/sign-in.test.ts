import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { Norvanta, signUp } from '../harness/index.ts'

let norvanta: Norvanta

beforeEach(async () => {
  norvanta = await Norvanta.install()
  await norvanta.start()
})
afterEach(() => norvanta.uninstall())

const signedIn = async () => (await norvanta.window()).getByRole('heading', { name: 'Workspace' })

test('A newcomer makes an account, and the next start is signed in already', async () => {
  await signUp(norvanta)
  await (await signedIn()).waitFor()

  await norvanta.quit()
  await norvanta.start()
  await (await signedIn()).waitFor()

  expect(norvanta.output, 'No code or token may be printed').not.toMatch(/code=|eyJ[\w-]+\./)
})

test('A damaged settings file costs nobody the start', async () => {
  await norvanta.quit()
  mkdirSync(join(norvanta.userData, 'documents'), { recursive: true })
  writeFileSync(join(norvanta.userData, 'documents/appSettings.json'), '{"uiThemeType": "dar')
  await norvanta.start()
  await (await norvanta.window()).getByRole('link', { name: 'Create Account' }).waitFor()
})
