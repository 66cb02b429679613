import type { Fields } from '../chromium/connection.ts'
import type { Frames, WebFrameMain } from './frames.ts'
import type { PageLink } from './page-link.ts'

/** Runs scripts of the application in a page, and gives their values. */
export class PageScripts {
  readonly #link: PageLink
  readonly #frames: Frames

  constructor(link: PageLink, frames: Frames) {
    this.#link = link
    this.#frames = frames
  }

  /** Among the page's own scripts. */
  run(code: string, frame: WebFrameMain, userGesture = false): Promise<unknown> {
    const context = this.#frames.contextIn(frame, '')
    return this.#evaluate(code, { userGesture, ...(context && { contextId: context.id }) }, context?.session)
  }

  /** Out of reach of the page's own scripts, which share the document with it. */
  async runApart(worldId: number, codes: readonly string[], userGesture: boolean): Promise<unknown> {
    const { main } = this.#frames
    const worldName = `norvanta-world-${worldId}`
    const contextId =
      this.#frames.contextIn(main, worldName)?.id ??
      (await this.#link.command('Page.createIsolatedWorld', { frameId: main.frameToken, worldName }))
        .executionContextId
    let result: unknown
    for (const code of codes) result = await this.#evaluate(code, { contextId, userGesture })
    return result
  }

  async #evaluate(code: string, fields: Fields, session?: string): Promise<unknown> {
    const how = { expression: code, awaitPromise: true, returnByValue: true }
    const answer = await this.#link.command('Runtime.evaluate', { ...how, ...fields }, session)
    const thrown = answer.exceptionDetails as
      | { exception?: { description?: string; value?: unknown } }
      | undefined
    if (thrown)
      throw new Error(
        `${thrown.exception?.description ?? thrown.exception?.value ?? 'Script failed to execute'}`,
      )
    return (answer.result as { value?: unknown }).value
  }
}
