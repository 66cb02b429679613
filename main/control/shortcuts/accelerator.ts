/** Keys that the framework knows by another name than our key table. */
const frameworkNames: Readonly<Record<string, string>> = {
  leftcmd: 'Super',
  rightcmd: 'Super',
  leftcontrol: 'Control',
  rightcontrol: 'Control',
  leftalt: 'Alt',
  rightalt: 'AltGr',
  leftshift: 'Shift',
  rightshift: 'Shift',
  numpad_add: 'numadd',
  numpad_subtract: 'numsub',
  numpad_multiply: 'nummult',
  numpad_divide: 'numdiv',
  numpad_decimal: 'numdec',
}

/** A chosen combination in the framework's words. "Cmd" is the key of the system, and not only on a Mac. */
export const frameworkAccelerator = (accelerator: string, platform: NodeJS.Platform): string =>
  accelerator
    .split('+')
    .map((key) => {
      const name = key.trim().toLowerCase()
      if (platform !== 'darwin' && ['cmd', 'command', 'windows'].includes(name)) return 'Super'
      return frameworkNames[name] ?? name.replace(/^numpad_(\d)$/, 'num$1')
    })
    .join('+')
