import type { PageTools } from '#shared/browser'

const MOST_TEXT = 200_000
const MOST_MARKUP = 2_000_000
const DESCRIBED = 400

/** The browser's own page about a load that failed is no page that anybody wants to read. */
const isErrorPage = (): boolean => location.protocol === 'chrome-error:'

/** As a person sees it. */
export const visibleText = (element: Element | null | undefined): string =>
  // biome-ignore lint/performance/useDomNodeTextContent: pages hold much that nobody sees
  isErrorPage() ? '' : ((element as HTMLElement | null | undefined)?.innerText ?? '')

/** In one line. */
export const cleaned = (text: string): string => text.replace(/\s+/g, ' ').trim()

/** With its lines, but without the holes that a layout leaves. */
export const readableText = (element: Element | null): string =>
  visibleText(element)
    .replace(/[ \t]+(?=\n)/g, '')
    .replace(/\n{3,}/g, '\n\n')
    .trim()
    .slice(0, MOST_TEXT)

const page = () => ({ url: location.href, title: document.title })

export const readText: PageTools['readText'] = () => ({
  ...page(),
  text: readableText(document.querySelector('article') ?? document.querySelector('main') ?? document.body),
})

export const readSelection: PageTools['readSelection'] = () => {
  const { activeElement: field } = document
  if (
    field instanceof HTMLTextAreaElement ||
    (field instanceof HTMLInputElement && field.type !== 'password')
  )
    return field.value.slice(field.selectionStart ?? 0, field.selectionEnd ?? 0)
  return getSelection()?.toString() ?? ''
}

export const readMarkup: PageTools['readMarkup'] = () => ({
  ...page(),
  html: document.documentElement.outerHTML.slice(0, MOST_MARKUP),
})

export const describe: PageTools['describe'] = () => ({
  ...page(),
  text: cleaned(visibleText(document.body)).slice(0, DESCRIBED),
})
