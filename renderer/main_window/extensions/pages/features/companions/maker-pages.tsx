import { useTranslation } from 'react-i18next'
import { SettingsGroup, SettingsRow } from '#renderer/design-system/settings'
import { pageValues } from '#renderer/messaging'
import type { IconName } from '#shared/theme'
import type { FeaturePage } from '../catalogue.ts'
import { Paragraph } from '../parts.ts'
import { OutsideButton } from './outside-button.tsx'

interface MakerPageProps {
  /** Its texts stand under this name. */
  name: string
  page: FeaturePage
  icon: IconName
  /** What people can do there, by the names of its texts. */
  topics?: readonly string[]
}

/** Tells what a page of Norvanta's makers offers, and leads there. */
const MakerPage = ({ name, page, icon, topics = [] }: MakerPageProps) => {
  const { t } = useTranslation()
  const address = pageValues().config[page]
  const host = address && new URL(address).host
  const text = (key: string) => t(`common:extensions.${name}.${key}`, { host })
  return (
    <>
      <Paragraph>{text('detail')}</Paragraph>
      {topics.length > 0 && (
        <SettingsGroup>
          {topics.map((topic) => (
            <SettingsRow
              key={topic}
              title={text(`${topic}.title`)}
              description={text(`${topic}.description`)}
            />
          ))}
        </SettingsGroup>
      )}
      <div>
        <OutsideButton page={page} icon={icon}>
          {text('action')}
        </OutsideButton>
      </div>
    </>
  )
}

export const ControllerCreatorDetail = () => (
  <MakerPage name="controllerCreator" page="controllerDesignerUrl" icon="joystick" />
)

export const DeveloperDetail = () => (
  <MakerPage name="developer" page="developersUrl" icon="code" topics={['api', 'sdk']} />
)

export const PortalDetail = () => (
  <MakerPage name="portal" page="portalUrl" icon="orgCompany" topics={['projects', 'teams']} />
)
