/** Longer answers, such as whole files, would keep the window busy for seconds while they are written. */
const LONGEST = 20_000
/** So many signs on one line are no writing of people, and can take minutes to be understood. */
const MOST_SIGNS = 400
const SIGNS = /[*_~[\]<>+()]/g
/** Quotes and lists that begin on one line, each within the one before. They cost more the deeper they lie. */
const DEEPEST = 100
/** Lists that begin within others on the same line, in the whole text. */
const MOST_LISTS_WITHIN = 200
const beginnings = /^(?:[ \t]*(?:>|(?:[-+*]|\d{1,9}[.)])(?=[ \t])))+/

/** Whether a text is worth being read as Markdown. The others are shown as they are. */
export const isReadableMarkdown = (text: string, longest = LONGEST): boolean => {
  if (text.length > longest) return false
  let isCode = false
  let listsWithin = 0
  return text.split('\n').every((line) => {
    // What looks like code may be none, and then these count.
    const begun = beginnings.exec(line)?.[0].match(/>|[^ \t>]+/g) ?? []
    listsWithin += Math.max(0, begun.filter((sign) => sign !== '>').length - 1)
    if (begun.length > DEEPEST || listsWithin > MOST_LISTS_WITHIN) return false
    if (/^\s*(?:```|~~~)/.test(line)) isCode = !isCode
    return isCode || (line.match(SIGNS)?.length ?? 0) <= MOST_SIGNS
  })
}
