import type { WebContents } from 'electron'
import type { PageTools } from '#shared/browser'
import { systemClock, wait, withTimeout } from '#shared/lib'

/** Any number but those of the page itself and of the framework. */
const OWN_WORLD = 1000
/** A page that is busy with itself for longer may be so for ever. */
const SCRIPT_LIMIT_MS = 10_000

/** Some pages go on and on. */
const MOST_READINGS = 4
const NEXT_PAGE_MS = 300

const NO_ANSWER = 'The page does not respond.'

/** Whether a page failed to do something since it is busy with itself. */
export const isLate = (error: unknown): boolean =>
  error instanceof Error && ['timeout', NO_ANSWER].includes(error.message)

/** What a page does, unless it takes too long. */
export const answered = <Value>(value: Promise<Value>): Promise<Value> =>
  withTimeout(value, SCRIPT_LIMIT_MS).catch((error: unknown) => {
    throw isLate(error) ? new Error(NO_ANSWER) : error
  })

type ToolArguments<Name extends keyof PageTools> = Parameters<PageTools[Name]>

/** Works inside web pages. None of them can hold anybody up for longer than a moment. */
export class PageScripts {
  readonly #readTools: () => string
  #tools: string | undefined

  /** Given where the text comes from that makes the tools in a page. */
  constructor(readTools: () => string) {
    this.#readTools = readTools
  }

  /** A page that goes on to another one in the middle is read anew; nothing is done twice in it. */
  async use<Name extends keyof PageTools>(
    contents: WebContents,
    name: Name,
    ...args: ToolArguments<Name>
  ): Promise<ReturnType<PageTools[Name]>> {
    this.#tools ??= this.#readTools()
    const values = args.map((value) => JSON.stringify(value)).join(', ')
    const script = `(() => { ${this.#tools}\nreturn webPage.pageTools.${name}(${values}) })()`
    const attempts = name === 'click' || name === 'type' ? 1 : MOST_READINGS
    for (let attempt = 1; ; attempt++) {
      try {
        return (await this.evaluate(contents, script)) as ReturnType<PageTools[Name]>
      } catch (error) {
        if (attempt === attempts || isLate(error) || contents.isDestroyed()) throw error
        await wait(systemClock, NEXT_PAGE_MS)
      }
    }
  }

  /** Gives the value of a script, which counts as done by the person. */
  async evaluate(contents: WebContents, code: string): Promise<unknown> {
    let leave = () => {}
    // The framework never answers for a page that has gone.
    const left = new Promise<never>((_, reject) => {
      leave = () => reject(new Error('The page has gone.'))
    })
    contents.once('did-navigate', leave)
    contents.once('destroyed', leave)
    try {
      // It would also hold a script back until everything has loaded, which some pages never have.
      const value = contents.isLoadingMainFrame()
        ? contents.mainFrame.executeJavaScript(code, true)
        : contents.executeJavaScriptInIsolatedWorld(OWN_WORLD, [{ code }], true)
      return await answered(Promise.race([value, left]))
    } finally {
      contents.off('did-navigate', leave)
      contents.off('destroyed', leave)
    }
  }
}
