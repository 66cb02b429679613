import {
  type AccessibilityApp,
  type AccessibilityElement,
  type AccessibilityErrorCode,
  ChangeEventType,
  type ClickResult,
  isNorvanta,
  type NativeAccessibility,
  type NativeResult,
  QueryType,
  ResultType,
  Scope,
  type SnapshotNode,
  type TextQuery,
  wholeNamesFirst,
  wholeNamesOnly,
  withoutRepeated,
} from '#shared/accessibility'
import { messageOf, systemClock, wait } from '#shared/lib'
import { Highlights } from './highlights.ts'
import { getNameVariations, isNameBesideBrackets, isPartOfName, isReadAs } from './name-variations.ts'
import { dataOf, errorsOf, isPermissionFailure } from './native-results.ts'
import type { WorkerEvent, WorkerStatus } from './protocol.ts'
import { Workplace } from './workplace.ts'

export interface ServiceCallbacks {
  readonly statusCallback: (status: WorkerStatus) => void
  readonly eventCallback: (event: WorkerEvent) => void
  readonly warn: (message: string) => void
}

/** "3rd" reads as 3, and "2.5" as 2. */
const readNumber = (name: string): number | null => {
  const [digits] = /^\s*[+-]?\d+/.exec(name) ?? []
  return digits === undefined ? null : Number(digits)
}

const nothingFound: ClickResult = { count: 0, success: false }

/** A window that has just opened shows its buttons a moment later than itself. */
const SETTLING_MS = 1500
const LOOK_AGAIN_MS = 150

/**
 * Whether a press hasn't been ended since it was asked for. The module's calls hold up this whole process, so a stop
 * that came during one of them is heard only now.
 */
const isStillWanted = async (press: AbortSignal): Promise<boolean> => {
  // Only the second turn of the event loop is sure to bring what has arrived since the first one looked.
  for (let turn = 0; turn < 2; turn++) await new Promise(setImmediate)
  return !press.aborted
}

/** Finds, marks and presses elements of other programs' windows, and follows what the person does there. */
export class AccessibilityService {
  readonly #native: NativeAccessibility
  readonly #callbacks: ServiceCallbacks
  readonly #highlights: Highlights
  /** Somebody wants to hear of focus changes and clicks. */
  #isInputTracked = false
  #currentApp: AccessibilityApp | null = null
  readonly #workplace = new Workplace()
  #isPanelInFront = false
  #hasListeners = false
  #hasReportedPermissionDenied = false

  constructor(native: NativeAccessibility, callbacks: ServiceCallbacks) {
    this.#native = native
    this.#callbacks = callbacks
    this.#highlights = new Highlights(native, (message) => this.#reportError('ClearHighlights', message))
  }

  get highlightedElements(): readonly AccessibilityElement[] {
    return this.#highlights.elements
  }

  /** Where the panel has the keyboard, what is asked now is about it. */
  followPanel(processId: number | null): void {
    this.#isPanelInFront = processId !== null
    this.#native.setPanelInFront?.(processId)
  }

