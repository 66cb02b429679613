import { type Heard, Recogniser, warmUp } from './recogniser.ts'

/** A process of its own for what people say: it works while the application does. */

export interface Task {
  readonly id: number
  readonly recogniser: string
  readonly action: 'load' | 'create' | 'audio' | 'finish' | 'remove'
  /** With "create": the only phrases to listen for. */
  readonly phrases?: readonly string[]
  /** With "audio": loudness from -32768 to 32767. */
  readonly audio?: Float32Array
}

export interface Answer {
  readonly id: number
  readonly heard: readonly Heard[]
}

const recognisers = new Map<string, Recogniser>()

const perform = ({ recogniser: name, action, phrases, audio }: Task): readonly Heard[] => {
  if (action === 'load') warmUp()
  if (action === 'create') recognisers.set(name, new Recogniser(phrases ?? null))
  const recogniser = recognisers.get(name)
  if (action === 'audio' && audio) return recogniser?.accept(Int16Array.from(audio)) ?? []
  if (action === 'finish' && recogniser) return [recogniser.finish()]
  if (action === 'remove') {
    recogniser?.remove()
    recognisers.delete(name)
  }
  return []
}

process.on('message', (task: Task) => {
  const answer: Answer = { id: task.id, heard: perform(task) }
  process.send?.(answer)
})
process.once('disconnect', () => process.exit())
