/**
 * What the landing has to tell whoever stands there next: the last session or sign-in was refused, or
 * this computer could not be taken out of the account. It outlives the page in session storage, which the
 * window keeps while it loads again.
 */
export type LandingWord = 'refused' | 'device-kept'

const KEY = 'landingWord'
const words: readonly string[] = ['refused', 'device-kept'] satisfies LandingWord[]

const isWord = (text: string | null): text is LandingWord => text !== null && words.includes(text)

export const tellLanding = (word: LandingWord): void => sessionStorage.setItem(KEY, word)

/** It is told once. */
export const takeLandingWord = (): LandingWord | null => {
  const word = sessionStorage.getItem(KEY)
  sessionStorage.removeItem(KEY)
  return isWord(word) ? word : null
}
