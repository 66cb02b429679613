import { useAlertsStore } from '#renderer/alerts'
import { i18n } from '#shared/localization'
import { showNotice, submitCommand } from '../composer/index.ts'
import { executePanelCommand } from '../device/index.ts'
import type { PanelControlItem } from './control-items.ts'

/**
 * Does the same as saying it. What needs more words than its name can only be said or written. `isByPointer` tells a
 * click from the press of a key, a switch or the voice.
 */
export const pressItem = async (item: PanelControlItem, isByPointer: boolean): Promise<void> => {
  const [command] = item.commands
  if (item.kind === 'global' && item.isPrefix)
    return useAlertsStore.getState().showWarning(i18n.t('common:appControlsPanel.prefixCommandToast'))
  if (!command) return
  showNotice(null)
  const isTaken = item.kind === 'macro' ? executePanelCommand(command, isByPointer) : pressControl(command)
  if (!(await isTaken)) showNotice(i18n.t('common:panel.focusKept'))
}

const pressControl = (command: string) => submitCommand(command, { isPressed: true })
