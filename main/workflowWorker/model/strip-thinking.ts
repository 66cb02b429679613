const openingTag = /<\s*think(?:ing)?\s*>/i
const closingTag = /<\s*\/\s*think(?:ing)?\s*>/i
const anyTag = /<\s*(?:\/\s*)?think(?:ing)?\s*>/gi

/** A model's text without what it thought, also when it has only begun to think. */
export const stripThinking = (text: string | null | undefined): string => {
  let rest = text ?? ''
  let spoken = ''
  for (let opening = openingTag.exec(rest); opening; opening = openingTag.exec(rest)) {
    spoken += rest.slice(0, opening.index)
    const thought = rest.slice(opening.index + opening[0].length)
    const closing = closingTag.exec(thought)
    rest = closing ? thought.slice(closing.index + closing[0].length) : ''
  }
  return (spoken + rest).replace(anyTag, '').trim()
}
