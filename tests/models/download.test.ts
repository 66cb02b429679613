import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { Person } from '../../platform/cloud/testing/index.ts'
import { practiceModel } from '../../platform/llama-server/practice-model.ts'
import { eventually, installSignedIn, type Norvanta } from '../harness/index.ts'

let norvanta: Norvanta
let person: Person

const SIZE = 4_000_000
/** A model that takes a while to come. */
const offer = (name: string, letter: string): Buffer => {
  const folder = join(norvanta.folder, 'cloud/models')
  const content = Buffer.concat([practiceModel({ name, rules: [{ says: name }] }), Buffer.alloc(SIZE, letter)])
  mkdirSync(folder, { recursive: true })
  writeFileSync(join(folder, `${name}.gguf`), content)
  return content
}
const folderOf = (name: string) => join(norvanta.userData, 'storage/models', name)
const fileOf = (name: string) => join(folderOf(name), `${name}.gguf`)

beforeEach(async () => {
  ;({ norvanta, person } = await installSignedIn())
})
afterEach(() => norvanta.uninstall())

test('x', async () => {
  const owl = offer('owl', 'a')
  await norvanta.start()
  const window = await norvanta.window()
  await window.getByRole('heading', { name: 'Workspace' }).waitFor()
  console.log(readdirSync(join(norvanta.userData, 'storage/models')))
  const { RestClient, ModelClient } = await import('#shared/cloud')
  const rest = new RestClient({ baseUrl: norvanta.cloud.url, isOnline: () => true, readAccessToken: () => person.accessToken })
  const { data } = await new ModelClient(rest).getAvailableGenAIModels({ ramMb: 16000 })
  norvanta.cloud.setDownloads({ bytesPerSecond: 1_000_000 })
  await window.evaluate((models) => {
    const bridge = (window as any).norvanta
    ;(window as any).updates = []
    bridge.on('models-load-update', (update: any) => (window as any).updates.push(update))
    bridge.send('models-catalogue', { models, preferredModelName: null })
    bridge.send('models-download-for-texts')
  }, data)
  const updates = () => window.evaluate(() => (window as any).updates)
  await eventually('half', async () => (await updates()).some((u: any) => u.status === 'progress'))
  const pid = await norvanta.onScreen('bash', '-c', `pgrep -af downloadWorker`)
  console.log(pid)
  await eventually('ready', async () => (await updates()).some((u: any) => u.status === 'ready' || u.status==='error'))
  console.log(await updates(), readdirSync(folderOf('owl')), readFileSync(fileOf('owl')).equals(owl))
  console.log(norvanta.output.slice(-3000))
}, 100_000)
