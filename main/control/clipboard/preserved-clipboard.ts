import { isDeepStrictEqual } from 'node:util'
import type { Clipboard, ClipboardItem } from 'electron'
import { createLogger, type ToolRunner } from '#main/node'
import { type Clock, initializeQueue, systemClock, wait } from '#shared/lib'
import type { CopiedText } from '#shared/outputs'
import { fileClipboard } from './file-clipboard.ts'
import { pathsOfList } from './file-paths.ts'
import { marksOf, withMarks } from './marks.ts'

/** A program may read the clipboard a little after it got the keys. */
const PASTE_TIME_MS = 300
/** How long a program gets to put on the clipboard what it was told to copy. */
const COPY_TIME_MS = 500
/** Other programs may look at the clipboard just when it is to be given back. */
const MOST_TRIES = 10
/** Whether a format is the browser's own, which it refuses to take back. */
const isPrivate = (type: string): boolean => type.startsWith('chromium/x-internal-')
const FILES = 'text/uri-list'
const logger = createLogger('[PastePreservingClipboard]:')

type Content = ConstructorParameters<typeof ClipboardItem>[0]

const bytesOf = (contents: readonly Content[]) =>
  Promise.all(
    contents
      .flatMap((content) => Object.entries(content))
      .map(async ([type, data]) => [type, data instanceof Blob ? await data.bytes() : data]),
  )

/** The clipboard's content, in all its formats. */
interface Copied {
  readonly contents: readonly Content[]
  readonly marks: readonly string[]
}

interface ClipboardServices {
  readonly clipboard: Pick<Clipboard, 'has' | 'read' | 'write' | 'readText' | 'writeText' | 'clear'>
  readonly ClipboardItem: typeof ClipboardItem
  readonly runTool: ToolRunner
  readonly process: Pick<NodeJS.Process, 'platform' | 'env'>
  readonly clock?: Clock
}

/** Pastes and copies through the clipboard, and leaves the person's own things on it. */
export class PreservedClipboard {
  readonly #services: ClipboardServices
  readonly #clock: Clock
  /** A paste that began during another would take its text for the person's. */
  readonly #pastes = initializeQueue()

  constructor(services: ClipboardServices) {
    this.#services = services
    this.#clock = services.clock ?? systemClock
  }

