/**
 * Stands in for the program that recognises speech within a page: the same messages, but another recogniser
 * of this machine behind them. It does so only for the practice model; any other is for the real program.
 */

interface Message {
  readonly action: 'load' | 'set' | 'create' | 'audioChunk' | 'retrieveFinalResult' | 'remove' | 'terminate'
  readonly modelUrl?: string
  readonly recognizerId?: string
  readonly grammar?: string
  readonly data?: Float32Array
}

interface Heard {
  readonly event: 'result' | 'partialresult'
  readonly text: string
  /** So many samples of the sound had been heard then. */
  readonly at?: number
}

interface EngineScope {
  postMessage(message: object): void
  importScripts(address: string): void
  close(): void
  onmessage: ((event: MessageEvent<Message>) => void) | null
  dispatchEvent(event: Event): boolean
}
const scope = self as unknown as EngineScope

const ask = async (action: string, recogniser = '', body: BodyInit = ''): Promise<Heard[]> => {
  const response = await fetch(`voice?${new URLSearchParams({ action, recogniser })}`, {
    method: 'POST',
    body,
  })
  if (!response.ok) throw new Error(`The recogniser answered ${response.status}`)
  return response.json()
}

const tell = (recogniser: string, { event, text }: Heard) =>
  scope.postMessage({
    event,
    recognizerId: recogniser,
    result: event === 'result' ? { text } : { partial: text },
  })

const isPracticeModel = async (address: string): Promise<boolean> => {
  const { ok, status, body } = await fetch(address)
  if (!ok || !body) throw new Error(`The voice model could not be fetched: ${status}`)
  const unpacked = body.pipeThrough(new DecompressionStream('gzip')).getReader()
  const { value } = await unpacked.read()
  await unpacked.cancel()
  return new TextDecoder().decode(value).startsWith('practice-model/')
}

/** Whatever was said before the model is known, in its order. */
const early: Message[] = []
let isReady = false
const recognisers = new Set<string>()
/** Sound comes in tiny pieces, which travel together. Each recogniser has its own. */
const sound = new Map<string, Float32Array[]>()
let last: Promise<unknown> = Promise.resolve()

const inTurn = (recogniser: string | undefined, work: () => Promise<void>) => {
  last = last.then(work).catch((error: Error) => {
    scope.postMessage({ event: 'error', recognizerId: recogniser, error: error.message })
  })
}

/** Each piece has an answer, so that whoever sent it knows how much has been heard. */
const sendSound = async (recogniser: string) => {
  const pieces = sound.get(recogniser) ?? []
  sound.delete(recogniser)
  const heard = await ask('audio', recogniser, new Blob(pieces as Float32Array<ArrayBuffer>[]))
  let end = 0
  for (const { length } of pieces) {
    end += length
    const isDue = heard[0] && (heard[0].at ?? 0) <= end
    tell(recogniser, (isDue && heard.shift()) || { event: 'partialresult', text: '' })
  }
  for (const each of heard) tell(recogniser, each)
}

const create = async (recogniser: string, grammar: string | undefined) => {
  recognisers.add(recogniser)
  await ask('create', recogniser, grammar)
}
const finish = async (recogniser: string) => {
  if (!recognisers.has(recogniser)) throw new Error(`Recognizer (id: ${recogniser}): Does not exist`)
  for (const each of await ask('finish', recogniser)) tell(recogniser, each)
}
const remove = async (recogniser: string) => {
  recognisers.delete(recogniser)
  await ask('remove', recogniser)
}

const handle = ({ action, recognizerId: recogniser = '', grammar, data }: Message) => {
  if (action === 'audioChunk' && data) {
    const pieces = sound.get(recogniser)
    if (pieces) pieces.push(data)
    else {
      sound.set(recogniser, [data])
      inTurn(recogniser, () => sendSound(recogniser))
    }
  }
  if (action === 'create') inTurn(recogniser, () => create(recogniser, grammar))
  if (action === 'retrieveFinalResult') inTurn(recogniser, () => finish(recogniser))
  if (action === 'remove') inTurn(recogniser, () => remove(recogniser))
  if (action === 'terminate') inTurn(recogniser, async () => scope.close())
}

const load = async (message: Message) => {
  if (await isPracticeModel(new URL(message.modelUrl ?? '', location.href).href)) {
    await ask('load')
    isReady = true
    scope.postMessage({ event: 'load', result: true })
    for (const each of early.splice(0)) handle(each)
  } else {
    scope.onmessage = null
    scope.importScripts('voice.js?real')
    for (const data of [message, ...early]) scope.dispatchEvent(new MessageEvent('message', { data }))
  }
}

scope.onmessage = ({ data }) => {
  if (data.action === 'load')
    load(data).catch((error: Error) => scope.postMessage({ event: 'error', error: error.message }))
  else if (isReady) handle(data)
  else early.push(data)
}
