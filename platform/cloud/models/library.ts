import { createHash } from 'node:crypto'
import { readdir, stat } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import { describeModel, type ModelFacts } from './describe.ts'
import { readModelHead } from './gguf-head.ts'

export interface LibraryFile {
  /** Names the file in addresses; nobody learns where it lies. */
  readonly id: string
  readonly path: string
}

export interface LibraryModel extends LibraryFile {
  readonly facts: ModelFacts
  readonly projector: LibraryFile | null
}

const isModelFile = (name: string) => /\.gguf$/i.test(name) && !/-\d{5}-of-\d{5}\.gguf$/i.test(name)
/** What lets a model see pictures lies beside it, in a file of its own. */
const isProjector = ({ path }: LibraryFile) => /^mmproj[-_.]/i.test(basename(path))

/** The language models in some folders. Putting a file there offers it, also deeper inside. */
export class ModelLibrary {
  readonly #folders: readonly string[]
  /** Heads are long, and files hardly ever change. */
  readonly #facts = new Map<string, Promise<ModelFacts | null>>()

  constructor(folders: readonly string[]) {
    this.#folders = folders
  }

  async find(id: string): Promise<LibraryFile | null> {
    return (await this.#files()).find((file) => file.id === id) ?? null
  }

  async models(): Promise<LibraryModel[]> {
    const files = await this.#files()
    const models: LibraryModel[] = []
    // One after another, as a head takes much memory while it is read.
    for (const file of files) {
      const facts = isProjector(file) ? null : await this.#factsOf(file)
      if (!facts) continue
      const beside = files.filter(({ path }) => dirname(path) === dirname(file.path))
      // With several models in a folder nobody can tell whose eyes it is.
      const projector = beside.length === 2 ? beside.find(isProjector) : undefined
      models.push({ ...file, facts, projector: projector ?? null })
    }
    return models
  }

  async #files(): Promise<LibraryFile[]> {
    const found = await Promise.all(
      this.#folders.map(async (folder) => {
        const names = await readdir(folder, { recursive: true }).catch(() => [])
        return names.filter(isModelFile).map((name) => join(folder, name))
      }),
    )
    return found
      .flat()
      .sort()
      .map((path) => ({ id: createHash('sha256').update(path).digest('hex').slice(0, 16), path }))
  }

  async #factsOf({ path }: LibraryFile): Promise<ModelFacts | null> {
    const { size, mtimeMs } = await stat(path)
    const key = `${path} ${size} ${mtimeMs}`
    const facts =
      this.#facts.get(key) ??
      readModelHead(path).then(
        (head) => head && describeModel(head, size),
        () => null,
      )
    this.#facts.set(key, facts)
    return facts
  }
}
