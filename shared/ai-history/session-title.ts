import { firstCharacters } from '#shared/lib'

const TITLE_LENGTH = 60

/** What lists call a session that begins with this text. */
export const sessionTitleOf = (text: string): string => {
  const title = firstCharacters(text, TITLE_LENGTH)
  return title.length < text.length ? `${title}…` : title
}
