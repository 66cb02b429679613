import { LIB_VERSION } from '#shared/build'
import type { FeatureUsageEvent, TextGenerationUsageEvent, UsageClient } from '#shared/cloud'
import { TavicorDesktopVirtualDeviceTypeId } from '#shared/devices'
import type { FeatureUse, TextGenerationUse } from '#shared/ipc'
import { EventQueue } from './event-queue.ts'

/** In milliseconds. */
const flushInterval = 30_000
const featureStorageKey = 'ANALYTICS_QUEUE'
const textGenerationStorageKey = 'TEXT_GENERATION_ANALYTICS_QUEUE'

interface AnalyticsServiceParts {
  usage(): UsageClient
  isOnline(): boolean
  isSignedIn(): boolean
}

/** Queues what is used and sends it in batches, while somebody is signed in and there is a network. */
export class AnalyticsService {
  readonly #parts: AnalyticsServiceParts
  readonly #featureEventQueue: EventQueue<FeatureUsageEvent>
  readonly #textGenerationEventQueue: EventQueue<TextGenerationUsageEvent>
  #isProcessing = false
  #timer: ReturnType<typeof setInterval> | undefined

  constructor(parts: AnalyticsServiceParts) {
    this.#parts = parts
    this.#featureEventQueue = new EventQueue({
      storageKey: featureStorageKey,
      sendOne: (event) => parts.usage().trackFeatureUsage(event),
      sendBatch: (events) => parts.usage().trackBatchFeatureUsage(events),
    })
    this.#textGenerationEventQueue = new EventQueue({
      storageKey: textGenerationStorageKey,
      sendOne: (event) => parts.usage().trackTextGenerationUsage(event),
      sendBatch: (events) => parts.usage().trackBatchTextGenerationUsage(events),
    })
  }

  /** Takes up what an earlier window left, and goes on from there until `destroy`. */
  start(): void {
    for (const queue of this.#queues) {
      try {
        queue.load()
      } catch (error) {
        console.error('Failed to load analytics queue from storage:', error)
      }
    }
    this.#timer = setInterval(this.#flush, flushInterval)
    window.addEventListener('online', this.#flush)
  }

  destroy(): void {
    clearInterval(this.#timer)
    window.removeEventListener('online', this.#flush)
  }

  async trackFeature({ featureName, deviceTypeId, locale, additionalMetrics }: FeatureUse): Promise<void> {
    this.#queue(this.#featureEventQueue, {
      eventDate: new Date().toISOString(),
      deviceTypeId: deviceTypeId ?? TavicorDesktopVirtualDeviceTypeId,
      locale: locale ?? (navigator.language || 'en'),
      featureName,
      applicationVersion: LIB_VERSION,
      ...(additionalMetrics && { additionalMetrics }),
    })
  }

  async trackTextGeneration(use: TextGenerationUse): Promise<void> {
    this.#queue(this.#textGenerationEventQueue, { ...use, applicationVersion: LIB_VERSION })
  }

  /** Sends what is queued, as far as possible. One kind that isn't taken doesn't hold up the other. */
  async processQueue(): Promise<void> {
    const { isOnline, isSignedIn } = this.#parts
    if (this.#isProcessing || !isOnline() || !isSignedIn()) return
    if (this.#queues.every(({ size }) => size === 0)) return
    this.#isProcessing = true
    try {
      for (const queue of this.#queues) await queue.flush(isOnline)
    } catch (error) {
      console.error('Analytics processing error:', error)
    } finally {
      this.#isProcessing = false
    }
  }

  get #queues() {
    return [this.#featureEventQueue, this.#textGenerationEventQueue]
  }

  readonly #flush = () => void this.processQueue()

  #queue<Event>(queue: EventQueue<Event>, event: Event): void {
    try {
      queue.add(event)
      if (this.#parts.isOnline()) this.#flush()
    } catch (error) {
      console.error('Analytics tracking error:', error)
    }
  }
}
