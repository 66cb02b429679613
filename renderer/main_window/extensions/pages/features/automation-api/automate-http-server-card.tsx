import type { FeatureCardProps } from '../catalogue.ts'
import { FeatureToggleCard } from '../feature-toggle-card.tsx'
import { useAutomateHttpServer } from './use-automate-http-server.ts'

export const AutomateHttpServerCard = (props: FeatureCardProps) => {
  const { state, updating, setEnabled } = useAutomateHttpServer()
  return (
    <FeatureToggleCard
      {...props}
      enabled={state.enabled}
      onToggle={(enabled) => void setEnabled(enabled)}
      toggleDisabled={updating || !state.secureStorageAvailable}
    />
  )
}
