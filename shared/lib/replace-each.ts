/** Puts another text in the place of all of these. The longest go first, since a short one may stand in them. */
export const replaceEach = (text: string, parts: Iterable<string>, instead: string): string =>
  [...parts]
    .filter(Boolean)
    .sort((one, other) => other.length - one.length)
    .reduce((left, part) => left.replaceAll(part, instead), text)
