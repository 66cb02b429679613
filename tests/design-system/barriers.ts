import axe, { type AxeResults, type NodeResult } from 'axe-core'
import type { Page } from 'playwright-core'
import { fixedColors } from './fixed-colors.ts'

const isFixedColor = ({ any }: NodeResult) =>
  fixedColors.some(({ text, ground }) =>
    any.some(({ data }) => data?.fgColor === text && data?.bgColor === ground),
  )

/**
 * Whoever works by voice says what they read, such as the title of a card or the label of a field. The texts
 * beside it in the same button describe it. What is shown in short they say whole.
 */
const isNamedByShownText = ({ html }: NodeResult) => /aria-labelledby=|<abbr /.test(html)

/**
 * Letters are painted in their colour. The browser also tells a colour that fills them, which axe prefers, and
 * doesn't change that one when the system forces its own colours on the page.
 */
const readPaintedColor = `{
  const { getPropertyValue } = CSSStyleDeclaration.prototype
  CSSStyleDeclaration.prototype.getPropertyValue = function (name) {
    return getPropertyValue.call(this, name === '-webkit-text-fill-color' ? 'color' : name)
  }
}`

/** What keeps some people from using a part of the page: breaches of the WCAG's rules of levels A and AA. */
export const findBarriers = async (page: Page, within: string): Promise<string[]> => {
  if (await page.evaluate("typeof axe === 'undefined'")) {
    await page.evaluate(axe.source)
    await page.evaluate(readPaintedColor)
  }
  const { violations } = await page.evaluate<AxeResults>(`axe.run('${within}', {
    runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'],
    resultTypes: ['violations'],
    ancestry: true,
  })`)
  const nodes = violations
    .flatMap(({ id, nodes }) => nodes.map((node) => ({ id, node })))
    .filter(({ id, node }) => id !== 'color-contrast' || !isFixedColor(node))
    .filter(({ id, node }) => id !== 'label-content-name-mismatch' || !isNamedByShownText(node))
  return Promise.all(
    nodes.map(async ({ id, node: { ancestry, html, failureSummary } }) => {
      const example = await page.evaluate(
        (path) => document.querySelector(path)?.closest('[data-example]')?.getAttribute('data-example'),
        `${ancestry?.[0]}`,
      )
      return `${example ?? within}: ${id} in ${html}\n${failureSummary}`
    }),
  )
}
