const macNames: Readonly<Record<string, string>> = {
  Cmd: 'Command',
  Ctrl: 'Control',
  Alt: 'Option',
}

/** An accelerator such as "Alt+X" as people of that system read it. */
export const getOSKeyNames = (
  accelerator: string | null | undefined,
  os: 'Windows' | 'MacOS' | 'generic',
): string | undefined =>
  accelerator
    ? accelerator
        .split('+')
        .map((part) => (os === 'MacOS' ? (macNames[part] ?? part) : part))
        .join(' + ')
    : undefined
