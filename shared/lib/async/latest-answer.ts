/**
 * Asks as often as it is called, and gives only the answer that no other has overtaken: an older one may be that of
 * the user before. A question that failed has the answer null.
 */
export const latestAnswer = <Question extends unknown[], Answer>(
  ask: (...question: Question) => Promise<Answer>,
): ((...question: Question) => Promise<{ answer: Answer | null } | undefined>) => {
  let newest = 0
  return async (...question) => {
    const mine = ++newest
    const answer = await ask(...question).catch((error: unknown) => {
      console.error('A list could not be had:', error)
      return null
    })
    return mine === newest ? { answer } : undefined
  }
}
