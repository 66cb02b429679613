import type { IntentOptions } from '#shared/command-engine'

/** Knows more to do with a text than to run a command. What it leaves goes on as usual. */
export interface AutoMode {
  /** Comes after the profile's commands and before all other controls. True when the text is taken. */
  takeWish(text: string): Promise<boolean>
  /** Whether a text may be guessed to be this command. */
  accepts(text: string): IntentOptions['accepts']
  /** Comes when nothing else knows the text. */
  takeRest(text: string): Promise<boolean>
  /** Answers what somebody asks Norvanta aloud. False for all that is meant for others. */
  answerSpoken(text: string): Promise<boolean>
}

let joined: AutoMode | null = null

export const autoMode = (): AutoMode | null => joined

/** The panel brings it, since it knows the assistant; the result takes it away again. */
export const joinAutoMode = (mode: AutoMode): (() => void) => {
  joined = mode
  return () => {
    if (joined === mode) joined = null
  }
}
