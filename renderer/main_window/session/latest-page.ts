interface Page {
  readonly items: readonly unknown[]
  readonly total: number
}

/**
 * Asks for pages of a list, and gives only the one that was asked for last. When the last entries of the last page are
 * gone, it is the page before that counts. A page that can't be had is null.
 */
export const latestPage = <Question, Answer extends Page>(
  ask: (offset: number, question: Question) => Promise<Answer>,
  pageSize: number,
) => {
  let newest = 0
  const askWithin = async (offset: number, question: Question): Promise<Answer> => {
    const page = await ask(offset, question)
    if (page.items.length > 0 || page.total === 0 || offset === 0) return page
    const last = Math.floor((page.total - 1) / pageSize) * pageSize
    return last === offset ? page : ask(last, question)
  }
  return async (offset: number, question: Question): Promise<{ page: Answer | null } | undefined> => {
    const mine = ++newest
    const page = await askWithin(offset, question).catch((error: unknown) => {
      console.error('A list gave no page:', error)
      return null
    })
    return mine === newest ? { page } : undefined
  }
}
