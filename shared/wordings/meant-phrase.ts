import { type Reading, readingsOf, tellsOfSurroundings } from './ideas.ts'
import { type KnownPhrases, phraseFor } from './known-phrases.ts'
import { languageOf } from './languages.ts'
import { readSentence } from './read-sentence.ts'

/** How much else may be said with a command. */
type Room =
  /** Some strange words. */
  | 'some'
  /** No strange word: "stop listening to the radio" is said to people. */
  | 'none'
  /** Nothing before it either, but a remark after it: "close this window, I have read it". */
  | 'first'
  /** Nothing before or after it: "it’s late, could you close the window". */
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
const always = 'again little choose put say up down this please a may'

type IdeasOfRule = readonly [needed: string, allowed?: string, room?: Room]

/** No two commands share a rule. In "close|kill window" one of the first two is enough. */
const byCommand = (rulesOf: Readonly<Record<string, readonly IdeasOfRule[]>>): readonly Rule[] =>
  Object.entries(rulesOf).flatMap(([command, ofCommand]) =>
    ofCommand.map(([needed, allowed = '', room = 'some']) => {
      const groups = needed.split(' ').map((group) => group.split('|'))
      const others = `${allowed} ${always}`.split(' ')
      return { command, needed: groups, allowed: [...groups.flat(), ...others], room }
    }),
  )

/** Which ideas make a command, in whatever order and with whichever words they are said. */
const clearRules = byCommand({
  closePanel: [
    ['need panel not'],
    ['close|kill|hide|small|minimize|stop|done|way panel', 'window page scroll go not need show'],
  ],
  openPanel: [['open|show|start|put|need|where|see|come|please panel', 'window page go not']],
  startDictation: [
    ['write speech', 'start text dictate open need all go', 'none'],
    ['speech text', 'start dictate need all', 'none'],
    ['dictate', 'start open text need write speech go'],
  ],
  stopDictation: [['stop|close|kill|not|done|end dictate', 'text write need all']],
  pauseListening: [
    ['ignore', 'speech listen stop not need', 'none'],
    ['stop|not|close listen', 'speech need', 'none'],
  ],
  resumeListening: [['listen start|again|may', 'speech need go wake done come', 'none']],
  stopAll: [
    ['stop|close|kill all', 'not urgent write', 'alone'],
    ['urgent', 'stop all done', 'alone'],
  ],
  closeWindow: [
    ['done window', 'close not need stop', 'alone'],
    ['not need window', '', 'alone'],
    ['close window done', 'not need hide stop all', 'first'],
    ['hide window done', 'close not need stop all', 'first'],
    ['close|kill window', 'not hide go', 'alone'],
    ['close this window', 'not hide need', 'first'],
    ['close this', 'done not need hide', 'alone'],
  ],
  maximize: [
    ['big|full window', 'where open small show page need not see go'],
    ['full', 'big open show page need small not see go window', 'none'],
    ['big this', 'small not see need', 'alone'],
  ],
  minimize: [
    ['small|hide|minimize|way window', 'where show go scroll need not end'],
    ['minimize', '', 'alone'],
    ['window down|end', 'go scroll', 'none'],
    ['minimize this|put|small|down|hide', 'go page', 'none'],
    ['this hide down', '', 'none'],
  ],
  translate: [
    ['translate text|language|this', 'write content need not show open go rewrite inWords'],
    ['text language', 'inWords rewrite write content need show'],
    ['inWords language', 'text content show need', 'none'],
    ['language rewrite', 'write need show', 'none'],
    ['language this|say|put|write|need|go', 'show open content', 'none'],
  ],
  summarize: [
    ['summarize text|show|this|content', 'long small need gist not see inWords'],
    ['summarize|gist', 'long small need content text show write not see inWords', 'none'],
    ['gist text|content|this|inWords', 'long small need show not see'],
    ['content|inWords text', 'show', 'none'],
    ['content|inWords long', 'show', 'none'],
  ],
  rewrite: [
    ['rewrite text|style', 'write need harsh content'],
    ['better text|sound|rewrite|write', 'style harsh need', 'none'],
    ['text say little', 'write need harsh'],
    ['sound little|style', 'text write need harsh rewrite content'],
    ['style text|say|content|put|write|harsh|need|choose', 'rewrite small', 'none'],
    ['style this', 'rewrite harsh need small content', 'alone'],
  ],
  scrollDown: [
    ['down scroll|page', 'start show see not end need go text content'],
    ['down end', 'page go', 'none'],
    ['not see end|down', 'page', 'none'],
    ['end page', 'not see need show where', 'none'],
  ],
  scrollUp: [
    ['top show|again|go|scroll|need|missed', 'page see', 'none'],
    ['missed scroll|go', '', 'none'],
    ['top page', 'not see need show where go', 'none'],
    ['up scroll|page', 'start show see not end need go text content'],
  ],
  undo: [['undo', 'text page all content', 'alone']],
  redo: [['redo', 'text page all content', 'alone']],
  copy: [['copy', 'text page all content', 'alone']],
  paste: [['paste', 'text page all content', 'alone']],
  refresh: [['refresh', 'text page all content', 'alone']],
})
/** The first rule that fits counts, so what tells less comes last: "a bit more" names no direction, but "up a bit more" does. */
const rules = [
  ...clearRules,
  ...byCommand({
    scrollDown: [
      ['down|end show|little|again|start|content|go|please|need', 'see scroll page text not missed', 'none'],
    ],
    scrollUp: [
      ['up show|little|again|start|content|go|please|need|missed|scroll', 'see page text not', 'none'],
    ],
  }),
  ...byCommand({ scrollDown: [['scroll little|again', 'start page go', 'none']] }),
]
/** Only these count while somebody dictates or Norvanta rests. Less has to be said for them. */
const restingRules = byCommand({
  stopDictation: [['stop|not|done write', 'need speech dictate all', 'alone']],
  resumeListening: [['listen|wake', 'start need speech go done come', 'alone']],
})
const programRules = byCommand({
  closeApp: [
    ['need not', '', 'none'],
    ['done', 'close stop hide not need', 'none'],
    ['close|kill|stop|hide', 'done not need go'],
  ],
  openApp: [
    ['open|start|show|put', 'need go see'],
    ['need|please|go|see', 'show', 'none'],
  ],
})
/** These are told what to do; the others are whole phrases. */
const takesWords: readonly string[] = ['summarize', 'translate', 'rewrite']
/** Work may be lost with them, and a film may be heard: they take no strange word, and nothing that may be a story. */
const closing: readonly string[] = ['closeApp', 'closeWindow']
/** So many of the words may be strange. */
const MOST_STRANGE = 1 / 3

