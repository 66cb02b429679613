import { mkdirSync, readFileSync } from 'node:fs'
import { copyFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { ZodType } from 'zod'
import { writeFileAtomic } from '#main/node'

interface Identified {
  readonly id: string
}

/** Everything the cloud remembers: one folder, one file for each kind of record. */
export class Store {
  readonly #folder: string
  readonly #collections: Collection<never>[] = []

  constructor(folder: string) {
    this.#folder = folder
    mkdirSync(folder, { recursive: true, mode: 0o700 })
  }

  /** Opens the records of one kind. Those that the schema doesn't know are set aside, the rest is used. */
  async collection<Item extends Identified>(name: string, schema: ZodType<Item>): Promise<Collection<Item>> {
    const file = join(this.#folder, `${name}.json`)
    const collection = new Collection(file, await readItems(file, schema))
    this.#collections.push(collection as unknown as Collection<never>)
    return collection
  }

  /** Resolves when every change so far is on disk or has failed. */
  async settled(): Promise<void> {
    await Promise.all(this.#collections.map((collection) => collection.settled()))
  }
}

export class Collection<Item extends Identified> {
  readonly #file: string
  #items: ReadonlyMap<string, Item>
  #lastChange: Promise<unknown> = Promise.resolve()

  constructor(file: string, items: ReadonlyMap<string, Item>) {
    this.#file = file
    this.#items = items
  }

  get(id: string): Item | undefined {
    return this.#items.get(id)
  }

  find(test: (item: Item) => boolean): Item | undefined {
    return [...this.#items.values()].find(test)
  }

  filter(test: (item: Item) => boolean): Item[] {
    return [...this.#items.values()].filter(test)
  }

  /**
   * Edits a copy of the records. Changes run one after another, and one counts only once it is on disk,
   * so nobody is ever told of something that a crash could take back.
   */
  change<Result>(edit: (items: Map<string, Item>) => Result): Promise<Result> {
    const change = this.#lastChange.then(async () => {
      const items = new Map(this.#items)
      const result = edit(items)
      await writeFileAtomic(this.#file, JSON.stringify([...items.values()]))
      this.#items = items
      return result
    })
    this.#lastChange = change.catch(() => undefined)
    return change
  }

  async settled(): Promise<void> {
    await this.#lastChange
  }
}

const readItems = async <Item extends Identified>(
  file: string,
  schema: ZodType<Item>,
): Promise<Map<string, Item>> => {
  const items = new Map<string, Item>()
  const text = readText(file)
  if (text === null) return items
  const rows = parseList(text)
  for (const row of rows ?? []) {
    const { data } = schema.safeParse(row)
    if (data) items.set(data.id, data)
  }
  if (rows?.length !== items.size) {
    const copy = `${file}.damaged-${Date.now()}`
    await copyFile(file, copy)
    console.error(`Part of ${file} can't be read. What it held is kept in ${copy}.`)
  }
  return items
}

const readText = (file: string): string | null => {
  try {
    return readFileSync(file, 'utf8')
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return null
    throw error
  }
}

const parseList = (text: string): unknown[] | null => {
  try {
    const value: unknown = JSON.parse(text)
    return Array.isArray(value) ? value : null
  } catch {
    return null
  }
}
