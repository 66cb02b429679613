import { isTerminal } from '#shared/app-names'
import { areaOf, centreOf, contentOf, controlOf, isItem, typeOf } from './controls.ts'
import type { Desktop } from './screen.ts'
import { type Node, Property, type UiAutomation } from './ui-automation.ts'

/** People press them, as in a tool bar, and write on. */
const buttons = ['Button', 'SplitButton']

/** Presses and focuses elements. */
export class Hands {
  readonly #desktop: Desktop
  readonly #automation: () => UiAutomation
  readonly #beforeClick: () => void

  constructor(desktop: Desktop, automation: () => UiAutomation, beforeClick: () => void) {
    this.#desktop = desktop
    this.#automation = automation
    this.#beforeClick = beforeClick
  }

  /** Does what a click on it does. */
  async press(node: Node, processId: number): Promise<boolean> {
    if (!controlOf(node).isEnabled) return false
    if (typeOf(node) === 'Edit') return this.focus(node)
    const isWorkedOn = this.#desktop.frontWindow()?.processId === processId
    const movesKeyboard = !isWorkedOn || !buttons.includes(typeOf(node))
    return (await this.#automation().press(node, isItem(node), movesKeyboard)) || this.#click(node, processId)
  }

  focus(node: Node): boolean {
    // Taking the focus anew may select the field's text, and the next key would replace it.
    if (node.get(Property.isFocused) !== true) this.#automation().focus(node)
    return true
  }

  /**
   * Whether what is typed arrives there. Terminals call themselves a text, and somewhere in a window of which its
   * program tells nothing the keys arrive, too.
   */
  takesText(node: Node, appName: string): boolean {
    const { isEnabled, controlType } = controlOf(node)
    const isReadOnly = node.get(Property.isReadOnly)
    if (!isEnabled) return false
    if (isTerminal({ appName })) return true
    if (controlType === 'Edit') return isReadOnly !== true
    if (controlType === 'Document') return isReadOnly !== true && !contentOf(node).includes('://')
    if (['ComboBox', 'DataItem', 'Spinner'].includes(controlType)) return isReadOnly === false
    return ['Pane', 'Window'].includes(controlType) && !this.#automation().holdsOthers(node)
  }

  /** Not through a window that lies above, such as our panel with a question that only the person answers. */
  #click(node: Node, processId: number): boolean {
    const area = areaOf(node)
    if (!area) return false
    const { x, y } = centreOf(area)
    const window = this.#desktop.windowAt(x, y)
    // Windows keeps our clicks from programs with more rights, and doesn't say so.
    if (window?.processId !== processId || this.#desktop.isOutOfReach(window.id)) return false
    this.#beforeClick()
    return this.#desktop.clickAt(x, y)
  }
}
