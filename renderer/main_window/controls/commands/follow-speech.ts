import { useVoiceCommandsStore } from '#renderer/speech'
import { setPreviousCommandResults } from '#shared/command-engine'
import { subscribe } from '#shared/events'
import { together } from '#shared/lib'
import { routeVoiceCommand } from './route-command.ts'
import { belongsToPrefix, runDictatedText, runFinalText } from './run-text.ts'
import { countUnderway } from './underway.ts'

const wordsOf = (text: string): string[] => text.split(/\s+/).filter((word) => word !== '')

type TextListener = (text: string) => void
const unknownTextListeners = new Set<TextListener>()

/** Tells of texts that somebody wrote and that nothing knows; the result ends it. */
export const onUnknownText = (listener: TextListener): (() => void) => {
  unknownTextListeners.add(listener)
  return () => {
    unknownTextListeners.delete(listener)
  }
}

/**
 * Runs what is said and written in this window; the result ends it. A clear command runs while its sentence
 * is still going on. Its words are passed over from then on, or it would run again with the next ones.
 */
export const followSpeech = (): (() => void) => {
  let utterance = { handledWords: 0 }

  const hear = async (text: string) => {
    const heardIn = utterance
    const words = wordsOf(text)
    const rest = words.slice(heardIn.handledWords).join(' ')
    // What is still to be said decides what it means.
    if (!rest || belongsToPrefix(rest)) return
    if ((await routeVoiceCommand(rest, false)).addToVoiceChain) heardIn.handledWords = words.length
  }

  const finish = async (text: string, isVoice: boolean) => {
    const passedOver = isVoice ? utterance.handledWords : 0
    const rest = wordsOf(text).slice(passedOver).join(' ')
    if (isVoice) utterance = { handledWords: 0 }
    // What was heard last has nothing to do with what is written now, or with what is said next.
    if (!isVoice || !rest) setPreviousCommandResults(null)
    const isKnown = rest === '' || (await runFinalText(passedOver > 0 ? rest : text.trim(), isVoice))
    if (!isKnown && !isVoice) for (const tell of unknownTextListeners) tell(text)
  }

  return together(
    subscribe('voiceCommandPartial', ({ text }) => {
      // While somebody dictates, their words are no commands.
      if (!useVoiceCommandsStore.getState().isDictationMode) void hear(text)
    }),
    subscribe('voiceCommandFinal', ({ text, isVoice = true }) => void countUnderway(finish(text, isVoice))),
    // Not every sentence is told at its end: some are for nobody, others break off.
    subscribe('voiceUtteranceEnded', () => {
      utterance = { handledWords: 0 }
    }),
    subscribe('voiceCommandDictation', ({ text, commandOnly = false }) => runDictatedText(text, commandOnly)),
  )
}
