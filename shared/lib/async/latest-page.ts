import { latestAnswer } from './latest-answer.ts'

interface Page<Item> {
  readonly items: readonly Item[]
  readonly total: number
  readonly offset: number
}

/**
 * Asks for pages of a list, and gives only the one that was asked for last. When the last entries of the last page are
 * gone, it is the page before that counts. A page that can't be had is empty.
 */
export const latestPage = <Question, Item>(
  ask: (offset: number, question: Question) => Promise<Page<Item>>,
  pageSize: number,
) => {
  const askForLatest = latestAnswer(async (offset: number, question: Question) => {
    const page = await ask(offset, question)
    if (page.items.length > 0 || page.total === 0 || offset === 0) return page
    const last = Math.floor((page.total - 1) / pageSize) * pageSize
    return last === offset ? page : ask(last, question)
  })
  return async (offset: number, question: Question): Promise<Page<Item> | undefined> => {
    const latest = await askForLatest(offset, question)
    if (!latest) return undefined
    const { items = [], total = 0, offset: shownOffset = offset } = latest.answer ?? {}
    return { items, total, offset: shownOffset }
  }
}
