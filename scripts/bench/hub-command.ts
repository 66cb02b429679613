import { spawn } from 'node:child_process'
import { join } from 'node:path'
import { type Person, signUp } from '../../platform/cloud/testing/index.ts'
import { eventually, Norvanta, signIn } from '../../tests/harness/index.ts'
import { type Measurement, medianTime } from './measurement.ts'

const RUNS = 200
const account = { email: 'bench@example.com', password: 'correct horse' }

/** Whoever says a line for each command that arrives. */
interface Receiver {
  readonly deviceId: string
  readonly output: () => string
  readonly line: string
}

const startBareClient = async ({ devices }: Person, cloudUrl: string) => {
  const { data } = await devices.registerDesktop({ hardwareId: 'bare', name: 'Bare', platform: 'Windows' })
  if (!data) throw new Error('No device')
  const client = spawn(process.execPath, [join(process.cwd(), 'scripts/bench/bare-client.mjs')], {
    env: { ...process.env, HUB_URL: `${cloudUrl}/hub`, DEVICE_TOKEN: data.token.token },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  let output = ''
  client.stdout.on('data', (chunk) => {
    output += chunk
  })
  await eventually('The bare client', () => output.includes('ready'))
  return { client, receiver: { deviceId: data.device.id, output: () => output, line: 'command' } }
}

const measure = async (norvanta: Norvanta) => {
  const person = await signUp(norvanta.cloud, account.email)
  await norvanta.start()
  await signIn(norvanta, account)
  const device = await eventually('This computer on the hub', async () =>
    (await person.devices.getDevices()).data?.find(({ isConnected }) => isConnected),
  )
  const bare = await startBareClient(person, norvanta.cloud.url)
  const phone = person.connection(person.accessToken)
  await phone.start()

  const medianOf = ({ deviceId, output, line }: Receiver) =>
    medianTime(RUNS, async () => {
      const before = output().length
      await phone.send('SendCommandToDevice', deviceId, 'nothing that anybody knows')
      // Looked for as often as can be: a pause would be longer than what is measured.
      while (!output().includes(line, before)) await new Promise(setImmediate)
    })
  try {
    const road = '[CommandRoad]: command '
    const norvantas = { deviceId: device.id, output: () => norvanta.output, line: road }
    return { command: await medianOf(norvantas), bare: await medianOf(bare.receiver) }
  } finally {
    await phone.stop()
    bare.client.kill()
  }
}

export const hubCommand: Measurement = {
  name: 'hub-command',
  about: "From another device's command to its arrival on the command road, beside a bare client of the hub",
  unit: 'ms more',
  goal: 3,
  async run() {
    const norvanta = await Norvanta.install()
    try {
      const { command, bare } = await measure(norvanta)
      return { value: command - bare, baseline: `${command.toFixed(2)} ms beside ${bare.toFixed(2)} ms` }
    } finally {
      await norvanta.uninstall()
    }
  },
}
