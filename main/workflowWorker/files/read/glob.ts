/** Few patterns have more, and each further pair of braces doubles them. */
const MAX_ALTERNATIVES = 100

/** "*.{md,txt}" as "*.md" and "*.txt". */
const alternativesOf = (glob: string): string[] => {
  const [, before = '', choices, after = ''] = /^([^{]*)\{([^{}]*)\}(.*)$/s.exec(glob) ?? []
  if (choices === undefined) return [glob]
  return alternativesOf(after)
    .flatMap((rest) => choices.split(',').map((choice) => `${before}${choice}${rest}`))
    .slice(0, MAX_ALTERNATIVES)
}

/** Without a regular expression: one of many stars could take for ever. */
const fits = (name: string, glob: string): boolean => {
  let [at, sign] = [0, 0]
  let star = -1
  let starAt = 0
  while (at < name.length) {
    if (glob[sign] === '*') {
      star = sign++
      starAt = at
    } else if (glob[sign] === '?' || glob[sign] === name[at]) {
      at++
      sign++
    } else if (star >= 0) {
      sign = star + 1
      at = ++starAt
    } else return false
  }
  return /^\**$/.test(glob.slice(sign))
}

const MAX_GLOB_LENGTH = 300

/** Tells whether the name of a file fits a pattern such as "*.md"; folders in the pattern are left out. */
export const globMatcher = (glob: string): ((name: string) => boolean) => {
  const name = glob.slice(0, MAX_GLOB_LENGTH).toLowerCase().split('/').at(-1) ?? ''
  const patterns = alternativesOf(name)
  return (fileName) => patterns.some((pattern) => fits(fileName.toLowerCase(), pattern))
}
