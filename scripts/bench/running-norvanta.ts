import type { CDPSession, Page } from 'playwright-core'
import type { ProfileUpdateModel } from '#shared/devices'
import { signUp } from '../../platform/cloud/testing/index.ts'
import { startScreen } from '../../platform/electron/start/virtual-screen.ts'
import { eventually, Norvanta, signIn } from '../../tests/harness/index.ts'

/** A phrase that presses a key. */
export interface Binding {
  readonly phrase: string
  readonly key: string
}

export const account = { email: 'bench@example.com', password: 'correct horse' }

/**
 * Norvanta with its panel, as somebody has it whose profile knows the phrase. The screen stays when it ends:
 * a screen that goes takes with it the process that presses or hears keys there.
 */
export const startNorvanta = async (
  { phrase, key }: Binding,
  env: Readonly<Record<string, string>> = {},
): Promise<Norvanta> => {
  const { display, bus } = await startScreen()
  // Native modules read it as soon as they are loaded.
  process.env.DISPLAY = display
  const norvanta = await Norvanta.install({
    env: { DISPLAY: display, DBUS_SESSION_BUS_ADDRESS: bus, ...env },
  })
  const { profiles } = await signUp(norvanta.cloud, account.email)
  await norvanta.start()
  await signIn(norvanta, account)
  const [profile] = await eventually('A profile', async () => {
    const { data } = await profiles.getDeviceProfiles()
    return data?.length ? data : null
  })
  if (!profile?.id) throw new Error('No profile')
  const configuration = { ...profile.configuration, commandKeyMappings: [{ key, commands: [phrase] }] }
  await profiles.updateProfile(profile.id, { ...(profile as ProfileUpdateModel), configuration })
  return norvanta
}

/**
 * The bus of a window, found among everything that its page has in memory: a page lets nobody from outside
 * into it. What comes back says something on it, and gives the moment, in milliseconds since the epoch.
 */
export const busOf = async (page: Page): Promise<(topic: string, payload: object) => Promise<number>> => {
  const session: CDPSession = await page.context().newCDPSession(page)
  const prototype = await session.send('Runtime.evaluate', { expression: 'Object.prototype' })
  const { objects } = await session.send('Runtime.queryObjects', {
    prototypeObjectId: prototype.result.objectId ?? '',
  })
  const call = async (objectId: string | undefined, functionDeclaration: string, args: unknown[] = []) => {
    const { result } = await session.send('Runtime.callFunctionOn', {
      objectId: objectId ?? '',
      functionDeclaration,
      arguments: args.map((value) => ({ value })),
    })
    return result
  }
  const find = "function () { return this.find((one) => Object.hasOwn(one, 'voiceCommandFinal')) }"
  const { objectId } = await call(objects.objectId, find)
  const say = `function (topic, payload) {
    const time = performance.timeOrigin + performance.now()
    for (const { handler } of [...this[topic]]) handler(payload)
    return time
  }`
  return async (topic, payload) => (await call(objectId, say, [topic, payload])).value
}
