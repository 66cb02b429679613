import { cpSync, existsSync, mkdirSync, renameSync, rmdirSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { AI_INTRO_CHOICE, AUTO_LISTEN_CHOICE } from '#shared/session'
import { type Person, signUp } from '../../platform/cloud/testing/index.ts'
import { signIn } from './account.ts'
import { eventually, Norvanta, type StartOptions } from './norvanta.ts'

/** Who has signed in on the machines that `installSignedIn` gives. */
export const ada = { email: 'ada@example.com', password: 'correct horse' }

/** The computer that a person has at hand, once it is connected. */
export const connectedComputer = ({ devices }: Person) =>
  eventually('This computer is connected', async () =>
    (await devices.getDevices()).data?.find(({ isConnected }) => isConnected),
  )

const made = join(tmpdir(), 'signed-in-machine')
const isBeingMade = `${made}.lock`

const make = async (): Promise<void> => {
  const norvanta = await Norvanta.install()
  try {
    const person = await signUp(norvanta.cloud, ada.email)
    await norvanta.start()
    await signIn(norvanta, ada)
    await connectedComputer(person)
    // Otherwise each copy would report its hardware at its start, across what a journey changes then.
    await eventually('What the computer can do is known', async () => {
      const [computer] = (await person.devices.getDevices()).data ?? []
      return computer?.ramMb
    })
    // Whoever has used Norvanta for a while was asked about these, and journeys needn't answer again.
    const page = await norvanta.window()
    for (const question of [AI_INTRO_CHOICE, AUTO_LISTEN_CHOICE])
      await page.evaluate(`localStorage.setItem("${question}", "dismissed")`)
    await norvanta.quit()
    await norvanta.cloud.close()
    cpSync(norvanta.folder, `${made}.part`, { recursive: true })
    renameSync(`${made}.part`, made)
  } finally {
    await norvanta.uninstall()
  }
}

/** Made by the first journey of a run that asks for it, while the others wait. */
const signedInMachine = (): Promise<string> =>
  eventually(
    'A machine on which somebody is signed in',
    async () => {
      if (existsSync(made)) return made
      try {
        mkdirSync(isBeingMade)
      } catch {
        return undefined
      }
      try {
        if (!existsSync(made)) await make()
      } finally {
        rmdirSync(isBeingMade)
      }
      return made
    },
    150_000,
  )

/**
 * A machine on which Ada signed in earlier, with the means to act as she does elsewhere. Whatever isn't about
 * signing in begins here: a copy takes no time.
 */
export const installSignedIn = async (
  options?: StartOptions,
): Promise<{ readonly norvanta: Norvanta; readonly person: Person }> => {
  const norvanta = await Norvanta.install({ ...options, copyOf: await signedInMachine() })
  return { norvanta, person: await signUp(norvanta.cloud, ada.email) }
}
