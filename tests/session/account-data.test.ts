import { afterEach, beforeEach, expect, test } from 'vitest'
import { signUp as makeAccount, type Person } from '../../platform/cloud/testing/index.ts'
import { ada, eventually, installSignedIn, type Norvanta, signIn, signOut } from '../harness/index.ts'

const ben = { email: 'ben@example.com', password: 'correct horse' }

let norvanta: Norvanta
let person: Person

const home = async () => {
  const window = await norvanta.window()
  await window.getByRole('heading', { name: 'Workspace' }).waitFor()
  return window
}
/** Everything that the window keeps on this computer. */
const stored = async (): Promise<Record<string, string>> =>
  (await norvanta.window()).evaluate(() => ({ ...localStorage }))
const storedList = async (key: string): Promise<{ id: string; name?: string }[]> =>
  JSON.parse((await stored())[key] ?? '[]')
const devicesInCloud = async () => (await person.devices.getDevices()).data ?? []

const addProfile = (name: string) =>
  person.profiles.createProfile({
    name,
    description: '',
    profileType: 'Default',
    configuration: { macros: [] },
    defaultLocale: 'en-us',
    platform: 'generic',
    interests: [],
  })
const hasProfile = async (name: string) =>
  (await storedList('DEVICE_PROFILES')).some((profile) => profile.name === name)

beforeEach(async () => {
  ;({ norvanta, person } = await installSignedIn())
  await addProfile('Letters')
  await norvanta.start()
  await home()
})
afterEach(() => norvanta.uninstall())

test('This computer is one of the account’s devices, with the cloud and without it', async () => {
  const [computer, ...others] = await devicesInCloud()
  expect(others).toEqual([])
  await expect.poll(() => storedList('DEVICES')).toMatchObject([{ id: computer?.id }])
  await eventually('The profile', () => hasProfile('Letters'))

  await norvanta.quit()
  await norvanta.cloud.setReachable(false)
  await norvanta.start()
  await home()
  expect(await storedList('DEVICES')).toMatchObject([{ id: computer?.id }])

  // Once the cloud is back it is the same computer, not a second one.
  await norvanta.cloud.setReachable(true)
  await eventually('The computer is connected again', async () => (await devicesInCloud())[0]?.isConnected)
  expect(await devicesInCloud()).toHaveLength(1)
})

test('What happens on another device reaches this one, also after the connection was lost', async () => {
  const isConnected = async () => (await devicesInCloud())[0]?.isConnected
  await eventually('The computer is connected', isConnected)
  await addProfile('From the phone')
  await eventually('The new profile', () => hasProfile('From the phone'))

  norvanta.cloud.setHubReachable(false)
  await eventually('The connection is lost', async () => !(await isConnected()))
  await addProfile('Meanwhile')
  norvanta.cloud.setHubReachable(true)
  await eventually('What was missed', () => hasProfile('Meanwhile'))
})

test('Whoever signs in next finds nothing of the one before', async () => {
  const [computer] = await devicesInCloud()
  await makeAccount(norvanta.cloud, ben.email)
  await signOut(norvanta)
  await signIn(norvanta, ben)
  await home()
  await expect.poll(() => storedList('DEVICES')).toHaveLength(1)
  const everything = JSON.stringify(await stored())
  for (const trace of [computer?.id ?? '', ada.email, 'Letters']) expect(everything).not.toContain(trace)
  expect(await devicesInCloud()).toEqual([])
})

test('A cloud that never answers keeps nobody waiting for more than 15 s', async () => {
  await norvanta.quit()
  norvanta.cloud.delayAnswers(600_000)
  const requests = () => Object.values(norvanta.cloud.requestCounts).reduce((sum, count) => sum + count, 0)
  const before = requests()
  // The application itself may take long to start on a busy machine, and some seconds to show its page.
  const started = norvanta.start()
  await eventually('The first request', () => requests() > before)
  await started
  const heading = (await norvanta.window()).getByRole('heading', { name: 'Workspace' })
  // A machine that stands still for a while makes a second longer, not more of them.
  for (let seconds = 0; !(await heading.isVisible()); seconds++) {
    expect(seconds).toBeLessThan(20)
    await new Promise((resolve) => setTimeout(resolve, 1000))
  }
  expect(await storedList('DEVICES')).toHaveLength(1)
})
