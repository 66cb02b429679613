import { useLocation } from 'react-router'
import { RouteErrorBoundary } from '#renderer/design-system'
import { Button } from '#renderer/design-system/buttons'
import { ErrorLandingPage, UnsavedChangesDialog } from '#renderer/design-system/screens'
import { useSampleTexts } from '#renderer/testing'

export const Blocked = () => {
  const { title, paragraph, action } = useSampleTexts()
  return (
    <ErrorLandingPage title={title} description={paragraph}>
      <Button startIcon="sync">{action}</Button>
    </ErrorLandingPage>
  )
}

export const BlockedInAPanel = () => {
  const { title, paragraph } = useSampleTexts()
  return <ErrorLandingPage variant="panel" title={title} description={paragraph} />
}

export const Failed = () => <RouteErrorBoundary />

export const WithUnsavedChanges = () => {
  const { name, title } = useSampleTexts()
  const isEditing = useLocation().pathname === '/editor'
  return (
    <>
      <Button $color="secondary" to="/editor" disabled={isEditing}>
        {name}
      </Button>
      <Button $color="secondary" to="/" disabled={!isEditing}>
        {title}
      </Button>
      <UnsavedChangesDialog hasChanges={isEditing} setHasChanges={() => {}} onSave={() => {}} />
    </>
  )
}
