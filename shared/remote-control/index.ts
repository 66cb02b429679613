/**
 * Commands that come from outside, from the hub or a peer: what is let in, and where it goes. The devices
 * that send them belong to the same account, and still nothing of what they say is taken on trust.
 */
export { type RemoteMessage, readArguments, readPeerMessage, readRemoteEvent } from './read.ts'
export type { CommandRoad, VoiceCommandOutcome } from './road.ts'
export type { PeerMessage, RemoteEvent } from './schemas.ts'
export { readSharedProfile } from './shared-profile.ts'
