import { useLocation } from 'react-router'
import { RouteErrorBoundary } from '#renderer/design-system'
import { Button } from '#renderer/design-system/buttons'
import { ErrorLandingPage, UnsavedChangesDialog } from '#renderer/design-system/screens'
import { SmallWindow, useSampleTexts } from '#renderer/testing'

export const Blocked = () => {
  const { title, paragraph, action } = useSampleTexts()
  return (
    <SmallWindow $fitsContent>
      <ErrorLandingPage title={title} description={paragraph}>
        <Button startIcon="sync">{action}</Button>
      </ErrorLandingPage>
    </SmallWindow>
  )
}

export const BlockedInAPanel = () => {
  const { title, paragraph } = useSampleTexts()
  return (
    <SmallWindow $fitsContent>
      <ErrorLandingPage variant="panel" title={title} description={paragraph} />
    </SmallWindow>
  )
}

export const Failed = () => (
  <SmallWindow $fitsContent>
    <RouteErrorBoundary />
  </SmallWindow>
)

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
