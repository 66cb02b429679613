import { useTranslation } from 'react-i18next'
import type { TourStep } from '../steps/index.ts'
import { useTourStore } from './tour-store.ts'

interface StepWords {
  readonly title: string
  readonly texts: readonly string[]
}

/** What a step says, or what stands in its way. */
export const useStepWords = ({ title, content }: TourStep): StepWords => {
  const { t } = useTranslation()
  const trouble = useTourStore((state) => state.trouble)
  return { title: t(trouble?.title ?? title), texts: (trouble?.texts ?? [content]).map((key) => t(key)) }
}
