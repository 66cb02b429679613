import type { WebContents } from 'electron'
import type { PageTools } from '#shared/browser'
import { systemClock, wait } from '#shared/lib'
import { evaluateIn, isLate } from '../pages/evaluate.ts'

/** Some pages go on and on. */
const MOST_READINGS = 4
const NEXT_PAGE_MS = 300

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
    const isDeed = name === 'click' || name === 'type'
    const attempts = isDeed ? 1 : MOST_READINGS
    for (let attempt = 1; ; attempt++) {
      try {
        return (await evaluateIn(contents, script, isDeed)) as ReturnType<PageTools[Name]>
      } catch (error) {
        if (attempt === attempts || isLate(error) || contents.isDestroyed()) throw error
        await wait(systemClock, NEXT_PAGE_MS)
      }
    }
  }
}
