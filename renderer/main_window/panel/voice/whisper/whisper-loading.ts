import type { WhisperLoadItem } from '#renderer/speech'
import type { WhisperLoadUpdate } from '#shared/speech'

interface Loading {
  readonly isLoadingModel: boolean
  readonly loadingModelItems: readonly WhisperLoadItem[]
  readonly loadingModelProgress: number
}

const averageOf = (items: readonly WhisperLoadItem[]): number =>
  items.length === 0 ? 0 : items.reduce((sum, { progress }) => sum + progress, 0) / items.length

/** Sums up the files that Whisper still waits for. */
export const followLoading = (
  before: Loading,
  { status, file = '', progress = 100 }: WhisperLoadUpdate,
): Loading => {
  const show = (isLoadingModel: boolean, loadingModelItems: readonly WhisperLoadItem[]) => ({
    isLoadingModel,
    loadingModelItems,
    loadingModelProgress: averageOf(loadingModelItems),
  })
  const items = before.loadingModelItems
  const withProgress = (reached: number) =>
    items.map((item) => (item.file === file ? { file, progress: reached } : item))
  switch (status) {
    case 'download':
      return items.some((item) => item.file === file) ? before : show(true, [...items, { file, progress: 0 }])
    case 'progress':
      return show(before.isLoadingModel, withProgress(progress))
    case 'done': {
      const reached = withProgress(100)
      return show(false, reached.every((item) => item.progress >= 100) ? [] : reached)
    }
    default:
      return show(false, [])
  }
}
