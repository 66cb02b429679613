import { readFile, stat } from 'node:fs/promises'
import { dirname, extname } from 'node:path'
import { uniq } from 'es-toolkit'
import type { Project, ProjectContextFile } from '#shared/projects'

export const PROJECT_INLINE_FILE_MAX_CHARS = 6000
export const PROJECT_INLINE_TOTAL_MAX_CHARS = 12_000
/** What is left for files where the model holds little: the conversation needs the rest. */
const INLINE_TOTAL_IN_SMALL_WINDOW = 3000
/** Hundreds of names would leave no room for the conversation, wherever it takes place. */
const LONGEST_LIST = 3000
const MOST_FOLDERS = 5
/** In tokens. */
const SMALL_WINDOW = 22_000

const inlined = new Set(
  ['md', 'markdown', 'txt', 'json', 'yaml', 'yml', 'csv', 'tsv', 'xml', 'html', 'ini', 'toml'].map(
    (extension) => `.${extension}`,
  ),
)

export interface ProjectFileReader {
  /** The whole text; null when there is none, or a longer one. */
  readSmallTextFile(path: string, maxChars: number): Promise<string | null>
}

export const fsProjectFileReader: ProjectFileReader = {
  async readSmallTextFile(path, maxChars) {
    try {
      const entry = await stat(path)
      // A character takes at most four bytes.
      if (!entry.isFile() || entry.size > 4 * maxChars) return null
      const text = await readFile(path, 'utf8')
      return text.length <= maxChars ? text : null
    } catch {
      return null
    }
  },
}

interface PromptOptions {
  /** The run works in the project's folder. */
  readonly workspaceApplied: boolean
  /** How much the model can hold, in tokens. */
  readonly contextSize?: number | undefined
  readonly reader?: ProjectFileReader
}

interface SortedFiles {
  readonly loaded: readonly string[]
  readonly toRead: readonly string[]
  readonly folders: readonly string[]
}

const sortFiles = async (
  files: readonly ProjectContextFile[],
  room: number,
  reader: ProjectFileReader,
): Promise<SortedFiles> => {
  const loaded: string[] = []
  const toRead: string[] = []
  let budget = room
  for (const { path, name, kind } of files) {
    if (kind === 'folder') continue
    const isText = inlined.has(extname(path).toLowerCase())
    const text =
      isText && budget > 0
        ? await reader.readSmallTextFile(path, Math.min(PROJECT_INLINE_FILE_MAX_CHARS, budget))
        : null
    if (text?.trim()) {
      loaded.push(`--- ${name} (${path}) ---`, text.trim(), `--- end of ${name} ---`)
      budget -= text.length
    } else toRead.push(path)
  }
  const folders = files.filter(({ kind }) => kind === 'folder').map(({ path }) => path)
  return { loaded, toRead, folders }
}

/** The beginning of a long list, with where the rest of it is to be found. */
const shortened = (paths: readonly string[]): readonly string[] => {
  let length = 0
  const end = paths.findIndex((path) => {
    length += path.length
    return length > LONGEST_LIST
  })
  const shown = end < 0 ? paths : paths.slice(0, end)
  const others = paths.slice(shown.length)
  const folders = uniq(others.map((path) => dirname(path))).slice(0, MOST_FOLDERS)
  const rest = `- and ${others.length} more, which list_directory shows in ${folders.join(', ')}`
  return [...shown.map((path) => `- ${path}`), ...(others.length > 0 ? [rest] : [])]
}

const under = (title: string, lines: readonly string[]) => (lines.length > 0 ? [title, ...lines] : [])

/** What the assistant is told of the project in which somebody asks it for something. */
export const buildProjectPrompt = async (
  project: Project,
  { workspaceApplied, contextSize = SMALL_WINDOW, reader = fsProjectFileReader }: PromptOptions,
): Promise<string> => {
  const room = contextSize < SMALL_WINDOW ? INLINE_TOTAL_IN_SMALL_WINDOW : PROJECT_INLINE_TOTAL_MAX_CHARS
  const { loaded, toRead, folders } = await sortFiles(project.contextFiles, room, reader)
  const references = [
    ...under('Already loaded below — use them directly, do not read them again:', loaded),
    ...under('Read these with read_user_file when the task needs them:', shortened(toRead)),
    ...under(
      'Project folders — explore with list_directory or search_in_files when relevant:',
      shortened(folders),
    ),
  ]
  const description = project.description.trim()
  const instructions = project.instructions.trim()
  return [
    `You are working in the user's project "${project.name}". Every request in this conversation belongs to this project: follow its instructions and use its reference material.`,
    ...(description ? [`Purpose: ${description}`] : []),
    ...(workspaceApplied && project.workingDirectory
      ? [
          `Project folder: ${project.workingDirectory} — relative paths resolve here and new files are saved here unless the user names another location.`,
        ]
      : []),
    ...(instructions ? ['', '### Project instructions', instructions] : []),
    ...under('', references.length > 0 ? ['### Project reference files', ...references] : []),
  ].join('\n')
}
