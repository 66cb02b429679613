import { html, joined, type Markup, type Reply, type Request, type Router } from '../http/index.ts'
import {
  fill,
  frameFor,
  isOwnForm,
  page,
  pageReply,
  REVIEW_PATH,
  type Texts,
} from '../sign-in-pages/index.ts'
import type { PackedFile, SkillPackages } from './packages.ts'
import { type Decision, decisions, type Reviews, type Submission } from './reviews.ts'

interface ReviewPageParts {
  readonly reviews: Reviews
  readonly packages: SkillPackages
}

const fileView = ({ path, size, text }: PackedFile): Markup =>
  text === null
    ? html`<p class="hint">${path} (${String(size)} B)</p>`
    : html`<details><summary>${path}</summary><pre>${text}</pre></details>`

/** A submission with all that a reviewer has to know, and the decisions that are possible. */
const submissionView = (
  { entry, state, email }: Submission,
  files: readonly PackedFile[],
  { review }: Texts['registry'],
  possible: readonly Decision[],
  error: string | undefined,
): Markup => {
  const { id, submissionNotes } = entry
  const { displayName, shortDescription, description, categories, version, modifiedDate } = state
  const source = fill(fill(review.source, 'version', version), 'email', email)
  const connection = [state.serverUrl, state.command, ...(state.commandArgs ?? [])].filter(Boolean).join(' ')
  return html`<article class="mail">
    <h2>${displayName}</h2>
    <p class="hint">${source}</p>
    <p>${shortDescription}</p>
    ${description !== shortDescription && html`<p>${description}</p>`}
    ${categories.length > 0 && html`<p class="hint">${categories.join(', ')}</p>`}
    ${connection && html`<pre>${connection}</pre>`}
    ${submissionNotes && html`<blockquote>${submissionNotes}</blockquote>`}
    ${joined(files.map(fileView))}
    <form method="post" action="${REVIEW_PATH}">
      <input type="hidden" name="id" value="${id}">
      <input type="hidden" name="seen" value="${modifiedDate}">
      <div class="field">
        <label for="note-${id}">${review.note}</label>
        <textarea id="note-${id}" name="notes" rows="3"
          ${error && html`aria-invalid="true" aria-describedby="error-${id}" autofocus`}></textarea>
        ${error && html`<p class="error" id="error-${id}">${error}</p>`}
      </div>
      ${joined(
        possible.map(
          (decision) =>
            html`<button class="button ${decision !== 'approve' && 'second'}" name="decision" value="${decision}">
              ${review[decision]}
            </button>`,
        ),
      )}
    </form>
  </article>`
}

/** The page of those who decide what comes into the marketplace. */
export const addReviewPage = (router: Router, { reviews, packages }: ReviewPageParts): void => {
  const show = async (request: Request, problem?: { id: string; error: string }): Promise<Reply> => {
    const frame = frameFor(request)
    const { review } = frame.texts.registry
    const views = (submissions: readonly Submission[], possible: readonly Decision[]) =>
      Promise.all(
        submissions.map(async (submission) => {
          const { entry, state } = submission
          const files = state.package ? await packages.filesOf(state.package.checksum) : []
          const error = problem?.id === entry.id ? problem.error : undefined
          return submissionView(submission, files, frame.texts.registry, possible, error)
        }),
      )
    const waiting = await views(reviews.waiting, ['approve', 'requestChanges'])
    const published = await views(reviews.published, ['remove'])
    const content = html`<p>${review.intro}</p>
      ${waiting.length > 0 ? joined(waiting) : html`<p>${review.empty}</p>`}
      ${published.length > 0 && html`<h2>${review.published}</h2>${joined(published)}`}`
    return pageReply(frame, page(frame, review.title, content), { status: problem ? 400 : 200 })
  }

  router.on('GET', REVIEW_PATH, (request) => show(request))
  router.on('POST', REVIEW_PATH, async (request) => {
    // A page of somebody else sent it: nothing happens.
    if (!isOwnForm(request)) return show(request)
    const fields = new URLSearchParams(request.body.toString('utf8'))
    const id = fields.get('id') ?? ''
    const notes = fields.get('notes')?.trim() ?? ''
    const { noteMissing, changed } = frameFor(request).texts.registry.review
    const decision = decisions.find((one) => one === fields.get('decision'))
    if (!decision) return show(request)
    if (decision === 'requestChanges' && !notes) return show(request, { id, error: noteMissing })
    const isDone = await reviews.decide(id, decision, fields.get('seen') ?? '', notes)
    return isDone
      ? { status: 303, headers: { Location: REVIEW_PATH } }
      : show(request, { id, error: changed })
  })
}
