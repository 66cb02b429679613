/** Where the bracket that opens here is closed. */
const endOf = (way: string, start: number): number => {
  let depth = 0
  for (let at = start; at < way.length; at++) {
    if ('[('.includes(way.charAt(at))) depth++
    if ('])'.includes(way.charAt(at)) && --depth === 0) return at
  }
  return way.length
}

const choicesIn = (inner: string): string[] => {
  const choices = ['']
  for (let at = 0; at < inner.length; at++) {
    const sign = inner.charAt(at)
    const end = '[('.includes(sign) ? endOf(inner, at) : at
    if (sign === '|') choices.push('')
    else choices.push(choices.pop() + inner.slice(at, end + 1))
    at = end
  }
  return choices
}

/** Every text that a way of saying something stands for, without parts in it. */
export const spellOut = (way: string): string[] => {
  const start = way.search(/[[(]/)
  if (start < 0) return [way]
  const end = endOf(way, start)
  const choices = choicesIn(way.slice(start + 1, end)).flatMap(spellOut)
  if (way.charAt(start) === '[') choices.push('')
  const rests = spellOut(way.slice(end + 1))
  return choices.flatMap((choice) => rests.map((rest) => way.slice(0, start) + choice + rest))
}
