import { afterAll, beforeAll, expect, test } from 'vitest'
import { getUserIdFromAccessToken } from '#shared/session'
import { writeHistory } from '../harness/history.ts'
import { installSignedIn, type Norvanta, serveModels } from '../harness/index.ts'
import { TwoKeys } from '../harness/two-keys.ts'
import { pressEverywhere } from '../harness/two-keys-everywhere.ts'

let norvanta: Norvanta

beforeAll(async () => {
  const { norvanta: machine, person } = await installSignedIn()
  norvanta = machine
  serveModels(norvanta, [{ name: 'Feather', rules: [] }])
  const userId = getUserIdFromAccessToken(person.accessToken) ?? ''
  await writeHistory(norvanta, userId, [
    { title: 'Three subjects', metadata: { schemaVersion: 1, taskType: 'generate' } },
  ])
  await norvanta.start()
})
afterAll(() => norvanta.uninstall())

/** Another journey goes there. */
const isElsewhere = (path: string) => /^\/(?:custom-controls|devices|org|profiles|public-profiles)/.test(path)

test('Whoever has only Tab and Enter gets to every button of the workspace, and out of each again', async () => {
  const page = await norvanta.window()
  await page.getByRole('heading', { name: 'Workspace' }).waitFor()
  const paths = await pressEverywhere(page, ['/', '/settings'], (path) => !isElsewhere(path))
  expect(paths.length).toBeGreaterThan(20)
})

test('So they do in the panel, which they can fold and open', async () => {
  const panel = await norvanta.window('/panel')
  const keys = await TwoKeys.of(panel)
  const pressed = new Set<string>()
  const open = async () => {
    const all = await keys.goRound()
    const expand = all.find(({ name }) => name === 'Expand')
    if (!expand) return all
    await keys.press(expand)
    await panel.getByRole('tablist').waitFor()
    return keys.goRound()
  }
  for (let stops = await open(); ; stops = await open()) {
    const next = stops.find(({ isButton, look }) => isButton && !pressed.has(look))
    if (!next) break
    pressed.add(next.look)
    await keys.press(next)
    await keys.leave('')
  }
  expect(pressed.size).toBeGreaterThan(15)
})
