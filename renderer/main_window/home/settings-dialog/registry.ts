import type { ComponentType } from 'react'
import type { SettingDefinition as RowDefinition } from '#renderer/design-system/settings'
import type { UserDevice } from '#shared/devices'
import type { IconName } from '#shared/theme'
import type { SettingsGuardFlag } from './settings-guards.ts'

type SectionId =
  'appearance' | 'device' | 'camera' | 'keyboardShortcuts' | 'globalControls' | 'account' | 'troubleshooting'

interface SectionRecord {
  readonly labelKey: string
  readonly descriptionKey?: string
  readonly icon: IconName
}

/** The dialog's sections, in the order in which it shows them. One without content isn't shown. */
export const sectionRegistry: Readonly<Record<SectionId, SectionRecord>> = {
  appearance: { labelKey: 'common:appearance.title', icon: 'palette' },
  device: { labelKey: 'common:device.title', icon: 'deviceManager' },
  camera: { labelKey: 'common:camera.extension.title', icon: 'camera' },
  keyboardShortcuts: {
    labelKey: 'common:shortcuts.title',
    descriptionKey: 'common:shortcuts.description',
    icon: 'keyboard',
  },
  globalControls: {
    labelKey: 'common:customControls.globalControls.title',
    descriptionKey: 'common:customControls.globalControls.description',
    icon: 'joystick',
  },
  account: { labelKey: 'common:account.title', icon: 'user' },
  troubleshooting: { labelKey: 'common:troubleshooting.title', icon: 'tools' },
}

/** One setting: how it is called, where it is shown, and where its value is kept. */
export interface SettingDefinition extends RowDefinition {
  /** Keys of texts by which it is found as well. */
  readonly tagKeys?: readonly string[]
  readonly section: SectionId
  /** A group with a heading of its own; without one the setting stands first in its section. */
  readonly subSection?: string
  /** This computer's settings, or those of the chosen device. */
  readonly store: 'local' | 'device'
  /** "globalShortcuts.togglePanel" */
  readonly path: string
  /** What leaves the setting without effect: it is shown, but can't be used then. */
  readonly settingsGuardFlag?: SettingsGuardFlag
  /** For settings that not every device has. */
  isFor?(device: UserDevice): boolean
  /** For settings that hold more words than the keys tell. */
  isFound?(query: string): boolean
}

export interface SettingWidgetProps {
  readonly definition: SettingDefinition
  readonly value: unknown
  /** What isn't final only changes the draft. With a path it is about a value beside the setting's own. */
  onChange(value: unknown, isFinal: boolean, path?: string): void
}

export interface SubSectionRecord {
  readonly labelKey: string
  readonly descriptionKey?: string
  /** What leaves all of the group without effect: it isn't shown then. */
  readonly settingsGuardFlag?: SettingsGuardFlag
  /** As a guided tour names the group. */
  readonly tourTargetId?: string
}

/** What a subsystem brings into the dialog. */
export interface SettingsSubject {
  readonly settings: readonly SettingDefinition[]
  /** How each of them is shown, by its id. */
  readonly widgets: Readonly<Record<string, ComponentType<SettingWidgetProps>>>
  readonly subSections?: Readonly<Record<string, SubSectionRecord>>
}

/** Content of a section that isn't a list of settings. */
export interface SectionPart {
  readonly section: SectionId
  /** Keys of the texts by which it is found. */
  readonly searchKeys: readonly string[]
  readonly Component: ComponentType
}

export type { SectionId }
