import { spokenLocale } from '#renderer/session'

/** Speaks a text in the voice language of the user, where the page has a voice at all. */
export const readAloud = (text: string): void => {
  if (!('speechSynthesis' in window)) return
  const utterance = new SpeechSynthesisUtterance(text)
  const locale = spokenLocale()
  // Voices are named by their region, not by their script.
  utterance.lang = locale === 'zh-hans' ? 'zh-CN' : locale
  window.speechSynthesis.speak(utterance)
}
