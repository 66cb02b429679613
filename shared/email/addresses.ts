import { inOneLine } from '#shared/lib'

/** Several addresses in one text, parted by commas or semicolons. A line break in one would begin another header. */
export const splitEmailAddresses = (text: string): string[] =>
  text
    .split(/[,;]/)
    .map((address) => inOneLine(address))
    .filter((address) => address)

/** A text as it stands in a link. Half a character, as a cut leaves it, can't be encoded. */
export const encodeForMailto = (text: string): string =>
  encodeURIComponent(text.replace(/\p{Surrogate}/gu, '\uFFFD'))

export const mailtoEncodedLength = (text: string): number => encodeForMailto(text).length
