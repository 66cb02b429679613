import type { PeerMessage } from '#shared/remote-control'
import type { Hub } from './hub.ts'

export type DirectState = 'closed' | 'opening' | 'open'

interface DirectParts {
  readonly hub: Hub
  readonly deviceId: string
  readonly deviceToken: string
  readonly onChange: (state: DirectState) => void
}

/** A connection straight to a device. The hub only introduces the two to each other. */
export class DirectConnection {
  readonly #parts: DirectParts
  readonly #peer = new RTCPeerConnection()
  readonly #channel: RTCDataChannel
  /** Candidates that came before the device's answer; they count only after it. */
  readonly #early: RTCIceCandidateInit[] = []

  constructor(parts: DirectParts) {
    this.#parts = parts
    this.#channel = this.#peer.createDataChannel('norvantaDataChannel')
    this.#channel.onopen = () => parts.onChange('open')
    this.#channel.onclose = () => parts.onChange('closed')
    this.#peer.onconnectionstatechange = () => {
      if (['failed', 'closed'].includes(this.#peer.connectionState)) parts.onChange('closed')
    }
    this.#peer.onicecandidate = ({ candidate }) => {
      if (candidate) void this.#signal('SendPeerConnectionIceCandidateToDevice', { candidate })
    }
  }

  async open(): Promise<void> {
    this.#parts.onChange('opening')
    await this.#peer.setLocalDescription(await this.#peer.createOffer())
    await this.#signal('SendPeerConnectionOfferToDevice', { sdp: this.#peer.localDescription })
  }

  async takeAnswer(text: string): Promise<void> {
    await this.#peer.setRemoteDescription(JSON.parse(text).sdp)
    for (const candidate of this.#early.splice(0)) await this.#peer.addIceCandidate(candidate)
  }

  async takeCandidate(text: string): Promise<void> {
    const { candidate } = JSON.parse(text)
    if (this.#peer.remoteDescription) await this.#peer.addIceCandidate(candidate)
    else this.#early.push(candidate)
  }

  send(message: PeerMessage): void {
    this.#channel.send(JSON.stringify(message))
  }

  close(): void {
    this.#channel.onclose = null
    this.#peer.close()
    this.#parts.onChange('closed')
  }

  #signal(
    method: 'SendPeerConnectionOfferToDevice' | 'SendPeerConnectionIceCandidateToDevice',
    signal: object,
  ): Promise<void> {
    const { hub, deviceId, deviceToken } = this.#parts
    return hub.invoke(method, deviceId, JSON.stringify(signal), deviceToken)
  }
}
