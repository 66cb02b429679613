/** These letters sound alike, or are said at the same place of the mouth. */
const related = ['bpfvw', 'dt', 'ckgqx', 'cszjx', 'mn', 'lr']
const vowels = 'aeiouyw'

const isVowel = (letter: string): boolean => vowels.includes(letter)
/** What is easily missed, or heard where nothing was said. A silent "h" is there, too. */
const weightOf = (letter: string): number => (isVowel(letter) || letter === 'h' || letter === ' ' ? 0.5 : 1)

const difference = (one: string, other: string): number => {
  if (one === other) return 0
  if (isVowel(one) && isVowel(other)) return 0.3
  return related.some((letters) => letters.includes(one) && letters.includes(other)) ? 0.5 : 1
}

/** Letter by letter, nearly as it is said. Signs of other scripts stay as they are. */
const spelled = (text: string): string[] => [
  ...text
    .normalize('NFD')
    .replace(/[\u0300-\u036f'’]/g, '')
    .replaceAll('ph', 'f')
    .replaceAll('ck', 'k')
    .replaceAll('x', 'ks')
    .replace(/(\p{L})\1/gu, '$1'),
]

const sum = (letters: readonly string[]): number =>
  letters.reduce((total, letter) => total + weightOf(letter), 0)

/** Of what may be one phrase, misheard: "stop kicked haitian" for "stop dictation". */
const MOST_DISTANCE = 0.6

/** Whether a whole sentence may be the phrase. */
export const soundsLike = (phrase: string, text: string): boolean =>
  soundDistance(phrase, text) <= MOST_DISTANCE

/** How differently two texts sound: 0 is the same, 1 is all else. "Plus" is closer to "close" than "loss" is to "boss". */
export const soundDistance = (one: string, other: string): number => {
  const [first, second] = [spelled(one), spelled(other)]
  let row = [0]
  for (const letter of second) row.push((row.at(-1) ?? 0) + weightOf(letter))
  for (const letter of first) {
    const next = [(row[0] ?? 0) + weightOf(letter)]
    second.forEach((each, at) => {
      const [left, above, before] = [next[at] ?? 0, row[at + 1] ?? 0, row[at] ?? 0]
      next.push(Math.min(left + weightOf(each), above + weightOf(letter), before + difference(letter, each)))
    })
    row = next
  }
  const longest = Math.max(sum(first), sum(second))
  return longest === 0 ? 0 : (row.at(-1) ?? 0) / longest
}
