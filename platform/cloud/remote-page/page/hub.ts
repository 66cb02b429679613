import {
  HttpTransportType,
  type HubConnection,
  HubConnectionBuilder,
  HubConnectionState,
  LogLevel,
} from '@microsoft/signalr'
import type {
  HubEvent,
  HubEventArguments,
  HubMethod,
  HubMethodArguments,
  HubReport,
  HubReportArguments,
} from '#shared/cloud'

const RETRY_MS = 2000

/** The page's connection to the real-time hub; it comes back by itself. */
export class Hub {
  readonly #connection: HubConnection
  readonly #onChange: (isConnected: boolean) => void
  #isEnded = false

  /** `whenSentAway` is called when the hub itself has ended the connection; then the hub is tried anew. */
  constructor(
    readToken: () => string,
    onChange: (isConnected: boolean) => void,
    whenSentAway: () => Promise<void>,
  ) {
    this.#onChange = onChange
    this.#connection = new HubConnectionBuilder()
      .withUrl('/hub', {
        accessTokenFactory: readToken,
        skipNegotiation: true,
        transport: HttpTransportType.WebSockets,
      })
      .withAutomaticReconnect({ nextRetryDelayInMilliseconds: () => RETRY_MS })
      .configureLogging(LogLevel.None)
      .build()
    this.#connection.onreconnecting(() => onChange(false))
    this.#connection.onreconnected(() => onChange(true))
    this.#connection.onclose(async () => {
      onChange(false)
      await whenSentAway()
      await this.start()
    })
  }

  /** It isn't tried again from now on. */
  end(): void {
    this.#isEnded = true
  }

  async start(): Promise<void> {
    if (this.#isEnded) return
    try {
      await this.#connection.start()
      this.#onChange(true)
    } catch {
      // The first attempt isn't repeated by the library.
      setTimeout(() => void this.start(), RETRY_MS)
    }
  }

  on<Name extends HubEvent>(name: Name, handler: (...args: HubEventArguments<Name>) => void): void {
    this.#connection.on(name, (...args) => handler(...(args as unknown as HubEventArguments<Name>)))
  }

  onReport<Name extends HubReport>(name: Name, handler: (...args: HubReportArguments<Name>) => void): void {
    this.#connection.on(name, (...args) => handler(...(args as unknown as HubReportArguments<Name>)))
  }

  /** Resolves when the hub has passed the message on; rejects with the hub's reason. */
  async invoke<Name extends HubMethod>(name: Name, ...args: HubMethodArguments<Name>): Promise<void> {
    if (this.#connection.state !== HubConnectionState.Connected) throw new HubAwayError()
    try {
      await this.#connection.invoke(name, ...args)
    } catch (error) {
      throw new Error((error as Error).message)
    }
  }
}

export class HubAwayError extends Error {}
