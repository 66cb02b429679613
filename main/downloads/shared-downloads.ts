type Listener<Progress> = (progress: Progress) => void

interface SharedDownload<Progress, Result> {
  readonly result: Promise<Result>
  readonly listeners: Set<Listener<Progress>>
}

/** Whoever asks for what is on its way already gets the same, and hears from then on how it comes. */
export class SharedDownloads<Progress, Result> {
  readonly #active = new Map<string, SharedDownload<Progress, Result>>()

  async join(
    key: string,
    onProgress: Listener<Progress> | undefined,
    download: (tell: Listener<Progress>) => Promise<Result>,
  ): Promise<Result> {
    const shared = this.#active.get(key) ?? this.#begin(key, download)
    if (onProgress) shared.listeners.add(onProgress)
    try {
      return await shared.result
    } finally {
      if (onProgress) shared.listeners.delete(onProgress)
    }
  }

  #begin(
    key: string,
    download: (tell: Listener<Progress>) => Promise<Result>,
  ): SharedDownload<Progress, Result> {
    const listeners = new Set<Listener<Progress>>()
    const tell = (progress: Progress) => {
      for (const listener of listeners) listener(progress)
    }
    const result = download(tell).finally(() => this.#active.delete(key))
    const shared = { result, listeners }
    this.#active.set(key, shared)
    return shared
  }
}
