/** The person's voice, for other programs that they let listen. */
export { AutomateSpeechController, type SpeechParts } from './automate-speech-controller.ts'
export { AutomateSpeechHub } from './automate-speech-hub.ts'
export { createSpeechRoutes } from './speech-routes.ts'
