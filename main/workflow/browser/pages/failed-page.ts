import type { WebContents } from 'electron'
import { LOAD_ABORTED } from '#main/shell/page'
import { i18n } from '#shared/localization'

const text = (name: string): string => i18n.t(`common:workspace.browser.failedPage.${name}`)

const scriptFor = (reason: string): string => {
  const lines = { h1: text('title'), p: text('text'), small: reason }
  return `{
    const lines = Object.entries(${JSON.stringify(lines)})
    document.title = lines[0][1]
    document.documentElement.style.colorScheme = 'light dark'
    document.body.style.cssText = 'font: 1rem system-ui; max-width: 32rem; margin: 20vh auto; padding: 0 1rem'
    document.body.replaceChildren(
      ...lines.map(([tag, textContent]) => Object.assign(document.createElement(tag), { textContent })),
    )
  }`
}

/** Says in a page that can't be shown that this is so, and why; the framework leaves it empty. */
export const explainFailures = (contents: WebContents): void => {
  let failure: string | null = null
  contents.on('did-fail-load', (_event, code, reason, _url, isMainFrame) => {
    if (isMainFrame && code !== LOAD_ABORTED) failure = reason
  })
  contents.on('did-navigate', () => {
    failure = null
  })
  contents.on('did-stop-loading', () => {
    if (failure === null) return
    // The next page may be on its way already.
    contents.executeJavaScript(scriptFor(failure)).catch(() => undefined)
    failure = null
  })
}
