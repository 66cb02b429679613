import { loadModel } from './load-model.ts'
import { log } from './log.ts'
import { type Options, readOptions } from './options.ts'
import { serve } from './serve.ts'

/** Plays the model server with practice models: its options, its requests and its log. */

const optionsOf = (args: readonly string[]): Options => {
  try {
    return readOptions(args)
  } catch (error) {
    process.stderr.write(`error: ${(error as Error).message}\n`)
    process.exit(1)
  }
}

const options = optionsOf(process.argv.slice(2))
if (options.switches.has('--list-devices')) {
  process.stdout.write('Available devices:\n  (none)\n')
  process.exit(0)
}

for (const signal of ['SIGINT', 'SIGTERM'] as const)
  process.on(signal, () => {
    log('srv    operator(): operator(): cleaning up before exit...')
    process.exit(0)
  })

// Whoever started it may be killed; a server that nobody knows of would stay for ever.
const parent = process.ppid
setInterval(() => {
  if (process.ppid !== parent) process.exit(0)
}, 500)

serve(options, loadModel(options), process.env.LLAMA_API_KEY)
