/** Longer texts, such as whole files, would keep the window busy for seconds. */
const LONGEST = 20_000
/** So many signs on one line are no writing of people, and can take minutes to be understood. */
const MOST_SIGNS = 400
const SIGNS = /[*_~[\]<>+()]/g

/** Whether a text is worth being read as Markdown. The others are shown as they are. */
export const isReadableMarkdown = (text: string): boolean => {
  if (text.length > LONGEST) return false
  let isCode = false
  return text.split('\n').every((line) => {
    if (/^\s*(?:```|~~~)/.test(line)) isCode = !isCode
    return isCode || (line.match(SIGNS)?.length ?? 0) <= MOST_SIGNS
  })
}
