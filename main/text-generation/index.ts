/** Texts that a model on this computer writes for the person, into the program that they work in. */
export { InferenceChannel } from './inference-channel.ts'
export { InferenceEngine } from './inference-engine.ts'
export { registerTextTaskRequests } from './requests.ts'
