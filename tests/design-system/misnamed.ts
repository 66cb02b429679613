import type { Page } from 'playwright-core'

interface Control {
  /** Each text that stands on it or on its label; one of them is what people call it. */
  readonly readings: readonly string[]
  /** All that stands on it. */
  readonly texts: readonly string[]
}

/** Runs in the page: numbers the controls that can be seen in a part of it, and tells what people read there. */
const readControls = (part: string): Control[] => {
  const controls = 'a[href], button, input:not([type=hidden]), textarea, [role=menuitem], [role=option]'
  const isSeen = (element: Element) =>
    element.checkVisibility({ opacityProperty: true, visibilityProperty: true })
  const oneLine = (texts: readonly string[]) => texts.join('').replace(/\s+/g, ' ').trim()

  const textsIn = (element: Element): Text[] => {
    // What people wrote is no name.
    if (element instanceof HTMLTextAreaElement) return []
    const texts: Text[] = []
    const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT)
    while (walker.nextNode()) texts.push(walker.currentNode as Text)
    return texts.filter(({ parentElement }) => {
      if (!parentElement || !isSeen(parentElement)) return false
      // Texts for screen readers only
      for (
        let box: Element | null = parentElement;
        box && box !== element.parentElement;
        box = box.parentElement
      )
        if (getComputedStyle(box).clipPath !== 'none') return false
      return true
    })
  }
  /** The box whose lines the text stands in: nobody reads on from one box to the next in one go. */
  const boxOf = ({ parentElement }: Text) => {
    let box = parentElement
    while (box && getComputedStyle(box).display === 'inline') box = box.parentElement
    return box
  }
  const readingsOf = (element: Element): string[] =>
    [element, ...element.querySelectorAll('*')].flatMap((one) => {
      const texts = textsIn(one)
      const reading = oneLine(texts.map(({ data }) => data))
      return reading && new Set(texts.filter(({ data }) => data.trim()).map(boxOf)).size === 1
        ? [reading]
        : []
    })

  // Those of an earlier look
  for (const control of document.querySelectorAll('[data-number]')) control.removeAttribute('data-number')
  /** The title of a card names the only choice on it, too. */
  const titles = [...document.querySelectorAll(part)].flatMap((whole) =>
    textsIn(whole).map(({ data }) => oneLine([data])),
  )

  return [...document.querySelectorAll(`:is(${part}) :is(${controls})`)]
    .filter(isSeen)
    .map((control, number) => {
      control.setAttribute('data-number', `${number}`)
      const labelIds = control.getAttribute('aria-labelledby')?.split(' ') ?? []
      const labels = [
        ...((control as HTMLInputElement).labels ?? []),
        ...labelIds.map((id) => document.getElementById(id)).filter((label) => label !== null),
      ]
      // Nobody says "Mo" who reads it.
      const wholeWords = [...control.querySelectorAll('abbr')].map(({ title }) => title)
      const readings = [control, ...labels].flatMap(readingsOf).concat(wholeWords)
      if (control.matches('[aria-haspopup=listbox]')) readings.push(...titles)
      // Seen only as long as nothing is written.
      const placeholder = !(control as HTMLInputElement).value && control.getAttribute('placeholder')
      return {
        readings: readings.length === 0 && placeholder ? [placeholder] : readings,
        texts: textsIn(control)
          .map(({ data }) => oneLine([data]))
          .filter(Boolean),
      }
    })
}

interface TreeNode {
  readonly backendDOMNodeId?: number
  readonly ignored: boolean
  readonly name?: { readonly value?: string }
  readonly description?: { readonly value?: string }
}
interface PageNode {
  readonly backendNodeId: number
  readonly attributes?: readonly string[]
  readonly children?: readonly PageNode[]
}

/** The numbers that controls were given, by the browser's own numbers of their elements. */
const numbersIn = ({ backendNodeId, attributes = [], children = [] }: PageNode): [number, number][] => {
  const at = attributes.indexOf('data-number')
  const own: [number, number][] = at < 0 ? [] : [[backendNodeId, Number(attributes[at + 1])]]
  return [...own, ...children.flatMap(numbersIn)]
}

/** Nobody says the dots at its end. */
const spoken = (text = '') =>
  text
    .replace(/\s+/g, ' ')
    .replace(/[\s.…]+$/, '')
    .trim()

/**
 * Whoever works by voice says what they read. So the name of a control is a text that stands on it or on its
 * label, word for word, and the others describe it, or nobody would hear of them.
 */
export const findMisnamed = async (page: Page, part: string): Promise<string[]> => {
  const controls = await page.evaluate(readControls, part)
  const session = await page.context().newCDPSession(page)
  const [{ root }, { nodes }] = await Promise.all([
    session.send('DOM.getDocument', { depth: -1 }),
    session.send('Accessibility.getFullAXTree'),
  ])
  await session.detach()
  const numbers = new Map(numbersIn(root as PageNode))
  return (nodes as readonly TreeNode[]).flatMap(({ backendDOMNodeId = 0, ignored, name, description }) => {
    const control = controls[numbers.get(backendDOMNodeId) ?? -1]
    if (!control || ignored) return []
    const { readings, texts } = control
    const [called, described] = [spoken(name?.value), spoken(description?.value)]
    if (readings.length > 0 && !readings.map(spoken).includes(called))
      return [`“${called}” is the name of what reads “${readings.join('”, “')}”`]
    return texts
      .filter((text) => ![called, described].some((heard) => heard.includes(spoken(text))))
      .map((text) => `“${called}” doesn't tell of “${text}”`)
  })
}
