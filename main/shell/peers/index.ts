/** Direct connections to other devices of the account, which work without the hub once they are up. */
export { WebRTCPeerManager } from './web-rtc-peer-manager.ts'
