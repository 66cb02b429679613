import { useTranslation } from 'react-i18next'
import type { IconName } from '#shared/theme'

interface Topic {
  icon: IconName
  title: string
  text: string
}

interface SampleTexts {
  name: string
  action: string
  longAction: string
  title: string
  sentence: string
  paragraph: string
  status: string
  /** Enough of one kind for a list or a grid. */
  topics: readonly [Topic, Topic, Topic, Topic, Topic, Topic]
}

const english: SampleTexts = {
  name: 'Open mail',
  action: 'Save changes',
  longAction: 'Add another voice command to these app controls',
  title: 'Your computer is ready to listen',
  sentence: 'Say what you want to do, and Norvanta types, clicks and opens it for you.',
  paragraph:
    'Everything you say stays on this computer. Norvanta listens only while the microphone is on, and you can pause it at any time by saying “stop listening”.',
  status: 'Connected',
  topics: [
    { icon: 'dictationOn', title: 'Dictate', text: 'Speak, and the words appear where you are writing.' },
    {
      icon: 'cursorClick',
      title: 'Click by name',
      text: 'Say what stands on a button, and it is pressed.',
    },
    { icon: 'headMovement', title: 'Point', text: 'Turn your head, and the pointer follows it.' },
    { icon: 'automation', title: 'Sort new pictures', text: 'Each goes into the folder of its month.' },
    { icon: 'keyboard', title: 'Hold a key', text: 'Shift stays down for as long as you need it.' },
    { icon: 'calendar', title: 'Plan the week', text: 'Appointments are entered while you speak of them.' },
  ],
}

/** German words are long: what holds them holds the other languages too. */
const german: SampleTexts = {
  name: 'E-Mail-Programm öffnen',
  action: 'Änderungen übernehmen',
  longAction: 'Einen weiteren Sprachbefehl zur Anwendungssteuerung hinzufügen',
  title: 'Ihre Spracherkennung ist betriebsbereit und hört Ihnen zu',
  sentence:
    'Sagen Sie einfach, was Sie erledigen möchten: Norvanta übernimmt das Schreiben, Klicken und Öffnen für Sie.',
  paragraph:
    'Alles, was Sie sagen, bleibt auf diesem Computer. Norvanta hört nur zu, solange das Mikrofon eingeschaltet ist, und die Spracherkennung lässt sich jederzeit mit „Zuhören beenden“ unterbrechen.',
  status: 'Verbindung hergestellt',
  topics: [
    {
      icon: 'dictationOn',
      title: 'Geschäftsbriefe diktieren',
      text: 'Sprechen Sie, und die Wörter erscheinen dort, wo Sie gerade schreiben.',
    },
    {
      icon: 'cursorClick',
      title: 'Schaltflächen beim Namen nennen',
      text: 'Sagen Sie, was auf einer Schaltfläche steht, und sie wird gedrückt.',
    },
    {
      icon: 'headMovement',
      title: 'Mauszeiger mit dem Kopf steuern',
      text: 'Drehen Sie den Kopf, und der Mauszeiger folgt Ihrer Bewegung.',
    },
    {
      icon: 'automation',
      title: 'Urlaubsbilder sortieren',
      text: 'Jedes Bild kommt in den Ordner des Monats, in dem es aufgenommen wurde.',
    },
    {
      icon: 'keyboard',
      title: 'Umschalttaste gedrückt halten',
      text: 'Die Taste bleibt unten, solange Sie sie brauchen.',
    },
    {
      icon: 'calendar',
      title: 'Wochenplanung besprechen',
      text: 'Ihre Termine werden eingetragen, während Sie darüber sprechen.',
    },
  ],
}

/** Texts of the usual kinds and lengths, for showing components that get theirs from a screen. */
export const useSampleTexts = () => (useTranslation().i18n.language.startsWith('de') ? german : english)
