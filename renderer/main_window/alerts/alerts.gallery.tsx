import { AlertSnackbar, BannerList, useAlertsStore } from '#renderer/alerts'
import { Button } from '#renderer/design-system/buttons'
import { useSampleTexts } from '#renderer/testing'

export const InTheWindow = () => {
  const { title, action, name, sentence } = useSampleTexts()
  const { showError, showSuccess, showWarning, addBanner, removeBanner } = useAlertsStore.getState()
  const banner = { id: 'gallery', icon: 'keyboard', color: 'warning', title, subtitle: sentence } as const
  return (
    <>
      <AlertSnackbar />
      <Button $color="secondary" onClick={() => showSuccess(title)}>
        {name}
      </Button>
      <Button
        $color="secondary"
        onClick={() => [showError, showSuccess, showWarning].map((show) => show(title))}
      >
        {name} × 3
      </Button>
      <Button
        $color="secondary"
        onClick={() =>
          addBanner({
            ...banner,
            children: (
              <Button $size="small" onClick={() => removeBanner(banner.id)}>
                {action}
              </Button>
            ),
          })
        }
      >
        {action}
      </Button>
      <BannerList />
    </>
  )
}
