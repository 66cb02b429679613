import { EventEmitter } from 'node:events'
import { WebContents, type WebPreferences } from '../contents/web-contents.ts'
import { runtime } from '../runtime.ts'

const windows = new Map<number, BrowserWindow>()
let nextId = 1

export interface BrowserWindowOptions {
  readonly width?: number
  readonly height?: number
  readonly show?: boolean
  readonly webPreferences?: WebPreferences
}

export class BrowserWindow extends EventEmitter {
  readonly id = nextId++
  readonly webContents: WebContents

  constructor(options: BrowserWindowOptions = {}) {
    super()
    if (!runtime.isReady) throw new Error('Cannot create BrowserWindow before app is ready')
    this.webContents = new WebContents(options.webPreferences ?? {})
    windows.set(this.id, this)
    this.webContents.once('first-paint', () => this.emit('ready-to-show'))
    runtime.chromium.openWindow().then((target) => this.webContents.attach(target))
  }

  static getAllWindows(): BrowserWindow[] {
    return [...windows.values()]
  }

  loadURL(url: string): Promise<void> {
    return this.webContents.loadURL(url)
  }

  async close(): Promise<void> {
    await this.webContents.command('Page.close')
    windows.delete(this.id)
    this.emit('closed')
  }
}
