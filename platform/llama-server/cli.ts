import { endWithOwner } from '../model-servers/index.ts'
import { loadModel } from './load-model.ts'
import { log } from './log.ts'
import { optionsOf } from './options.ts'
import { serve } from './serve.ts'

/** Plays the model server with practice models: its options, its requests and its log. */

const options = optionsOf(process.argv.slice(2))
if (options.switches.has('--list-devices')) {
  process.stdout.write('Available devices:\n  (none)\n')
  process.exit(0)
}

endWithOwner(() => log('srv    operator(): operator(): cleaning up before exit...'))
serve(options, loadModel(options), process.env.LLAMA_API_KEY)
