import { parseArgs } from 'node:util'
import { startControls } from './controls.ts'
import { offerPracticeModel } from './models/index.ts'
import { claimFolder } from './running.ts'
import { startCloud } from './start.ts'

const usage = 'Use: --port <number, 0 for any> --data <folder> [--models <folder>] [--controls]'

const fail = (message: string): never => {
  console.error(message)
  process.exit(1)
}

const optionsOf = (args: string[]) => {
  try {
    const { values } = parseArgs({
      args,
      options: {
        port: { type: 'string' },
        data: { type: 'string' },
        models: { type: 'string' },
        controls: { type: 'boolean' },
      },
    })
    const port = Number(values.port ?? Number.NaN)
    if (values.data && Number.isInteger(port) && port >= 0 && port < 65_536)
      return {
        port,
        dataFolder: values.data,
        modelFolder: values.models,
        hasControls: values.controls ?? false,
      }
  } catch {
    // An unknown option; the usage says which there are.
  }
  return fail(usage)
}

const { port, dataFolder, modelFolder, hasControls } = optionsOf(process.argv.slice(2))
const claim = await claimFolder(dataFolder)
if ('runningUrl' in claim) {
  console.log(JSON.stringify({ url: claim.runningUrl }))
  process.exit(0)
}
// Elsewhere the real model server runs, which would refuse it.
if (process.platform === 'linux') offerPracticeModel(dataFolder)
const cloud = await startCloud({ port, dataFolder, modelFolder }).catch((error: Error) =>
  fail(`The cloud can't start: ${error.message}`),
)
claim.announce(cloud.url)
const controls = hasControls ? await startControls(cloud) : null
console.log(JSON.stringify({ url: cloud.url, ...(controls && { controlsUrl: controls.url }) }))

for (const signal of ['SIGINT', 'SIGTERM'] as const)
  process.once(signal, () => {
    void Promise.all([cloud.close(), controls?.close()]).then(() => process.exit(0))
  })
