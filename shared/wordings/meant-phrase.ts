import { type Reading, readingsOf } from './ideas.ts'
import { type KnownPhrases, phraseFor } from './known-phrases.ts'
import { languageOf } from './languages.ts'
import { readSentence } from './read-sentence.ts'

/** How much else may be said with a command. */
type Room =
  /** Some strange words. */
  | 'some'
  /** No strange word: "stop listening to the radio" is said to people. */
  | 'none'
  /** Nothing before or after it either: "it’s cold, could you close the window". */
  | 'alone'

interface Rule {
  readonly command: string
  /** One idea of each group has to be there. */
  readonly needed: readonly (readonly string[])[]
  /** These may be there besides. */
  readonly allowed: readonly string[]
  readonly room: Room
}

/** They say little of the command: "take", "put it up a bit more". */
const always = 'again little choose put say up down'

const rule = (command: string, needed: string, allowed = '', room: Room = 'some'): Rule => {
  const groups = needed.split(' ').map((group) => group.split('|'))
  return { command, needed: groups, allowed: [...groups.flat(), ...`${allowed} ${always}`.split(' ')], room }
}

/** Which ideas make a command, in whatever order and with whichever words they are said. */
const rules: readonly Rule[] = [
  rule('openPanel', 'open|show|start|put panel', 'window page'),
  rule('closePanel', 'close|hide|small|stop panel', 'window page scroll'),
  rule('stopDictation', 'stop|close|not dictate', 'text'),
  rule('startDictation', 'dictate', 'start open text'),
  rule('pauseListening', 'ignore', '', 'none'),
  rule('pauseListening', 'stop|not|close listen', '', 'none'),
  rule('resumeListening', 'listen start|again', '', 'none'),
  rule('stopAll', 'stop|close all', 'not', 'alone'),
  rule('minimize', 'small|hide window', 'show'),
  rule('maximize', 'big window', 'open small show page'),
  rule('closeWindow', 'close window', 'not', 'alone'),
  rule('scrollDown', 'down scroll|page|show', 'start'),
  rule('scrollUp', 'up scroll|page|show', 'start'),
  rule('scrollDown', 'down little', '', 'none'),
  rule('scrollUp', 'up little', '', 'none'),
  rule('summarize', 'summarize text|show'),
  rule('translate', 'translate text|language'),
  rule('translate', 'text language'),
  rule('rewrite', 'rewrite text|style'),
  rule('rewrite', 'text say little'),
  rule('rewrite', 'style text|say|put', '', 'alone'),
]
const programRules: readonly Rule[] = [
  rule('openApp', 'open|start|show|put'),
  rule('closeApp', 'close|stop|hide'),
]
/** These are told what to do; the others are whole phrases. */
const takesWords: readonly string[] = ['summarize', 'translate', 'rewrite']
/** So many of the words may be strange. */
const MOST_STRANGE = 1 / 3

const commandIn = (
  { ideas, isWhole, length }: Reading,
  strange: number,
  among: readonly Rule[],
): string | undefined =>
  among.find(
    ({ needed, allowed, room }) =>
      strange <= (room === 'some' ? MOST_STRANGE * length : 0) &&
      (isWhole || room !== 'alone') &&
      needed.every((group) => group.some((idea) => ideas.has(idea))) &&
      [...ideas].every((idea) => allowed.includes(idea)),
  )?.command

interface MeaningOptions {
  readonly isProgram?: (name: string) => boolean
  /** Every word has to belong to the command: what else is said would be lost. */
  readonly isAlone?: boolean
}

/**
 * The known phrase for a sentence that people would say to each other: "put the assistant away, I have a visitor". It
 * goes by what the words stand for, and nearly all of them have to be known, but for the name of a program.
 */
export const meantPhrase = (
  text: string,
  known: KnownPhrases,
  locale: string | null | undefined,
  { isProgram = () => false, isAlone = false }: MeaningOptions = {},
): string | null => {
  const { ideas, commands } = languageOf(locale)
  const phraseOf = (command: string | undefined, told: string | null) => {
    const pattern = command && commands.get(command)
    return pattern ? phraseFor(pattern, told, known) : null
  }
  for (const reading of readingsOf(readSentence(text), ideas)) {
    const { names, about, strange, isWhole } = reading
    if (isAlone && (strange > 0 || !isWhole)) return null
    const command = commandIn(reading, strange, rules)
    // How a text is to sound may be said with any words.
    const told = command === 'rewrite' ? text : about
    const phrase = phraseOf(command, takesWords.includes(command ?? '') ? told : null)
    if (phrase !== null) return phrase
    const name = names.find(
      (each) => commandIn(reading, strange - each.length, programRules) && isProgram(each.text),
    )
    const programCommand = name && commandIn(reading, strange - name.length, programRules)
    const aboutProgram = name ? phraseOf(programCommand, name.text) : null
    if (aboutProgram !== null) return aboutProgram
  }
  return null
}
