import { existsSync } from 'node:fs'
import { readdir, readFile } from 'node:fs/promises'
import { delimiter, isAbsolute, join } from 'node:path'

export interface InstalledProgram {
  readonly name: string
  /** What this system calls the program: the name of its entry in the menu. */
  readonly path: string
}

interface Entry {
  readonly id: string
  readonly values: ReadonlyMap<string, string>
}

const dataFolders = (env: NodeJS.ProcessEnv): readonly string[] => [
  env.XDG_DATA_HOME || join(env.HOME ?? '/', '.local/share'),
  ...(env.XDG_DATA_DIRS || '/usr/local/share:/usr/share').split(delimiter),
]

/** The main section of a file of "key=value" lines; translated values are left out. */
export const readEntry = (text: string): ReadonlyMap<string, string> => {
  const values = new Map<string, string>()
  let isMain = false
  for (const line of text.split('\n')) {
    if (line.startsWith('[')) isMain = line.trim() === '[Desktop Entry]'
    const at = line.indexOf('=')
    if (isMain && at > 0) values.set(line.slice(0, at).trim(), line.slice(at + 1).trim())
  }
  return values
}

const isThere = (program: string | undefined, env: NodeJS.ProcessEnv): boolean =>
  !program ||
  (isAbsolute(program)
    ? existsSync(program)
    : (env.PATH ?? '').split(delimiter).some((folder) => existsSync(join(folder, program))))

/** An entry of the person's own comes before the system's of the same name. */
const readEntries = async (env: NodeJS.ProcessEnv): Promise<readonly Entry[]> => {
  const entries = new Map<string, Entry>()
  for (const folder of dataFolders(env).map((data) => join(data, 'applications'))) {
    const files = (await readdir(folder).catch(() => [])).filter((file) => file.endsWith('.desktop'))
    for (const id of files)
      if (!entries.has(id)) {
        const text = await readFile(join(folder, id), 'utf8').catch(() => '')
        entries.set(id, { id, values: readEntry(text) })
      }
  }
  return [...entries.values()]
}

export const installedPrograms = async (env: NodeJS.ProcessEnv): Promise<readonly InstalledProgram[]> =>
  (await readEntries(env)).flatMap(({ id, values }) => {
    const isHidden = [values.get('NoDisplay'), values.get('Hidden')].includes('true')
    const name = values.get('Name')
    const isProgram = values.get('Type') === 'Application' && !isHidden && isThere(values.get('TryExec'), env)
    return name && isProgram ? [{ name, path: id }] : []
  })

/** The program that opens addresses of the protocol: the person's choice, else the first that can. */
export const defaultProgram = async (protocol: string, env: NodeJS.ProcessEnv): Promise<string | null> => {
  const chosen = [env.XDG_CONFIG_HOME || join(env.HOME ?? '/', '.config'), '/etc/xdg']
  const lists = [
    ...chosen.map((folder) => join(folder, 'mimeapps.list')),
    ...dataFolders(env).flatMap((folder) =>
      ['mimeapps.list', 'mimeinfo.cache'].map((file) => join(folder, 'applications', file)),
    ),
  ]
  const entries = await readEntries(env)
  const kind = `x-scheme-handler/${protocol}=`
  for (const list of lists) {
    const lines = (await readFile(list, 'utf8').catch(() => '')).split('\n')
    const ids =
      lines
        .find((line) => line.startsWith(kind))
        ?.slice(kind.length)
        .split(';') ?? []
    const name = entries.find(({ id }) => ids.includes(id))?.values.get('Name')
    if (name) return name
  }
  return null
}

/** A command line in pieces: blanks part them, except in quotes, and files that could follow are left out. */
const readCommand = (line: string): readonly string[] =>
  [...line.matchAll(/"((?:\\.|[^"\\])*)"|(\S+)/g)]
    .map(([, quoted, plain]) => quoted?.replace(/\\(.)/g, '$1') ?? plain ?? '')
    .filter((piece) => !/^%[a-z]$/i.test(piece))
    .map((piece) => piece.replaceAll('%%', '%'))

/** With which the program of this menu entry is started. */
export const commandOfProgram = async (
  path: string,
  env: NodeJS.ProcessEnv,
): Promise<readonly string[] | null> => {
  const line = (await readEntries(env)).find(({ id }) => id === path)?.values.get('Exec')
  return line ? readCommand(line) : null
}
