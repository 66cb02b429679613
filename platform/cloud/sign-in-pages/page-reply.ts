import type { Reply } from '../http/index.ts'
import type { Frame } from './view.ts'

/** A page on which only its own style and script run. */
export const pageReply = (
  { nonce }: Frame,
  body: string,
  { status = 200, formTarget = '' }: { readonly status?: number; readonly formTarget?: string } = {},
): Reply => {
  const policy = [
    "default-src 'none'",
    `style-src 'nonce-${nonce}'`,
    `script-src 'nonce-${nonce}'`,
    "font-src 'self'",
    'img-src data:',
    // Covers the redirect that answers the form, too.
    `form-action 'self' ${formTarget}`,
    "base-uri 'none'",
    "frame-ancestors 'none'",
  ]
  return {
    status,
    headers: {
      'Content-Type': 'text/html; charset=utf-8',
      'Content-Security-Policy': policy.join('; '),
      'Cache-Control': 'no-store',
      'Referrer-Policy': 'same-origin',
    },
    body,
  }
}
