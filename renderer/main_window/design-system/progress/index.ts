/** How work goes on, and where it needs the person. */
export {
  AnswerButton,
  AttentionButtons,
  AttentionCard,
  ConsentButton,
  type Weight,
} from './attention-card.tsx'
export { DownloadProgressCard } from './download-progress-card.tsx'
export { TextStatus } from './text-status.tsx'
