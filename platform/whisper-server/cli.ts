import { existsSync, readFileSync } from 'node:fs'
import { endWithOwner, readOptions } from '../model-servers/index.ts'
import { Listener } from './listener.ts'
import { isPracticeModel } from './practice-model.ts'
import { serve } from './serve.ts'

/** Plays the server that writes down speech, with the recogniser of this machine behind it. */

const valued = {
  '-m': 'model',
  '--host': 'host',
  '--port': 'port',
  '-t': 'threads',
  '-l': 'language',
  '-bs': 'beamSize',
  '-bo': 'bestOf',
  '-nth': 'noSpeechThreshold',
  '-vm': 'vadModel',
  '-vt': 'vadThreshold',
} as const

const fail = (message: string): never => {
  process.stderr.write(`error: ${message}\n`)
  process.exit(3)
}

const options = readOptions(process.argv.slice(2), valued, ['-nt', '-sns', '-fa', '--vad', '-ng'])
endWithOwner()

const { model = '', vadModel, host = '127.0.0.1', port = '8080', switches } = options
if (!existsSync(model)) fail(`input file not found '${model}'`)
if (!isPracticeModel(readFileSync(model))) fail('failed to initialize whisper context')
if (vadModel !== undefined && !existsSync(vadModel)) fail(`failed to load VAD model '${vadModel}'`)

// There is no graphics card here: a build for one loads its model and then can't work with it.
const isDeaf = process.env.NORVANTA_PRACTICE_BUILD === 'gpu' && !switches.has('-ng')
const listener = isDeaf ? null : new Listener()
serve({ host, port: Number(port) }, listener)
