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

type Name = (typeof valued)[keyof typeof valued]

export interface Options extends Partial<Record<Name, string>> {
  readonly switches: ReadonlySet<(typeof switches)[number]>
}

/** Fails with an option that the server doesn't know. */
export const readOptions = (args: readonly string[]): Options => {
  const options: Partial<Record<Name, string>> = {}
  const found = new Set<(typeof switches)[number]>()
  for (let index = 0; index < args.length; index++) {
    const argument = args[index] ?? ''
    const known = switches.find((name) => name === argument)
    if (known) found.add(known)
    else if (Object.hasOwn(valued, argument)) {
      const value = args[++index]
      if (value === undefined) throw new Error(`expected value for argument: ${argument}`)
      options[valued[argument as keyof typeof valued]] = value
    } else throw new Error(`invalid argument: ${argument}`)
  }
  return { ...options, switches: found }
}
