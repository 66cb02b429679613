/** What people dictate becomes text: Whisper's server is asked, live and for held dictation. */
export { DictationModels } from './dictation-models.ts'
export { registerWhisperRequests } from './requests.ts'
export { SpeechTranscriber } from './speech-transcriber.ts'
export { WhisperChannel } from './whisper-channel.ts'
