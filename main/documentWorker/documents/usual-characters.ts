/** Radicals and doubles of Chinese and Japanese characters, and letters that are drawn as one. */
const doubles = /[\u2e80-\u2fdf\uf900-\ufaff\ufb00-\ufb06]|\ud87e[\udc00-\ude1f]/g

/**
 * Documents hold some characters in forms that look the same, but that nobody types: a search for 日本 or "file"
 * would miss them. What means something else, such as ², stays.
 */
export const usualCharacters = (text: string): string =>
  text.replace(doubles, (character) => character.normalize('NFKC')).normalize('NFC')
