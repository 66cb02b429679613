/** Sets up what is missing, builds what has changed and runs Norvanta. Arguments go to the application. */
import { join, resolve } from 'node:path'
import { pathToFileURL } from 'node:url'
import { buildAll } from './build.mjs'
import { root } from './lib/paths.mjs'
import { startApplication, startLocalCloud } from './lib/programs.mjs'
import { runScript, setUp } from './lib/set-up.mjs'

/** Only Electron's own systems need them here; without them everything works but what models do. */
const bringModelServers = async () => {
  const { platform, arch, env } = process
  if (platform === 'linux') return
  /** @type {typeof import('./model-server/index.ts')} */
  const servers = await import(pathToFileURL(join(root, 'dist/model-server/index.js')).href)
  const machine = { platform, arch, env }
  await servers.fetchModelServer(join(root, 'resources/llama'), machine).catch((error) => {
    console.warn('Norvanta can write no texts yet: its model server could not be fetched.', error)
  })
  await servers.fetchWhisperServer(join(root, 'resources/whisper'), machine).catch((error) => {
    console.warn('Norvanta dictates without Whisper: its server could not be fetched.', error)
  })
}

await runScript(async () => {
  await setUp()
  await buildAll()
  await bringModelServers()

  const env = { ...process.env }
  const models = env.NORVANTA_MODEL_FOLDER
  const cloud = env.NORVANTA_API_URL
    ? null
    : await startLocalCloud({ args: models ? ['--models', resolve(models)] : [] })
  if (cloud) {
    env.NORVANTA_LOCAL_CLOUD_URL = cloud.url
    console.log(`The cloud: ${cloud.url}`)
    console.log(`Another device: ${cloud.url}/remote`)
    console.log(`A device to control: ${cloud.url}/game`)
    console.log(`An organization to join: ${cloud.url}/organizations/join`)
    console.log(`What waits for a review: ${cloud.url}/review`)
  }

  const application = startApplication(process.argv.slice(2), env)
  // Ctrl-C reaches every program of the terminal; the application ends in its own way, and we after it.
  for (const signal of /** @type {const} */ (['SIGINT', 'SIGTERM', 'SIGHUP']))
    process.on(signal, () => application.kill(signal))
  const code = await new Promise((resolve) => application.once('close', resolve))
  cloud?.stop()
  process.exitCode = code ?? 1
})
