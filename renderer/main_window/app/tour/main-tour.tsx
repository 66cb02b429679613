import { lazy, Suspense } from 'react'
import { TourLayer, useTourStore } from '#renderer/tour'
import { useMainTourNavigation } from './use-main-tour-navigation.ts'

const load = () => import('#renderer/tour/kit')
const TourHost = lazy(async () => ({ default: (await load()).TourHost }))
const TourStatusDialog = lazy(async () => ({ default: (await load()).TourStatusDialog }))

/** The main window's part of a tour. */
export const MainTour = () => {
  useMainTourNavigation()
  const isRunning = useTourStore((state) => state.tourKey !== '')
  return (
    <>
      <TourLayer />
      {isRunning && (
        <Suspense fallback={null}>
          <TourHost />
          <TourStatusDialog />
        </Suspense>
      )}
    </>
  )
}
