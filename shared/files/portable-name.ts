/** Windows keeps these names to itself, whatever ending follows. */
const reserved = /^(?:con|prn|aux|nul|com\d|lpt\d)(?=\.|$)/i

/** The name itself, or one much like it that every system takes for a file or a folder. */
export const portableFileName = (name: string): string =>
  name
    // biome-ignore lint/suspicious/noControlCharactersInRegex: Windows refuses them, too
    .replace(/[<>:"|?*\\/\u0000-\u001f]/g, '_')
    .replace(/[. ]+$/, '_')
    .replace(reserved, '$&_')