const commandIn = (
  { ideas, isFirst, isLast, length, mayBeStory }: Reading,
  strange: number,
  among: readonly Rule[],
): string | undefined =>
  among.find(
    ({ command, needed, allowed, room }) =>
      (!closing.includes(command) || (strange === 0 && !mayBeStory)) &&
      strange <= (room === 'some' ? MOST_STRANGE * length : 0) &&
      (isFirst || (room !== 'first' && room !== 'alone')) &&
      (isLast || room !== 'alone') &&
      needed.every((group) => group.some((idea) => ideas.has(idea))) &&
      [...ideas].every((idea) => allowed.includes(idea)),
  )?.command

/** Whether people speak about the place where they are: "close the fridge". */
export const isAboutSurroundings = (text: string, locale: string): boolean =>
  tellsOfSurroundings(readSentence(text), languageOf(locale).ideas)

interface MeaningOptions {
  readonly isProgram?: (name: string) => boolean
  /** Names of the programs. */
  readonly programs?: readonly string[]
  /** Every word has to belong to the command: what else is said would be lost. */
  readonly isAlone?: boolean
  /** Somebody dictates, or Norvanta rests. */
  readonly isResting?: boolean
}

/** Stands for the name of a program, as no language has such a word. */
const SOME_PROGRAM = 'qxq'

/**
 * Without blanks, a part of a name may be taken for a word of its own: 微信 ends with "letter". Then the sentence is read
 * with another word for the name.
 */
const meantProgram = (
  text: string,
  known: KnownPhrases,
  locale: string,
  programs: readonly string[],
): string | null => {
  if (languageOf(locale).ideas.hasSpaces) return null
  const startOf = (program: string) => text.toLowerCase().indexOf(program.toLowerCase())
  const name = programs.find((program) => startOf(program) >= 0)
  if (!name) return null
  const start = startOf(name)
  const renamed = text.slice(0, start) + SOME_PROGRAM + text.slice(start + name.length)
  const phrase = meantPhrase(renamed, known, locale, { isProgram: (each) => each === SOME_PROGRAM })
  return phrase?.endsWith(SOME_PROGRAM) ? phrase.replace(SOME_PROGRAM, name) : null
}

/**
 * The known phrase for a sentence that people would say to each other: "put the assistant away, I have a visitor". It
 * goes by what the words stand for, and nearly all of them have to be known, but for the name of a program.
 */
export const meantPhrase = (
  text: string,
  known: KnownPhrases,
  locale: string,
  { isProgram = () => false, programs = [], isAlone = false, isResting = false }: MeaningOptions = {},
): string | null => {
  const { ideas, commands } = languageOf(locale)
  const phraseOf = (command: string | undefined, told: string | null) => {
    const pattern = command && commands.get(command)
    return pattern ? phraseFor(pattern, told, known) : null
  }
  const aboutProgram = meantProgram(text, known, locale, programs)
  if (aboutProgram !== null) return aboutProgram
  const sentence = readSentence(text)
  if (tellsOfSurroundings(sentence, ideas)) return null
  for (const reading of readingsOf(sentence, ideas)) {
    const { names, about, strange, isFirst, isLast } = reading
    if (isAlone && (strange > 0 || !isFirst || !isLast)) return null
    if (isResting && reading.mayBeStory) return null
    const command = commandIn(reading, strange, isResting ? [...restingRules, ...rules] : rules)
    // How a text is to sound may be said with any words.
    const told = command === 'rewrite' ? text : about || text
    const phrase = phraseOf(command, takesWords.includes(command ?? '') ? told : null)
    if (phrase !== null) return phrase
    for (const { text: name, length } of names) {
      const toProgram = commandIn(reading, strange - length, programRules)
      const withName = toProgram && isProgram(name) ? phraseOf(toProgram, name) : null
      if (withName !== null) return withName
    }
  }
  return null
}
