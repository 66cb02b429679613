import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import type { MacroEvent } from '#shared/devices'
import { practiceGameTexts } from '../../../practice-game/index.ts'
import type { Session } from '../session.ts'
import { locale, texts } from '../texts.ts'
import { type Arrival, Game } from './game.ts'

const gameTexts = practiceGameTexts[locale]
const names: Readonly<Record<string, { readonly name: string }>> = gameTexts.controls
const time = new Intl.DateTimeFormat(locale, { timeStyle: 'medium' })

const stepText = (step: MacroEvent): string => {
  const { deviceTypeCustomActionId: id, additionalInputContent, keys, typedPhrase, outputSpeech } = step
  if (id) return [names[id]?.name ?? id, additionalInputContent].filter(Boolean).join(': ')
  if (step.eventType === 'Pause') return `${step.holdTimeMilliseconds} ms`
  return typedPhrase ?? outputSpeech ?? (keys?.join(' + ') || step.eventType)
}

const ArrivalEntry = ({ at, command, steps }: Arrival) => (
  <li>
    <time dateTime={at.toISOString()}>{time.format(at)}</time>
    {command && <strong>{command}</strong>}
    <ol className="steps">
      {steps.map((step, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a step is its place among the others
        <li key={index}>{stepText(step)}</li>
      ))}
    </ol>
  </li>
)

/** A device to try: it joins the account, and lists what comes. */
export const GamePage = ({ session }: { readonly session: Session }) => {
  const [game] = useState(() => new Game(session))
  const { deviceId, isConnected, arrivals } = useStore(game.store)
  useEffect(() => void game.resume(), [game])

  if (deviceId === undefined)
    return (
      <main className="gate">
        <p role="status">{texts.loading}</p>
      </main>
    )
  if (deviceId === null)
    return (
      <main className="gate">
        <section className="card">
          <p>{gameTexts.addHint}</p>
          <button type="button" onClick={() => void game.add()}>
            {gameTexts.add}
          </button>
        </section>
      </main>
    )
  return (
    <main className="game">
      <section className="card" aria-labelledby="arrivals">
        <h2 id="arrivals">{gameTexts.arrivals}</h2>
        <p className={isConnected ? 'state on' : 'state'} role="status">
          {isConnected ? texts.connected : texts.notConnected}
        </p>
        {arrivals.length === 0 && <p className="hint">{gameTexts.nothing}</p>}
        <div role="log" aria-labelledby="arrivals">
          <ol className="activity">
            {arrivals.map((arrival) => (
              <ArrivalEntry key={arrival.id} {...arrival} />
            ))}
          </ol>
        </div>
      </section>
    </main>
  )
}
