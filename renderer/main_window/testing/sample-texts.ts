import { useTranslation } from 'react-i18next'

const english = {
  name: 'Open mail',
  action: 'Save changes',
  longAction: 'Add another voice command to these app controls',
  title: 'Your computer is ready to listen',
  sentence: 'Say what you want to do, and Norvanta types, clicks and opens it for you.',
  paragraph:
    'Everything you say stays on this computer. Norvanta listens only while the microphone is on, and you can pause it at any time by saying “stop listening”.',
}

/** German words are long: what holds them holds the other languages too. */
const german: typeof english = {
  name: 'E-Mail-Programm öffnen',
  action: 'Änderungen übernehmen',
  longAction: 'Einen weiteren Sprachbefehl zur Anwendungssteuerung hinzufügen',
  title: 'Ihre Spracherkennung ist betriebsbereit und hört Ihnen zu',
  sentence:
    'Sagen Sie einfach, was Sie erledigen möchten: Norvanta übernimmt das Schreiben, Klicken und Öffnen für Sie.',
  paragraph:
    'Alles, was Sie sagen, bleibt auf diesem Computer. Norvanta hört nur zu, solange das Mikrofon eingeschaltet ist, und die Spracherkennung lässt sich jederzeit mit „Zuhören beenden“ unterbrechen.',
}

/** Texts of the usual kinds and lengths, for showing components that get theirs from a screen. */
export const useSampleTexts = () => (useTranslation().i18n.language.startsWith('de') ? german : english)