  /** Gives what the paste action gives. */
  pastePreservingClipboard<Result>(text: string, paste: () => Promise<Result>): Promise<Result> {
    const { clipboard, process } = this.#services
    // Some programs of Windows know no other end of a line.
    const written = process.platform === 'win32' ? text.replace(/\r\n?|\n/g, '\r\n') : text
    let isMarked = false
    // Whoever copies the same text from where it was pasted leaves no marks.
    const isOurs = async () =>
      (await clipboard.readText()) === written && (!isMarked || (await this.#readMarks()).length > 0)
    return this.#pasteWithClipboardRestore({
      write: async () => {
        await this.#write([{ 'text/plain': written }], marksOf(process.platform))
        if (!(await isOurs())) await clipboard.writeText(written)
        isMarked = (await this.#readMarks()).length > 0
      },
      isOurs,
      paste,
    })
  }

  /** @public Drafts of e-mails get their attachments this way. */
  pasteFilesPreservingClipboard<Result>(
    paths: readonly string[],
    paste: () => Promise<Result>,
  ): Promise<Result> {
    const { runTool, process } = this.#services
    const files = fileClipboard(runTool, process)
    return this.#pasteWithClipboardRestore({
      write: () => files.write(paths),
      isOurs: () => files.isOurs(),
      paste,
    })
  }

  /** Gives the text that the copy action brings. When it brings none, that is the one which the person had there. */
  copyPreservingClipboard(copy: () => Promise<unknown>): Promise<CopiedText> {
    const { clipboard } = this.#services
    return this.#pastes.run(async () => {
      const before = await this.#read()
      const former = await clipboard.readText()
      // Somebody may have copied just what is selected. Only an empty clipboard shows whether something is. Where no text was
      // copied any text tells it, and what lies there stays whole: files and pictures may hold more than can be given back.
      const isEmptied = former !== '' && !before.contents.some((content) => FILES in content)
      if (isEmptied) clipboard.clear()
      const untouched = isEmptied ? '' : former
      let text = untouched
      try {
        await copy()
        await wait(this.#clock, COPY_TIME_MS)
        text = await clipboard.readText()
      } finally {
        // Another file or picture may be selected, which brings no text.
        if (isEmptied || text !== untouched || !(await this.#holds(before)))
          await this.#giveBack(before, async () => (await clipboard.readText()) === text)
      }
      return { text: text || former, isSelected: text !== untouched }
    })
  }

  /** The files that were copied, and addresses among them. It never fails. */
  async readClipboardFilePaths(): Promise<string[]> {
    const { clipboard, process } = this.#services
    try {
      const item = (await clipboard.read()).find(({ types }) => types.includes(FILES))
      const content = await item?.getType(FILES)
      return content instanceof Blob ? pathsOfList(await content.text(), process.platform) : []
    } catch {
      return []
    }
  }

  #pasteWithClipboardRestore<Result>(steps: {
    write: () => Promise<void>
    isOurs: () => Promise<boolean>
    paste: () => Promise<Result>
  }): Promise<Result> {
    return this.#pastes.run(async () => {
      const before = await this.#read()
      try {
        await steps.write()
      } catch (error) {
        // It may have been emptied already.
        await this.#restore(before)
        throw error
      }
      try {
        const result = await steps.paste()
        await wait(this.#clock, PASTE_TIME_MS)
        return result
      } finally {
        await this.#giveBack(before, steps.isOurs)
      }
    })
  }

  /** Never fails: whoever heard of a failure would have the text pasted a second time. */
  async #giveBack(before: Copied, isOurs: () => Promise<boolean>): Promise<void> {
    for (let tries = 1; tries <= MOST_TRIES; tries++)
      try {
        if (await isOurs()) await this.#restore(before)
        else logger.info('clipboard changed meanwhile; not restoring it')
        return
      } catch (error) {
        logger.warn('The clipboard is busy, and keeps what was put there for now:', error)
        await wait(this.#clock, PASTE_TIME_MS)
      }
  }

  async #readMarks(): Promise<readonly string[]> {
    const { clipboard, process } = this.#services
    const marks = marksOf(process.platform)
    const isThere = await Promise.all(marks.map((mark) => clipboard.has(mark).catch(() => false)))
    return marks.filter((_mark, index) => isThere[index])
  }

  /** Read now: what an item holds is gone as soon as somebody writes. */
  async #read(): Promise<Copied> {
    const items = await this.#services.clipboard.read()
    const contents = await Promise.all(
      items.map(async (item) => {
        const types = item.types.filter((type) => !isPrivate(type))
        return Object.fromEntries(
          await Promise.all(types.map(async (type) => [type, await item.getType(type)] as const)),
        )
      }),
    )
    return {
      contents: contents.filter((content) => Object.keys(content).length > 0),
      marks: await this.#readMarks(),
    }
  }

  /** Whether everything is there as it was. */
  async #holds({ contents }: Copied): Promise<boolean> {
    const now = await this.#read().catch(() => null)
    return now === null || isDeepStrictEqual(await bytesOf(now.contents), await bytesOf(contents))
  }

  async #restore({ contents, marks }: Copied): Promise<void> {
    if (contents.length === 0) this.#services.clipboard.clear()
    else await this.#write(contents, marks)
  }

  /** What a system makes of marks is its own business: a text without them is better than none. */
  async #write(contents: readonly Content[], marks: readonly string[]): Promise<void> {
    const { clipboard, ClipboardItem: Item } = this.#services
    const write = (all: readonly Content[]) => clipboard.write(all.map((content) => new Item(content)))
    const [first = {}, ...others] = contents
    const isMarked =
      marks.length > 0 &&
      (await write([withMarks(first, marks), ...others]).then(
        () => true,
        () => false,
      ))
    if (!isMarked) await write(contents)
  }
}
