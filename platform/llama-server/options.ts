import { readOptions } from '../model-servers/index.ts'

/** Options with a value, and what they are called. */
const valued = {
  '-m': 'model',
  '--host': 'host',
  '--port': 'port',
  '-c': 'context',
  '-ngl': 'layers',
  '--parallel': 'slots',
  '--cache-ram': 'promptCache',
  '-lv': 'verbosity',
  '--slot-save-path': 'slotFolder',
  '-ctk': 'cacheTypeK',
  '-ctv': 'cacheTypeV',
  '--mmproj': 'projector',
  '--device': 'device',
  '-fit': 'fit',
  '-fitt': 'fitTarget',
  '-fitc': 'fitContext',
  '-b': 'batch',
  '-ub': 'microBatch',
  '--lazy-mode': 'lazy',
} as const

const switches = ['--jinja', '--swa-full', '--kv-unified', '--list-devices'] as const

export type Options = ReturnType<typeof optionsOf>

export const optionsOf = (args: readonly string[]) => readOptions(args, valued, switches)