  async initialize(verbose: boolean): Promise<boolean> {
    if (!this.#native.initializeAccessibilityAPI) {
      this.#reportError('ModuleMissing', 'The module norvanta_accessibility is not installed')
      return false
    }
    try {
      const answer = await this.#native.initializeAccessibilityAPI(verbose)
      const app = dataOf(answer)
      if (app) {
        this.#currentApp = app
        this.#workplace.changeApp(app)
        this.#callbacks.statusCallback({ status: 'ready', message: JSON.stringify(app) })
        return true
      }
      if (!this.#reportPermissionDenied(answer)) this.#reportError('Initialization', errorsOf(answer))
    } catch (error) {
      this.#reportError('Initialization', messageOf(error, 'Unknown error during initialization'))
    }
    return false
  }

  async terminate(): Promise<void> {
    this.#isInputTracked = false
    this.#hasListeners = false
    try {
      const answer = await this.#native.clearResources?.()
      if (dataOf(answer) === true) this.#callbacks.statusCallback({ status: 'terminated' })
      else this.#reportError('Termination', errorsOf(answer))
    } catch (error) {
      this.#reportError('Termination', messageOf(error, 'Unknown error during termination'))
    }
  }

  startInputTracking(): void {
    this.#isInputTracked = true
  }

  stopInputTracking(): void {
    this.#isInputTracked = false
  }

  /** Once, also when it is initialised again. */
  async startListeners(): Promise<void> {
    if (this.#hasListeners) return
    this.#hasListeners = true
    const native = this.#native
    await native.addChangeListener?.(ChangeEventType.App, Scope.Desktop, (_, app) => this.#changeApp(app))
    await native.addChangeListener?.(ChangeEventType.View, Scope.CurrentApp, (_, app) => {
      this.#callbacks.eventCallback({ type: 'view-change', params: { currentApp: app } })
      this.#currentApp = app
    })
    await native.addFocusChangeListener?.((focusedElement) => {
      if (this.#workplace.changeFocus(focusedElement)) void this.#highlights.clearHighlightedElements()
      this.#tellInput({ type: 'focus-change', params: { focusedElement } })
    })
    await native.addMouseClickListener?.((element) => {
      if (!isNorvanta(element.appName)) void this.#highlights.clearHighlightedElements()
      this.#tellInput({ type: 'mouse-click', params: { element } })
    })
  }

  /** Tells one click response, one error or, when the signal ended it, nothing. */
  async tryClickElements(
    scope: Scope,
    names: readonly string[],
    highlightOnConflict: boolean,
    signal: AbortSignal,
    isForAssistant = false,
  ): Promise<ClickResult | 'stopped'> {
    if (names.length === 0) return this.#failClick('No names provided to search for elements.')
    const choice =
      names.length === 1 && this.highlightedElements.length > 0 ? readNumber(names[0] ?? '') : null
    if (choice !== null) return this.tryClickHighlightedElement(choice, signal, isForAssistant)

    let result = nothingFound
    try {
      await this.#highlights.forceClear()
      const variations = getNameVariations(names)
      const answer = await this.#findNamed(scope, [names, variations], signal, isForAssistant)
      const all = dataOf(answer)
      const found = isForAssistant
        ? all && wholeNamesOnly(all, variations).filter(({ appName }) => !isNorvanta(appName))
        : all
      if (!found) return this.#failClick(`Error retrieving elements: ${errorsOf(answer)}`)
      if (!(await isStillWanted(signal))) return 'stopped'
      const elements = wholeNamesFirst(withoutRepeated(found), variations)
      const [first] = elements
      if (first && elements.length === 1) return await this.#click(first)
      result = { count: elements.length, success: false }
      if (first && highlightOnConflict) {
        const failure = await this.#highlights.setHighlightedElements(elements)
        if (failure !== null) return this.#failClick(`Failed to highlight elements: ${failure}`, result)
      }
      return this.#respond(result)
    } catch (error) {
      return this.#failClick(messageOf(error, 'Unknown error during click elements operation'), result)
    }
  }

  async tryClickHighlightedElement(
    index: number,
    signal: AbortSignal,
    isForAssistant = false,
  ): Promise<ClickResult | 'stopped'> {
    if (!(await isStillWanted(signal))) return 'stopped'
    try {
      if (index < 0) await this.#highlights.clearHighlightedElements()
      const element = this.highlightedElements[index - 1]
      if (!element || (isForAssistant && isNorvanta(element.appName))) return this.#respond(nothingFound)
      await this.#highlights.clearHighlightedElements()
      return await this.#click(element)
    } catch (error) {
      return this.#failClick(messageOf(error, 'Unknown error during click highlighted element'))
    }
  }

  /** Takes the numbers away, and tells nobody of a click. */
  async clearMarks(): Promise<null> {
    await this.#highlights.clearHighlightedElements()
    return null
  }

  /** Told beside the clicks that the person makes with the mouse. */
  tellPersonPress(element: AccessibilityElement): void {
    this.#tellInput({ type: 'person-press', params: { element } })
  }

  /** Found texts; each one once when they were widened to a larger unit. */
  async findAllText(scope: Scope, query: TextQuery): Promise<readonly string[]> {
    const found = dataOf(await this.#native.findAllText?.(scope, query)) ?? []
    const texts = found.map(({ text }) => text.trim()).filter((text) => text !== '')
    return query?.extensionType === undefined ? texts : [...new Set(texts)]
  }

  /** The element may be one of a snapshot. */
  async invokeSnapshotElement(
    element: AccessibilityElement,
    signal: AbortSignal,
  ): Promise<boolean | 'stopped'> {
    if (!(await isStillWanted(signal))) return 'stopped'
    return dataOf(await this.#native.invokeElement?.(element)) === true
  }

  async getScreenSnapshot(scope: Scope, maxNodes: number): Promise<readonly SnapshotNode[] | null> {
    if (!this.#native.getScreenSnapshot) return null
    const answer = await this.#native.getScreenSnapshot(scope, maxNodes)
    const nodes = dataOf(answer)
    if (!nodes && !this.#reportPermissionDenied(answer))
      this.#callbacks.warn(`No screen snapshot: ${errorsOf(answer) || answer.resultType}`)
    return nodes
  }

  /**
   * Finds what is called by one of these names, or nearly so. A window that has just opened may take a moment to show
   * it.
   */
  async #findNamed(
    scope: Scope,
    [names, variations]: readonly [names: readonly string[], variations: readonly string[]],
    signal: AbortSignal,
    isForAssistant: boolean,
  ): Promise<NativeResult<readonly AccessibilityElement[]> | undefined> {
    let answer = await this.#lookInSight(scope, variations)
    const isMissing = () => dataOf(answer)?.length === 0 && !signal.aborted
    if (isMissing()) {
      const all = dataOf(await this.#lookInSight(scope)) ?? []
      const data = all.filter(({ name }) => isNameBesideBrackets(name, variations) || isReadAs(name, names))
      if (data.length > 0) return { resultType: ResultType.Ok, data }
    }
    let end = systemClock.now() + SETTLING_MS
    let isToldMissing = false
    while (isMissing() && systemClock.now() < end) {
      if (!isForAssistant && this.#isNorvantaInFront) {
        const types = variations.map(() => QueryType.Name)
        const all = await this.#native.getInteractiveElements?.(scope, types, variations)
        if (await this.#bringIntoSight(dataOf(all) ?? [])) return all
        // A long list of ours may have it among the entries that aren't on its page.
        if (!isToldMissing) {
          this.#callbacks.eventCallback({ type: 'missing-names', params: variations })
          isToldMissing = true
          end = systemClock.now() + SETTLING_MS
        }
      }
      await wait(systemClock, LOOK_AGAIN_MS)
      answer = await this.#lookInSight(scope, variations)
    }
    // By now, whatever has the whole name would be there.
    if (isMissing() && !isForAssistant) {
      const all = withoutRepeated(dataOf(await this.#lookInSight(scope)) ?? [])
      const data = all.filter(({ name }) => isPartOfName(name, names))
      if (data.length === 1) return { resultType: ResultType.Ok, data }
    }
    return answer
  }

  /** Asks for the controls with one of these names that can be seen, and without names for all of them. */
  #lookInSight(scope: Scope, names: readonly string[] = []) {
    return this.#native.getInteractiveElements?.(
      scope,
      [QueryType.ExcludeIsOffScreen, ...names.map(() => QueryType.Name)],
      ['true', ...names],
    )
  }

  get #isNorvantaInFront(): boolean {
    return this.#isPanelInFront || isNorvanta(this.#currentApp?.appName)
  }

  /**
   * Scrolls in our own window to the first of these. Other programs may have much out of sight that nobody means, and
   * needn't scroll to what gets the focus.
   */
  async #bringIntoSight([first]: readonly AccessibilityElement[]): Promise<boolean> {
    return first !== undefined && dataOf(await this.#native.focusElement?.(first)) === true
  }

  #changeApp(app: AccessibilityApp): void {
    if (this.#workplace.changeApp(app)) void this.#highlights.clearHighlightedElements()
    const params = { currentApp: app, previousApp: this.#currentApp }
    this.#callbacks.eventCallback({ type: 'app-change', params })
    this.#currentApp = app
  }

  #tellInput(event: WorkerEvent): void {
    if (this.#isInputTracked) this.#callbacks.eventCallback(event)
  }

  async #click(element: AccessibilityElement): Promise<ClickResult> {
    const answer = await this.#native.invokeElement?.(element)
    if (dataOf(answer) === true) return { ...this.#respond({ count: 1, success: true }), element }
    const details = JSON.stringify(element)
    return this.#failClick(`Failed to invoke element: ${errorsOf(answer)} Element details: ${details}`)
  }

  #respond(result: ClickResult): ClickResult {
    this.#callbacks.eventCallback({ type: 'click-response', params: result })
    return result
  }

  #failClick(message: string, result = nothingFound): ClickResult {
    this.#reportError('TryClick', message)
    return result
  }

  #reportError(errorCode: AccessibilityErrorCode, message: string): void {
    this.#callbacks.statusCallback({ status: 'error', errorCode, message })
  }

  /** True when it was a matter of permission, which is told once in the life of this process. */
  #reportPermissionDenied(answer: NativeResult<unknown> | undefined): boolean {
    if (!isPermissionFailure(answer)) return false
    if (!this.#hasReportedPermissionDenied) this.#reportError('Permission', errorsOf(answer))
    this.#hasReportedPermissionDenied = true
    return true
  }
}
