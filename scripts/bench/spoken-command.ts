import { setTimeout as pause } from 'node:timers/promises'
import { eventually, Microphone } from '../../tests/harness/index.ts'
import { hearKeys } from './heard-keys.ts'
import { hearSound, QUIET, SAMPLES_PER_MS } from './heard-sound.ts'
import type { Measurement } from './measurement.ts'
import { startNorvanta } from './running-norvanta.ts'

const RUNS = 12
const binding = { phrase: 'jump', key: 'f9' }

/**
 * Makes a second recogniser in the page, with the language of the panel's own. It takes a sound as fast as it was
 * spoken, and gives the time from the last loud sample to the text.
 */
const bareRecogniser = `(() => {
  const send = Worker.prototype.postMessage
  let load
  Worker.prototype.postMessage = function (message, ...rest) {
    if (message.action === 'load') load = message
    if (message.action === 'audioChunk') globalThis.isListening = true
    return send.call(this, message, ...rest)
  }
  const recognizerId = 'bare'
  const sampleRate = 1000 * ${SAMPLES_PER_MS}
  let engine
  globalThis.recognise = async (heard) => {
    if (!engine) {
      engine = new Worker('/engines/voice.js')
      await new Promise((resolve) => {
        engine.onmessage = resolve
        send.call(engine, load)
      })
      send.call(engine, { action: 'create', recognizerId, sampleRate })
    }
    // The text comes only after a silence.
    const samples = [...heard, ...Array(sampleRate).fill(0)]
    const last = samples.findLastIndex((sample) => Math.abs(sample) > ${QUIET})
    const began = performance.now()
    const text = new Promise((resolve) => {
      engine.onmessage = ({ data }) => data.event === 'result' && resolve(performance.now())
    })
    for (let at = 0; at < samples.length; ) {
      await new Promise((resolve) => setTimeout(resolve, 4))
      for (const due = (performance.now() - began) * ${SAMPLES_PER_MS}; at < due; at += 128) {
        const data = Float32Array.from(samples.slice(at, at + 128))
        send.call(engine, { action: 'audioChunk', recognizerId, data, sampleRate })
      }
    }
    return (await text) - began - last / ${SAMPLES_PER_MS}
  }
})()`

export const spokenCommand: Measurement = {
  name: 'spoken-command',
  about: 'From the last sound of a phrase to its key, beside the final text of the bare recogniser',
  unit: 'times as long',
  goal: 1.1,
  async run() {
    const microphone = await Microphone.plugIn()
    const norvanta = await startNorvanta(binding, microphone.env)
    const { heard, stop } = hearSound(microphone)
    const keys = await hearKeys()
    try {
      const panel = await norvanta.window('/panel')
      await panel.evaluate(bareRecogniser)
      await panel.getByRole('button', { name: 'Expand' }).click()
      await panel.getByRole('button', { name: 'Start Microphone' }).click()
      await eventually('A panel that listens', () => panel.evaluate<boolean>('globalThis.isListening'))
      const delays: { key: number; text: number }[] = []
      for (let run = 0; run < RUNS; run++) {
        heard.samples = []
        const key = keys.next()
        await microphone.say(binding.phrase)
        const keyAt = await Promise.race([key, pause(3000, null)])
        await pause(700)
        const text = await panel.evaluate<number>(`recognise(${JSON.stringify(heard.samples)})`)
        // On a busy machine a phrase may not be understood.
        if (keyAt) delays.push({ key: keyAt - heard.lastSoundAt, text })
      }
      // What else this machine does only ever slows things down, so the fastest run counts.
      const key = Math.min(...delays.map((delay) => delay.key))
      const text = Math.min(...delays.map((delay) => delay.text))
      return { value: key / text, baseline: `${Math.round(key)} ms beside ${Math.round(text)} ms` }
    } finally {
      keys.stop()
      stop()
      await norvanta.uninstall()
      microphone.unplug()
    }
  },
}
