/** A file or folder that was chosen as an answer. */
export interface ChosenFile {
  readonly path: string
  readonly isFolder: boolean
}

/** What is being answered, by the ids of the question's fields. */
interface DraftValues {
  readonly selections: Readonly<Record<string, readonly string[]>>
  readonly textValues: Readonly<Record<string, string>>
  /** Of choices that leave room for an answer of one's own. */
  readonly otherValues: Readonly<Record<string, string>>
  readonly fileValues: Readonly<Record<string, readonly ChosenFile[]>>
}

export interface QuestionDraft extends DraftValues {
  readonly requestId: string
}

export type DraftChange = {
  [Kind in keyof DraftValues]: [kind: Kind, fieldId: string, value: DraftValues[Kind][string]]
}[keyof DraftValues]

/** The draft with one more answer in it. Answers to an earlier question are left behind. */
export const changeDraft = (
  draft: QuestionDraft | null,
  requestId: string,
  [kind, fieldId, value]: DraftChange,
): QuestionDraft => {
  const current: QuestionDraft =
    draft?.requestId === requestId
      ? draft
      : { requestId, selections: {}, textValues: {}, otherValues: {}, fileValues: {} }
  return { ...current, [kind]: { ...current[kind], [fieldId]: value } }
}
