import { useTranslation } from 'react-i18next'
import { PageWrapper } from '#renderer/design-system/headings'
import { ToolbarPage } from '#renderer/design-system/page'
import { ControlGenerator } from './control-generator.tsx'

export const ProfileWizardPage = () => {
  const { t } = useTranslation()
  return (
    <ToolbarPage>
      <PageWrapper
        title={t('common:publicProfiles.generator.title')}
        description={t('common:publicProfiles.generator.description')}
      />
      <ControlGenerator />
    </ToolbarPage>
  )
}
