/** Sets up what is missing, builds what has changed and runs Norvanta. Arguments go to the application. */
import { resolve } from 'node:path'
import { buildAll } from './build.mjs'
import { startApplication, startLocalCloud } from './lib/programs.mjs'
import { runScript, setUp } from './lib/set-up.mjs'

await runScript(async () => {
  setUp()
  await buildAll()

  const env = { ...process.env }
  const models = env.NORVANTA_MODEL_FOLDER
  const cloud = env.NORVANTA_API_URL
    ? null
    : await startLocalCloud({ args: models ? ['--models', resolve(models)] : [] })
  if (cloud) {
    env.NORVANTA_LOCAL_CLOUD_URL = cloud.url
    console.log(`Another device: ${cloud.url}/remote`)
  }

  const application = startApplication(process.argv.slice(2), env)
  // Ctrl-C reaches every program of the terminal; the application ends in its own way, and we after it.
  for (const signal of /** @type {const} */ (['SIGINT', 'SIGTERM', 'SIGHUP']))
    process.on(signal, () => application.kill(signal))
  const code = await new Promise((resolve) => application.once('close', resolve))
  cloud?.stop()
  process.exitCode = code ?? 1
})
