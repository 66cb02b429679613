import type { ComponentType } from 'react'
import type { ExtensionType } from '#renderer/extensions/entries'
import { pageValues } from '#renderer/messaging'
import type { OutsidePage } from '#shared/config'
import type { IconName } from '#shared/theme'
import { AutomateHttpServerCard } from './automation-api/automate-http-server-card.tsx'
import { AutomateHttpServerDetail } from './automation-api/automate-http-server-detail.tsx'
import { ControllerCreatorDetail, DeveloperDetail, PortalDetail } from './companions/maker-pages.tsx'
import { MobileAppDetail } from './companions/mobile-app-detail.tsx'
import { CameraControlsCard, CameraControlsDetail } from './devices/camera-controls.tsx'
import { GamepadSupportCard, GamepadSupportDetail } from './devices/gamepad-support.tsx'
import { WorkflowRecordingCard, WorkflowRecordingDetail } from './devices/workflow-recording.tsx'
import { FeatureExtensionCard } from './feature-extension-card.tsx'

/** Pages of Norvanta's makers to which features lead, by their name in the configuration. */
export type FeaturePage = OutsidePage | 'portalUrl'

/** A feature of Norvanta itself that people switch on where they need it, or a place that its makers have elsewhere. */
export interface FeatureExtension {
  readonly id: string
  readonly categoryId: (typeof EXTENSION_CATEGORIES)[number]['id']
  readonly type: ExtensionType
  readonly icon: IconName
  readonly titleKey: string
  readonly descriptionKey: string
  /** Further words by which it is found, in small letters. */
  readonly keywords: readonly string[]
  /** It leads to these, and is listed only when one of them has an address. */
  readonly pages?: readonly FeaturePage[]
  readonly CardComponent: ComponentType<FeatureCardProps>
  /** What its dialog shows. */
  readonly DetailComponent: ComponentType<FeatureDetailProps>
}

export interface FeatureCardProps {
  readonly extension: FeatureExtension
  readonly onSelect: () => void
}

export interface FeatureDetailProps {
  /** Closes the dialog. */
  readonly onClose: () => void
}

/** In the order in which they are shown. */
export const EXTENSION_CATEGORIES = [
  { id: 'inputControls', labelKey: 'common:extensions.features.category.inputControls' },
  { id: 'companionApps', labelKey: 'common:extensions.features.category.companionApps' },
  { id: 'buildExtend', labelKey: 'common:extensions.features.category.buildExtend' },
  { id: 'previews', labelKey: 'common:extensions.features.category.previews' },
] as const

const texts = (name: string) => ({
  titleKey: `common:extensions.${name}.title`,
  descriptionKey: `common:extensions.${name}.description`,
})

const EXTENSIONS: readonly FeatureExtension[] = [
  {
    id: 'camera-controls',
    categoryId: 'inputControls',
    type: 'input',
    icon: 'camera',
    ...texts('camera'),
    keywords: ['face', 'head', 'gesture', 'expression', 'webcam', 'tracking'],
    CardComponent: CameraControlsCard,
    DetailComponent: CameraControlsDetail,
  },
  {
    id: 'gamepad-support',
    categoryId: 'inputControls',
    type: 'input',
    icon: 'game',
    ...texts('gamepad'),
    keywords: ['controller', 'driver', 'xbox', 'joystick', 'vigem'],
    CardComponent: GamepadSupportCard,
    DetailComponent: GamepadSupportDetail,
  },
  {
    id: 'mobile-app',
    categoryId: 'companionApps',
    type: 'app',
    icon: 'iphone',
    ...texts('mobile'),
    keywords: ['ios', 'android', 'phone', 'qr', 'companion', 'app store', 'google play'],
    pages: ['iosAppUrl', 'androidAppUrl'],
    CardComponent: FeatureExtensionCard,
    DetailComponent: MobileAppDetail,
  },
  {
    id: 'controller-creator',
    categoryId: 'companionApps',
    type: 'app',
    icon: 'joystick',
    ...texts('controllerCreator'),
    keywords: ['custom', 'controller', 'builder', 'web', 'design'],
    pages: ['controllerDesignerUrl'],
    CardComponent: FeatureExtensionCard,
    DetailComponent: ControllerCreatorDetail,
  },
  {
    id: 'build-your-own',
    categoryId: 'buildExtend',
    type: 'build',
    icon: 'code',
    ...texts('developer'),
    keywords: ['api', 'sdk', 'developer', 'integrate', 'extension', 'build'],
    pages: ['developersUrl'],
    CardComponent: FeatureExtensionCard,
    DetailComponent: DeveloperDetail,
  },
  {
    id: 'portal',
    categoryId: 'buildExtend',
    type: 'build',
    icon: 'orgCompany',
    ...texts('portal'),
    keywords: ['portal', 'projects', 'teams', 'manage', 'organization', 'dashboard'],
    pages: ['portalUrl'],
    CardComponent: FeatureExtensionCard,
    DetailComponent: PortalDetail,
  },
  {
    id: 'automate-http-server',
    categoryId: 'buildExtend',
    type: 'build',
    icon: 'terminal',
    ...texts('automateHttpServer'),
    keywords: ['automate', 'api', 'integration', 'http', 'localhost', 'developer', 'evaluation'],
    CardComponent: AutomateHttpServerCard,
    DetailComponent: AutomateHttpServerDetail,
  },
  {
    id: 'workflow-recording',
    categoryId: 'previews',
    type: 'feature',
    icon: 'recordWorkflow',
    ...texts('workflowRecording'),
    keywords: [
      'record',
      'recording',
      'workflow',
      'teach',
      'skill',
      'demonstrate',
      'macro',
      'automate',
      'preview',
    ],
    CardComponent: WorkflowRecordingCard,
    DetailComponent: WorkflowRecordingDetail,
  },
]

/** Everything that there is to open. */
export const offeredExtensions = (): readonly FeatureExtension[] => {
  const { config } = pageValues()
  return EXTENSIONS.filter(({ pages }) => !pages || pages.some((page) => config[page]))
}
