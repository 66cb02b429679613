import type { Page } from 'playwright-core'

/** Something to which the Tab key leads. */
export interface Stop {
  readonly name: string
  /** What looks the same does the same, with something else. */
  readonly look: string
  /** The how manieth of those that are alike in both. */
  readonly at: number
  /** Enter does something there. */
  readonly isButton: boolean
  /** The page of ours to which it leads, as far as it says so. */
  readonly path: string | null
  readonly isInMain: boolean
}

/** Runs in the page. */
const install = () => {
  const nameOf = (element: Element) => {
    const labels = (element.getAttribute('aria-labelledby') ?? '')
      .split(' ')
      .map((id) => document.getElementById(id)?.textContent)
    return (element.getAttribute('aria-label') ?? (labels.join(' ').trim() || element.textContent)).trim()
  }
  const lookOf = (element: Element) => element.className + element.querySelector('path')?.getAttribute('d')
  const alike = (look: string, name: string) =>
    [...document.querySelectorAll<HTMLElement>('button, a, [role=menuitem], [role=button]')].filter(
      (element) => element.checkVisibility() && lookOf(element) === look && nameOf(element) === name,
    )
  const isButton = (element: Element) =>
    element.matches('button, [role=button], [role=menuitem]:not(a)') && !element.matches('[role=switch]')
  const twoKeys = {
    /** Null on the page itself, and where this round has been. */
    stop(round: string): Stop | 'nowhere' | 'known' {
      const element = document.activeElement
      if (!element || element === document.body) return 'nowhere'
      if (element.getAttribute('data-round') === round) return 'known'
      element.setAttribute('data-round', round)
      const [name, look] = [nameOf(element), lookOf(element)]
      return {
        name,
        look,
        at: alike(look, name).indexOf(element as HTMLElement),
        isButton: isButton(element),
        path: element.getAttribute('href')?.match(/^#(.+)/)?.[1] ?? null,
        isInMain: element.closest('main, [role=dialog]') !== null,
      }
    },
    go({ name, look, at }: Stop): boolean {
      const found = alike(look, name)[at]
      found?.focus()
      return found !== undefined && found === document.activeElement
    },
    /** What has opened above the page, from the lowest. */
    open: () =>
      [...document.querySelectorAll('[role=dialog], [data-placement]:not([role=tooltip])')]
        .filter((element) => element.checkVisibility())
        .map((element) => nameOf(element).slice(0, 40))
        .join(' > '),
  }
  Object.assign(window, { twoKeys })
}

/** The names of what leads out of a dialog without doing anything. */
const wayOut = /^(?:Back|Cancel|Close|Done|Exit without saving|Not now|Skip Tour)$/

/** Somebody who has a switch for Tab and one for Enter, and nothing else. */
export class TwoKeys {
  readonly #page: Page
  #rounds = 0

  private constructor(page: Page) {
    this.#page = page
  }

  static async of(page: Page): Promise<TwoKeys> {
    await page.evaluate(install)
    return new TwoKeys(page)
  }

  /** Everything to which Tab leads, once round from here. */
  async goRound(isOver: () => Promise<boolean> = async () => false): Promise<readonly Stop[]> {
    const stops: Stop[] = []
    const round = `${++this.#rounds}`
    for (let outside = 0; outside < 3 && !(await isOver()); ) {
      await this.#page.keyboard.press('Tab')
      const stop = await this.#page.evaluate<Stop | string>(`twoKeys.stop('${round}')`)
      if (stop === 'known') break
      if (typeof stop === 'string') outside++
      else stops.push(stop)
    }
    return stops
  }

  /** What is there now: the page, and what has opened above it. */
  async place(): Promise<{ readonly path: string; readonly open: string }> {
    let before = ''
    for (;;) {
      const place = await this.#page.evaluate<[string, string]>('[location.hash.slice(1), twoKeys.open()]')
      if (`${place}` === before) return { path: place[0], open: place[1] }
      before = `${place}`
      await this.#page.waitForTimeout(40)
    }
  }

  /** False when it isn't there any more. */
  async press(stop: Stop): Promise<boolean> {
    if (!(await this.#page.evaluate<boolean>(`twoKeys.go(${JSON.stringify(stop)})`))) return false
    await this.#page.keyboard.press('Enter')
    // What opens for the first time is loaded then.
    await this.#page.waitForTimeout(100)
    return true
  }

  /** Comes back to where no more than this is open. Fails when neither Tab nor a button leads there. */
  async leave(open: string): Promise<void> {
    const tried: string[] = []
    // A way out may lead to the page at once.
    const isOut = async () => ['', open].includes(await this.#page.evaluate<string>('twoKeys.open()'))
    while (!['', open].includes((await this.place()).open)) {
      const stops = await this.goRound(isOut)
      if (await isOut()) return
      const out = stops.findLast(({ name }) => wayOut.test(name)) ?? stops[0]
      const held = (await this.place()).open
      if (!out || tried.length > 3)
        throw new Error(`“${held}” holds whoever has two keys: ${tried.join(', ')}`)
      tried.push(out.name)
      await this.press(out)
    }
  }
}
