/** What the helper script in every page and the main process say to each other. */
export type HelperMessage =
  | { type: 'ready' }
  | { type: 'title'; title: string }
  | { type: 'icons'; urls: readonly string[] }
  /** A link to something that is no page. */
  | { type: 'leave'; url: string }
  /** The pointer took hold of the window at this point of the page, which may not know yet where it is. */
  | { type: 'move'; x: number; y: number }
  | { type: 'maximize' }
  | { type: 'context-menu'; place: MenuPlace }
  | ({ type: 'key' } & HeldKey)
  /** All that can be seen of the page. */
  | { type: 'painted'; areas: readonly PaintedArea[] }

/** A part of the page that isn't see-through, in its own pixels. */
export interface PaintedArea {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
  /** Radii from the top left one on, clockwise. */
  readonly corners: readonly [number, number, number, number]
}

/** Where a page's context menu would open, and over what. */
export interface MenuPlace {
  readonly x: number
  readonly y: number
  readonly linkURL: string
  readonly linkText: string
  readonly srcURL: string
  readonly mediaType: 'none' | 'image' | 'audio' | 'video'
  readonly selectionText: string
  readonly isEditable: boolean
  /** What can be done to the text there. */
  readonly editFlags: Readonly<Record<EditFlag, boolean>>
}

type EditFlag =
  'canUndo' | 'canRedo' | 'canCut' | 'canCopy' | 'canPaste' | 'canDelete' | 'canSelectAll' | 'canEditRichly'

/** A key that the page doesn't get until the application has seen it. */
export interface HeldKey {
  readonly input: KeyInput
  readonly keyCode: number
}

export interface KeyInput {
  readonly type: 'keyDown' | 'keyUp'
  readonly key: string
  readonly code: string
  readonly isAutoRepeat: boolean
  readonly isComposing: boolean
  readonly shift: boolean
  readonly control: boolean
  readonly alt: boolean
  readonly meta: boolean
  readonly location: number
  readonly modifiers: string[]
}

/** The address, on the page's own host, under which the helper script asks and waits for the answer. */
export const helperPath = '/.norvanta-helper'
